namespace Norvane;

/// <summary>
/// The base of states that do or show something for one item, the one named by a variable of their actor: what a card sells,
/// what a launcher fires. They follow that variable, and on request also the player's count of the item.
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
        if (RegisterCountChange) DefaultPlayerInventory.onItemChanged += OnItemCountChange;
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (RegisterCountChange) DefaultPlayerInventory.onItemChanged -= OnItemCountChange;
    }

    /// <summary>The player's count of the item has changed.</summary>
    protected virtual void OnItemCountChangeClean(int newCount) { }
    protected virtual void OnItemKeyChanged(IDataSetContext? context, ItemKeyProvider? oldValue, ItemKeyProvider? newKey) => Evaluate(newKey);
    /// <summary>The place to do the state's work for the item; called on enter and for every other item.</summary>
    protected virtual void Evaluate(ItemKeyProvider? itemKey) { }

    // An earlier listener of the same change may have exited this state.
    void OnVariableChanged(IDataSetContext? context, ItemKeyProvider? oldValue, ItemKeyProvider? newKey)
    {
        if (IsRunning) OnItemKeyChanged(context, oldValue, newKey);
    }

    void OnItemCountChange(string key, int newCount)
    {
        if (IsRunning && !IsEmpty && _itemKeyDataset.Value.Key == key) OnItemCountChangeClean(newCount);
    }
}
