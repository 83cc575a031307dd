namespace Engine;

/// <summary>
/// Draws what is left of a rectangle that a destructible sprite holds. Where no cut has come near, it is drawn as if it were whole, which
/// costs half as much, and where nothing is left, not at all.
/// </summary>
public sealed class RockRenderer : Renderer
{
    static readonly int isCutId = PropertyId.Of("_IsDSpriteActive");
    static readonly PropertySet untouched = new();

    [Authored] DestructibleSprite _sprite = null!;
    /// <summary>The size of the rectangle about the object's place.</summary>
    [Authored] Vector2 _size = new(1);

    Rect Area => new(-_size / 2, _size);

    /// <summary>Whether no cut has left its mark within a box in the world.</summary>
    public bool IsWholeWithin(in Bounds box)
    {
        if (_sprite.Field is not { } field) return true;
        var area = Bounds;
        return (field.Blocks.Touched & FieldBlocks.Under(new((box.Min - area.Min).XY() / area.Size.XY(), box.Size.XY() / area.Size.XY()))) == 0;
    }

    protected internal override Bounds BoundsIn(in Matrix4x4 toWorld) => BoundsOf(Area, toWorld);

    protected internal override void Draw(Batcher to, in Matrix4x4 toWorld, Camera camera)
    {
        var (touched, empty) = _sprite.Field is { Blocks: var blocks } ? (blocks.Touched, blocks.Empty) : default;
        untouched.CopyFrom(Properties);
        untouched.SetFloat(isCutId, 0);
        Fill(to, toWorld, ~touched, untouched);
        Fill(to, toWorld, touched & ~empty, Properties);
    }

    void Fill(Batcher to, in Matrix4x4 toWorld, ulong blocks, PropertySet? values)
    {
        var area = Area;
        foreach (var part in FieldBlocks.Cover(blocks, stackalloc Rect[FieldBlocks.MostAreas]))
        {
            var (min, max) = (area.Min + part.Min * area.Size, area.Min + part.Max * area.Size);
            to.AddQuad(Look, null, values, new Quad
            {
                A = Vector3.Transform(min.XYZ(), toWorld),
                B = Vector3.Transform(new(min.X, max.Y, 0), toWorld),
                C = Vector3.Transform(new(max.X, min.Y, 0), toWorld),
                D = Vector3.Transform(max.XYZ(), toWorld),
                Uv = part,
                Style = Brush(Color.White),
            });
        }
    }
}
