namespace Blastrix;

/// <summary>
/// Base class for the slots of the shelf. A slot only requests that its box is opened; the chest panel uses the box and gives the contents.
/// </summary>
public abstract class Actor_ItemBoxListDisplay_Base : CoreActor
{
    [Authored] AsyncEventField<ItemObtainShowRequest> _openItemBoxPanel = new();
    [Authored] RefVar<ItemKeyProvider> _itemKey = new();
    /// <summary>Says why the box stays closed if there is nothing left that it could give.</summary>
    [Authored] ClickHint? _nothingLeft;
    protected IInventory _inventory = null!;
    protected DS_ItemBox _itemBox = null!;
    protected ItemKeyProvider _itemKeyProvider = null!;

    /// <summary>The slot's index in its row, which is also that of its copy of the box.</summary>
    public int Index { get; private set; }
    /// <summary>Requests are queued, so a double click must not send a second one, which would open the next box too.</summary>
    protected bool IsOpening { get; private set; }

    protected override void OnInitialize()
    {
        base.OnInitialize();
        SetDataSet(_itemKey);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _inventory = GlobalDataSets.GetDataSet<IInventory>();
        _itemKeyProvider = _itemKey.Value;
        _itemBox = _itemKeyProvider.GetDataSet<DS_ItemBox>();
        Index = transform.SiblingIndex;
        SetupButtonListeners();
        RegisterInventoryChanges();
        UpdateUI();
        OnBeginSetup();
    }

    protected override void OnStop()
    {
        base.OnStop();
        CleanupButtonListeners();
        UnregisterInventoryChanges();
        StopAllRoutines();
    }

    protected virtual void SetupButtonListeners() { }
    protected virtual void CleanupButtonListeners() { }
    protected virtual void RegisterInventoryChanges() { }
    protected virtual void UnregisterInventoryChanges() { }
    protected virtual void OnBeginSetup() { }
    protected abstract void UpdateUI();
    public abstract bool CanUnlock();

    public virtual void OnUnlockButtonClicked()
    {
        if (CanUnlock()) OpenItemBox();
    }

    public virtual void OpenItemBox()
    {
        if (IsOpening) return;
        if (!_itemBox.CanGiveAnyItem())
        {
            _nothingLeft?.Say();
            return;
        }
        IsOpening = true;
        _openItemBoxPanel.Enqueue(new([new(_itemKeyProvider, 1)], this, _itemKeyProvider, ItemObtainShowRequest.RewardHeader),
            () => IsOpening = false);
    }
}
