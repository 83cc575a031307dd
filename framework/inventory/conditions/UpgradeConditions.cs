/*
 * Chooses child states from the upgrade data of the actor's item and the counts in the default
 * player inventory. The first machine asks the data set anew on each check and knows three
 * outcomes. The second caches whether the next level is affordable, along with the item keys that
 * can alter this, and refreshes that cache before it evaluates.
 */
namespace Norvane;

/// <summary>Runs a state depending on whether the item can be upgraded, is at its top level, or has no upgrades.</summary>
public class SM_UpgradableItem : ItemConditionMachine
{
    [Authored] StateField _upgradableState = new();
    [Authored] StateField _maxedState = new();
    [Authored] StateField _itemInvalid = StateField.Optional();
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _inventoryKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored] DSGetter<UpgradeAbleItemDataset> _upgradableItemDataset = new();

    protected override StateField InitialState => IsMaxed switch { null => _itemInvalid, true => _maxedState, false => _upgradableState };

    /// <summary>Null if the item has no upgrade data.</summary>
    bool? IsMaxed => _upgradableItemDataset.Data?.IsMaxLevel(DefaultPlayerInventory.Data);

    protected override void OnRequireAddTransitions()
    {
        // Comparing with false and true leaves null to the third transition, so exactly one
        // condition holds at a time. The mapping must agree with InitialState.
        AddAnyCallbackTransition(_upgradableState, () => IsMaxed == false);
        AddAnyCallbackTransition(_maxedState, () => IsMaxed == true);
        AddAnyCallbackTransition(_itemInvalid, () => IsMaxed is null);
    }

    protected override void OnGetData()
    {
        base.OnGetData();
        ReadItem();
    }

    protected override void OnEnter()
    {
        // The filter reads the upgrade key at the time of each change, so it follows a new item
        // without another subscription.
        Watch(DefaultPlayerInventory.Data, key => key == _upgradableItemDataset.Data?.UpgradeKey, Evaluate);
        base.OnEnter();
    }

    protected override void OnItemChanged()
    {
        ReadItem();
        Evaluate();
    }

    void ReadItem()
    {
        // An item without upgrade data is a regular case here, with _itemInvalid as its state,
        // hence the lookup that may fail.
        if (HasItem) _upgradableItemDataset.TryGetDataSet(_inventoryKeeper.Required[Item.Key]);
    }
}

/// <summary>Runs a state depending on whether the player can afford the item's next level.</summary>
public class UpgradableItemAffordableSM : ItemConditionMachine
{
    [Authored] StateField _affordableState = new();
    [Authored] StateField _notAffordableState = new();
    [Authored] DSGetter<UpgradeAbleItemDataset> _upgradableItemDataset = new();
    [Authored] EventField _nextUpgradeNotAffordable = new() { IsOptional = true };
    [Authored] bool _considerAnyAlternatives = true;
    [Authored] int _consideredCostPackIndex;
    readonly HashSet<string> _watchedKeys = [];
    bool _isAffordable;

    protected override StateField InitialState => _isAffordable ? _affordableState : _notAffordableState;

    protected override void OnRequireAddTransitions() => AddBranches(() => _isAffordable, _affordableState, _notAffordableState);

    protected override void OnEnter()
    {
        // Fills the flag that InitialState reads, so it has to run before the base call.
        ReadItem();
        Watch(DefaultPlayerInventory.Data, _watchedKeys.Contains, OnCountChanged);
        base.OnEnter();
    }

    protected override void OnItemChanged()
    {
        if (!HasItem) return;
        ReadItem();
        Evaluate();
    }

    void ReadItem()
    {
        var upgrades = _upgradableItemDataset.GetDataSet(Item.GetDefaultKeeperItemContext())!;
        var costs = _considerAnyAlternatives ? upgrades.GetAllUpgradeCostPacks()
            : [upgrades.GetUpgradeCostPacksOfGivenAlternative(_consideredCostPackIndex)];
        // The subscription holds the Contains method of this very set, so the set must be refilled
        // and not replaced.
        _watchedKeys.Clear();
        _watchedKeys.UnionWith(costs.SelectMany(packs => packs).Select(pack => pack.RequiredItemKey.Key));
        // The price depends on the level.
        _watchedKeys.Add(upgrades.UpgradeKey);
        UpdateIsAffordable();
    }

    void UpdateIsAffordable() => _isAffordable = _considerAnyAlternatives
        ? _upgradableItemDataset.Required.IsAffordAble(DefaultPlayerInventory.Data, out _, 1)
        : _upgradableItemDataset.Required.IsAffordAble(DefaultPlayerInventory.Data, _consideredCostPackIndex, 1);

    void OnCountChanged()
    {
        // The event marks only the step from affordable to not affordable. With a price of 5, a
        // count that falls from 5 to 4 raises it, but from 4 to 3 does not. It is raised after
        // Evaluate, and a change of the item does not raise it, as that path bypasses this method.
        var wasAffordable = _isAffordable;
        UpdateIsAffordable();
        Evaluate();
        if (wasAffordable && !_isAffordable && _nextUpgradeNotAffordable.HasEventKey) _nextUpgradeNotAffordable.Raise(Actor);
    }
}
