namespace Engine;

public enum SpriteMode
{
    /// <summary>In the sprite's own size.</summary>
    Simple,
    /// <summary>Stretched to the size, except for the corners.</summary>
    Sliced,
    /// <summary>Like sliced but without the middle, for outlines and shadows whose middle is empty and would only cost time.</summary>
    Frame,
    /// <summary>Repeated to fill the size.</summary>
    Tiled,
}

/// <summary>Draws a sprite.</summary>
public class SpriteRenderer : Renderer
{
    [Authored] Sprite? _sprite;
    [Authored] Color _color = Color.White;
    [Authored] bool _flipX, _flipY;
    [Authored] SpriteMode _mode;
    [Authored] Vector2 _size;

    public Sprite? Sprite { get => _sprite; set => _sprite = value; }
    public Color Color { get => _color; set => _color = value; }
    public bool FlipX { get => _flipX; set => _flipX = value; }
    public bool FlipY { get => _flipY; set => _flipY = value; }
    public SpriteMode Mode { get => _mode; set => _mode = value; }

    /// <summary>The size of a sliced or tiled sprite before its object's scale. By default, the sprite's own size.</summary>
    public Vector2 Size
    {
        get => _size == default && _sprite is not null ? _sprite.Area.Size : _size;
        set => _size = value;
    }

    /// <summary>The rectangle that the sprite fills, in the object's local space.</summary>
    public Rect Area
    {
        get
        {
            if (_sprite is null) return default;
            var area = _mode == SpriteMode.Simple ? _sprite.Area : new Rect(-_sprite.Pivot * Size, Size);
            if (_flipX) area.X = -area.X - area.Width;
            if (_flipY) area.Y = -area.Y - area.Height;
            return area;
        }
    }

    protected internal override Bounds BoundsIn(in Matrix4x4 toWorld) => BoundsOf(Area, toWorld);

    protected internal override void Draw(Batcher to, in Matrix4x4 toWorld, Camera camera)
    {
        if (_sprite is null || _color.A <= 0) return;
        var scale = MathF.Max(LengthOf(toWorld.M11, toWorld.M12), LengthOf(toWorld.M21, toWorld.M22));
        if (scale == 0) return;
        var isMeasured = _mode == SpriteMode.Simple && camera.Target is null && !_sprite.Texture.Repeats;
        if (isMeasured) _sprite.Texture.ShowInWorldAt(scale / _sprite.PixelsPerUnit);
        var brush = new SpriteBrush(to, toWorld, Look, _sprite.Texture, Properties, Brush(_color), Area, _flipX, _flipY, isMeasured);
        switch (_mode)
        {
            case SpriteMode.Simple when Look.Shader.IsRound: brush.FillOctagon(_sprite.UvArea); break;
            case SpriteMode.Simple: brush.Fill(brush.Whole, _sprite.UvArea); break;
            case SpriteMode.Sliced or SpriteMode.Frame: brush.FillSliced(_sprite, hasMiddle: _mode == SpriteMode.Sliced); break;
            default: brush.FillTiled(_sprite); break;
        }

        static float LengthOf(float x, float y) => MathF.Sqrt(x * x + y * y);
    }
}

/// <summary>Draws parts of a sprite into a rectangle, flipped if the renderer is.</summary>
readonly ref struct SpriteBrush(
    Batcher to, in Matrix4x4 toWorld, Material material, Texture texture, PropertySet? values, Vertex style, Rect area,
    bool flipX, bool flipY,
    bool isMeasured = false)
{
    // A larger number of tiles is caused by a wrong size.
    const int MaxTiles = 20_000;

    readonly Matrix4x4 _toWorld = toWorld;

    /// <summary>The rectangle relative to its own lower left corner.</summary>
    public Rect Whole => new(0, 0, area.Width, area.Height);

    public void Fill(Rect piece, Rect uv)
    {
        float left = piece.X, right = piece.X + piece.Width, low = piece.Y, high = piece.Y + piece.Height;
        if (flipX) (left, right) = (area.Width - left, area.Width - right);
        if (flipY) (low, high) = (area.Height - low, area.Height - high);

        var origin = Vector3.Transform(new Vector3(area.X, area.Y, 0), _toWorld);
        var x = new Vector3(_toWorld.M11, _toWorld.M12, _toWorld.M13);
        var y = new Vector3(_toWorld.M21, _toWorld.M22, _toWorld.M23);
        to.AddQuad(material, texture, values, new Quad
        {
            A = origin + x * left + y * low,
            B = origin + x * left + y * high,
            C = origin + x * right + y * low,
            D = origin + x * right + y * high,
            Uv = uv,
            Style = style,
        }, isMeasured);
    }

    /// <summary>Fills the octagon around the largest circle in the rectangle.</summary>
    public void FillOctagon(Rect uv)
    {
        const float corner = 0.2929f;
        var (origin, x, y) = (Vector3.Transform(new Vector3(area.X, area.Y, 0), _toWorld),
            new Vector3(_toWorld.M11, _toWorld.M12, _toWorld.M13) * area.Width,
            new Vector3(_toWorld.M21, _toWorld.M22, _toWorld.M23) * area.Height);
        // Three strips, each from its lower to its upper edge, with the left end of both edges.
        ReadOnlySpan<(float Low, float LowLeft, float High, float HighLeft)> strips =
            [(0, corner, corner, 0), (corner, 0, 1 - corner, 0), (1 - corner, 0, 1, corner)];
        var vertices = to.Add(6 * strips.Length, material, texture, values, isMeasured);
        var count = 0;
        foreach (var (low, lowLeft, high, highLeft) in strips)
            foreach (var place in (ReadOnlySpan<Vector2>)
                [new(lowLeft, low), new(highLeft, high), new(1 - lowLeft, low), new(1 - lowLeft, low), new(highLeft, high),
                    new(1 - highLeft, high)])
            {
                ref var vertex = ref vertices[count++];
                vertex = style;
                vertex.Position = origin + x * place.X + y * place.Y;
                vertex.Uv = uv.Min + uv.Size * new Vector2(flipX ? 1 - place.X : place.X, flipY ? 1 - place.Y : place.Y);
            }
    }

    public void FillSliced(Sprite sprite, bool hasMiddle)
    {
        // If the rectangle is too small for the corners, shrink them.
        var border = sprite.Border / sprite.PixelsPerUnit;
        var squeeze = new Vector2(
            Math.Min(1, area.Width / Math.Max(border.X + border.Z, 1e-6f)),
            Math.Min(1, area.Height / Math.Max(border.Y + border.W, 1e-6f)));
        var uvBorder =
            sprite.Border / new Vector4(sprite.Texture.Width, sprite.Texture.Height, sprite.Texture.Width, sprite.Texture.Height);
        var uv = sprite.UvArea;

        ReadOnlySpan<float> x = [0, border.X * squeeze.X, area.Width - border.Z * squeeze.X, area.Width];
        ReadOnlySpan<float> y = [0, border.Y * squeeze.Y, area.Height - border.W * squeeze.Y, area.Height];
        ReadOnlySpan<float> u = [uv.X, uv.X + uvBorder.X, uv.Max.X - uvBorder.Z, uv.Max.X];
        ReadOnlySpan<float> v = [uv.Y, uv.Y + uvBorder.Y, uv.Max.Y - uvBorder.W, uv.Max.Y];
        for (var row = 0; row < 3; row++)
            for (var column = 0; column < 3; column++)
                if (x[column + 1] > x[column] && y[row + 1] > y[row] && (hasMiddle || (row, column) != (1, 1)))
                    Fill(new(x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]),
                        new(u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]));
    }

    public void FillTiled(Sprite sprite)
    {
        var tile = sprite.Area.Size;
        if (tile.X <= 0 || tile.Y <= 0) return;
        // A picture's height is rounded to whole pixels, so ignore a remainder of less than half a pixel. It would be visible as a thin
        // line.
        var halfPixel = 0.5f / sprite.PixelsPerUnit;
        int columns = (int)MathF.Ceiling((area.Width - halfPixel) / tile.X), rows = (int)MathF.Ceiling((area.Height - halfPixel) / tile.Y);
        if ((long)columns * rows > MaxTiles) return;
        // If the texture must not wrap around, leave out half a pixel, so that filtering does not blend in the opposite edge.
        var edge = new Vector2(columns == 1 ? 0.5f : 0, rows == 1 ? 0.5f : 0) / new Vector2(sprite.Texture.Width, sprite.Texture.Height);
        for (var row = 0; row < rows; row++)
            for (var column = 0; column < columns; column++)
            {
                var size = Vector2.Min(tile, area.Size - new Vector2(column, row) * tile);
                Fill(new(new Vector2(column, row) * tile, size),
                    new(sprite.UvArea.Min + edge, sprite.UvArea.Size * size / tile - edge * 2));
            }
    }
}
