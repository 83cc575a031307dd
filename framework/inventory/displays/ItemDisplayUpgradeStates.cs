namespace Norvane;

/// <summary>
/// The base class of states that upgrade the display's item. They ignore the top level: run them below an <see cref="SM_UpgradableItem"/>.
/// </summary>
public abstract class ItemDisplayUpgradeState : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<DS_ItemDisplayUpgradeAble> _upgradeAbleDisplay = new();
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _repKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored] DSGetter<UpgradeAbleItemDataset> _upgradeAbleData = new();
    [Authored, Resolved] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();
    [Authored] EventField<UpgradedArgs> _upgradedEvent = new() { IsOptional = true };
    [Authored] EventField<IActor> _itemUpgradedEvent = new();

    public int UpgradeCount => Display.UpgradeCount;

    protected DS_ItemDisplayUpgradeAble Display => _upgradeAbleDisplay.Required;
    protected UpgradeAbleItemDataset Upgrades => _upgradeAbleData.Required;
    protected IInventory Inventory => _inventory.Required;
    protected abstract Button[] Buttons { get; }

    protected override void OnEnter()
    {
        base.OnEnter();
        Buttons.SetActive(true);
        UntilExit(TradeButtons.Listen(this, Buttons, OnUpgradeButton));
    }

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        if (itemKey is not null) _upgradeAbleData.GetDataSet(_repKeeper.Required[itemKey.Key]);
    }

    protected abstract void OnUpgradeButton(Button clickedButton);

    protected void Announce(UpgradedArgs upgrade)
    {
        _itemUpgradedEvent.Raise(Actor, Actor);
        if (_upgradedEvent.HasEventKey) _upgradedEvent.Raise(Actor, upgrade);
    }
}

/// <summary>Upgrades the display's item for its cost.</summary>
public class ItemDisplayNormalUpgradeState : ItemDisplayUpgradeState
{
    [Authored] bool _considerAnyAlternatives = true;
    [Authored] int _consideredCostIndex;

    protected override Button[] Buttons => Display.NormalUpgradeButtons;

    protected override void OnUpgradeButton(Button clickedButton)
    {
        var (item, upgrades, count) = (_itemKeyDataset.Value, Upgrades, UpgradeCount);
        ItemKeyProviderCountPackArray? paid;
        var isUpgraded = _considerAnyAlternatives
            ? upgrades.TryUpgrade(Inventory, out _, out paid, count, saveInventory: true)
            : upgrades.TryUpgrade(Inventory, out paid, _consideredCostIndex, count, saveInventory: true);
        if (isUpgraded) Announce(new(item, paid, Actor, upgrades.GetUpgradeLevel(Inventory), count, clickedButton, false));
    }
}

/// <summary>Describes an upgrade, after the inventory has changed.</summary>
public struct UpgradedArgs(ItemKeyProvider upgradedItem, ItemKeyProviderCountPackArray? upgradeCostPack, IActor? upgradingActor,
    int upgradedLevel, int upgradeCount, Button? button, bool isSpecialUpgrade)
{
    /// <summary>The item itself, not the one that counts its level.</summary>
    public ItemKeyProvider UpgradedItem = upgradedItem;
    /// <summary>The cost that was paid, if any.</summary>
    public ItemKeyProviderCountPackArray? UpgradeCostPack = upgradeCostPack;
    public IActor? UpgradingActor = upgradingActor;
    /// <summary>The level after the upgrade, unlike <see cref="CombinedUpgradeArgs.UpgradedLevel"/>.</summary>
    public int UpgradedLevel = upgradedLevel;
    public int UpgradeCount = upgradeCount;
    public Button? Button = button;
    /// <summary>True if it was paid by watching a rewarded video.</summary>
    public bool IsSpecialUpgrade = isSpecialUpgrade;

    public UpgradedArgs(ItemKeyProvider upgradedItem, IActor? upgradingActor, int upgradedLevel, int upgradeCount, Button? button,
        bool isSpecialUpgrade)
        : this(upgradedItem, null, upgradingActor, upgradedLevel, upgradeCount, button, isSpecialUpgrade) { }
}
