namespace Norvane;

/// <summary>
/// The total price of one trade, with each item listed once. So several packs with the same item cannot count the same coins twice, and the
/// affordable amount is exactly what is paid.
/// </summary>
readonly struct Bill()
{
    readonly List<(ItemKeyProvider Item, long Amount)> _lines = [];

    public void Add(ItemKeyProvider item, long amount)
    {
        for (var i = 0; i < _lines.Count; i++)
        {
            if (_lines[i].Item.Key != item.Key) continue;
            _lines[i] = (item, _lines[i].Amount + amount);
            return;
        }
        _lines.Add((item, amount));
    }

    public bool IsCoveredBy(IInventory inventory)
    {
        foreach (var (item, amount) in _lines)
            if (inventory.GetItemCount(item.Key) < amount) return false;
        return true;
    }

    public void TakeFrom(IInventory inventory)
    {
        foreach (var (item, amount) in _lines)
            if (amount != 0) inventory.RemoveItem(item.Key, amount.ToInt(), false);
    }
}
