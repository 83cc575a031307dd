/*
 * Reacts to combined upgrades in two ways. The state component chooses between two states by
 * comparing the upgrade's level with its plan, and chooses again when the level's item count or
 * the selected item changes. The application behaviours go through each owner and each configured
 * variable and call Settle, whose two versions work in opposite directions: from attributes to
 * combined level, or from combined level to attributes.
 */
namespace Norvane;

/// <summary>Runs one of two states, depending on whether the actor's combined upgrade is at its top level.</summary>
[Toolkit]
public class SM_CombinedUpgradableItemMaxLevel : BranchMonoStateComponent
{
    [Authored] StateField _notMaxLevel = new();
    [Authored] StateField _maxLevelState = new();
    [Authored, Resolved] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();
    [Authored] DSGetter<DS_CombinedUpgradeItem> _combinedUpgradeItem = new();
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _itemKeyDataset = new();
    /// <summary>
    /// The key that is registered at the inventory now. It is kept because the upgrade data may
    /// already belong to another item when the old key has to be unregistered.
    /// </summary>
    string _watched = "";

    protected override IActorState InitialState
    {
        get
        {
            var upgrade = _combinedUpgradeItem.Required;
            // Levels start at 0, so the top one is MaxUpgradeLevel - 1. With a plan of 5 levels,
            // level 3 gives 4 < 5, not the maximum; level 4 gives 5 < 5, the maximum. An empty
            // plan also counts as the maximum.
            return (upgrade.GetUpgradeLevel(_inventory.Required) + 1 < upgrade.MaxUpgradeLevel ? _notMaxLevel : _maxLevelState).State;
        }
    }

    protected override void OnInitialize(ISOPool? pool)
    {
        _notMaxLevel.InitializeIfNeedsInitialize(pool);
        _maxLevelState.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnGetData()
    {
        base.OnGetData();
        ReadItem();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        Watch();
        // Reads _watched at exit, not now, so it unregisters the current key even if the item has
        // changed since entry.
        UntilExit(() => _inventory.Required.UnregisterItemChange(_watched, OnLevelChanged));
        _itemKeyDataset.onValueChanged += OnItemChanged;
        UntilExit(() => _itemKeyDataset.onValueChanged -= OnItemChanged);
    }

    void ReadItem() => _combinedUpgradeItem.GetDataSet(_itemKeyDataset.Value.GetDefaultKeeperItemContext());

    /// <summary>
    /// Call it after ReadItem, because it takes the key from the upgrade data read there.
    /// </summary>
    void Watch()
    {
        _watched = _combinedUpgradeItem.Required.UpgradeKey;
        _inventory.Required.RegisterItemChange(_watched, OnLevelChanged);
    }

    /// <summary>
    /// The order matters: the old key must be unregistered before Watch overwrites it, or its
    /// registration would remain.
    /// </summary>
    void OnItemChanged(IDataSetContext? context, ItemKeyProvider old, ItemKeyProvider item)
    {
        _inventory.Required.UnregisterItemChange(_watched, OnLevelChanged);
        ReadItem();
        Watch();
        SwitchStateIfNotEntered(InitialState);
    }

    void OnLevelChanged(string itemKey, int oldCount, int newCount) => SwitchStateIfNotEntered(InitialState);
}

/// <summary>Base class for behaviours that process the combined upgrades of all owners once at the start of the application.</summary>
public abstract class CombinedUpgradeBehaviour : AmbrelApplicationBehaviour
{
    [Authored] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();
    /// <summary>The variables in an owner's context that contain its combined upgrades.</summary>
    [Authored] DSVarGetter<ItemKeyProvider>[] _combinedUpgradeableGetters = [new()];
    [Authored] ItemRepresentationList _representationList;

    public override void OnApplicationInjected(bool wasInjected)
    {
        base.OnApplicationInjected(wasInjected);
        var inventory = _inventory.GetDataSet(null)!;
        // Each owner's context must supply each of the configured variables, because the result is
        // used without a null check.
        foreach (var owner in _representationList.DSContextDictionary.Values)
            foreach (var getter in _combinedUpgradeableGetters) Settle(getter.Get(owner)!.Value, owner, inventory);
    }

    protected abstract void Settle(ItemKeyProvider upgrade, IDataSetContext owner, IInventory inventory);
}

/// <summary>Calculates the combined level from the levels of the player's attributes.</summary>
[Toolkit]
public class SAB_AdjustCombinedUpgradeLevelConsideringCurrentUpdates : CombinedUpgradeBehaviour
{
    /// <summary>
    /// The attributes decide. Suppose a plan of three levels raises attack at level 0 and speed at
    /// level 1. With attack 2 and speed 0, level 1 is supported but level 2 needs speed 1, so the
    /// combined level becomes 1 and attack is lowered to 1.
    /// </summary>
    protected override void Settle(ItemKeyProvider upgrade, IDataSetContext owner, IInventory inventory) =>
        upgrade.GetDataSet<DS_CombinedUpgradeItem>().AdjustLevelConsideringCurrentUpdates(owner, inventory);
}

/// <summary>Sets the levels of the attributes from the player's combined level.</summary>
[Toolkit]
public class SAB_SetInitialAttributeLevelsUsingCombinedUpgrade : CombinedUpgradeBehaviour
{
    /// <summary>
    /// The combined level decides. SetLevel limits it to the plan's range, does nothing for an
    /// empty plan, and does not request an immediate save.
    /// </summary>
    protected override void Settle(ItemKeyProvider upgrade, IDataSetContext owner, IInventory inventory) =>
        upgrade.GetDataSet<DS_CombinedUpgradeItem>()
            .SetLevel(owner, inventory, upgrade.GetDataSet<UpgradeAbleItemDataset>().GetUpgradeLevel(inventory));
}
