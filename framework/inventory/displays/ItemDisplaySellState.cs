namespace Norvane;

/// <summary>Sells one piece of the display's item on each click of a sell button.</summary>
[Toolkit]
public class ItemDisplaySellState : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<DS_ItemDisplaySellAble> _sellAbleDisplayDataSet = new();
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _inventoryKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored] DSGetter<SellAbleItemDataset> _sellAbleItemData = new();
    [Authored, Resolved] DSGetter<IInventory> _itemContainedInventory = DSGetter<IInventory>.SingleGlobal();
    [Authored, Resolved] DSGetter<IInventory> _rewardsGivenInventory = DSGetter<IInventory>.SingleGlobal();
    [Authored] EventField<ItemSoldArgs> _itemSold = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var button in _sellAbleDisplayDataSet.Required.SellButtons)
        {
            button.Clicked += OnSellButton;
            UntilExit(() => button.Clicked -= OnSellButton);
        }
    }

    void OnSellButton()
    {
        if (IsEmpty) return;
        var item = _itemKeyDataset.Value;
        var (seller, receiver) = (_itemContainedInventory.Required, _rewardsGivenInventory.Required);
        if (seller.GetItemCount(item) < 1) return;
        var payout = new ItemKeyProviderCountPackArray();
        // Save both inventories now. A later save of only one of them would store half of the sale.
        _sellAbleItemData.GetDataSet(_inventoryKeeper.Required[item.Key])!
            .TrySell(seller, receiver, item, 1, 1, payout, saveInventory: seller != receiver);
        _itemSold.Raise(Actor, new(_sellAbleDisplayDataSet.Required.Placement, item, Actor, 1, false, payout));
    }
}
