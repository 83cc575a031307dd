/*
 * Builds the image's mesh from copies of one sprite. Paint hands the image's own rectangle and the
 * sprite's UV area to AddTiles, which lays out the grid row by row and then tints the vertices if
 * the gradient is on. The property setters go through Change, so the shape is marked for
 * rebuilding only when a value really differs.
 */
namespace Blastrix;

/// <summary>Repeats its sprite in a grid that can scroll, with gaps and a gradient. Tiles at the edge are cut off, not squeezed.</summary>
[Toolkit]
public class ImageWithTileOffset : Image
{
    public enum GradientMode { Horizontal = 0, Vertical = 1, Both = 2 }

    const float SmallestStep = 0.001f;

    [Authored] Vector2 _tileOffset;
    [Authored] Vector2 _distanceBetweenTiles;
    [Authored] Vector2 _tiling = Vector2.One;
    [Authored] bool _useGradient;
    [Authored] GradientMode _gradientMode;
    [Authored] Color _horizontalGradientLeft = Color.White;
    [Authored] Color _horizontalGradientRight = Color.White;
    [Authored] Color _verticalGradientBottom = Color.White;
    [Authored] Color _verticalGradientTop = Color.White;

    /// <summary>How far the grid has scrolled, in tiles.</summary>
    public Vector2 TileOffset { get => _tileOffset; set => Change(ref _tileOffset, value); }
    public Vector2 DistanceBetweenTiles { get => _distanceBetweenTiles; set => Change(ref _distanceBetweenTiles, value); }
    /// <summary>How many tiles would fill the width and the height without gaps.</summary>
    public Vector2 Tiling { get => _tiling; set => Change(ref _tiling, value); }
    public bool UseGradient { get => _useGradient; set => Change(ref _useGradient, value); }
    public GradientMode Gradient { get => _gradientMode; set => Change(ref _gradientMode, value); }

    public bool ShowHorizontalGradientColors() => _useGradient && _gradientMode != GradientMode.Vertical;
    public bool ShowVerticalGradientColors() => _useGradient && _gradientMode != GradientMode.Horizontal;

    /// <summary>Adds the tiles that cover an area.</summary>
    public void AddTiles(CanvasMesh mesh, Rect area, Rect uv)
    {
        // Both sizes and tilings are divisors below, so zero or negative ones add nothing.
        if (_tiling.X <= 0 || _tiling.Y <= 0 || area.Width <= 0 || area.Height <= 0) return;
        var tile = area.Size / _tiling;
        // A negative gap can cancel the tile's size; the minimum step keeps the loops advancing.
        var step = Vector2.Max(tile + _distanceBetweenTiles, new(SmallestStep));
        // Only the fraction of the offset counts, since whole tiles look the same: 1.25 starts a
        // quarter step before the edge, and -0.25 three quarters. An area 100 wide from 0, with
        // tiling 2, gap 10 and offset 0.5, has tiles of 50 at -30, 30 and 90.
        var start = area.Min - step * (_tileOffset - new Vector2(MathF.Floor(_tileOffset.X), MathF.Floor(_tileOffset.Y)));
        for (var y = start.Y; y < area.Max.Y; y += step.Y)
            for (var x = start.X; x < area.Max.X; x += step.X)
                mesh.AddQuad(new(new(x, y), tile), uv, Color, area);
        if (!_useGradient) return;
        // The share is measured across the whole area, so the gradient spans the grid instead of
        // restarting in each tile.
        foreach (ref var vertex in mesh.Vertices) vertex.Color = Color * GradientAt((vertex.Position - area.Min) / area.Size);
    }

    protected override void Paint(CanvasMesh mesh)
    {
        if (Sprite is not null) AddTiles(mesh, Rect.Rect, Sprite.UvArea);
    }

    Color GradientAt(Vector2 share)
    {
        var across = Color.Lerp(_horizontalGradientLeft, _horizontalGradientRight, share.X);
        var up = Color.Lerp(_verticalGradientBottom, _verticalGradientTop, share.Y);
        return _gradientMode switch
        {
            GradientMode.Horizontal => across,
            GradientMode.Vertical => up,
            _ => Color.Lerp(across, up, 0.5f),
        };
    }

    void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        MarkShapeChanged();
    }
}
