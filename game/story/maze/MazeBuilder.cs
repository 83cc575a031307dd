/*
 * Splits the tilemap into rectangles of cells and places one scaled wall or one rock area for
 * each. WhenCreated makes three passes: tiles become walls, and the two marks become hidden walls
 * and rock areas. Blocks yields the rectangles lazily, and Place centers an instance on each. The
 * cell lists go to the instances, which work with them later.
 */
namespace Blastrix;

/// <summary>Creates a maze's walls and rock areas from its tilemap, before the maze initializes.</summary>
public class MazeBuilder : Component
{
    const char HiddenWallMark = '?', RockMark = 'o';

    [Authored] Tilemap _tilemap;
    [Authored] SceneObject _wallBlueprint, _hiddenWallBlueprint, _rockAreaBlueprint;
    [Authored] Transform _wallsParent, _rockAreasParent;

    protected override void WhenCreated()
    {
        // Each call of Blocks tracks its own covered cells, so one pass does not hide cells from
        // the next.
        foreach (var block in Blocks(_tilemap.HasTile)) AddWall(_wallBlueprint, block);
        foreach (var block in Blocks(cell => _tilemap.LetterAt(cell) == HiddenWallMark)) AddWall(_hiddenWallBlueprint, block);
        foreach (var block in Blocks(cell => _tilemap.LetterAt(cell) == RockMark))
            Place(_rockAreaBlueprint, _rockAreasParent, block).GetComponent<Actor_MazeMineralRockArea>()!.OccupiedCells = block;
    }

    /// <summary>
    /// Covers the matching cells with rectangles. Each one is extended to the right and then upwards, and lists its cells in that order.
    /// </summary>
    IEnumerable<List<Vector3Int>> Blocks(Func<Vector3Int, bool> matches)
    {
        var size = _tilemap.Size;
        var covered = new bool[size.X, size.Y];
        for (var bottom = 0; bottom < size.Y; bottom++)
            for (var left = 0; left < size.X; left++)
            {
                var width = OpenRun(left, bottom);
                if (width == 0) continue;
                List<Vector3Int> block = [];
                // If row 0 is open in columns 0 to 3 and row 1 in columns 0 to 1, the first block
                // is the 4 cells of row 0, and the rest becomes a second block of 2.
                for (var y = bottom; y < size.Y && OpenRun(left, y) >= width; y++)
                    for (var x = left; x < left + width; x++)
                    {
                        covered[x, y] = true;
                        // This order puts the bottom left cell first and the top right cell last,
                        // which Place relies on.
                        block.Add(new(x, y, 0));
                    }
                yield return block;
            }

        int OpenRun(int left, int y)
        {
            var x = left;
            while (x < size.X && !covered[x, y] && matches(new(x, y, 0))) x++;
            return x - left;
        }
    }

    void AddWall(SceneObject blueprint, List<Vector3Int> block)
    {
        var wall = Place(blueprint, _wallsParent, block).GetComponent<MazeWall>()!;
        wall.OccupiedCells = block;
        wall.SetMinMaxValues();
        // The bounds are inclusive, hence the 1: columns 2 to 5 are 4 cells.
        wall.Resize(new Vector2(wall.MaxX - wall.MinX + 1, wall.MaxY - wall.MinY + 1) * _tilemap.Grid.CellSize);
    }

    SceneObject Place(SceneObject blueprint, Transform parent, List<Vector3Int> block)
    {
        var instance = Objects.Clone(blueprint, parent);
        // The middle between two opposite corner cells is the center of the rectangle.
        instance.transform.Position = (_tilemap.Grid.CellCenterToWorld(block[0]) + _tilemap.Grid.CellCenterToWorld(block[^1])) / 2;
        return instance;
    }
}
