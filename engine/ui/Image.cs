namespace Engine;

public enum ImageKind
{
    /// <summary>Stretched to the rectangle.</summary>
    Simple,
    /// <summary>Only the middle is stretched; the corners keep their size.</summary>
    Sliced,
    /// <summary>Repeated at its own size.</summary>
    Tiled,
}

public enum FillDirection
{
    None, Horizontal, Vertical,
    /// <summary>Around the centre, clockwise from the top.</summary>
    Radial,
}

/// <summary>Draws a sprite or a part of it in a rectangle. Without a sprite, it is a plain colour.</summary>
public class Image : Graphic
{
    /// <summary>The least size of the middle of a sliced image, as a share of its corners.</summary>
    const float ThinnestMiddle = 0.03f;

    [Authored] Sprite? _sprite;
    [Authored] ImageKind _kind;
    [Authored] bool _keepsAspect;
    [Authored] float _borderScale = 1;
    [Authored] FillDirection _fill;
    [Authored] float _fillAmount = 1;
    [Authored] bool _isFillReversed;
    [Authored] Rect _window = new(0, 0, 1, 1);

    Sprite? _shown;

    public Sprite? Sprite
    {
        get => _sprite;
        set
        {
            if (_sprite == value) return;
            _sprite = value;
            MarkShapeChanged();
            if (transform is RectTransform rect) Layouts.SizeChanged(rect);
        }
    }

    public ImageKind Kind { get => _kind; set => Change(ref _kind, value); }
    /// <summary>Whether the sprite keeps its aspect ratio, with margins at two sides, instead of being stretched.</summary>
    public bool KeepsAspect { get => _keepsAspect; set => Change(ref _keepsAspect, value); }
    /// <summary>A factor for the size of a sliced sprite's corners.</summary>
    public float BorderScale { get => _borderScale; set => Change(ref _borderScale, value); }

    /// <summary>The direction in which the image is partly shown. Also works for sliced sprites.</summary>
    public FillDirection Fill { get => _fill; set => Change(ref _fill, value); }
    /// <summary>The visible share, from 0 to 1.</summary>
    public float FillAmount { get => _fillAmount; set => Change(ref _fillAmount, Math.Clamp(value, 0, 1)); }
    /// <summary>Whether it fills from the right, from the top or counter-clockwise.</summary>
    public bool IsFillReversed { get => _isFillReversed; set => Change(ref _isFillReversed, value); }

    /// <summary>The part of the sprite that fills the rectangle, in shares from the lower left.</summary>
    public Rect Window { get => _window; set => Change(ref _window, value); }

    /// <summary>Replaces the sprite depending on a widget's state.</summary>
    internal Sprite? StateSprite
    {
        get => _shown;
        set
        {
            if (_shown == value) return;
            _shown = value;
            MarkShapeChanged();
        }
    }

    Sprite? Shown => _shown ?? _sprite;

    protected internal override Texture? DrawnTexture => Shown?.Texture;

    void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        MarkShapeChanged();
    }

    protected internal override float PreferredSize(int axis) => Shown is { } sprite ? CanvasSize(sprite)[axis] : 0;

    /// <summary>Sets the rectangle to the sprite's original size.</summary>
    public void SetNativeSize()
    {
        if (Shown is { } sprite) Rect.Size = CanvasSize(sprite);
    }

    static Vector2 CanvasSize(Sprite sprite) => sprite.Area.Size * PictureFrame.ArtUnitsPerWorldUnit;

    protected override void Paint(CanvasMesh mesh)
    {
        var area = Rect.Rect;
        area.Height -= Sunk;
        if (area.Width <= 0 || area.Height <= 0) return;
        var color = Color * Tint;
        var sprite = Shown;
        if (sprite is not null && _keepsAspect && _kind != ImageKind.Tiled) area = Fit(area, CanvasSize(sprite));
        if (_fill == FillDirection.Radial)
        {
            AddSector(mesh, area, UvOf(sprite), color);
            return;
        }
        var window = FilledPart(area);
        if (sprite is null) mesh.AddQuad(area, new(0, 0, 1, 1), color, window);
        else if (_kind == ImageKind.Sliced && sprite.Border != default) AddSliced(mesh, sprite, area, color, window);
        else if (_kind == ImageKind.Tiled) AddTiled(mesh, sprite, area, color, window);
        else mesh.AddQuad(area, UvOf(sprite), color, window);

        // Rotated edges look jagged, because most sprites extend to the edge of their rectangle.
        var across = Rect.LocalToWorld;
        if (MathF.Min(MathF.Abs(across.M11), MathF.Abs(across.M12)) > 1e-3f)
            mesh.SoftenEdges(window, 1 / (Screen.PixelsPerUnit * new Vector2(across.M11, across.M12).Length()));
    }

    Rect UvOf(Sprite? sprite)
    {
        var uv = sprite?.UvArea ?? new(0, 0, 1, 1);
        return new(uv.Min + _window.Min * uv.Size, _window.Size * uv.Size);
    }

    static Rect Fit(Rect area, Vector2 size)
    {
        var scale = Math.Min(area.Width / size.X, area.Height / size.Y);
        return Engine.Rect.FromCenter(area.Center, size * scale);
    }

    Rect FilledPart(Rect area)
    {
        if (_fill == FillDirection.None) return area;
        var axis = _fill == FillDirection.Horizontal ? 0 : 1;
        var (min, size) = (area.Min, area.Size);
        if (_isFillReversed) min[axis] += size[axis] * (1 - _fillAmount);
        size[axis] *= _fillAmount;
        return new(min, size);
    }

    void AddSliced(CanvasMesh mesh, Sprite sprite, Rect area, Color color, Rect window)
    {
        var uv = UvOf(sprite);
        var border = sprite.Border * (PictureFrame.ArtUnitsPerWorldUnit / sprite.PixelsPerUnit) * _borderScale;
        var uvBorder = sprite.Border / new Vector4(sprite.Rect.Width, sprite.Rect.Height, sprite.Rect.Width, sprite.Rect.Height);
        // If the corners don't fit, shrink them. If they almost fill the area, let them fill it: a very thin middle looks like a crack.
        var room = Math.Min(area.Width / Math.Max(1e-4f, border.X + border.Z), area.Height / Math.Max(1e-4f, border.Y + border.W));
        if (room < 1 + ThinnestMiddle) border *= room;

        ReadOnlySpan<float> x = [area.X, area.X + border.X, area.X + area.Width - border.Z, area.X + area.Width];
        ReadOnlySpan<float> y = [area.Y, area.Y + border.Y, area.Y + area.Height - border.W, area.Y + area.Height];
        ReadOnlySpan<float> u = [uv.X, uv.X + uvBorder.X * uv.Width, uv.X + (1 - uvBorder.Z) * uv.Width, uv.X + uv.Width];
        ReadOnlySpan<float> v = [uv.Y, uv.Y + uvBorder.Y * uv.Height, uv.Y + (1 - uvBorder.W) * uv.Height, uv.Y + uv.Height];
        for (var row = 0; row < 3; row++)
            for (var column = 0; column < 3; column++)
                if (x[column + 1] > x[column] && y[row + 1] > y[row])
                    mesh.AddQuad(new(x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]),
                        new(u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]), color, window);
    }

    void AddTiled(CanvasMesh mesh, Sprite sprite, Rect area, Color color, Rect window)
    {
        var (uv, tile) = (UvOf(sprite), CanvasSize(sprite) * _borderScale);
        // A tiny sprite on a large area would create too many triangles.
        tile = Vector2.Max(tile, area.Size / 100);
        for (var y = area.Y; y < area.Y + area.Height; y += tile.Y)
            for (var x = area.X; x < area.X + area.Width; x += tile.X)
                mesh.AddQuad(new(x, y, tile.X, tile.Y), uv, color, window);
    }

    /// <summary>Adds a circular sector whose outer edge follows the edges of the rectangle.</summary>
    void AddSector(CanvasMesh mesh, Rect area, Rect uv, Color color)
    {
        if (_fillAmount <= 0) return;
        var center = mesh.AddVertex(area.Center, uv.Center, color);
        var last = Rim(0);
        // The corners are at odd eighths of a full turn.
        for (var eighth = 1; eighth <= 7; eighth += 2)
        {
            if (eighth / 8f >= _fillAmount) break;
            Step(Rim(eighth / 8f));
        }
        Step(Rim(_fillAmount));

        void Step(int next)
        {
            mesh.AddTriangle(center, last, next);
            last = next;
        }

        int Rim(float turn)
        {
            var (sin, cos) = MathF.SinCos(turn * MathF.Tau);
            var outwards = new Vector2(_isFillReversed ? -sin : sin, cos) / Math.Max(MathF.Abs(sin), MathF.Abs(cos)) / 2;
            return mesh.AddVertex(area.Center + outwards * area.Size, uv.Center + outwards * uv.Size, color);
        }
    }
}
