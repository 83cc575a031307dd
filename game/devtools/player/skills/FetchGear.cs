/*
 * Gives Errand the places of gears to fetch while one is lacking; Errand picks the place and
 * limits the attempts, and Approach takes one step towards it.
 */
namespace Blastrix;

/// <summary>If the next Power level requires a gear, returns for one that it has passed, as the unit panel suggests.</summary>
sealed class FetchGear : Errand
{
    static ItemKeyProvider Gear => DS_BlastrixCurrencyProvider.UpgradeGearKey;

    static bool IsLacking => BRIXPlayerHelper_Upgrade.PowerKey is var power && PlayerStatus.UpgradePrice(power) is null
        && !power.Upgrades()!.IsMaxLevel(BRIXPlayerHelper_Upgrade.DefaultInventory)
        && GlobalDataSets.GetDataSet<IInventory>("CollectedItems").GetItemCount(Gear.Key) == 0;

    /// <summary>
    /// Cell centres keep a goal equal between calls, so Errand recognises its attempt. The lowest
    /// comes first: -70 before -40.
    /// </summary>
    protected override IEnumerable<Vector2> Goals => !IsLacking ? [] :
        from find in Objects.FindAll<UniqueTerrainSpawned_SelfGivenBase>()
        where find is { IsRunning: true, Container.IsActive: true, GivenItems: [var given] } && given.ItemKey == Gear
        let place = MineMemory.CenterOf(MineMemory.CellOf(find.transform.Position.XY()))
        orderby place.Y
        select place;

    protected override async Task<bool> Approach(Vector2 goal)
    {
        var (routes, cell) = (new Routes(Player.Mine, stopsInFalls: false), MineMemory.CellOf(goal));
        // False makes Errand charge the full 90 seconds, which drops this goal for the rest of the
        // run.
        if (!routes.Explore().Any(way => way.Cell == cell)) return false;
        await Player.Legs.Follow(routes.PathTo(cell), findReach: Legs.BlastReach);
        return true;
    }
}
