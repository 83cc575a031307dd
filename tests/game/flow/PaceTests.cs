using Engine;

namespace Blastrix.Tests;

/// <summary>
/// The scripted player starts a new game. For a longer game with its timeline: <c>BLASTRIX_MINUTES=60 dotnet test tests/game --filter
/// PaceTests --logger "console;verbosity=detailed"</c>.
/// </summary>
public class PaceTests(ITestOutputHelper output) : SavedDig
{
    static readonly int minutes = Environment.GetEnvironmentVariable("BLASTRIX_MINUTES") is { Length: > 0 } text ? int.Parse(text) : 6;

    [Fact]
    public void A_new_player_digs_sells_buys_and_gets_deeper()
    {
        consent = null;
        Start();
        var player = new ScriptedPlayer();
        player.Timeline.Written += output.WriteLine;
        while (player.Timeline.Seconds < minutes * 60)
        {
            player.Tick();
            game.Frames();
            if (PlayerStatus.IsAtBase)
                Assert.True(PlayerStatus.DefaultBombsLeft >= GameContent.DefaultBombsPerRun, "The base has not restocked.");
        }
        output.WriteLine(player.Timeline.Summary());

        var rounds = player.Timeline.Finished;
        Assert.InRange(rounds.Average(round => round.RunSeconds), 40, 180);
        Assert.True(rounds.Count(round => round.Bought.Count > 0) >= 0.7f * rounds.Count, "Too many returns buy nothing.");
        Assert.Contains("TripleExplosion", rounds[0].Unlocked);
        Assert.True(rounds[^1].Depth > rounds[0].TooWeakDepth, "The player never passes the first line.");
        foreach (var (before, after) in rounds.Zip(rounds.Skip(1)))
            if (before.Bought.Contains("Power"))
                Assert.True(after.TooWeakDepth > before.TooWeakDepth, $"The line stays after run {before.Number}.");
    }

    /// <summary>Ore does not grow back, so the player would be stuck in a mine without enough of it.</summary>
    [Theory]
    [InlineData("FirstMap", 0, 0, 230)] // as far as the energy gate
    [InlineData("Dozidirer", 0, 230, 340)]
    [InlineData("FirstMap", 390, 340, 540)]
    [InlineData("Dozidirer", 420, 540, 620)]
    [InlineData("Beach", 0, 620, 845)]
    [InlineData("Moon", 0, 845, 920)]
    [InlineData("FirstMap", 840, 970, 1450, 1.8f)] // the hardest dig
    public void The_ore_above_each_line_is_worth_twice_the_upgrades_that_lead_past_it(string map, int fromDepth, int fromPower, int toPower,
        float share = 2)
    {
        Start();
        Play($"map {map}\npower {fromPower}\nwait 2 frames");
        var wealth = MapDepthWealthData.OfLoadedMap();
        var power = BRIXPlayerHelper_Upgrade.PowerKey;
        var level = power.GetCountInDefaultInventory();
        var paidBefore = PricesOf(power).Take(level).LastOrDefault();
        for (; PlayerStatus.Power < toPower; power.SetToDefaultInventory(++level))
        {
            // Together with this step of Power, the player buys all other upgrades that are not more expensive, except the last ones of
            // Bombs, which are cheap and not needed to get deeper.
            var step = PricesOf(power).ElementAt(level);
            var prices = BRIXPlayerHelper_Upgrade.AllUpgradableAttributes
                .SelectMany(attribute => PricesOf(attribute).Take(attribute == BRIXPlayerHelper_Upgrade.CountKey ? 10 : int.MaxValue))
                .Where(price => price > paidBefore && price <= step).Sum();
            var worth = wealth.GetWealthInInterval(new(fromDepth, (int)PlayerStatus.TooWeakDepth), WealthSampleType.IgnoreCollectRate);
            Assert.True(worth >= share * prices,
                $"At Power {PlayerStatus.Power} the ore is worth {worth}, and the upgrades cost {prices}.");
        }

        static IEnumerable<int> PricesOf(ItemKeyProvider attribute) => attribute.Upgrades()!.SingleUpgradeCostPackArray[0].CostArray;
    }
}
