namespace Norvane;

/// <summary>
/// What one trade takes, each item once with its whole amount: so packs that name the same item can't each count the same
/// coins, and what was found affordable is what is paid.
/// </summary>
readonly struct Bill()
{
    readonly List<(ItemKeyProvider Item, long Amount)> lines = [];

    public void Add(ItemKeyProvider item, long amount)
    {
        for (var i = 0; i < lines.Count; i++)
        {
            if (lines[i].Item.Key != item.Key) continue;
            lines[i] = (item, lines[i].Amount + amount);
            return;
        }
        lines.Add((item, amount));
    }

    public bool IsCoveredBy(IInventory inventory)
    {
        foreach (var (item, amount) in lines)
            if (inventory.GetItemCount(item.Key) < amount) return false;
        return true;
    }

    public void TakeFrom(IInventory inventory)
    {
        foreach (var (item, amount) in lines)
            if (amount != 0) inventory.RemoveItem(item.Key, amount.ToInt(), false);
    }
}
