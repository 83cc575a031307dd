using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The real game with a short dig and its results.</summary>
public abstract class SavedDig : GameStart
{
    protected static IInventory Haul => GlobalDataSets.GetDataSet<IInventory>("CollectedItems");
    protected static int Coins => DS_BlastrixCurrencyProvider.CoinKey.GetCountInDefaultInventory();

    /// <summary>The centres of all cuts in the map's ground.</summary>
    protected static Vector2[] Holes =>
        [.. DataSets<DS_CommandTile>().SelectMany(tile => tile.GameCommands.Keys).Select(cut => cut.Position).OrderBy(at => (at.Y, at.X))];

    protected static IEnumerable<MineResourcePlacementPersistentDataset> OreRecords => DataSets<MineResourcePlacementPersistentDataset>();
    /// <summary>Ignores pieces that were removed because there is no rock at their depth.</summary>
    protected static int OreTaken => OreRecords.SelectMany(map => map.PlacementSaveStatus)
        .Sum(
            record => record.Healths.Where((health, id) => health <= 0 && DS_MapHollows.GlobalSingle.IsRock(record.Positions[id])).Count());

    protected static IEnumerable<T> DataSets<T>() where T : class =>
        Objects.FindAll<CoreActor>().Select(actor => actor.TryGetDataSet<T>()).OfType<T>();

    protected static Button? Shown(string button) => Objects.FindAll<Button>().Find(found => found.CanInteract && found.name == button);

    protected void Press(string button)
    {
        Assert.True(game.Until(() => Shown(button) is not null), $"The button {button} never shows.");
        Shown(button)!.Click();
    }

    protected void StartAndLoadMap()
    {
        Start();
        Until("GameModeStarted");
    }

    /// <summary>Ends the run, closes the panels about its finds, and starts the next one.</summary>
    protected void GoHomeAndOutAgain(string wayHome = "raise RequestRebase")
    {
        Play($"{wayHome}\nstate PreBase");
        Assert.True(game.Until(() =>
        {
            (Shown("Sell") ?? Shown("Next") ?? Shown("Collect") ?? Shown("OpenBox") ?? Shown("NextItem"))?.Click();
            if (BrixGameStateProvider.GameState == BlastrixGameState.Base) EventRegistry.Raise("RequestRelease");
            return BrixGameStateProvider.IsPlayerReleased;
        }, 20), "The next run never begins.");
    }

    /// <summary>Digs downwards until the haul has grown.</summary>
    protected void DigForOre()
    {
        Assert.True(game.Until(() => BrixGameStateProvider.IsPlayerReleased));
        var before = Haul.TotalItemCount;
        for (var blast = 0; blast < 20 && (blast < 3 || Haul.TotalItemCount == before); blast++)
        {
            PlayScript.Parse("down S\ntap Space").Start();
            game.Seconds(0.6f);
        }
        PlayScript.Parse("up S").Start();
        game.Seconds(1.5f);
        Assert.True(Haul.TotalItemCount > before, "The dig found no ore.");
    }
}
