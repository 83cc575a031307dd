/*
 * Turns pieces of an item into the items listed in GivenItems. The selling methods all lead to
 * Sell, which checks the stock, adds the proceeds to one inventory and removes the pieces from the
 * other; both may be the same object. Only TrySell can save, and only on request, so after the
 * other methods the caller has to save.
 */
namespace Norvane;

/// <summary>The proceeds of selling an item.</summary>
public class SellAbleItemDataset : DataSet, IInitializedNorvaneObject<string>
{
    /// <summary>For one piece.</summary>
    public ItemKeyProviderCountPack[] GivenItems = [];
    /// <summary>The factor for a special sale.</summary>
    public int SpecialSellCount = 3;

    public bool IsInitialized { get; set; }

    /// <summary>
    /// Passes the item's key on to calculated counts. Packs with a fixed count, and providers that
    /// take no key, are skipped.
    /// </summary>
    public void Initialize(string initializeParameter)
    {
        IsInitialized = true;
        foreach (var pack in GivenItems)
            if (pack.UseCountProvider) (pack.ItemCountProvider as IInitializedNorvaneObject<string>)?.Initialize(initializeParameter);
    }

    /// <summary>Returns how much of one of the given items the player gets for a number of pieces.</summary>
    public int GetPrice(int sellCount, float givenItemMultiplier, int givenItem = 0) =>
        Payout(GivenItems[givenItem], sellCount, givenItemMultiplier, 1);

    /// <summary>Sells a number of pieces if there are enough. Also adds the proceeds to the given list.</summary>
    public bool TrySell(IInventory itemContainedInventory, IInventory rewardsGivenInventory, ItemKeyProvider selfKey, int sellCount,
        float givenItemMultiplier, ItemKeyProviderCountPackArray? givenItems, bool saveInventory)
    {
        if (!Sell(itemContainedInventory, rewardsGivenInventory, selfKey, sellCount, givenItemMultiplier, 1, givenItems)) return false;
        if (!saveInventory) return true;
        // If one inventory plays both roles, it is saved only once.
        if (!ReferenceEquals(itemContainedInventory, rewardsGivenInventory)) itemContainedInventory.SaveData(null);
        rewardsGivenInventory.SaveData(null);
        return true;
    }

    public bool TrySellAll(IInventory itemContainedInventory, IInventory rewardsGivenInventory, ItemKeyProvider selfKey, out int sellCount,
        float givenItemMultiplier, ItemKeyProviderCountPackArray? givenItems)
    {
        // Set even when nothing is sold; with an empty stock it is 0 and the method returns false.
        sellCount = itemContainedInventory.GetItemCount(selfKey.Key);
        return sellCount >= 1
            && TrySell(itemContainedInventory, rewardsGivenInventory, selfKey, sellCount, givenItemMultiplier, givenItems, false);
    }

    public bool TrySpecialSell(IInventory itemContainedInventory, IInventory rewardsGivenInventory, ItemKeyProvider selfKey, int sellCount,
        float givenItemMultiplier, ItemKeyProviderCountPackArray? givenItems) =>
        Sell(itemContainedInventory, rewardsGivenInventory, selfKey, sellCount, givenItemMultiplier, SpecialSellCount, givenItems);

    public bool TrySellAllSpecial(IInventory itemContainedInventory, IInventory rewardsGivenInventory, ItemKeyProvider selfKey,
        out int sellCount, float givenItemMultiplier, ItemKeyProviderCountPackArray? givenItems)
    {
        sellCount = itemContainedInventory.GetItemCount(selfKey.Key);
        return sellCount >= 1
            && TrySpecialSell(itemContainedInventory, rewardsGivenInventory, selfKey, sellCount, givenItemMultiplier, givenItems);
    }

    bool Sell(IInventory from, IInventory to, ItemKeyProvider selfKey, int count, float multiplier, int times,
        ItemKeyProviderCountPackArray? given)
    {
        // Checked before anything changes, so a refused sale leaves both inventories and the list
        // untouched.
        if (from.GetItemCount(selfKey.Key) < count) return false;
        foreach (var pack in GivenItems)
        {
            // Calculated once per pack, so the inventory and the list get the same amount even if
            // the count is random.
            var payout = Payout(pack, count, multiplier, times);
            to.AddItem(pack.ItemKey.Key, payout, false);
            given?.AddUnique(pack.ItemKey, payout);
        }
        // Removed after the payouts, so that a count that depends on the held pieces is calculated
        // from the stock before the sale.
        from.RemoveItem(selfKey.Key, count, false);
        return true;
    }

    /// <summary>
    /// Multiplies as long, so that large counts do not overflow int, and rounds only once at the
    /// end. For 3 pieces at 5 each, multiplier 1.25 and factor 3, the result is 56.25, so 56;
    /// rounding each piece first would give 54.
    /// </summary>
    static int Payout(ItemKeyProviderCountPack pack, int count, float multiplier, int times) =>
        ((float)((long)count * pack.Count) * multiplier * times).RoundToInt();
}
