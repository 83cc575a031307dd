namespace Engine;

/// <summary>A rectangle of a texture for use in the world. Its size depends on the pixels per unit, its position on the pivot.</summary>
public sealed class Sprite : DataAsset
{
    static readonly ushort[] _triangles = [0, 1, 2, 2, 1, 3];

    /// <param name="rect">In pixels of the texture, from the lower left.</param>
    /// <param name="pivot">The origin as a share of the rectangle, from the lower left.</param>
    /// <param name="border">The width in pixels of the left, lower, right and upper border that a sliced renderer does not stretch.</param>
    public Sprite(Texture texture, Rect rect, Vector2 pivot, float pixelsPerUnit = 100, Vector4 border = default)
    {
        (Texture, Rect, Pivot, PixelsPerUnit, Border) = (texture, rect, pivot, pixelsPerUnit, border);
        name = texture.name;

        var min = -pivot * rect.Size / pixelsPerUnit;
        Area = new Rect(min, rect.Size / pixelsPerUnit);
        var size = new Vector2(texture.Width, texture.Height);
        UvArea = new Rect(rect.Min / size, rect.Size / size);
        Vertices = Corners(Area);
        TextureCoordinates = Corners(UvArea);
    }

    /// <summary>A sprite with the whole texture and its pivot in the centre.</summary>
    public Sprite(Texture texture, float pixelsPerUnit = 100)
        : this(texture, new Rect(0, 0, texture.Width, texture.Height), new(0.5f), pixelsPerUnit) { }

    public Texture Texture { get; }
    public Rect Rect { get; }
    public Vector2 Pivot { get; }
    public float PixelsPerUnit { get; }
    public Vector4 Border { get; }

    /// <summary>The rectangle around its origin, in world units.</summary>
    public Rect Area { get; }
    public Bounds Bounds => Bounds.FromSize(Area.Center.XYZ(), Area.Size.XYZ());

    /// <summary>The corners in world units: lower left, upper left, lower right, upper right.</summary>
    public IReadOnlyList<Vector2> Vertices { get; }
    /// <summary>Three vertex indexes per triangle.</summary>
    public IReadOnlyList<ushort> Triangles => _triangles;
    /// <summary>The texture coordinates of each vertex, from 0 to 1.</summary>
    public IReadOnlyList<Vector2> TextureCoordinates { get; }

    public Rect UvArea { get; }

    static Vector2[] Corners(Rect area) => [area.Min, new(area.X, area.Max.Y), new(area.Max.X, area.Y), area.Max];
}
