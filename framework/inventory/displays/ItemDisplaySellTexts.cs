namespace Norvane;

/// <summary>Shows what the display's item brings when it is sold: one piece, or all that there are.</summary>
public class ItemDisplaySetSellTextsState : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _inventoryKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_ItemDisplaySellAble> _sellableDisplayDataset = new();
    [Authored] DSGetter<SellAbleItemDataset> _sellableDataset = new();
    [Authored] DSGetter<IInventory> _containedInventory = DSGetter<IInventory>.SingleGlobal();
    [Authored] string? _prefix;
    [Authored] string? _suffix;
    [Authored] bool _calculateTotalSellCount;
    /// <summary>1.25K in place of 1250.</summary>
    [Authored] bool _format;
    [Authored] int _formatDigit = 2;

    protected override void OnGetData()
    {
        base.OnGetData();
        if (_calculateTotalSellCount) _containedInventory.GetDataSet(Actor);
    }

    /// <summary>How many times its price the item brings here.</summary>
    protected virtual float GetDisplayMultiplier(ItemKeyProvider itemKey) => 1;

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        if (itemKey is null) return;
        var sellable = _sellableDataset.GetDataSet(_inventoryKeeper.Required[itemKey.Key])!;
        var pieces = _calculateTotalSellCount ? _containedInventory.Required.GetItemCount(itemKey) : 1;
        var fields = _sellableDisplayDataset.Required.DisplayFields;
        for (var i = 0; i < fields.Length; i++)
        {
            int? price = i < sellable.GivenItems.Length ? sellable.GetPrice(pieces, GetDisplayMultiplier(itemKey), i) : null;
            fields[i].ShowText(price is { } shown ? _prefix + shown.FormatNumber(_format, _formatDigit) + _suffix : null);
        }
    }
}
