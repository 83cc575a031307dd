using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>A player who only knows the keys plays the first mine.</summary>
public class FirstDigTests : GameStart
{
    /// <summary>A column without boulders.</summary>
    const float FreeColumn = 3;
    /// <summary>Just above the second platform. Getting further requires more than these keys.</summary>
    const float Bottom = -78;

    static Vector2 Unit => BRIXPlayerHelper_Blastrix.MovementTransform.Position.XY();
    static int Left(string item) => DefaultPlayerInventory.GetItemCount(Item(item));
    static int Haul(string ore) => GlobalDataSets.GetDataSet<IInventory>("CollectedItems").GetItemCount(Item(ore));

    void Press(string keys)
    {
        PlayScript.Parse(keys).Start();
        game.Seconds(0.45f);
    }

    /// <summary>Presses the buttons that appear until the game is in that state.</summary>
    void Click(BlastrixGameState state, params string[] buttons) => Assert.True(game.Until(() =>
    {
        foreach (var name in buttons)
            Objects.FindAll<Button>().Find(button => button.name == name && OnScreen.ObstacleToPressing(button.transform) is null)?.Click();
        return BrixGameStateProvider.GameState == state;
    }, 20), $"{state} never comes, it is {BrixGameStateProvider.GameState}. Within reach: {string.Join(", ", new Hands().ButtonsInReach)}");

    [Fact]
    public void A_player_digs_from_the_surface_through_the_soil_and_comes_home_with_ore()
    {
        Start();
        Until("GameModeStarted");
        var runs = 1;
        for (; runs < 15; runs++)
        {
            Assert.True(game.Until(() => BrixGameStateProvider.IsPlayerReleased, 10));
            // The part of the way down that has already been dug.
            for (int step = 0, tries = 0; step < 60 && tries < 5; step++, tries++)
            {
                var height = Unit.Y;
                PlayScript.Parse("up S").Start(); // after a long fall, the unit sticks to the rock until then
                game.Frames(2);
                Press(height > -1 || tries % 2 == 0 ? Unit.X < FreeColumn ? "down D" : "down A"
                    : Unit.X < FreeColumn ? "down A" : "down D");
                Press("up A\nup D\ndown S");
                if (Unit.Y < height - 0.5f) tries = -1;
            }
            for (var press = 0; press < 200 && Left("DefaultBomb") > 0 && Unit.Y > Bottom; press++)
            {
                var aside = Unit.X - FreeColumn;
                if (Math.Abs(aside) > 1) Press(aside > 0 ? "up S\ndown A" : "up S\ndown D");
                Press("up A\nup D\ndown S\ntap Space\ntap Enter"); // Enter closes the panels about new finds
            }
            var isDown = Unit.Y <= Bottom;
            // A late run is short and may not find any ore.
            if (runs == 1) Assert.True(Haul("Copper") + Haul("Silver") + Haul("Gold") + Haul("Ruby") > 0);
            Press("up S");
            Click(BlastrixGameState.Base, "OpenBox", "NextItem", "Collect", "Great", "GoHome", "Sell");
            if (isDown) break;
            Play($"power {40 * runs}");
            Click(BlastrixGameState.Release, "OpenBox", "Collect", "Great", "Continue", "Dig");
        }
        Assert.InRange(runs, 2, 14);
        Assert.InRange(Left("Coin"), 100, 100_000);
    }
}
