namespace Blastrix;

public static class EquipmentExtensions
{
    /// <summary>Returns the locks of the items that are still locked.</summary>
    public static IEnumerable<ItemLock> ClosedLocks(this IEnumerable<ItemKeyProvider> items) =>
        items.Select(item => item.GetDataSet<DS_LockedItem>()).Where(locked => !locked.IsUnlocked).Select(locked => locked.Lock!);

    /// <summary>The coin cost of a bomb's upgrades, which is the first of its two packs.</summary>
    public static UpgradeCostPack CoinCost(this UpgradeAbleItemDataset bomb) => bomb.GetUpgradeCostPacksOfGivenAlternative(0)[0];

    /// <summary>The card cost of a bomb's upgrades, which is the second of its two packs.</summary>
    public static UpgradeCostPack CardCost(this UpgradeAbleItemDataset bomb) => bomb.GetUpgradeCostPacksOfGivenAlternative(0)[1];

    /// <summary>Null if the item cannot be upgraded.</summary>
    public static UpgradeAbleItemDataset? Upgrades(this ItemKeyProvider item) =>
        item.TryGetDataSet<UpgradeAbleItemDataset>(out var upgrades) ? upgrades : null;
}
