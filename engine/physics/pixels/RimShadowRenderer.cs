namespace Engine;

/// <summary>
/// Draws the shadow that a destructible sprite casts on what is behind it: its own shape, shifted, in the colour and material of this
/// renderer. It shows in the sprite's holes and in a strip beyond its borders, where it goes on over the holes of the next sprite.
/// </summary>
public class RimShadowRenderer : Renderer
{
    const ulong LastColumn = 0x8080808080808080;

    /// <summary>Knows where the holes are. Without one the shape is a solid rectangle.</summary>
    [Authored] HoleBackdropRenderer? _holes = null;
    /// <summary>The extent of the solid rectangle, about the object.</summary>
    [Authored] Vector2 _size = new(1);
    /// <summary>How far the shadow falls: to the right and down, by less than a block of the sprite.</summary>
    [Authored] Vector2 _cast = new(0.2f, -0.3f);
    [Authored] Color _color = Color.Black;
    /// <summary>The width of the line along the borders, if there is one.</summary>
    [Authored] float _borderWidth = 0.07f;
    [Authored] Color _borderColor = Color.Black;

    /// <summary>Whether the shape has a line along its straight borders: for ground that stands while its neighbours are cut away.</summary>
    public bool HasBorder { get; set; }

    DestructibleSprite? Sprite => _holes?.Sprite;

    protected internal override Bounds BoundsIn(in Matrix4x4 toWorld)
    {
        var area = AreaIn(toWorld);
        return BoundsOf(new(area.Min + _cast with { X = -_borderWidth }, area.Size + Vector2.Abs(_cast) + new Vector2(_borderWidth)), Matrix4x4.Identity);
    }

    protected internal override void Draw(Batcher to, in Matrix4x4 toWorld, Camera camera)
    {
        var area = AreaIn(toWorld);
        var shape = Sprite is { } sprite ? sprite.AlphaTexture : Texture.White;
        if (shape is null) return;
        var shadow = new Rect(area.Min + _cast, area.Size);
        Add(new(area.Max.X, shadow.Y, _cast.X, area.Height));
        Add(new(shadow.X, shadow.Y, area.Width - _cast.X, -_cast.Y));
        if (Sprite is { Field.Blocks: var blocks }) AddWithin(Shaded(blocks));
        if (HasBorder) AddBorder();

        void AddWithin(ulong shaded)
        {
            foreach (var part in FieldBlocks.Cover(shaded, stackalloc Rect[FieldBlocks.MostAreas]))
            {
                var min = area.Min + part.Min * area.Size;
                var (low, high) = (Vector2.Max(min, shadow.Min), Vector2.Min(min + part.Size * area.Size, shadow.Max));
                Add(new(low, high - low));
            }
        }

        // Each side takes the shape of its outermost pixels.
        void AddBorder()
        {
            var (width, height) = (area.Width, area.Height);
            Draw(new(area.X - _borderWidth, area.Y, _borderWidth, height), new(0, 0, 0, 1), _borderColor);
            Draw(new(area.Max.X, area.Y, _borderWidth, height), new(1, 0, 0, 1), _borderColor);
            Draw(new(area.X, area.Y - _borderWidth, width, _borderWidth), new(0, 0, 1, 0), _borderColor);
            Draw(new(area.X, area.Max.Y, width, _borderWidth), new(0, 1, 1, 0), _borderColor);
        }

        void Add(Rect part) => Draw(part, new((part.Min - shadow.Min) / shadow.Size, part.Size / shadow.Size), _color);

        void Draw(Rect part, Rect uv, Color color) =>
            to.AddQuad(Look, shape, Properties, new Quad
            {
                A = part.Min.XYZ(),
                B = new(part.X, part.Max.Y, 0),
                C = new(part.Max.X, part.Y, 0),
                D = part.Max.XYZ(),
                Uv = uv,
                Style = Brush(color),
            });
    }

    Rect AreaIn(in Matrix4x4 toWorld)
    {
        if (Sprite is not { } sprite) return new(toWorld.Translation.XY() - _size / 2, _size);
        var (min, max) = (Vector2.Transform(Vector2.Zero, sprite.FieldToWorld), Vector2.Transform(Vector2.One, sprite.FieldToWorld));
        return new(min, max - min);
    }

    // Blocks with a hole that have rock in themselves or in the neighbours to the left and above.
    static ulong Shaded(FieldBlocks blocks)
    {
        var rock = ~blocks.Empty;
        rock |= (rock & ~LastColumn) << 1;
        rock |= rock >> FieldBlocks.Side;
        return blocks.Open & rock;
    }
}
