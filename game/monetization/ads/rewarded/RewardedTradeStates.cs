/*
 * Connects the rewarded-ad buttons of an item display to three rewards: more of the item, an
 * upgrade, or a combined upgrade. Each click handler copies what the reward needs into locals and
 * passes TryShowRewarded a callback, which does nothing unless the ad was rewarded. The callback
 * changes the inventory first and only then reports the result. The two upgrade states merely
 * replace the buttons and the click handler of their base classes.
 */
namespace Blastrix;

// An ad can end after the state that requested it, so each of these states stores the reward when the button is clicked.

/// <summary>Gives several of the display's item for a rewarded ad.</summary>
[Toolkit]
public class ItemDisplayRVBuyState : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _inventoryKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_ItemDisplayBuyAble> _buyAbleDisplayDataSet = new();
    [Authored] DSGetter<BuyAbleItemDataset> _buyAbleItemData = new();
    [Authored] EventField<ItemPurchaseArgs> _itemBoughtEvent = new();
    [Authored] bool _deactivateButtonIfNoGiven;
    [Authored] bool _setGivenCountTexts;
    [Authored] string? _prefix;
    [Authored] string? _suffix;

    DS_ItemDisplayBuyAble Display => _buyAbleDisplayDataSet.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        // UntilExit takes what Listen returns, so clicks are only heard while the state is
        // entered, and entering again does not stack handlers.
        UntilExit(TradeButtons.Listen(this, Display.RVBuyButtons, OnBuyButton));
    }

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        if (itemKey is null) return;
        var multiplier = _buyAbleItemData.GetDataSet(_inventoryKeeper.Required[itemKey.Key])!.SpecialBuyCountMultiplier;
        // Shows the bare multiplier between prefix and suffix; either of them may be null and then
        // adds nothing.
        if (_setGivenCountTexts) Display.SpecialBuyTexts.Write(_prefix + multiplier + _suffix);
        if (_deactivateButtonIfNoGiven) Display.RVBuyButtons.SetActive(multiplier != 0);
    }

    void OnBuyButton(Button clickedButton)
    {
        var (item, buyable, placement) = (_itemKeyDataset.Value, _buyAbleItemData.Required, Display.Placement);
        EnRewardedVideoProvider.TryShowRewarded(placement, isRewarded =>
        {
            if (!isRewarded) return;
            buyable.SpecialBuy(DefaultPlayerInventory.Data, item);
            // Saved before the event is raised, so a listener that throws can not cost the player
            // the reward.
            DefaultPlayerInventory.SaveData();
            // The event reports the total: 5 per purchase with a multiplier of 3 is announced as
            // 15.
            var given = buyable.AdditionCountOnBuy * buyable.SpecialBuyCountMultiplier;
            _itemBoughtEvent.Raise(Actor, new(placement, item, Actor, given, clickedButton, isSpecialBuy: true));
        });
    }
}

/// <summary>Upgrades the display's item for a rewarded ad.</summary>
[Toolkit]
public class ItemDisplayRVUpgradeState : ItemDisplayUpgradeState
{
    protected override Button[] Buttons => Display.RVUpgradeButtons;

    protected override void OnUpgradeButton(Button clickedButton)
    {
        var (item, upgrades, count) = (_itemKeyDataset.Value, Upgrades, UpgradeCount);
        EnRewardedVideoProvider.TryShowRewarded(Display.Placement, isRewarded =>
        {
            if (!isRewarded) return;
            // The result of AddItem is announced as the level, so it has to be taken before
            // Announce.
            var level = Inventory.AddItem(upgrades.UpgradeKey, count, saveImmediately: true);
            Announce(new(item, Actor, level, count, clickedButton, isSpecialUpgrade: true));
        });
    }
}

/// <summary>Raises a combined upgrade for a rewarded ad.</summary>
[Toolkit]
public class ItemDisplayRVCombinedUpgradeState : ItemDisplayCombinedUpgradeState
{
    protected override Button[] Buttons => Display.RVUpgradeButtons;

    protected override void OnUpgradeButton()
    {
        var step = NextStep();
        EnRewardedVideoProvider.TryShowRewarded(Display.Placement, isRewarded =>
        {
            if (!isRewarded) return;
            // Adds the step's item without saving, so the change is only stored by a later save.
            Inventory.AddItem(step.Item, 1, saveImmediately: false);
            Complete(step, []);
        });
    }
}
