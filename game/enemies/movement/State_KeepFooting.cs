namespace Blastrix;

/// <summary>
/// Helps a walker with ground that changes under it. It jumps when it is stuck at a crater's wall, climbs out when it is enclosed by rock,
/// and stays frozen far from the player, where the ground may be inactive.
/// </summary>
public class State_KeepFooting : MonoStateComponent
{
    const float CheckInterval = 0.3f, MinProgress = 0.08f;
    const float SearchStep = 0.5f, SearchReach = 12;

    /// <summary>At a greater height difference to the player it does not move.</summary>
    [Authored] float _awakeDistance = 16;
    [Authored] float _hopInterval = 1;

    PlatformerMotor _motor = null!;
    Body _body = null!;
    Collider _capsule = null!;
    float _nextCheckTime, _nextHopTime, _lastX;
    bool _wasWalking, _isHeld;

    protected override void OnEnter()
    {
        base.OnEnter();
        _motor = this.OwnerMovement().Motor;
        (_body, _capsule) = (_motor.GetComponent<Body>()!, _motor.GetComponent<CapsuleCollider>()!);
        (_nextCheckTime, _wasWalking) = (0, false);
        RegisterUpdate(UpdateMode.FixedUpdate, Check);
        UntilExit(() => Hold(false));
    }

    void Check()
    {
        if (!IsRunning || Clock.Now < _nextCheckTime) return;
        _nextCheckTime = Clock.Now + CheckInterval;
        var player = BRIXPlayerHelper_Blastrix.BlastrixActor;
        Hold(player.IsAlive() && MathF.Abs(player.MovementTransform.Position.Y - _body.Position.Y) > _awakeDistance);
        if (_isHeld) return;
        if (IsRock(_capsule.Bounds.Center.XY())) ClimbOut();
        else HopIfStuck();
    }

    void Hold(bool isWanted)
    {
        if (_isHeld == isWanted) return;
        _body.FreezePosition = _isHeld = isWanted;
        _body.SetVelocity(default);
    }

    bool IsRock(Vector2 point) => Physics.OverlapPoint(point, _motor.GroundLayer) is not null;

    void ClimbOut()
    {
        var centre = _capsule.Bounds.Center.XY();
        ReadOnlySpan<Vector2> ways = [Vector2.UnitY, Vector2.UnitX, -Vector2.UnitX, -Vector2.UnitY];
        for (var distance = SearchStep; distance <= SearchReach; distance += SearchStep)
            foreach (var way in ways)
            {
                if (Physics.OverlapCircle(centre + way * distance, _capsule.Bounds.Extents.X, _motor.GroundLayer) is not null) continue;
                _body.transform.Position += (way * distance).XYZ();
                _body.SetVelocity(default);
                return;
            }
    }

    void HopIfStuck()
    {
        var isWalking = _motor.MoveDirection.X != 0;
        var isStuck = isWalking && _wasWalking && MathF.Abs(_body.Position.X - _lastX) < MinProgress;
        (_wasWalking, _lastX) = (isWalking, _body.Position.X);
        if (!isStuck || Clock.Now < _nextHopTime) return;
        _nextHopTime = Clock.Now + _hopInterval;
        _motor.Jump();
    }
}
