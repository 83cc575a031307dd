/*
 * Checks the holiday tree: when its season runs, what a deposit takes and pays, and whether
 * ornaments turn up in the mine. The deposit tests start the game at a chosen time, go to the tree
 * and push Look, which hands over owned ornaments and raises the day's progress. A red ornament
 * adds 0.05 and a gold one 0.1, up to 0.9; the star fills the rest.
 */
using Engine;

namespace Blastrix.Tests;

public class HolidayTreeTests : GameStart
{
    static readonly DateTime Evening = new(2026, 12, 20, 20, 0, 0, DateTimeKind.Utc);

    static DS_XmasEventGlobalPersistent Tree => GlobalDataSets.GetDataSet<DS_XmasEventGlobalPersistent>();

    /// <summary>
    /// The commands run before the unit goes home, so what they give is owned when it reaches the
    /// tree.
    /// </summary>
    void GoToTree(DateTime now, string commands = "")
    {
        Start(now);
        Play($"state Release\nnofinds\nnolevels\n{commands}push GoHome\nstate Base\nwait 2");
    }

    [Theory]
    [InlineData("2026-11-30T23:59:00Z", false)]
    [InlineData("2026-12-01T00:01:00Z", true)]
    [InlineData("2027-01-06T23:00:00Z", true)]
    [InlineData("2027-01-07T00:01:00Z", false)]
    [InlineData("2027-02-10T12:00:00Z", false)]
    public void The_season_lasts_from_December_to_Epiphany(string date, bool isOn)
    {
        // AdjustToUniversal keeps the date in UTC. Otherwise it would become the machine's local
        // time and the limits would shift.
        Start(DateTime.Parse(date, null, System.Globalization.DateTimeStyles.AdjustToUniversal));
        Assert.Equal(isOn, HolidaySeason.IsOn);
    }

    [Fact]
    public void Ornaments_and_the_star_count_at_once_even_if_the_game_is_killed_before_they_land()
    {
        GoToTree(Evening, "own RedOrnament 30\n");
        Play("push HolidayTree/Look\nwait 1 frames");
        // 18 of the 30 are taken, as 18 * 0.05 = 0.9, which leaves 12.
        Assert.Equal((12, 0.9f), (Count("RedOrnament"), Tree.LastSavedProgress.Value)); // only as many as fit below the star
        Assert.Equal(1, Count("RewardedVideoTicket"));
        Kill();

        // Goes on at the time of the kill, so the day and its progress are still the same.
        Start(QuitAt.UtcDateTime);
        Play("wait 2\ngive HolidayStar\nuntil HolidayTree/Look");
        Assert.Equal((12, 0.9f), (Count("RedOrnament"), Tree.LastSavedProgress.Value));
        Play("push HolidayTree/Look\nwait 1 frames");
        Assert.Equal((0, 1f), (Count("HolidayStar"), Tree.LastSavedProgress.Value));
        Assert.Equal(1, Count("SilverCardBox"));
        Kill();

        Start(QuitAt.UtcDateTime);
        // The tree is already full for the day, so another star stays with the player and no
        // second ticket is paid.
        Play("wait 2\nown HolidayStar 1\nuntil HolidayTree/Look\npush HolidayTree/Look\nwait 1");
        Assert.Equal((12, 1, 1), (Count("RedOrnament"), Count("HolidayStar"), Count("RewardedVideoTicket")));
    }

    [Fact]
    public void Escape_hides_the_bar_before_it_opens_the_settings()
    {
        GoToTree(Evening);
        Play("push HolidayTree/Look\nuntil Sheet/Bar\nwait 1\ntap Escape\nuntil gone Sheet/Bar\nwait 1");
        Assert.Empty(OnScreen.FindShowing("Rows/Sound"));
        Play("tap Escape\nuntil Rows/Sound");
    }

    [Fact]
    public void Many_small_deposits_take_no_ornament_too_many()
    {
        GoToTree(Evening);
        // The progress goes 0.35, 0.65, 0.8. Then two red ones fill the last 0.1 and a gold one is
        // left over.
        foreach (var (red, gold) in ((int, int)[])[(3, 2), (4, 1), (1, 1), (2, 1)])
            Play($"own RedOrnament {red}\nown GoldOrnament {gold}\npush HolidayTree/Look\nwait 1 frames");
        Assert.Equal((0, 1, 0.9f), (Count("RedOrnament"), Count("GoldOrnament"), Tree.LastSavedProgress.Value));
    }

    [Fact]
    public void A_deposit_in_flight_at_midnight_counts_for_the_old_day_and_the_next_one_for_the_new()
    {
        GoToTree(new(2026, 12, 20, 23, 59, 50, DateTimeKind.Utc), "own RedOrnament 4\n");
        Clock.WallClock = () => new DateTimeOffset(new DateTime(2026, 12, 20, 23, 59, 59, DateTimeKind.Utc));
        Play("push HolidayTree/Look\nwait 0.5");
        Assert.Equal(0.2f, Tree.LastSavedProgress.Value, 0.001f);

        Clock.WallClock = () => new DateTimeOffset(new DateTime(2026, 12, 21, 0, 0, 1, DateTimeKind.Utc));
        // Progress starts again with the new day, so the gold one gives 0.1 and not 0.3. The wait
        // leaves time for ornaments in flight to land, in case that changes the sum.
        Play("own GoldOrnament 1\npush HolidayTree/Look\nwait 5");
        Assert.Equal(0.1f, Tree.LastSavedProgress.Value, 0.001f);
    }

    [Theory]
    [InlineData("")]
    [InlineData("push GoHome\nstate Base\nmap Dozidirer")]
    public void An_ornament_that_still_lies_in_the_mine_is_not_lost(string way)
    {
        Start();
        Play("state Release\nnofinds\nnolevels\nput 0 -20 3");
        var ornament = Objects.Clone(Assets.Find<SceneObject>("FoundRedOrnament")!, new(2, -20, 0), System.Numerics.Quaternion.Identity)
            .GetComponent<Actor>()!;
        ornament.InitializeIfNot();
        ornament.BeginIfNot();
        Play("put 0 5 0\n" + way);
        Quit();
        Start();
        Play("wait 2");
        Assert.Equal(1, Count("RedOrnament"));
    }

    [Theory]
    [InlineData(12, true)]
    [InlineData(2, false)]
    public void Ore_only_hides_ornaments_in_the_season(int month, bool isSeason)
    {
        Start(new DateTime(2026, month, 20, 20, 0, 0, DateTimeKind.Utc));
        Play("state Release\nnofinds\nnolevels\npower 300\nown CargoUpgrade 15\nown DefaultBomb 200");
        Play("unlock SonarAbility\npush AbilityUnlockedPanel/Great"); // if found while digging, its panel would stop the unit
        // Blasts in four columns from x = -9 to 9 and in rows 5 apart from y = -24 down to -144; i
        // = 5 gives (-3, -29).
        for (var i = 0; i < 100; i++) Play($"put {-9 + i % 4 * 6} {-24 - i / 4 * 5} 0.5\ntap Space\nwait 0.8");
        // Finds that still lie in the mine count too, as the unit may not have picked them up.
        var found = Count("RedOrnament") + Count("GoldOrnament") + Count("HolidayStar")
            + Objects.FindAll<Actor_CollectableItem>().Count(find => find.name.Contains("Ornament") || find.name.Contains("HolidayStar"));
        Assert.Equal(isSeason, found > 0);
    }
}
