/*
 * Fills the lines of a display with what selling its item yields. Evaluate finds the item's
 * SellAbleItemDataset, chooses one piece or the owned count, and asks for a price per line. The
 * inventory is fetched in OnGetData if totals are wanted, and is not read otherwise.
 */
namespace Norvane;

/// <summary>Shows the selling price of the display's item: for one piece, or for all of them.</summary>
public class ItemDisplaySetSellTextsState : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _inventoryKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_ItemDisplaySellAble> _sellableDisplayDataset = new();
    [Authored] DSGetter<SellAbleItemDataset> _sellableDataset = new();
    [Authored] DSGetter<IInventory> _containedInventory = DSGetter<IInventory>.SingleGlobal();
    [Authored] string? _prefix;
    [Authored] string? _suffix;
    [Authored] bool _calculateTotalSellCount;
    /// <summary>If true, shows 1.25K instead of 1250.</summary>
    [Authored] bool _format;
    [Authored] int _formatDigit = 2;

    protected override void OnGetData()
    {
        base.OnGetData();
        if (_calculateTotalSellCount) _containedInventory.GetDataSet(Actor);
    }

    /// <summary>Override it to apply a factor to the price.</summary>
    protected virtual float GetDisplayMultiplier(ItemKeyProvider itemKey) => 1;

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        if (itemKey is null) return;
        var sellable = _sellableDataset.GetDataSet(_inventoryKeeper.Required[itemKey.Key])!;
        var pieces = _calculateTotalSellCount ? _containedInventory.Required.GetItemCount(itemKey) : 1;
        var fields = _sellableDisplayDataset.Required.DisplayFields;
        for (var i = 0; i < fields.Length; i++)
        {
            // Lines beyond the given items get null: with three lines and two given items, the
            // third is hidden. A price of 0 is still shown.
            int? price = i < sellable.GivenItems.Length ? sellable.GetPrice(pieces, GetDisplayMultiplier(itemKey), i) : null;
            // Prefix and suffix are joined only to an existing price, because a concatenation is
            // never null and ShowText hides a line only on null.
            fields[i].ShowText(price is { } shown ? _prefix + shown.FormatNumber(_format, _formatDigit) + _suffix : null);
        }
    }
}
