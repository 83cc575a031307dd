namespace Engine;

/// <summary>
/// The light on lit sprites: daylight, which fades with the depth, and lamps. Materials with "_ADDITIONALLIGHTS" get the full light of
/// lamps, all others the share in <see cref="LampShareInDaylight"/>.
/// </summary>
public static class Lighting
{
    /// <summary>
    /// The largest number of lamps that shaders support. If there are more, the first ones that reach into the view are used.
    /// </summary>
    internal const int MostLamps = 16;

    static readonly Vector4[] _lamps = new Vector4[MostLamps * 4];
    static int _lampCount;
    /// <summary>The camera's position, and half of its view at a distance of 0 and for each unit of distance.</summary>
    static Vector3 _eye;
    static Vector2 _viewAtEye, _viewGrowth;
    /// <summary>Whether the view is parallel to the axes.</summary>
    static bool _isUpright;

    static Lighting()
    {
        Statics.OnReset(Reset);
        Reset();
    }

    static void Reset()
    {
        SurfaceColor = DeepColor = Color.White;
        (FadeFrom, FadeTo) = (0, 400);
        LampShareInDaylight = 0.025f;
        _lampCount = 0;
    }

    public static Color SurfaceColor { get; set; }
    public static Color DeepColor { get; set; }
    /// <summary>The depths between which the upper colour fades into the lower one.</summary>
    public static float FadeFrom { get; set; }
    public static float FadeTo { get; set; }
    public static float LampShareInDaylight { get; set; }

    /// <summary>Collects the lamps for the current camera, beginning with the one that is nearest to its middle.</summary>
    internal static void Gather(Camera camera)
    {
        _lampCount = 0;
        (_eye, _isUpright) = (camera.transform.Position, camera.transform.Rotation == Quaternion.Identity);
        _viewAtEye = camera.HalfViewAt(0);
        _viewGrowth = camera.HalfViewAt(1) - _viewAtEye;
        var nearest = float.MaxValue;
        foreach (var light in Light.Burning)
        {
            if (light is null || _lampCount == MostLamps) continue;
            var place = light.transform.DrawnPosition;
            if (light.Intensity <= 0 || light.Range <= 0 || !camera.CanSee(new Bounds(place, new(light.Range)))) continue;

            var to = _lamps.AsSpan(_lampCount++ * 4, 4);
            var color = light.Color * light.Intensity;
            var (inner, outer) = (HalfCosine(Math.Min(light.InnerAngle, light.OuterAngle)), HalfCosine(light.OuterAngle));
            to[0] = new(place, 1 / (light.Range * light.Range));
            to[1] = new(color.R, color.G, color.B, 1 / Math.Max(inner - outer, 0.0001f));
            to[2] = new(light.transform.Forward, outer);
            to[3] = new(light.Layers & 0xffff, light.Layers >> 16 & 0xffff, 0, 0);

            var distance = Vector2.DistanceSquared(place.XY(), _eye.XY());
            if (distance >= nearest) continue;
            nearest = distance;
            for (var part = 0; part < 4; part++) (_lamps[part], to[part]) = (to[part], _lamps[part]);
        }
    }

    /// <summary>
    /// Returns how many lamps are needed to light a box: all up to the last one that reaches its visible part, but at least one.
    /// </summary>
    internal static int LampsFor(Bounds box)
    {
        if (_isUpright)
        {
            var view = (_viewAtEye + _viewGrowth * (box.Max.Z - _eye.Z)).XYZ(float.PositiveInfinity);
            box = Bounds.FromMinMax(Vector3.Max(box.Min, _eye - view), Vector3.Min(box.Max, _eye + view));
        }
        for (var last = _lampCount - 1; last > 0; last--)
        {
            var lamp = _lamps[last * 4];
            var place = new Vector3(lamp.X, lamp.Y, lamp.Z);
            if (Vector3.DistanceSquared(place, Vector3.Clamp(place, box.Min, box.Max)) * lamp.W < 1) return last + 1;
        }
        return 1;
    }

    static float HalfCosine(float degrees) => MathF.Cos(Math.Clamp(degrees, 0, 360) * MathF.PI / 360);

    internal static void Apply(int lampPlace, int countPlace, int daylightPlace)
    {
        Gpu.Set(lampPlace, _lamps.AsSpan(0, _lampCount * 4));
        Gpu.Set(countPlace, new Vector4(_lampCount, LampShareInDaylight, 0, 0));
        var span = Math.Max(FadeTo - FadeFrom, 0.001f);
        Gpu.Set(daylightPlace, [SurfaceColor, DeepColor, new(FadeFrom, FadeFrom + span, 1 / span, 0)]);
    }
}

/// <summary>A spot light. It is placed in front of the picture plane and shines along its forward axis.</summary>
public sealed class Light : Component
{
    internal static readonly Roll<Light> Burning = new();

    [Authored] Color _color = Color.White;
    [Authored] float _intensity = 250;
    [Authored] float _range = 13;
    [Authored] float _innerAngle = 17;
    [Authored] float _outerAngle = 120;
    [Authored] LayerMask _layers = Engine.Layers.Everything;

    public Color Color { get => _color; set => _color = value; }
    /// <summary>The brightness at a distance of 1. It decreases with the square of the distance.</summary>
    public float Intensity { get => _intensity; set => _intensity = value; }
    /// <summary>The largest distance that it lights.</summary>
    public float Range { get => _range; set => _range = value; }
    /// <summary>The full angle of the cone that is lit at full brightness, in degrees.</summary>
    public float InnerAngle { get => _innerAngle; set => _innerAngle = value; }
    /// <summary>The full angle beyond which there is no light, in degrees.</summary>
    public float OuterAngle { get => _outerAngle; set => _outerAngle = value; }
    /// <summary>The layers whose objects it lights.</summary>
    public LayerMask Layers { get => _layers; set => _layers = value; }

    protected internal override void WhenEnabled() => Burning.Add(this);
    protected internal override void WhenDisabled() => Burning.Remove(this);
}

/// <summary>Sets a scene's daylight: a warm colour at the surface, and another one at depth.</summary>
public sealed class Daylight : Component
{
    [Authored] Color _surfaceColor = Color.White;
    [Authored] Color _deepColor = new(0.45f, 0.45f, 0.62f);
    [Authored] float _fadeFrom = 2;
    [Authored] float _fadeTo = 120;
    [Authored] float _lampShare = 0.025f;
    /// <summary>Overrides the deep colour if it changes with the depth. Its times are depths of the camera.</summary>
    [Authored] Gradient? _deepColors = null;

    protected internal override void WhenEnabled()
    {
        (Lighting.SurfaceColor, Lighting.DeepColor) = (_surfaceColor, _deepColor);
        (Lighting.FadeFrom, Lighting.FadeTo) = (_fadeFrom, _fadeTo);
        Lighting.LampShareInDaylight = _lampShare;
    }

    protected internal override void WhenLateTicked()
    {
        if (_deepColors is not null && Camera.Main is { } camera) Lighting.DeepColor = _deepColors.Evaluate(-camera.transform.Position.Y);
    }
}
