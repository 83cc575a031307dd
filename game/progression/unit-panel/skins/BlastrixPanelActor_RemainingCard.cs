namespace Blastrix;

/// <summary>Open while its item is locked; shows the progress towards unlocking it.</summary>
public class BlastrixPanelActor_RemainingCard : TweenClipToggleableActor
{
    [Authored] DSVarGetter<ItemKeyProvider> _itemKey = new();
    public Progressor Progressor;
    public Label[] CountTexts = [];

    protected override void OnBegin()
    {
        base.OnBegin();
        Show(_itemKey.Get(this)!.Value);
        _itemKey.onValueChanged += OnItemChanged;
    }

    protected override void OnStop()
    {
        _itemKey.onValueChanged -= OnItemChanged;
        base.OnStop();
    }

    void OnItemChanged(IDataSetContext? context, ItemKeyProvider oldItem, ItemKeyProvider item) => Show(item);

    void Show(ItemKeyProvider item)
    {
        var locked = item.GetDataSet<DS_LockedItem>();
        if (locked.IsUnlocked)
        {
            _toggleableData.CloseIfNot(default);
            return;
        }
        _toggleableData.OpenIfNot(default);
        Progressor.SetValue(locked.Progress, animated: true);
        CountTexts.Write(locked.GetProgressText());
    }
}
