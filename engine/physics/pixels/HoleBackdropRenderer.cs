namespace Engine;

/// <summary>
/// Draws a material behind the holes of a destructible sprite. Blocks of the field without holes are skipped, so a narrow shaft only costs
/// a narrow strip instead of a second layer over the whole window.
/// </summary>
public class HoleBackdropRenderer : Renderer
{
    [Authored] DestructibleSprite _sprite = null!;

    internal DestructibleSprite Sprite => _sprite;

    protected internal override Bounds BoundsIn(in Matrix4x4 toWorld) =>
        _sprite is { IsReady: true } ? BoundsOf(new(0, 0, 1, 1), _sprite.FieldToWorld) : new(toWorld.Translation, default);

    protected internal override void Draw(Batcher to, in Matrix4x4 toWorld, Camera camera)
    {
        if (_sprite.Field is not { } field) return;
        var areas = FieldBlocks.Cover(field.Blocks.Open, stackalloc Rect[FieldBlocks.MostAreas]);
        var fieldToWorld = _sprite.FieldToWorld;
        foreach (var area in areas)
            to.AddQuad(Look, null, Properties, new Quad
            {
                A = Place(area.Min), B = Place(new(area.X, area.Max.Y)), C = Place(new(area.Max.X, area.Y)), D = Place(area.Max),
                Uv = area,
                Style = Brush(Color.White),
            });
        foreach (var area in areas)
        {
            var (min, max) = (Place(area.Min).XY(), Place(area.Max).XY());
            DrawOver(to, new(min, max - min));
        }

        Vector3 Place(Vector2 inField) => Vector3.Transform(inField.XYZ(), fieldToWorld);
    }

    /// <summary>Called for each drawn area after all of them have been drawn, in world space.</summary>
    protected virtual void DrawOver(Batcher to, Rect area) { }
}
