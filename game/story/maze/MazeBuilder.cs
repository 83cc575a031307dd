namespace Blastrix;

/// <summary>Creates a maze's walls and rock areas from its tilemap, before the maze initializes.</summary>
public class MazeBuilder : Component
{
    const char HiddenWallMark = '?', RockMark = 'o';

    [Authored] Tilemap _tilemap = null!;
    [Authored] SceneObject _wallBlueprint = null!, _hiddenWallBlueprint = null!, _rockAreaBlueprint = null!;
    [Authored] Transform _wallsParent = null!, _rockAreasParent = null!;

    protected override void WhenCreated()
    {
        foreach (var block in Blocks(_tilemap.HasTile)) AddWall(_wallBlueprint, block);
        foreach (var block in Blocks(cell => _tilemap.LetterAt(cell) == HiddenWallMark)) AddWall(_hiddenWallBlueprint, block);
        foreach (var block in Blocks(cell => _tilemap.LetterAt(cell) == RockMark))
            Place(_rockAreaBlueprint, _rockAreasParent, block).GetComponent<Actor_MazeMineralRockArea>()!.OccupiedCells = block;
    }

    /// <summary>Covers the matching cells with rectangles. Each is grown to the right and then upwards, and lists its cells in that order.</summary>
    IEnumerable<List<Vector3Int>> Blocks(Func<Vector3Int, bool> matches)
    {
        var open = Enumerable.Range(0, _tilemap.Size.Y).SelectMany(y => Row(0, y, _tilemap.Size.X)).Where(matches).ToList();
        while (open is [var corner, ..])
        {
            var width = Row(corner.X, corner.Y, _tilemap.Size.X).TakeWhile(open.Contains).Count();
            List<Vector3Int> block = [];
            for (var y = corner.Y; Row(corner.X, y, width).All(open.Contains); y++) block.AddRange(Row(corner.X, y, width));
            open.RemoveAll(block.Contains);
            yield return block;
        }
    }

    static IEnumerable<Vector3Int> Row(int left, int y, int width) => Enumerable.Range(left, width).Select(x => new Vector3Int(x, y, 0));

    void AddWall(SceneObject blueprint, List<Vector3Int> block)
    {
        var wall = Place(blueprint, _wallsParent, block).GetComponent<MazeWall>()!;
        wall.OccupiedCells = block;
        wall.SetMinMaxValues();
        wall.Resize(new Vector2(wall.MaxX - wall.MinX + 1, wall.MaxY - wall.MinY + 1) * _tilemap.Grid.CellSize);
    }

    SceneObject Place(SceneObject blueprint, Transform parent, List<Vector3Int> block)
    {
        var instance = Objects.Clone(blueprint, parent);
        instance.transform.Position = (_tilemap.Grid.CellCenterToWorld(block[0]) + _tilemap.Grid.CellCenterToWorld(block[^1])) / 2;
        return instance;
    }
}
