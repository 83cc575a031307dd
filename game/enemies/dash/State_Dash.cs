namespace Blastrix;

/// <summary>Moves the enemy forward along a speed curve, with its motor disabled. It does not finish by itself.</summary>
public class State_Dash : MonoStateComponent
{
    public enum DashDirectionType { Target = 0, Right = 1 }

    [Authored, Resolved] DSGetter<DS_ActorTargeting> _targetingData = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsData = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] DashDirectionType _dashDirection;
    [Authored] AnimationCurve _speedCurve = AnimationCurve.Constant(0, 1, 1);
    [Authored] float _speedMultiplier = 10;
    [Authored] float _dashDuration = 0.5f;
    Vector3 _calculatedDirection;
    float _timer;

    protected override void OnEnter()
    {
        base.OnEnter();
        var body = _physicsData.Required.Rigidbody!;
        var motor = body.GetComponent<PlatformerMotor>();
        (_timer, _calculatedDirection) = (0, DirectionFrom(body.transform));
        motor?.enabled = false;
        RegisterUpdate(UpdateMode.FixedUpdate, Push);
        UntilExit(() =>
        {
            motor?.enabled = true;
            if (body.IsAlive()) body.SetVelocity(default);
        });
    }

    Vector3 DirectionFrom(Transform body)
    {
        if (_dashDirection == DashDirectionType.Right) return body.Right;
        return _targetingData.Required.ClosestTarget is { } target
            ? body.Position.DirectionTo(target.MovementTransform.Position.WithY(body.Position.Y))
            : Vector3.UnitX;
    }

    void Push()
    {
        if ((_timer += Clock.Delta) < _dashDuration)
            _physicsData.Required.Velocity = _calculatedDirection * (_speedCurve.Evaluate(_timer / _dashDuration) * _speedMultiplier);
    }
}
