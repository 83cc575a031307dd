/*
 * Writes upgrade levels and costs to a display's texts and keeps them current.
 * UpgradeLevelDisplayState turns the item into its upgrade data and its level in the inventory,
 * then calls the subclass's Show. Entry, a new item and an inventory change under the upgrade's
 * key lead there, and the cost state adds changes of the upgrade count. The combined state takes
 * its item from a second variable, so it bypasses Evaluate and has its own listeners and Show.
 */
namespace Norvane;

/// <summary>The base class of states that show something about an item's upgrade level and update it when the level changes.</summary>
public abstract class UpgradeLevelDisplayState : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<DS_ItemDisplayUpgradeAble> _upgradeAbleDisplay = new();
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _repKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored, Resolved] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();
    [Authored] DSGetter<UpgradeAbleItemDataset> _upgradeAbleData = new();

    protected DS_ItemDisplayUpgradeAble Display => _upgradeAbleDisplay.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        // The local keeps the inventory that was subscribed to, so the removal on exit reaches the
        // same object whatever the getter returns by then.
        var inventory = _inventory.Required;
        inventory.onItemChanged += OnItemChanged;
        UntilExit(() => inventory.onItemChanged -= OnItemChanged);
    }

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        if (itemKey is null) return;
        var upgrades = _upgradeAbleData.GetDataSet(_repKeeper.Required[itemKey.Key])!;
        Show(upgrades, upgrades.GetUpgradeLevel(_inventory.Required));
    }

    protected abstract void Show(UpgradeAbleItemDataset upgrades, int level);

    void OnItemChanged(string key, int count)
    {
        // The level is derived from the inventory, so a change under UpgradeKey may mean a new
        // level. IsRunning is checked because a listener that is removed while the event is being
        // raised is still called in that round.
        if (IsRunning && key == _upgradeAbleData.Data?.UpgradeKey) Evaluate(_itemKeyDataset.Value);
    }
}

/// <summary>Shows the cost of one click on the upgrade button.</summary>
public class ItemDisplayUpgradeSetCostTextsState : UpgradeLevelDisplayState
{
    /// <summary>If true, shows 1.25K instead of 1250.</summary>
    [Authored] bool _format;
    [Authored] int _formatDigit = 2;
    [Authored] int _consideredIndex;

    protected override void OnEnter()
    {
        base.OnEnter();
        var display = Display;
        display.onUpgradeCountChanged += OnUpgradeCountChanged;
        UntilExit(() => display.onUpgradeCountChanged -= OnUpgradeCountChanged);
    }

    protected override void Show(UpgradeAbleItemDataset upgrades, int level)
    {
        var packs = upgrades.GetUpgradeCostPacksOfGivenAlternative(_consideredIndex);
        // The cost covers the whole click: at level 3 with an UpgradeCount of 5, each pack is
        // asked for UpgradeCost(3, 5). The results keep the order of the packs.
        Display.UpgradeCostTexts.ShowCosts([.. packs.Select(pack => pack.UpgradeCost(level, Display.UpgradeCount))], _format, _formatDigit);
    }

    /// <summary>
    /// The level stays the same here, but the number of steps that the cost covers does not.
    /// </summary>
    void OnUpgradeCountChanged(int oldCount, int newCount) => Evaluate(_itemKeyDataset.Value);
}

/// <summary>Shows the upgrade level of the display's item.</summary>
public class ItemDisplayUpgradeAbleSetLevelTextsState : UpgradeLevelDisplayState
{
    [Authored] int _offset;
    [Authored] string? _prefix;
    [Authored] string? _suffix;

    /// <summary>
    /// The sum needs its parentheses, or the offset would be appended as text: level 3 with offset
    /// 1 would give 31 instead of 4. A null prefix or suffix adds nothing.
    /// </summary>
    protected override void Show(UpgradeAbleItemDataset upgrades, int level) =>
        Display.UpgradeLevelTexts.Write(_prefix + (level + _offset) + _suffix);
}

/// <summary>Shows the level of a combined upgrade, which has its own variable in addition to the display's item.</summary>
[Toolkit]
public class ItemDisplayCombinedUpgradeAbleSetLevelTextsState : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<DS_ItemDisplayUpgradeAble> _upgradeAbleDisplay = new();
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _repKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored, Resolved] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();
    [Authored] DSGetter<DS_CombinedUpgradeItem> _combinedUpgrade = new();
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _combinedUpgradeItemKey = new();
    [Authored] int _offset;
    [Authored] string? _prefix;
    [Authored] string? _suffix;

    protected override void OnEnter()
    {
        base.OnEnter();
        // Evaluate is not overridden here, so the base entry writes no text and this call does it.
        // The combined item must be set by now, because Show reads its key without a null check.
        Show();
        var inventory = _inventory.Required;
        inventory.onItemChanged += OnItemChanged;
        _combinedUpgradeItemKey.onValueChanged += OnCombinedItemChanged;
        UntilExit(() => inventory.onItemChanged -= OnItemChanged);
        UntilExit(() => _combinedUpgradeItemKey.onValueChanged -= OnCombinedItemChanged);
    }

    void OnCombinedItemChanged(IDataSetContext? context, ItemKeyProvider oldItem, ItemKeyProvider newItem) => Show();

    void OnItemChanged(string key, int count)
    {
        if (key == _combinedUpgrade.Required.UpgradeKey) Show();
    }

    void Show()
    {
        var level = _combinedUpgrade.GetDataSet(_repKeeper.Required[_combinedUpgradeItemKey.Value.Key])!
            .GetUpgradeLevel(_inventory.Required);
        _upgradeAbleDisplay.Required.UpgradeLevelTexts.Write(_prefix + (level + _offset) + _suffix);
    }
}
