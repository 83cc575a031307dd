/*
 * Looks up an item's name in its data and writes it to labels. The static setter does the lookup
 * for a context or for a key, which it first turns into its default context. The two components
 * differ in where the key comes from: one follows its actor's item variable between start and
 * stop, the other holds a key from content or from a call.
 */
namespace Blastrix;

/// <summary>Gets the names of items from their contexts.</summary>
public static class BlastrixItemNameSetter
{
    const string NameKey = "ItemName";

    /// <summary>Returns the text with the name key, otherwise the item's only text, otherwise an empty string.</summary>
    public static string GetItemName(IDataSetContext item) =>
        item.TryGetDataSet<IVar<string>>(NameKey, out var name) || item.TryGetDataSet(out name) ? name.Value : "";

    public static string GetItemName(ItemKeyProvider item) => GetItemName(item.GetDefaultKeeperItemContext());

    public static void SetItemText(IDataSetContext item, IEnumerable<Label> texts) => Write(GetItemName(item), texts);
    public static void SetItemText(ItemKeyProvider item, IEnumerable<Label> texts) => Write(GetItemName(item), texts);
    public static void SetItemText(IDataSetContext item, Label text) => text.Text = GetItemName(item);
    public static void SetItemText(ItemKeyProvider item, Label text) => text.Text = GetItemName(item);

    /// <summary>
    /// Takes the finished name, so that one lookup serves all the labels.
    /// </summary>
    static void Write(string name, IEnumerable<Label> texts)
    {
        foreach (var text in texts) text.Text = name;
    }
}

/// <summary>
/// Lets callers ask for a name without a null check, as an extension method can be called on a null
/// key.
/// </summary>
public static class BlastrixItemKeyExtension
{
    /// <summary>Returns an empty string for null.</summary>
    public static string GetItemName(this ItemKeyProvider? itemKey) => itemKey is null ? "" : BlastrixItemNameSetter.GetItemName(itemKey);
}

/// <summary>Shows the name of an actor's item.</summary>
public class ACM_BlastrixItemNameText : ActorBehaviour
{
    [Authored] List<Label> _texts = [];
    IVar<ItemKeyProvider> _itemKey = null!;

    /// <summary>
    /// Shows the present item before listening, because the event only reports later changes.
    /// </summary>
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

/// <summary>Shows the name of an item that is set in content or by code.</summary>
public class Mono_BlastrixItemNameText : Component
{
    [Authored] List<Label> _texts = [];
    /// <summary>
    /// If true, the stored item is shown whenever the component is enabled; if false, the labels
    /// wait for a call to Configure.
    /// </summary>
    [Authored] bool _autoConfigure;
    [Authored, MayBeOmitted] ItemKeyProvider _itemKey;

    public void Configure(ItemKeyProvider itemKey)
    {
        // Kept so that enabling the component again shows this item and not the earlier one.
        _itemKey = itemKey;
        BlastrixItemNameSetter.SetItemText(itemKey, _texts);
    }

    protected override void WhenEnabled()
    {
        if (_autoConfigure) Configure(_itemKey);
    }
}
