using Engine;
using Xunit.Abstractions;

namespace Blastrix.Tests;

/// <summary>
/// The scripted player begins a new game. For a longer game and its timeline:
/// <c>BLASTRIX_MINUTES=60 dotnet test tests/game --filter PaceTests --logger "console;verbosity=detailed"</c>.
/// </summary>
public class PaceTests(ITestOutputHelper output) : GameStart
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
        }
        output.WriteLine(player.Timeline.Summary());

        var rounds = player.Timeline.Finished;
        Assert.InRange(rounds.Average(round => round.RunSeconds), 40, 180);
        Assert.True(rounds.Count(round => round.Bought.Count > 0) >= 0.7f * rounds.Count, "Too many returns buy nothing.");
        Assert.Contains("TripleExplosion", rounds[0].Unlocked);
        Assert.True(rounds[^1].Depth > rounds[0].TooWeakDepth, "The player never passes the first line.");
        foreach (var (before, after) in rounds.Zip(rounds.Skip(1)))
            if (before.Bought.Contains("Power")) Assert.True(after.TooWeakDepth > before.TooWeakDepth, $"The line stays after run {before.Number}.");
    }
}
