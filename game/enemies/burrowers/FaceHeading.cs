namespace Blastrix;

/// <summary>
/// Mirrors and tilts a figure that is drawn facing left, so that it faces its direction of movement and is never upside down.
/// </summary>
public class FaceHeading : Component
{
    const float MinSpeed = 0.3f, MinSideways = 0.2f, TurnRate = 12;

    /// <summary>If set, the figure faces along this transform's up axis instead of its own movement.</summary>
    [Authored] Transform? _along;
    [Authored] float _maxTilt = 35;
    Vector2 _lastPosition, _heading;
    float _pitch;
    bool _facesRight;

    protected override void WhenEnabled() => (_lastPosition, _heading, _pitch) = (transform.Position.XY(), -Vector2.UnitX, 0);

    protected override void WhenLateTicked()
    {
        var step = transform.Position.XY() - _lastPosition;
        _lastPosition += step;
        if (_along is not null) _heading = _along.Up.XY();
        else if (step.Length() > MinSpeed * Clock.Delta) _heading = Vector2.Normalize(step);

        if (MathF.Abs(_heading.X) > MinSideways) _facesRight = _heading.X > 0;
        var wanted = Math.Clamp(float.RadiansToDegrees(MathF.Atan2(_heading.Y, MathF.Abs(_heading.X))), -_maxTilt, _maxTilt);
        _pitch = float.Lerp(_pitch, wanted, (TurnRate * Clock.Delta).Clamp01());
        transform.LocalScale = new(_facesRight ? -1 : 1, 1, 1);
        transform.LocalRotation = Rotations.AboutZ(_facesRight ? _pitch : -_pitch);
    }
}
