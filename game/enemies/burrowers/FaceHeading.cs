namespace Blastrix;

/// <summary>Mirrors and tilts a figure that is drawn facing left, so that it looks where it is going and is never upside down.</summary>
public class FaceHeading : Component
{
    const float LeastSpeed = 0.3f, LeastSideways = 0.2f, TurnRate = 12;

    /// <summary>If set, the figure faces along this transform's up axis instead of its own movement.</summary>
    [Authored] Transform? _along;
    [Authored] float _maxTilt = 35;
    Vector2 lastPosition, heading;
    float pitch;
    bool facesRight;

    protected override void WhenEnabled() => (lastPosition, heading, pitch) = (transform.Position.XY(), -Vector2.UnitX, 0);

    protected override void WhenLateTicked()
    {
        var step = transform.Position.XY() - lastPosition;
        lastPosition += step;
        if (_along is not null) heading = _along.Up.XY();
        else if (step.Length() > LeastSpeed * Clock.Delta) heading = Vector2.Normalize(step);

        if (MathF.Abs(heading.X) > LeastSideways) facesRight = heading.X > 0;
        var wanted = Math.Clamp(float.RadiansToDegrees(MathF.Atan2(heading.Y, MathF.Abs(heading.X))), -_maxTilt, _maxTilt);
        pitch = float.Lerp(pitch, wanted, (TurnRate * Clock.Delta).Clamp01());
        transform.LocalScale = new(facesRight ? -1 : 1, 1, 1);
        transform.LocalRotation = Rotations.AboutZ(facesRight ? pitch : -pitch);
    }
}
