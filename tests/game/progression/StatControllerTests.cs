using Engine;
using Norvane;

namespace Blastrix.Tests;

/// <summary>Playing the real game updates the statistics.</summary>
public class StatControllerTests : GameStart
{
    public StatControllerTests()
    {
        Start();
        Play("state Release\nnolevels");
    }

    static DS_PlayerStatsPersistent Totals => GlobalDataSets.GetDataSet<DS_PlayerStatsPersistent>();
    static MapStatPack Quarry => StatsOf("FirstMap");
    static StatPack[] Packs =>
    [
        Quarry,
        GlobalDataSets.GetDataSet<DS_AttemptStatPersistent>().AttemptStat.Values.Single(),
        GlobalDataSets.GetDataSet<DS_TimeIntervalStatPersistent>().ActiveMonthlyStat!,
    ];

    static string Key(string item) => Item(item).MinimizedKey;
    static MapStatPack StatsOf(string map) => GlobalDataSets.GetDataSet<DS_MapStatPersistent>().GetOrAddStat(Item(map));

    [Fact]
    public void A_run_counts_its_bombs_rock_and_chests()
    {
        Play("put 0 -8\nwait 1\ntap Space\nwait 1.5\nbomb DynamiteLauncher\nwait 0.5\ntap Space\nwait 0.5\ncalm");
        var price = Item("DynamiteLauncher").GetDataSet<BuyAbleItemDataset>().GetBuyCostPack(0)[0].Count;
        Assert.All<IBombUsageStat>([Totals, .. Packs], pack =>
        {
            Assert.Equal(2, pack.UsedBombCount);
            Assert.Equal(1, pack.UsedBombDictionary[Key("DynamiteLauncher")]);
            Assert.Equal(price, pack.UsedSpecialBombValue);
        });
        Assert.All(Packs, pack => Assert.Equal(Totals.DeformedTerrain, pack.DeformedTerrain));
        Assert.True(Totals.DeformedTerrain > 0);

        Play("beside WoodenChest\nwait 1\nblast WoodenChest\nwait 3");
        Assert.Equal(1, Quarry.CollectedTerrainSpawnedChestCounts[Key("WoodenBox")]);
    }

    [Fact]
    public void The_deepest_point_is_kept_for_its_own_map_and_survives_a_kill_at_the_base()
    {
        Play("put 0 -30\nwait 0.5\nwreck\nstate Base\nmap Dozidirer 0 -10\nwait 0.5\nwreck\nstate Base");
        Kill();
        Start();
        Until("ApplicationPrepared");
        Assert.InRange(Quarry.MaxDepth, 30, 33);
        Assert.InRange(StatsOf("Dozidirer").MaxDepth, 10, 13);
        Assert.Equal(Quarry.MaxDepth, Totals.MaxDepth);
    }

    /// <summary>The rocket takes the unit along in the middle of a run.</summary>
    [Fact]
    public void A_run_that_ends_with_a_journey_counts_its_depth()
    {
        Play("put 0 -30\nwait 0.5\nmap Dozidirer\nmap FirstMap\nwait 0.5");
        Assert.InRange(Quarry.MaxDepth, 30, 33);
        Assert.Equal((Quarry.MaxDepth, 0), (Totals.MaxDepth, StatsOf("Dozidirer").MaxDepth));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_run_that_ends_with_the_program_counts_its_depth_at_the_next_start(bool isKilled)
    {
        Play("put 0 -30\nwait 20.5");
        Assert.Equal(0, Totals.MaxDepth);
        if (isKilled) Kill();
        else Quit();
        Start();
        Until("ApplicationPrepared");
        Assert.InRange(Quarry.MaxDepth, 30, 33);
        Assert.Equal(Quarry.MaxDepth, Totals.MaxDepth);
    }

    [Fact]
    public void Kills_and_buried_gears_count_for_their_missions()
    {
        Play("power 600\ntimeout 40");
        foreach (var (enemy, mission) in new[] { ("Skeleton", "DefeatSkeletons"), ("Spider", "DefeatSpiders"), ("Crab", "DefeatCrabs") })
        {
            Play($"put 0 0.4\nrepair\nenemy {enemy} 3\nwait 0.5");
            Play("fight\nwait 1");
            Assert.Equal((mission, 1f), (mission, ProgressOf(mission)));
        }
        Play("beside UpgradeGear 0.5\nwait 3");
        Assert.Equal(1, ProgressOf("FindGears"));

        static float ProgressOf(string mission) => Item(mission).GetDataSet<DS_MissionItem>().Mission!.GetCurrentProgress();
    }

    [Fact]
    public void Earnings_grow_with_gains_only_and_never_overflow()
    {
        Play("own Coin 0");
        var before = Totals.TotalEarnedCurrency.GetValueOrDefault(Key("Coin"));
        Play("give Coin 150\nown Coin 120\ngive Coin 5");
        Assert.Equal(before + 155, Totals.TotalEarnedCurrency[Key("Coin")]);
        Assert.Equal(before + 155, Quarry.MapAnyCollectedItems[Key("Coin")]);
        Play("own Coin 0\ngive Coin 2000000000\nown Coin 0\ngive Coin 2000000000");
        Assert.Equal(int.MaxValue, Totals.TotalEarnedCurrency[Key("Coin")]);
    }

    [Fact]
    public void An_upgrade_counts_only_the_bombs_that_it_adds()
    {
        var before = Quarry.MapAnyCollectedItems[Key("DefaultBomb")];
        Play("give CountUpgrade 2");
        Assert.Equal(before + 16, Quarry.MapAnyCollectedItems[Key("DefaultBomb")]);
    }
}
