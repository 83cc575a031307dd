using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The screen of a run in the real game, with ten pieces of copper around the unit.</summary>
public class RunScreenTests : GameStart
{
    Actor unit = null!;
    Transform screen = null!;

    void StartRun(bool isFirst = true)
    {
        Start(null, ContentFile.FromText("resources/FirstMapOre.json", """
            { "blueprint": { "extends": "MapOre", "set": {
                "GOIDDefiner.id": "Ore", "MNF_Bounds.bounds.value": { "Center": [0, -50, 0], "Extents": [24, 50, 1] },
                "MNF_TerrainSpawnedResourcePlacementMinesCombined.horizontalBoundWidth": 2,
                "MNF_TerrainSpawnedResourcePlacementMinesCombined.ResourcePlacementDataset": {
                  "ResourcePlacements": [{ "id": 3, "ItemKeyProvider": "Copper", "startDepth": 2, "range": 9.5, "Density": 0.1, "AnimationCurve": "Flat1" }] } } } }
            """));
        Until("GameModeStarted");
        if (!isFirst)
        {
            Assert.True(game.Until(() => BrixGameStateProvider.GameState == BlastrixGameState.Base, 5));
            game.Frames(5);
            Objects.FindAll<Button>().Single(button => button.name == "Dig").Click();
        }
        Assert.True(game.Until(() => BrixGameStateProvider.IsPlayerReleased, 5));
        unit = BRIXPlayerHelper_Blastrix.BlastrixActor!;
        unit.GetDataSet<BasePhysicsDataSet>().IsStatic = true;
        unit.transform.Position = new(0, -5, 0);
        game.Seconds(2.5f);
        screen = Objects.FindAll<ToggleableActor>().Single(panel => panel.name == "InGamePanel").transform.Find("Look")!;
        EventRegistry<ItemKeyProvider>.Register("NewResourceFound", (_, item) => found.Add(item.name));
    }

    readonly List<string> found = [];

    string Text(string path) => screen.Find(path)!.GetComponent<Label>()!.Text;
    static int Flying => Objects.FindAll<CoreActor>().Count(actor => actor.IsRunning && actor.TryGetDataSet<UICurvedMovingDataset>(out _));
    static string News => string.Join(' ', Objects.FindAll<FloatingScoreText>().Select(text => text.GetComponent<WorldText>()!.Text));
    static IInventory Haul => GlobalDataSets.GetDataSet<IInventory>("CollectedItems");

    /// <summary>Frees so many pieces at once.</summary>
    void Free(int pieces)
    {
        var ores = Objects.FindAll<CoreActor>().Where(actor => actor is { IsRunning: true } && actor.TryGetDataSet<DS_TerrainSpawned>() is { StableSceneObject.ActiveSelf: true }).Take(pieces).ToArray();
        foreach (var ore in ores)
            EventRegistry<ExplosionSignalArgs>.Raise("ExplosionRequest", new(ore.transform.Position, 0.01f, 0, Color.White, 0, null, 0, requestingActor: unit));
    }

    [Fact]
    public void What_is_dug_out_flies_to_the_cargo_until_that_is_full()
    {
        StartRun();
        Assert.Equal(("0", "100 m", "0", "60"), (Text("Coins/Count"), Text("Depth/Text"), Text("Top/Cargo/Bar/Count"), Text("BombCount/Badge/Count")));

        Free(3);
        Assert.True(game.Until(() => Flying == 3, 2), $"{Flying} fly, {Haul.TotalItemCount} are taken. {string.Join('\n', errors)}");
        Assert.Equal(("3", 0), (Text("Top/Cargo/Bar/Count"), found.Count));
        Assert.True(game.Until(() => Flying == 0, 2));
        Assert.Equal(["Copper"], found);
        Assert.Equal("Copper+3", News);

        // The next ones are no news, and the last one finds no room.
        Haul.SetItemCount("Kind=Ore,Name=Copper", 59, false);
        game.Seconds(2);
        Free(2);
        Assert.True(game.Until(() => Flying == 1, 2));
        game.Seconds(1);
        Assert.Equal((60, "", true), (Haul.TotalItemCount, News, screen.Find("Top/Cargo/Bar/Full")!.sceneObject.ActiveSelf));
        Assert.Empty(errors);
    }

    [Fact]
    public void A_find_that_is_still_flying_when_the_run_ends_counts_all_the_same()
    {
        StartRun();
        Free(2);
        Assert.True(game.Until(() => Flying == 2, 2));
        Assert.Empty(found);
        screen.Find("GoHome")!.GetComponent<Button>()!.Click();
        game.Frames(2);
        Assert.Equal(["Copper"], found);
        game.Seconds(1);
        Assert.Equal((0, 1), (Flying, found.Count));

        // Known for ever.
        Quit();
        found.Clear();
        StartRun(isFirst: false);
        Free(1);
        game.Seconds(2);
        Assert.Equal((3, 0), (Haul.TotalItemCount, found.Count));
        Assert.Empty(errors);
    }
}
