namespace Blastrix;

/// <summary>Placed on a bomb, it makes the edges of the holes glow for some time.</summary>
public class HotBlast : Component
{
    public Color Color = Color.White;
    /// <summary>Seconds from the last blast until the rock has cooled.</summary>
    public float CoolingTime = 3;
}

/// <summary>
/// Makes the edges glow that the latest series of hot blasts has cut. The blasts' stamps are painted into a coarse texture that repeats
/// across the world, which the ground's shader reads. The shader knows the exact edges itself, so the glow stays correct when later blasts
/// change them.
/// </summary>
public class State_GlowingRims : MonoStateComponent
{
    /// <summary>Seconds without a blast after which a new series begins.</summary>
    const float LongestPause = 0.6f;
    /// <summary>The texture's width in the world, which is the width of a map, and in pixels.</summary>
    const float Width = 48;
    const int Pixels = 256;
    /// <summary>How much larger than its stamp a blast is painted, because the texture is coarser than the edges.</summary>
    const float Margin = 0.4f;

    static readonly int _picture = PropertyId.Of("_HeatTex"), _width = PropertyId.Of("_HeatWidth"), _color = PropertyId.Of("_HeatColor");

    [Authored] EventField<ExplosionSignalArgs> _explosionEventSignal = new();
    [Authored] EventField<ResetMapRequestArgs> _resetMapEvent = new();
    readonly List<ExplosionSignalArgs> _unpainted = [];
    Texture? _heated;
    HotBlast? _heat;
    float _lastBlastTime;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_explosionEventSignal, OnExplosion);
        RegisterToEventField(_resetMapEvent, OnMapReset);
        RegisterUpdate(UpdateMode.Update, CoolDown);
        UntilExit(End);
    }

    void OnExplosion(EventArgs args, ExplosionSignalArgs explosion)
    {
        if (explosion.RequestingActor?.GetComponent<HotBlast>() is not { } hot) return;
        if (DS_MapLoad.GlobalSingle.ActiveMapItem?.GetTexture(explosion.ExplosionShape) is not { } shape) return;
        if (hot != _heat || Clock.Now - _lastBlastTime > LongestPause) Clear();
        (_heat, _lastBlastTime) = (hot, Clock.Now);
        _unpainted.Add(explosion);
        shape.PrepareTexture(this, PaintAll);
        Material.Shared.SetTexture(_picture, _heated);
        Material.Shared.SetFloat(_width, Width);
    }

    void Clear()
    {
        _unpainted.Clear();
        _heated ??= new Texture(Pixels, Pixels, "Heat", repeats: true);
        _heated.Pixels.Clear();
        _heated.MarkChanged();
    }

    void PaintAll(ExplosionTextureInfo shape)
    {
        for (var i = _unpainted.Count - 1; i >= 0; i--)
        {
            if (_unpainted[i].ExplosionShape != shape.TextureIndex) continue;
            Paint(_unpainted[i], shape);
            _unpainted.RemoveAt(i);
        }
        shape.ReleaseTexture(this, PaintAll);
    }

    void Paint(in ExplosionSignalArgs explosion, ExplosionTextureInfo shape)
    {
        var stamp = shape.MediumSizeAsset!;
        var size = explosion.Size * shape.ScaleMultiplier + new Vector2(Margin);
        if (!Matrix4x4.Invert(PaintRequest.StampMatrix(explosion.Position.XY(), size, explosion.Rotation), out var toStamp)) return;
        var (colors, shades, side) = (stamp.ColorCache!, stamp.ShadesFor(explosion.Size.X), stamp.Texture2D.LoadedAsset!.Width);
        const float pixel = Width / Pixels;
        var (centre, reach) = (explosion.Position.XY() / pixel, size.Length() / 2 / pixel);
        var pixels = _heated!.Pixels;
        for (var y = (int)MathF.Floor(centre.Y - reach); y <= centre.Y + reach; y++)
            for (var x = (int)MathF.Floor(centre.X - reach); x <= centre.X + reach; x++)
            {
                var at = Vector2.Transform(new Vector2(x + 0.5f, y + 0.5f) * pixel, toStamp);
                if (at.X is < 0 or >= 1 || at.Y is < 0 or >= 1) continue;
                var shade = colors[(int)(at.Y * (colors.Length / side)) * side + (int)(at.X * side)].R;
                var warmth = (byte)(255 - (shades?[shade].R ?? shade));
                ref var known = ref pixels[(y & Pixels - 1) * Pixels + (x & Pixels - 1)];
                if (warmth > known.A) known = new(warmth, warmth, warmth, warmth);
            }
        _heated.MarkChanged();
    }

    void OnMapReset(EventArgs args, ResetMapRequestArgs reset) => End();

    void CoolDown()
    {
        if (_heat is null) return;
        var cooled = (Clock.Now - _lastBlastTime) / _heat.CoolingTime;
        if (cooled < 1) Material.Shared.SetColor(_color, _heat.Color.WithAlpha(1 - cooled * cooled));
        else End();
    }

    void End()
    {
        _heat = null;
        _unpainted.Clear();
        Material.Shared.Remove(_width);
    }
}
