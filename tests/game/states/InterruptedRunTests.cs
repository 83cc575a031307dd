namespace Blastrix.Tests;

/// <summary>The game is killed before the haul is sold.</summary>
public class InterruptedRunTests : SavedDig
{
    [Theory]
    [InlineData(false)] // in mid-run, 20 seconds after it began
    [InlineData(true)]  // while the haul panel shows
    public void A_kill_keeps_holes_ore_and_haul_and_the_haul_sells_at_the_next_start(bool goesHome)
    {
        StartAndLoadMap();
        var began = Engine.Clock.RealNow;
        DigForOre();
        var (holes, taken, haul) = (Holes, OreTaken, Haul.TotalItemCount);
        if (goesHome)
        {
            Press("GoHome");
            Assert.True(game.Until(() => Shown("Sell") is not null));
        }
        else game.Until(() => Engine.Clock.RealNow - began >= 20, 20);
        Kill();

        StartAndLoadMap();
        Assert.Equal(holes, Holes);
        Assert.Equal(taken, OreTaken);
        Assert.Equal(haul, Haul.TotalItemCount);

        Press("Sell");
        Assert.Equal(0, Haul.TotalItemCount);
        Assert.True(Coins > 0);
        game.Seconds(4);
        Assert.Null(Shown("Sell"));
        Press("Dig");
        Assert.True(game.Until(() => BrixGameStateProvider.IsPlayerReleased));
    }
}
