namespace Norvane;

/// <summary>
/// The base class of states that raise a combined upgrade by one level. They ignore the top level: run them below an
/// <see cref="SM_CombinedUpgradableItemMaxLevel"/>.
/// </summary>
public abstract class ItemDisplayCombinedUpgradeState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_ItemDisplayUpgradeAble> _upgradeAbleDisplay = new();
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _repKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored, Resolved] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();
    [Authored] DSGetter<DS_CombinedUpgradeItem> _combinedUpgrade = new();
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _combinedUpgradeItemKey = new();
    /// <summary>The item whose attributes are upgraded, such as a unit.</summary>
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _upgradeKeysOwnerItemKey = new();
    [Authored] EventField<IActor> _itemUpgradedEvent = new();
    [Authored] EventField<CombinedUpgradeArgs> _combinedUpgradeEvent = new();

    protected DS_ItemDisplayUpgradeAble Display => _upgradeAbleDisplay.Required;
    protected IInventory Inventory => _inventory.Required;
    protected abstract Button[] Buttons { get; }

    protected override void OnEnter()
    {
        base.OnEnter();
        Buttons.SetActive(true);
        UntilExit(TradeButtons.Listen(this, Buttons, _ => OnUpgradeButton()));
    }

    protected abstract void OnUpgradeButton();

    /// <summary>Reads the next step of the current items each time, so that plan, price and level always match.</summary>
    protected Step NextStep()
    {
        var item = _combinedUpgradeItemKey.Value;
        var context = _repKeeper.Required[item.Key];
        var price = context.GetDataSet<UpgradeAbleItemDataset>();
        return new(item, _upgradeKeysOwnerItemKey.Value, _combinedUpgrade.GetDataSet(context)!, price, price.GetUpgradeLevel(Inventory));
    }

    /// <summary>Upgrades the attributes of a step whose level has been added without saving, then saves everything at once.</summary>
    protected void Complete(Step step, ItemKeyProviderCountPackArray paid)
    {
        var owner = _repKeeper.Required[step.Owner.Key];
        List<ItemKeyProvider> attributes = [.. step.Plan.GetUpgradableItems(owner, step.Level)];
        step.Plan.Upgrade(owner, step.Level, Inventory);
        Inventory.SaveData(null);
        _itemUpgradedEvent.Raise(Actor, Actor);
        _combinedUpgradeEvent.Raise(Actor, new()
        {
            UpgradedAttributes = attributes,
            UpgradeCostPack = paid,
            CombinedUpgradeKey = step.Item,
            UpgradeOwnerKey = step.Owner,
            UpgradingActor = Actor,
            UpgradedLevel = step.Level,
            UpgradeCount = 1,
        });
    }

    protected readonly record struct Step(ItemKeyProvider Item, ItemKeyProvider Owner, DS_CombinedUpgradeItem Plan,
        UpgradeAbleItemDataset Price, int Level);
}

/// <summary>Buys the next level of a combined upgrade.</summary>
[Toolkit]
public class ItemDisplayNormalCombinedUpgradeState : ItemDisplayCombinedUpgradeState
{
    [Authored] int _consideredCostPackIndex;

    protected override Button[] Buttons => Display.NormalUpgradeButtons;

    protected override void OnUpgradeButton()
    {
        var step = NextStep();
        if (step.Price.TryUpgrade(Inventory, out var paid, _consideredCostPackIndex, 1, saveInventory: false)) Complete(step, paid);
    }
}

/// <summary>Describes one step of a combined upgrade, after the inventory has changed.</summary>
public struct CombinedUpgradeArgs
{
    public List<ItemKeyProvider> UpgradedAttributes;
    /// <summary>Empty if the step was paid by watching a rewarded video.</summary>
    public ItemKeyProviderCountPackArray UpgradeCostPack;
    public ItemKeyProvider CombinedUpgradeKey;
    public ItemKeyProvider UpgradeOwnerKey;
    public IActor UpgradingActor;
    /// <summary>The level before the step, unlike <see cref="UpgradedArgs.UpgradedLevel"/>.</summary>
    public int UpgradedLevel;
    public int UpgradeCount;
}
