namespace Norvane;

/// <summary>
/// The base class of state machines that depend on a property of the actor's item. They are evaluated on changes, never per frame.
/// </summary>
public abstract class ItemConditionMachine : MoldedStateMachineComponent
{
    [Authored, Resolved] protected DSVarGetter<ItemKeyProvider> _itemKeyDataset = new();

    protected override bool ForceManualUpdate => true;
    protected ItemKeyProvider Item => _itemKeyDataset.Value;
    protected bool HasItem => Item.IsAlive();

    // Subscribes before the child states do, so a branch that does not suit a new item is exited before it sees that item.
    protected override void OnEnter()
    {
        Watch(_itemKeyDataset, OnItemChanged);
        base.OnEnter();
    }

    protected virtual void OnItemChanged() => Evaluate();

    protected void AddBranches(Func<bool> condition, StateField whenTrue, StateField whenFalse)
    {
        AddAnyCallbackTransition(whenTrue, condition);
        AddAnyCallbackTransition(whenFalse, () => !condition());
    }

    /// <summary>Calls back on each change of the variable, until the machine exits.</summary>
    protected void Watch<T>(DSVarGetter<T> variable, Action onChanged)
    {
        variable.onValueChanged += OnChanged;
        UntilExit(() => variable.onValueChanged -= OnChanged);

        void OnChanged(IDataSetContext? context, T oldValue, T newValue)
        {
            if (IsRunning) onChanged();
        }
    }

    /// <summary>Calls back on each change of a relevant count, until the machine exits.</summary>
    protected void Watch(IInventory inventory, Func<string, bool> matters, Action onChanged)
    {
        inventory.onItemChanged += OnChanged;
        UntilExit(() => inventory.onItemChanged -= OnChanged);

        void OnChanged(string key, int count)
        {
            if (IsRunning && matters(key)) onChanged();
        }
    }
}

/// <summary>Runs a state depending on whether the item variable contains an item.</summary>
[Toolkit]
public class ItemKeyOwnerHasKeySM : ItemConditionMachine
{
    [Authored] StateField _hasNoKeyState = new();
    [Authored] StateField _hasKeyState = new();

    protected override StateField InitialState => HasItem ? _hasKeyState : _hasNoKeyState;

    protected override void OnRequireAddTransitions() => AddBranches(() => HasItem, _hasKeyState, _hasNoKeyState);
}

/// <summary>Runs a state depending on whether an inventory contains the item.</summary>
[Toolkit]
public class InventoryContainsItemSM : ItemConditionMachine
{
    [Authored] StateField _containsState = new();
    [Authored] StateField _notContainsState = new();
    [Authored, Resolved] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();

    protected override StateField InitialState => Contains() ? _containsState : _notContainsState;

    protected override void OnRequireAddTransitions() => AddBranches(Contains, _containsState, _notContainsState);

    protected override void OnEnter()
    {
        Watch(_inventory.Required, key => HasItem && key == Item.Key, Evaluate);
        base.OnEnter();
    }

    bool Contains() => HasItem && _inventory.Required.GetItemCount(Item) > 0;
}

/// <summary>Runs a state depending on whether the item equals that in another variable, by reference or by key.</summary>
public class SM_IsItemKeyEquals : ItemConditionMachine
{
    [Authored] StateField _equal = new();
    [Authored] StateField _notEqual = new();
    [Authored] DSVarGetter<ItemKeyProvider> _comparedItemDataset = new();
    [Authored] DSVarGetter<string> _comparedItemKey = new();
    [Authored] bool _compareByString;

    protected override StateField InitialState => IsEqual() ? _equal : _notEqual;

    protected override void OnRequireAddTransitions() => AddBranches(IsEqual, _equal, _notEqual);

    protected override void OnGetData()
    {
        base.OnGetData();
        if (_compareByString) _comparedItemKey.Get(Actor);
        else _comparedItemDataset.Get(Actor);
    }

    protected override void OnEnter()
    {
        if (_compareByString) Watch(_comparedItemKey, Evaluate);
        else Watch(_comparedItemDataset, Evaluate);
        base.OnEnter();
    }

    bool IsEqual() => _compareByString ? HasItem && Item.Key == _comparedItemKey.Value : Item == _comparedItemDataset.Value;
}
