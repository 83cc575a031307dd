namespace Blastrix;

/// <summary>The player's upgrade levels for the unit and the bombs, and the costs of the next ones.</summary>
public class BRIXPlayerHelper_Upgrade : NonPersistentSingleton<BRIXPlayerHelper_Upgrade>
{
    /// <summary>The result for the minimum of an empty list.</summary>
    const int Beyond = 999999;

    [Authored] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();
    [Authored] ItemRepresentationList _bombList;
    static List<ItemKeyProvider>? _allUpgradableAttributes, _upgradableBombs;
    static DS_BlastrixAttributes? _blastrixAttributes;

    static BRIXPlayerHelper_Upgrade() =>
        Statics.OnReset(() => (_allUpgradableAttributes, _upgradableBombs, _blastrixAttributes) = (null, null, null));

    public static DS_BlastrixAttributes BlastrixAttributes => _blastrixAttributes ??= DS_BlastrixAttributes.GlobalSingle;
    public static IInventory DefaultInventory => instance!._inventory.Required;

    public static ItemKeyProvider PowerKey => BlastrixAttributes.GetAttribute(BlastrixAttributeType.Power)!;
    public static ItemKeyProvider CountKey => BlastrixAttributes.GetAttribute(BlastrixAttributeType.CountMultiplier)!;
    public static ItemKeyProvider CargoKey => BlastrixAttributes.GetAttribute(BlastrixAttributeType.Cargo)!;
    public static ItemKeyProvider HealthKey => BlastrixAttributes.GetAttribute(BlastrixAttributeType.HealthPoint)!;
    public static ItemKeyProvider SpeedKey => BlastrixAttributes.GetAttribute(BlastrixAttributeType.MoveSpeed)!;
    public static ItemKeyProvider EarningKey => BlastrixAttributes.GetAttribute(BlastrixAttributeType.Earning)!;

    /// <summary>The attributes that count for the player's progress.</summary>
    public static List<ItemKeyProvider> AllUpgradableAttributes => _allUpgradableAttributes ??= [PowerKey, CountKey, CargoKey];

    public static List<ItemKeyProvider> UpgradableBombs
    {
        get
        {
            if (_upgradableBombs is not null) return _upgradableBombs;
            _upgradableBombs = [];
            var list = instance!._bombList;
            foreach (var (key, context) in list.DSContextDictionary)
                if (context.TryGetDataSet<UpgradeAbleItemDataset>(out _)) _upgradableBombs.Add(list.KeyDictionary[key]);
            return _upgradableBombs;
        }
    }

    public static int MaxLevelOfAllAttributeUpgrades => AllUpgradableAttributes.Select(DefaultInventory.GetItemCount).Append(0).Max();
    public static int MinLevelOfAllAttributeUpgrades => AllUpgradableAttributes.Select(DefaultInventory.GetItemCount).Append(Beyond).Min();
    public static int MinCoinCostOfAllAttributeUpgrades => NextCosts.Append(Beyond).Min();
    public static int MaxCoinCostOfAllAttributeUpgrades => NextCosts.Append(0).Max();

    public static int MaxLevelOfBombUpgrades => UpgradableBombs.Select(LevelOf).Append(0).Max();
    public static int MinLevelOfBombUpgrades => UpgradableBombs.Select(LevelOf).Append(Beyond).Min();
    public static int TotalLevelOfBombUpgrades => UpgradableBombs.Sum(LevelOf);

    /// <summary>Rounded down. Bombs without upgrades do not count.</summary>
    public static int AverageLevelOfUnlockedBombUpgrades
    {
        get
        {
            int[] levels =
                [.. UpgradableBombs.Where(bomb => bomb.GetDataSet<DS_LockedItem>().IsUnlocked).Select(LevelOf).Where(level => level > 0)];
            return levels.Length == 0 ? 0 : levels.Sum() / levels.Length;
        }
    }

    /// <summary>Returns the cost of the attribute's next level by item; null if it cannot be upgraded.</summary>
    public static Dictionary<ItemKeyProvider, int>? GetUpgradeCost(BlastrixAttributeType attributeType)
    {
        if (UpgradeOf(attributeType) is not { } upgrade) return null;
        var level = upgrade.GetUpgradeLevel(DefaultInventory);
        var costs = new Dictionary<ItemKeyProvider, int>();
        foreach (var pack in upgrade.SingleUpgradeCostPackArray) costs[pack.RequiredItemKey] = pack.UpgradeCost(level, 1);
        return costs;
    }

    public static int GetUpgradeLevel(BlastrixAttributeType attributeType) =>
        UpgradeOf(attributeType)?.GetUpgradeLevel(DefaultInventory) ?? 0;

    protected override void OnInitialize() => _inventory.GetDataSet(null);

    static IEnumerable<int> NextCosts
    {
        get
        {
            foreach (var attribute in AllUpgradableAttributes)
                if (attribute.TryGetDataSet<UpgradeAbleItemDataset>(out var upgrade)
                    && upgrade.SingleUpgradeCostPackArray is [var first, ..])
                    yield return first.UpgradeCost(upgrade.GetUpgradeLevel(DefaultInventory), 1);
        }
    }

    static int LevelOf(ItemKeyProvider bomb) => bomb.GetDataSet<UpgradeAbleItemDataset>().GetUpgradeLevel(DefaultInventory);

    static UpgradeAbleItemDataset? UpgradeOf(BlastrixAttributeType attributeType) =>
        BlastrixAttributes.GetAttribute(attributeType) is { } item && item.TryGetDataSet<UpgradeAbleItemDataset>(out var upgrade)
            ? upgrade : null;
}
