using Engine;

namespace Blastrix.Tests;

/// <summary>The real game on a small map: one tile of three by two cells, and somebody who stands for the player.</summary>
public class TerrainTests : GameStart
{
    static readonly ContentFile map = ContentFile.FromText("maps/FirstMap.json", """
        { "scene": [
            { "name": "Level", "components": [{ "type": "AmbrelGameModeBehaviourController", "initializeASAP": true }] },
            { "name": "Cycle", "blueprint": "LevelCycle" },
            { "name": "Player", "position": [0, 2], "components": [{ "type": "StatelessActor", "groups": ["Player"] }, "CoreManifest", "BasePhysicsManifest", { "type": "Body", "gravityScale": 0 }, "CircleCollider"] },
            { "name": "Ground",
              "components": [
                { "type": "CoreActor", "beginOnEnabled": true, "initialize": "Initialize", "running": "States" }, "CoreManifest",
                { "type": "MNF_Environment", "environment": { "DataSet": { "terrainTilesParent": "Tiles" } }, "terrainTiles": { "DataSet": { "Dictionary": { "1": "Tiles/Tile" } } } },
                "AwakeActiveMapCategorySetter" ],
              "children": [
                { "name": "Initialize", "components": ["State_InitializeTerrainTiles"] },
                { "name": "States", "components": ["State_BeginTerrainTiles"] },
                { "name": "Tiles", "children": [{ "name": "Tile", "blueprint": "GroundTile", "position": [0, -6], "set": { "Cells/TerrainTileInstantiateSetup.Rows": [".o.", "..."] } }] } ] } ] }
        """);

    static DS_TerrainTile Tile => Objects.FindFirst<MNF_TerrainTile>()!.GetComponent<Actor>()!.GetDataSet<DS_TerrainTile>()!;
    static Transform Player => Objects.FindAll<StatelessActor>().First(actor => actor?.name == "Player")!.transform;

    void Play()
    {
        Start(more: map);
        Until("GameModeStarted");
        Assert.True(game.Until(() => Tile.TerrainCells.Count == 6, 3), string.Join("\n", errors));
        game.Seconds(1);
    }

    static bool IsSolid(float x, float y) => Physics.OverlapPoint(new(x, y), BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround)) is not null;

    void Blast(float x, float y, float radius)
    {
        foreach (var cell in Tile.TerrainCells.ToArray())
            if (cell.transform.Position.Y - 3 < y + radius && Math.Abs(cell.transform.Position.X - x) < 3 + radius)
                EventRegistry<ExplosionSignalArgs>.Raise(cell, "LocalExplosion", new(new(x, y, 0), radius, 0, Color.White, 0, null, 0));
        game.Seconds(0.5f);
    }

    [Fact]
    public void Holes_are_there_at_the_next_start_and_after_the_tile_has_slept()
    {
        Play();
        Assert.True(IsSolid(0, -1) && IsSolid(3.1f, -1));
        Blast(2.5f, -1, 1);
        Assert.False(IsSolid(2.5f, -1) || IsSolid(3.2f, -1));
        Assert.True(IsSolid(1, -1) && IsSolid(2.5f, -3));

        Quit();
        Play();
        Assert.False(IsSolid(2.5f, -1) || IsSolid(3.2f, -1));
        Assert.True(IsSolid(1, -1));

        Player.Position = new(0, 100, 0);
        Assert.True(game.Until(() => Tile.CurrentState != TerrainTileState.Active, 8));
        game.Seconds(1);
        Assert.False(IsSolid(1, -1));
        Player.Position = new(0, 2, 0);
        Assert.True(game.Until(() => Tile.IsActive, 8));
        game.Seconds(1);
        Assert.True(IsSolid(1, -1));
        Assert.False(IsSolid(2.5f, -1));
        Assert.True(errors.Count == 0, string.Join("\n", errors.Distinct()));
    }
}
