using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>Somebody who only knows the keys plays the first mine.</summary>
public class FirstDigTests : GameStart
{
    /// <summary>Here no boulder stands in the way.</summary>
    const float FreeColumn = 3;

    static readonly string[] Ores = ["Copper", "Silver", "Gold", "Ruby"];

    static Vector2 Unit => BRIXPlayerHelper_Blastrix.MovementTransform.Position.XY();
    static int Left(string item) => DefaultPlayerInventory.GetItemCount(Assets.Find<ItemKeyProvider>(item)!);
    static int Haul(string ore) => GlobalDataSets.GetDataSet<IInventory>("CollectedItems").GetItemCount(Assets.Find<ItemKeyProvider>(ore)!);

    void Press(string keys)
    {
        PlayScript.Parse(keys).Start();
        game.Seconds(0.45f);
    }

    void Go(string request, BlastrixGameState state)
    {
        EventRegistry.Raise(request);
        Assert.True(game.Until(() =>
        {
            // On the way home the game waits for the player to sell what he has found.
            Objects.FindAll<Button>().Find(button => button is { name: "Sell", CanInteract: true })?.Click();
            return BrixGameStateProvider.GameState == state;
        }, 15), $"{request} is not answered.");
    }

    void ComeHome()
    {
        Go("RequestRebase", BlastrixGameState.PreBase);
        Button? sell = null;
        game.Until(() => (sell = Objects.FindAll<Button>().Find(button => button.name == "Sell")) is not null || BrixGameStateProvider.PlayerInBase, 15);
        sell?.Click();
        Assert.True(game.Until(() => BrixGameStateProvider.PlayerInBase, 15), "The player does not come home.");
        Assert.Equal(0, Ores.Sum(Haul));
    }

    [Fact]
    public void A_player_digs_from_the_surface_to_the_bottom_and_comes_home_with_ore()
    {
        Start();
        Until("GameModeStarted");
        var (runs, found) = (1, 0);
        for (; runs < 15; runs++)
        {
            Assert.True(game.Until(() => BrixGameStateProvider.IsPlayerReleased, 10));
            // The way down that is dug already.
            for (int step = 0, tries = 0; step < 60 && tries < 5; step++, tries++)
            {
                var height = Unit.Y;
                PlayScript.Parse("up S").Start(); // a long fall has stuck the unit to the rock until then
                game.Frames(2);
                Press(height > -1 || tries % 2 == 0 ? Unit.X < FreeColumn ? "down D" : "down A" : Unit.X < FreeColumn ? "down A" : "down D");
                Press("up A\nup D\ndown S");
                if (Unit.Y < height - 0.5f) tries = -1;
            }
            while (Left("BlastBomb") > 0 && Unit.Y > -250)
            {
                var aside = Unit.X - FreeColumn;
                if (Math.Abs(aside) > 1) Press(aside > 0 ? "up S\ndown A" : "up S\ndown D");
                Press("up A\nup D\ndown S\ntap Space");
            }
            var isDown = Unit.Y <= -250;
            found = Math.Max(found, Ores.Sum(Haul));
            Press("up S");
            ComeHome();
            if (isDown) break;
            game.Seconds(1);
            Go("RequestRelease", BlastrixGameState.Release);
        }
        Assert.InRange(runs, 5, 14);
        Assert.InRange(found, 10, 1000);
        Assert.True(Left("Coin") > 100, $"All that ore has brought {Left("Coin")} coins.");
        Assert.Empty(errors);
    }
}
