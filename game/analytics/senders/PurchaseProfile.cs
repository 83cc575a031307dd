/*
 * Takes a snapshot of the player's purchases: counts come from the default inventory, club flags
 * from the subscriptions that are active at the time of the call.
 */
namespace Blastrix;

/// <summary>What the player has bought in the store so far.</summary>
readonly record struct PurchaseProfile(int Consumables, int NonConsumables, bool IsVIP, bool IsElite)
{
    public static PurchaseProfile Read()
    {
        var (products, control) = (GlobalDataSets.GetDataSet<DS_IAP>(), GlobalServices.GetService<IAPControlService>());
        string[] clubs =
            [.. products.SubcriptionItemsList.KeyDictionary.Values.Where(club => control.IsSubscriptionActive(club.Key))
                .Select(club => club.MinimizedKey)];
        var isVIP = Array.Exists(clubs, club => club.Contains("VIP"));
        // A key with both words counts as VIP only, but two active clubs can still set both flags.
        return new(CountOf(products.ConsumableItemsList), CountOf(products.NonConsumableItemsList), isVIP,
            Array.Exists(clubs, club => club.Contains("Elite") && !club.Contains("VIP")));
    }

    static int CountOf(ItemRepresentationList products) =>
        products.KeyDictionary.Values.Sum(product => product.GetCountInDefaultInventory());
}
