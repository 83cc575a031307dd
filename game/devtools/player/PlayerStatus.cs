/*
 * Answers questions about the live game state for the scripted player, reading through to the
 * unit, its attributes, the inventory and the active map. Nothing is cached, so two reads on
 * either side of a wait can differ. Check HasUnit, IsInRun or IsAtBase first, because many of the
 * other members assume that a unit exists and suppress null checks. The depth limits combine the
 * active map with the default bomb's resistance, which in turn depends on the current Power.
 */
namespace Blastrix;

/// <summary>The information that the HUD and the base give the scripted player.</summary>
public static class PlayerStatus
{
    public static bool HasUnit => BRIXPlayerHelper_Blastrix.BlastrixActor.IsAlive();
    /// <summary>
    /// HasUnit comes first, so the game state only counts while the unit is alive; Legs tests this
    /// again after its waits.
    /// </summary>
    public static bool IsInRun => HasUnit && BrixGameStateProvider.GameState == BlastrixGameState.Release;
    public static bool IsAtBase => HasUnit && BrixGameStateProvider.GameState == BlastrixGameState.Base;

    public static DS_Blastrix Unit => BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;
    public static Vector2 Position => BRIXPlayerHelper_Blastrix.MovementTransform.Position.XY();
    public static float Depth => BRIXPlayerHelper_Blastrix.Depth;
    /// <summary>The depth below which the default bomb is too weak.</summary>
    public static float TooWeakDepth => Map.GetDepthAtRadiusThreshold(Resistance, DS_PlayerLogic.LeastRadiusShare, false);

    public static int Coins => DS_BlastrixCurrencyProvider.CoinKey.GetCountInDefaultInventory();
    public static int Tickets => DS_BlastrixCurrencyProvider.Ticket_RewardedVideoKey.GetCountInDefaultInventory();
    public static int Level => Experience.PlayerLevel;
    public static DS_PlayerExpGlobalPersistent Experience => GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();
    public static float Power => Attributes.PowerAttribute!.Current;

    public static int DefaultBombsLeft => Unit.DefaultBomb!.GetCountInDefaultInventory();
    public static bool IsOutOfEnergy => Attributes.FuelAttribute!.Current <= 0;
    /// <summary>
    /// The cargo attribute counts free space, not load, so zero means full.
    /// </summary>
    public static bool IsCargoFull => Attributes.ResourceCargoAttribute!.Current <= 0;
    public static int FreeCargo => (int)Attributes.ResourceCargoAttribute!.Current;
    /// <summary>
    /// Load is the maximum minus the free space: with a maximum of 30 and 12 free, it is 18.
    /// </summary>
    public static int PiecesCarried => (int)(Attributes.ResourceCargoAttribute!.CurrentMax - Attributes.ResourceCargoAttribute.Current);

    public static float HealthShare =>
        BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<INumericAttribute>() is var health ? health.Current / health.CurrentMax : 0;
    /// <summary>
    /// Outside a run only the position is given, and the values after it are not evaluated.
    /// </summary>
    public static string Brief =>
        $"{Position:0.0}" + (IsInRun ? $" health {HealthShare:P0} bombs {DefaultBombsLeft} ore {PiecesCarried} {Armament}" : "");
    static string Armament =>
        string.Join(" ", Unit.ExplosionBlockers.Select(actor => $"blocked by {actor.name}").Prepend(Unit.SelectedBombKey?.name));

    /// <summary>
    /// The filter runs on each enumeration, so a bomb unlocked in between is included the next
    /// time.
    /// </summary>
    public static IEnumerable<ItemKeyProvider> UnlockedSpecialBombs =>
        DS_PlayerLogic.GlobalSingle.ArmoryItems.KeyDictionary.Values.Where(bomb => bomb.GetDataSet<DS_LockedItem>().IsUnlocked);

    static DS_MapItem Map => DS_MapLoad.GlobalSingle.ActiveMapItem!;
    static float Resistance => Unit.DefaultBomb!.GetDataSet<DS_BombItem>().GetBombProperties(Power).PressureResistance;
    static IBlastrixAttributeProvider Attributes => BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IBlastrixAttributeProvider>();

    /// <summary>
    /// An unknown ability name gives false, and the unit's ability service is asked only once the
    /// ability is unlocked.
    /// </summary>
    public static bool CanUse(string ability) => Assets.Find<ItemKeyProvider>(ability) is { } key
        && key.GetDataSet<DS_LockedItem>().IsUnlocked
        && BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IAbilityUserService>().CanUseAbility(key);

    /// <summary>The share of its radius that the default bomb has at a depth.</summary>
    public static float BlastShareAt(float depth) => Map.GetRadiusMultiplierAtDepth(depth, Resistance, false);

    /// <summary>The price of the item's next level in coins; null at the top level, or while gears or cards are missing.</summary>
    public static int? UpgradePrice(ItemKeyProvider item)
    {
        var inventory = BRIXPlayerHelper_Upgrade.DefaultInventory;
        if (item.Upgrades() is not { } upgrades || upgrades.IsMaxLevel(inventory)) return null;
        var (level, costs) = (upgrades.GetUpgradeLevel(inventory), upgrades.GetUpgradeCostPacksOfGivenAlternative(0));
        // Only the costs after the first must be affordable here. The first is returned even if
        // the player has too few coins, so the caller must compare it with Coins.
        return costs.Skip(1).All(cost => cost.IsAffordable(inventory, level, 1)) ? costs[0].UpgradeCost(level, 1) : null;
    }
}
