namespace Norvane;

/// <summary>
/// The base class of states that depend on one item, which is in a variable of their actor, such as the item on a card. They are notified
/// when the variable changes, and optionally when the player's count of the item changes.
/// </summary>
public abstract class ItemKeyOwnerBaseState : MonoStateComponent
{
    [Authored, Resolved] protected DSVarGetter<ItemKeyProvider> _itemKeyDataset = new();

    public bool IsEmpty => !_itemKeyDataset.Value.IsAlive();

    protected virtual bool RegisterCountChange => false;

    protected override void OnEnter()
    {
        base.OnEnter();
        Evaluate(_itemKeyDataset.Value);
        _itemKeyDataset.onValueChanged += OnVariableChanged;
        UntilExit(() => _itemKeyDataset.onValueChanged -= OnVariableChanged);
        if (!RegisterCountChange) return;
        DefaultPlayerInventory.onItemChanged += OnItemCountChange;
        UntilExit(() => DefaultPlayerInventory.onItemChanged -= OnItemCountChange);
    }

    /// <summary>Called when the player's count of the item has changed.</summary>
    protected virtual void OnItemCountChangeClean(int newCount) { }
    protected virtual void OnItemKeyChanged(IDataSetContext? context, ItemKeyProvider? oldValue, ItemKeyProvider? newKey) =>
        Evaluate(newKey);
    /// <summary>Update the state for the item here. Called on entry and whenever the item changes.</summary>
    protected virtual void Evaluate(ItemKeyProvider? itemKey) { }

    // An earlier listener to the same change may have exited this state.
    void OnVariableChanged(IDataSetContext? context, ItemKeyProvider? oldValue, ItemKeyProvider? newKey)
    {
        if (IsRunning) OnItemKeyChanged(context, oldValue, newKey);
    }

    void OnItemCountChange(string key, int newCount)
    {
        if (IsRunning && !IsEmpty && _itemKeyDataset.Value.Key == key) OnItemCountChangeClean(newCount);
    }
}
