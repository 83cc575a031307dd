namespace Engine;

/// <summary>Divides its object's plane into cells. Cell (0, 0) has its lower left corner at the object's origin.</summary>
public sealed class Grid : Component
{
    [Authored] Vector2 _cellSize = Vector2.One;

    public Vector2 CellSize { get => _cellSize; set => _cellSize = value; }

    /// <summary>Returns the cell's lower left corner.</summary>
    public Vector3 CellToWorld(Vector3Int cell) => transform.TransformPoint((new Vector2(cell.X, cell.Y) * _cellSize).XYZ());

    public Vector3 CellCenterToWorld(Vector3Int cell) => CellToWorld(cell) + transform.TransformVector((_cellSize / 2).XYZ());
}

/// <summary>Draws rows of letters as sprites, in the cells of the <see cref="Engine.Grid"/> on the same object.</summary>
public sealed class Tilemap : Renderer, IChecked
{
    /// <summary>From the top down; the last row is y = 0.</summary>
    [Authored] string[] _rows = [];
    /// <summary>The sprite for each letter. Any other letter is an empty cell, and can serve as a mark.</summary>
    [Authored] Dictionary<string, Sprite> _tiles = [];

    Dictionary<char, Sprite>? _spriteByLetter;

    public Grid Grid => field ??= GetComponent<Grid>()!;
    public Vector2Int Size => new(_rows is [var first, ..] ? first.Length : 0, _rows.Length);
    /// <summary>Covers all rows, including their empty cells.</summary>
    public Rect LocalBounds => new(Vector2.Zero, Size * Grid.CellSize);

    public void SetTiles(string[] rows, Dictionary<string, Sprite> tiles) => (_rows, _tiles, _spriteByLetter) = (rows, tiles, null);

    public bool HasTile(Vector3Int cell) => SpriteAt(cell) is not null;

    /// <summary>Returns a blank outside the rows.</summary>
    public char LetterAt(Vector3Int cell) =>
        cell is { X: >= 0, Y: >= 0 } && cell.X < Size.X && cell.Y < Size.Y ? _rows[^(cell.Y + 1)][cell.X] : ' ';

    protected internal override Bounds BoundsIn(in Matrix4x4 toWorld) => BoundsOf(LocalBounds, toWorld);

    protected internal override void Draw(Batcher to, in Matrix4x4 toWorld, Camera camera)
    {
        var (size, cellSize, style) = (Size, Grid.CellSize, Brush(Color.White));
        for (var y = 0; y < size.Y; y++)
            for (var x = 0; x < size.X; x++)
            {
                if (SpriteAt(new(x, y, 0)) is not { } sprite) continue;
                var brush = new SpriteBrush(to, toWorld, Look, sprite.Texture, Properties, style,
                    new(new Vector2(x, y) * cellSize, cellSize), false, false);
                brush.Fill(brush.Whole, sprite.UvArea);
            }
    }

    Sprite? SpriteAt(Vector3Int cell) =>
        (_spriteByLetter ??= _tiles.ToDictionary(tile => tile.Key[0], tile => tile.Value)).GetValueOrDefault(LetterAt(cell));

    IEnumerable<string> IChecked.Faults()
    {
        if (GetComponent<Grid>() is null) yield return "A Tilemap needs a Grid on the same object.";
        if (_rows.Any(row => row.Length != Size.X)) yield return "All rows of a Tilemap must have the same length.";
        if (_tiles.Keys.Any(letter => letter.Length != 1)) yield return "The keys of a Tilemap's tiles must be single letters.";
    }
}
