namespace Blastrix;

/// <summary>Writes the names of items, which lie in their contexts.</summary>
public static class BlastrixItemNameSetter
{
    const string NameKey = "ItemName";

    /// <summary>Returns the text under the name key, else the item's only text, else an empty one.</summary>
    public static string GetItemName(IDataSetContext item) =>
        item.TryGetDataSet<IVar<string>>(NameKey, out var name) || item.TryGetDataSet(out name) ? name.Value : "";

    public static string GetItemName(ItemKeyProvider item) => GetItemName(item.GetDefaultKeeperItemContext());

    public static void SetItemText(IDataSetContext item, IEnumerable<Label> texts) => Write(GetItemName(item), texts);
    public static void SetItemText(ItemKeyProvider item, IEnumerable<Label> texts) => Write(GetItemName(item), texts);
    public static void SetItemText(IDataSetContext item, Label text) => text.Text = GetItemName(item);
    public static void SetItemText(ItemKeyProvider item, Label text) => text.Text = GetItemName(item);

    static void Write(string name, IEnumerable<Label> texts)
    {
        foreach (var text in texts) text.Text = name;
    }
}

public static class BlastrixItemKeyExtension
{
    /// <summary>Nothing is called nothing.</summary>
    public static string GetItemName(this ItemKeyProvider? itemKey) => itemKey is null ? "" : BlastrixItemNameSetter.GetItemName(itemKey);
}

/// <summary>Shows the name of the item that an actor stands for.</summary>
public class ACM_BlastrixItemNameText : ActorBehaviour
{
    [Authored] List<Label> _texts = [];
    IVar<ItemKeyProvider> _itemKey = null!;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _itemKey = Actor.GetDataSet<IVar<ItemKeyProvider>>();
        Configure(_itemKey.Value);
        _itemKey.onValueChanged += OnItemKeyChanged;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _itemKey.onValueChanged -= OnItemKeyChanged;
    }

    public void Configure(ItemKeyProvider? itemKey)
    {
        if (itemKey is not null) BlastrixItemNameSetter.SetItemText(_itemKey.Value, _texts);
    }

    void OnItemKeyChanged(IDataSetContext? context, ItemKeyProvider oldValue, ItemKeyProvider newValue) => Configure(newValue);
}

/// <summary>Shows the name of an item that is chosen in content or by code.</summary>
public class Mono_BlastrixItemNameText : Component
{
    [Authored] List<Label> _texts = [];
    [Authored] bool _autoConfigure;
    [Authored, MayBeOmitted] ItemKeyProvider _itemKey;

    public void Configure(ItemKeyProvider itemKey)
    {
        _itemKey = itemKey;
        BlastrixItemNameSetter.SetItemText(itemKey, _texts);
    }

    protected override void WhenEnabled()
    {
        if (_autoConfigure) Configure(_itemKey);
    }
}
