namespace Engine;

/// <summary>
/// Draws the remaining parts of a rectangle with a destructible sprite. Blocks without any cuts are drawn as if they were whole, which
/// costs half as much, and empty blocks are skipped.
/// </summary>
public sealed class RockRenderer : Renderer
{
    static readonly int _isCutId = PropertyId.Of("_IsDSpriteActive");
    static readonly PropertySet _untouched = new();

    [Authored] DestructibleSprite _sprite = null!;
    /// <summary>The size of the rectangle, centred on the object.</summary>
    [Authored] Vector2 _size = new(1);

    Rect Area => new(-_size / 2, _size);

    /// <summary>Returns whether no cut has changed anything within a box in world space.</summary>
    public bool IsWholeWithin(in Bounds box)
    {
        if (_sprite.Field is not { } field) return true;
        var area = Bounds;
        return (field.Blocks.Touched & FieldBlocks.Under(new((box.Min - area.Min).XY() / area.Size.XY(), box.Size.XY() / area.Size.XY())))
            == 0;
    }

    protected internal override Bounds BoundsIn(in Matrix4x4 toWorld) => BoundsOf(Area, toWorld);

    protected internal override void Draw(Batcher to, in Matrix4x4 toWorld, Camera camera)
    {
        var (touched, empty) = _sprite.Field is { Blocks: var blocks } ? (blocks.Touched, blocks.Empty) : default;
        _untouched.CopyFrom(Properties);
        _untouched.SetFloat(_isCutId, 0);
        Fill(to, toWorld, ~touched, Look.Opaque, _untouched);
        Fill(to, toWorld, touched & ~empty, Look, Properties);
    }

    void Fill(Batcher to, in Matrix4x4 toWorld, ulong blocks, Material material, PropertySet? values)
    {
        var area = Area;
        foreach (var part in FieldBlocks.Cover(blocks, stackalloc Rect[FieldBlocks.MostAreas]))
        {
            var (min, max) = (area.Min + part.Min * area.Size, area.Min + part.Max * area.Size);
            to.AddQuad(material, null, values, new Quad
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
