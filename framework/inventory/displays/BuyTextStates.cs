/*
 * Writes the price of an item and the quantity one purchase gives onto a display's labels. In both
 * states Evaluate looks up the item's representation in the inventory keeper, takes the
 * BuyAbleItemDataset from it and formats the numbers for DS_ItemDisplayBuyAble. The price state
 * also runs Evaluate again after a count change or a purchase of its item.
 */
namespace Norvane;

/// <summary>Shows the price of the display's item, and keeps it up to date.</summary>
public class ItemDisplaySetCostTextsState : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<DS_ItemDisplayBuyAble> _buyAbleDisplayDataSet = new();
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _inventoryKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored] DSGetter<BuyAbleItemDataset> _buyAbleItemData = new();
    [Authored] EventField<ItemPurchaseArgs> _itemBoughtEvent = new() { IsOptional = true };
    /// <summary>If true, shows 1.25K instead of 1250.</summary>
    [Authored] bool _format;
    [Authored] int _formatDigit = 2;
    [Authored] int _consideredCostPackIndex;

    public BuyAbleItemDataset BuyAbleItemData => _buyAbleItemData.Required;

    // The price can depend on the player's stock, which also changes without a purchase.
    protected override bool RegisterCountChange => true;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_itemBoughtEvent.HasEventKey) RegisterToEventField(_itemBoughtEvent, ItemBought);
    }

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        if (itemKey is null) return;
        // The getter keeps the data set it finds here, and BuyAbleItemData reads it on the next
        // line. Without this lookup, the price would not follow a change of item.
        _buyAbleItemData.GetDataSet(_inventoryKeeper.Required[itemKey.Key]);
        var price = BuyAbleItemData.GetBuyCostPack(_consideredCostPackIndex);
        // Costs map to lines by position. With three lines and counts of 1250 and 0, the first
        // line shows 1250, the second is hidden because a 0 is not the whole price, and the third
        // because it has no cost.
        _buyAbleDisplayDataSet.Required.DisplayFields.ShowCosts([.. price.Select(pack => pack.Count)], _format, _formatDigit);
    }

    protected override void OnItemCountChangeClean(int newCount) => Evaluate(_itemKeyDataset.Value);

    void ItemBought(EventArgs args, ItemPurchaseArgs purchase)
    {
        if (purchase.ItemKeyProvider == _itemKeyDataset.Value) Evaluate(purchase.ItemKeyProvider);
    }
}

/// <summary>Shows how many of the display's item one purchase gives.</summary>
[Toolkit]
public class ItemDisplayNormalBuyGivenCountTextState : State_ItemDisplayIconRequesterBase
{
    [Authored, Resolved] DSGetter<DS_ItemDisplayBuyAble> _buyAbleDisplayDataSet = new();
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _repKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored] DSGetter<BuyAbleItemDataset> _buyAbleItemData = new();
    [Authored] int _consideredIndex;
    [Authored] string? _prefix;
    [Authored] string? _suffix;
    [Authored] bool _format;
    [Authored] int _formatDigit = 2;

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        if (itemKey is null) return;
        var given = _buyAbleItemData.GetDataSet(_repKeeper.Required[itemKey.Key])!.GivenCountOf(_consideredIndex);
        // A null prefix or suffix adds nothing to the text.
        _buyAbleDisplayDataSet.Required.GivenItemCountTexts.Write(_prefix + given.FormatNumber(_format, _formatDigit) + _suffix);
    }
}
