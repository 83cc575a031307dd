namespace Engine;

/// <summary>
/// A simple shape with three flat tones and an ink outline. Only cameras with a depth buffer draw it. Solids of one object tree with the
/// same <see cref="Outline"/> have no ink between them, as the parts of a leg.
/// </summary>
public sealed class Solid : Renderer
{
    [Authored] SolidKind _kind;
    [Authored] Vector3 _size = Vector3.One;
    [Authored] Vector3 _center;
    [Authored] Vector3 _top = Vector3.UnitY;
    [Authored] float _taper = 1;
    [Authored] Paint _paint = null!;
    [Authored] float _ink = 0.015f;
    [Authored] string _outline = "";
    [Authored] bool _isLitFromView;

    SolidShape? _shape;
    float _opacity = 1;

    public SolidKind Kind { get => _kind; set => (_kind, _shape) = (value, null); }
    /// <summary>The size along the object's axes.</summary>
    public Vector3 Size { get => _size; set => (_size, _shape) = (value, null); }
    /// <summary>The centre in the object's space.</summary>
    public Vector3 Center { get => _center; set => _center = value; }
    /// <summary>Where the top of a round shape points.</summary>
    internal Vector3 Top => _top;
    public Paint Paint { get => _paint; set => _paint = value; }
    /// <summary>
    /// Whether the light on flat faces comes from the viewer's upper left, as it always does on round shapes. Otherwise it stays in its
    /// place, since a wall must not flicker between two tones when the camera turns.
    /// </summary>
    public bool IsLitFromView { get => _isLitFromView; set => _isLitFromView = value; }
    /// <summary>The name of the outline that it shares with other solids of its object tree; empty for its own.</summary>
    public string Outline => _outline;
    /// <summary>The width of the outline; 0 for none.</summary>
    public float Ink { get => _ink; set => (_ink, _shape) = (value, null); }
    /// <summary>What is behind a solid shows through if this is less than 1. It is rounded to quarters.</summary>
    public float Opacity
    {
        get => _opacity;
        set => _opacity = Math.Clamp(MathF.Round(value * DepthTarget.Samples) / DepthTarget.Samples, 0, 1);
    }

    internal SolidShape Shape => _shape ??= SolidShape.Of(new(_kind, _size, _top, _taper, _ink));

    protected internal override Bounds BoundsIn(in Matrix4x4 toWorld)
    {
        // Half shapes reach up by their whole height.
        var half = (_kind is SolidKind.HalfBall or SolidKind.Arch ? _size : _size / 2) + new Vector3(_ink);
        return new(Vector3.Transform(_center, toWorld), new(
            MathF.Abs(toWorld.M11 * half.X) + MathF.Abs(toWorld.M21 * half.Y) + MathF.Abs(toWorld.M31 * half.Z),
            MathF.Abs(toWorld.M12 * half.X) + MathF.Abs(toWorld.M22 * half.Y) + MathF.Abs(toWorld.M32 * half.Z),
            MathF.Abs(toWorld.M13 * half.X) + MathF.Abs(toWorld.M23 * half.Y) + MathF.Abs(toWorld.M33 * half.Z)));
    }

    /// <summary>Does nothing, because <see cref="SolidPainter"/> draws all solids before everything else.</summary>
    protected internal override void Draw(Batcher to, in Matrix4x4 toWorld, Camera camera) { }
}
