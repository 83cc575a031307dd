namespace Blastrix;

/// <summary>
/// Holds the unit's look upright over its rolling body: it leans into its way, nods when a bomb turns it, faces where it goes
/// and lets its wheels run. While a jump or a bomb turns the skin, the look turns with it.
/// </summary>
public class UnitPosture : Component
{
    /// <summary>Slower than this it keeps facing where it did.</summary>
    const float LeastSpeed = 0.6f;
    const float SecondsToTurn = 0.08f;
    const float Steepest = 20;

    [Authored] Body _body = null!;
    [Authored] Actor? _skin;
    [Authored] Transform[] _wheels = [];
    [Authored] float _wheelRadius = 0.11f;
    /// <summary>Degrees for each unit a second.</summary>
    [Authored] float _lean = 3;
    /// <summary>The share of the body's own turning.</summary>
    [Authored] float _nod = 0.03f;
    /// <summary>How fast it follows.</summary>
    [Authored] float _speed = 12;
    float angle, facing = 1, side = 1, roll;
    DS_BlastrixSkin? skinData;

    protected override void WhenLateTicked()
    {
        var velocity = _body.Velocity;
        if (MathF.Abs(velocity.X) > LeastSpeed) side = MathF.Sign(velocity.X);
        var share = (Clock.Delta * _speed).Clamp01();
        facing = Math.Clamp(facing + side * 2 * Clock.Delta / SecondsToTurn, -1, 1);
        skinData ??= _skin?.TryGetDataSet<DS_BlastrixSkin>();
        if (skinData is { TurnRequesters.Count: > 0 }) angle = MathF.IEEERemainder(Rotations.ToEuler(_skin!.MovementTransform.DrawnRotation).Z, 360);
        else angle += (Math.Clamp(_body.AngularVelocity * _nod - velocity.X * _lean, -Steepest, Steepest) - angle) * share;
        transform.DrawnRotation = Rotations.AboutZ(angle);
        // Never edge on, or it would vanish half way round.
        transform.LocalScale = new(MathF.CopySign(Math.Max(MathF.Abs(facing), 0.65f), facing), 1, 1);
        roll = (roll - side * velocity.X * Clock.Delta / _wheelRadius) % MathF.Tau;
        foreach (var wheel in _wheels) wheel.LocalRotation = Rotations.AboutZ(roll * HMath.RadiansToDegrees);
    }
}
