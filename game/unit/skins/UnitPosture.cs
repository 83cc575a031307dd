namespace Blastrix;

/// <summary>
/// Holds a skin's look upright over the unit's rolling body: it leans into its way, nods when a bomb turns it, faces where it goes
/// and lets its wheels run. While a jump or a bomb turns the skin, the look turns with it.
/// </summary>
public class UnitPosture : MonoStateComponent
{
    /// <summary>Slower than this it keeps facing where it did.</summary>
    const float LeastSpeed = 0.6f;
    const float SecondsToTurn = 0.08f;
    const float Steepest = 20;

    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physics = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved] DSGetter<DS_BlastrixSkin> _skin = new();
    [Authored] Transform _look;
    [Authored] Transform[] _wheels = [];
    [Authored] float _wheelRadius = 0.11f;
    /// <summary>Degrees for each unit a second.</summary>
    [Authored] float _lean = 3;
    /// <summary>The share of the body's own turning.</summary>
    [Authored] float _nod = 0.03f;
    /// <summary>How fast it follows.</summary>
    [Authored] float _speed = 12;
    float _angle, _facing = 1, _side = 1, _roll;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.LateUpdate, Pose);
    }

    void Pose()
    {
        var body = _physics.Required.Rigidbody!;
        var velocity = body.Velocity;
        if (MathF.Abs(velocity.X) > LeastSpeed) _side = MathF.Sign(velocity.X);
        var share = (Clock.Delta * _speed).Clamp01();
        _facing = Math.Clamp(_facing + _side * 2 * Clock.Delta / SecondsToTurn, -1, 1);
        if (_skin.Required.TurnRequesters.Count > 0) _angle = MathF.IEEERemainder(Rotations.ToEuler(Actor.MovementTransform.DrawnRotation).Z, 360);
        else _angle += (Math.Clamp(body.AngularVelocity * _nod - velocity.X * _lean, -Steepest, Steepest) - _angle) * share;
        _look.DrawnRotation = Rotations.AboutZ(_angle);
        // Never edge on, or it would vanish half way round.
        _look.LocalScale = new(MathF.CopySign(Math.Max(MathF.Abs(_facing), 0.65f), _facing), 1, 1);
        _roll = (_roll - _side * velocity.X * Clock.Delta / _wheelRadius) % MathF.Tau;
        foreach (var wheel in _wheels) wheel.LocalRotation = Rotations.AboutZ(_roll * HMath.RadiansToDegrees);
    }
}
