/*
 * Runs the purchase buttons of a display. OnEnter picks the buttons, shows them and registers
 * their removal for the exit. A click reaches OnBuyButton, which tries the purchase on the item's
 * BuyAbleItemDataset and then raises the bought or the not-affordable event with the price and the
 * clicked button.
 */
namespace Norvane;

/// <summary>Shows the display's buy buttons while it runs, and buys the item when one is pressed.</summary>
public class ItemDisplayNormalBuyState : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<DS_ItemDisplayBuyAble> _buyAbleDisplayDataSet = new();
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _repKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored, Resolved] DSGetter<IInventory> _requiredItemsContainedInventory = DSGetter<IInventory>.SingleGlobal();
    [Authored, Resolved] DSGetter<IInventory> _givenItemAddedInventory = DSGetter<IInventory>.SingleGlobal();
    [Authored] DSGetter<BuyAbleItemDataset> _buyAbleItemData = new();
    [Authored] EventField<ItemPurchaseArgs> _itemBoughtEvent = new();
    [Authored] EventField<ItemPurchaseArgs> _itemNotAffordableEvent = new() { IsOptional = true };
    /// <summary>
    /// If true, every button pays with the first affordable alternative. Otherwise only the configured alternative and its button are used.
    /// </summary>
    [Authored] bool _considerAnyAlternatives = true;
    [Authored] int _consideredCostPackIndex;

    protected override void OnEnter()
    {
        base.OnEnter();
        var buttons = _buyAbleDisplayDataSet.Required.NormalBuyButtons;
        if (!_considerAnyAlternatives)
        {
            // Index 2 with two buttons ends here: the error is logged, and no button is shown or
            // listened to by this state.
            if (_consideredCostPackIndex >= buttons.Length)
            {
                Log.Error($"No button available for index {_consideredCostPackIndex} in {buttons.Length} buttons.", this);
                return;
            }
            buttons = [buttons[_consideredCostPackIndex]];
        }
        buttons.SetActive(true);
        UntilExit(() => buttons.SetActive(false));
        UntilExit(TradeButtons.Listen(this, buttons, OnBuyButton));
    }

    // Paying can exit this state, so read everything first.
    void OnBuyButton(Button clickedButton)
    {
        var item = _itemKeyDataset.Value;
        var buyable = _buyAbleItemData.GetDataSet(_repKeeper.Required[item.Key])!;
        var (receiver, payer) = (_givenItemAddedInventory.Required, _requiredItemsContainedInventory.Required);
        var alternative = _consideredCostPackIndex;
        // When any alternative may pay, TryBuy overwrites the index with the one it reports;
        // otherwise the configured index stays. Both calls save the inventory.
        var isBought = _considerAnyAlternatives
            ? buyable.TryBuy(receiver, payer, item, out alternative, saveInventory: true)
            : buyable.TryBuy(receiver, payer, item, alternative, saveInventory: true);

        var outcome = isBought ? _itemBoughtEvent : _itemNotAffordableEvent;
        // A failed purchase is announced only if its optional event has a key, whereas a
        // successful one always goes on to Raise.
        if (!isBought && !outcome.HasEventKey) return;
        // A negative index becomes 0, so the event then carries the first price; an index of 2
        // stays 2.
        var price = buyable.GetBuyCostPack(Math.Max(alternative, 0));
        outcome.Raise(Actor,
            new(_buyAbleDisplayDataSet.Required.Placement, item, Actor, buyable.AdditionCountOnBuy, false, price, clickedButton));
    }
}
