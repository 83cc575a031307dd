namespace Blastrix;

/// <summary>
/// Keeps a skin upright while the unit's body rolls. The skin leans in the direction of movement, nods when a bomb turns the body, faces
/// its direction and rotates its wheels. During a jump, or while a bomb turns the skin, it shows the real rotation.
/// </summary>
public class UnitPosture : MonoStateComponent
{
    /// <summary>Below this speed, a unit that is not steered does not change the direction it faces.</summary>
    const float MinSpeed = 0.6f;
    /// <summary>Steering that is steeper than this does not turn it.</summary>
    const float MinSidewards = 0.3f;
    const float SecondsToTurn = 0.08f;
    const float Steepest = 20;

    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physics = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved(Optional = true)]
    DSGetter<DS_InputDataset> _steering = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved] DSGetter<DS_BlastrixSkin> _skin = new();
    [Authored] Transform _look;
    [Authored] Transform[] _wheels = [];
    [Authored] float _wheelRadius = 0.11f;
    /// <summary>Degrees per unit per second.</summary>
    [Authored] float _lean = 3;
    /// <summary>The share of the body's own rotation speed.</summary>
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
        // A unit that drills into a wall bounces off it.
        if (_steering.Data is { HasDirectionalInput: true, InputDirection.X: > MinSidewards or < -MinSidewards } steering)
            _side = MathF.Sign(steering.InputDirection.X);
        else if (MathF.Abs(velocity.X) > MinSpeed) _side = MathF.Sign(velocity.X);
        var share = (Clock.Delta * _speed).Clamp01();
        _facing = Math.Clamp(_facing + _side * 2 * Clock.Delta / SecondsToTurn, -1, 1);
        if (_skin.Required.TurnRequesters.Count > 0)
            _angle = MathF.IEEERemainder(Rotations.ToEuler(Actor.MovementTransform.DrawnRotation).Z, 360);
        else _angle += (Math.Clamp(body.AngularVelocity * _nod - velocity.X * _lean, -Steepest, Steepest) - _angle) * share;
        _look.DrawnRotation = Rotations.AboutZ(_angle);
        // Never turn it completely edge-on, or it would be invisible halfway through.
        _look.LocalScale = new(MathF.CopySign(Math.Max(MathF.Abs(_facing), 0.65f), _facing), 1, 1);
        _roll = (_roll - _side * velocity.X * Clock.Delta / _wheelRadius) % MathF.Tau;
        foreach (var wheel in _wheels) wheel.LocalRotation = Rotations.AboutZ(_roll * HMath.RadiansToDegrees);
    }
}
