using System.Numerics;

namespace Engine.Tests;

public sealed class TilemapTests : IDisposable
{
    readonly HeadlessHost host = new();

    public void Dispose() => host.Dispose();

    [Fact]
    public void Letters_with_a_sprite_are_tiles_counted_from_the_lower_left()
    {
        var camera = new SceneObject("Camera").AddComponent<Camera>();
        camera.transform.Position = new(10, 0, -40);
        var map = new SceneObject("Map");
        map.transform.Position = new(10, -2, 0);
        map.AddComponent<Grid>().CellSize = new(2, 1);
        var tiles = map.AddComponent<Tilemap>();
        tiles.SetTiles(["#  ", " o#"], new() { ["#"] = new(new Texture(4, 4)) });

        Assert.True(tiles.HasTile(new(0, 1, 0)));
        Assert.All((Vector3Int[])[new(0, 0, 0), new(1, 0, 0), new(-1, 1, 0), new(3, 0, 0), new(0, 2, 0)],
            cell => Assert.False(tiles.HasTile(cell)));
        Assert.Equal('o', tiles.LetterAt(new(1, 0, 0)));
        Assert.Equal(new Rect(0, 0, 6, 2), tiles.LocalBounds);
        Assert.Equal(new Vector3(15, -1.5f, 0), tiles.Grid.CellCenterToWorld(new(2, 0, 0)));

        var batcher = new Batcher();
        Drawing.Collect(camera, batcher);
        Assert.Equal(2 * 6, batcher.VertexCount);
        Assert.Equal(16, batcher.Vertices.ToArray().Max(vertex => vertex.Position.X));
    }
}
