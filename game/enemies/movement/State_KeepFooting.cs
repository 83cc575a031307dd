namespace Blastrix;

/// <summary>
/// Gets a walker through ground that changes under it. It hops when a crater's wall holds it up, climbs out when rock has closed
/// around it, and is held still far from the player, where the ground may be asleep.
/// </summary>
public class State_KeepFooting : MonoStateComponent
{
    const float CheckInterval = 0.3f, LeastProgress = 0.08f;
    const float SearchStep = 0.5f, SearchReach = 12;

    /// <summary>Beyond this height above or below the player it does not move.</summary>
    [Authored] float _awakeDistance = 16;
    [Authored] float _hopInterval = 1;

    PlatformerMotor motor = null!;
    Body body = null!;
    Collider capsule = null!;
    float nextCheckTime, nextHopTime, lastX;
    bool wasWalking, isHeld;

    protected override void OnEnter()
    {
        base.OnEnter();
        motor = this.OwnerMovement().Motor;
        (body, capsule) = (motor.GetComponent<Body>()!, motor.GetComponent<CapsuleCollider>()!);
        (nextCheckTime, wasWalking) = (0, false);
        RegisterUpdate(UpdateMode.FixedUpdate, Check);
        UntilExit(() => Hold(false));
    }

    void Check()
    {
        if (!IsRunning || Clock.Now < nextCheckTime) return;
        nextCheckTime = Clock.Now + CheckInterval;
        var player = BRIXPlayerHelper_Blastrix.BlastrixActor;
        Hold(player.IsAlive() && MathF.Abs(player.MovementTransform.Position.Y - body.Position.Y) > _awakeDistance);
        if (isHeld) return;
        if (IsRock(capsule.Bounds.Center.XY())) ClimbOut();
        else HopIfStuck();
    }

    void Hold(bool isWanted)
    {
        if (isHeld == isWanted) return;
        body.FreezePosition = isHeld = isWanted;
        body.SetVelocity(default);
    }

    bool IsRock(Vector2 point) => Physics.OverlapPoint(point, motor.GroundLayer) is not null;

    void ClimbOut()
    {
        var centre = capsule.Bounds.Center.XY();
        ReadOnlySpan<Vector2> ways = [Vector2.UnitY, Vector2.UnitX, -Vector2.UnitX, -Vector2.UnitY];
        for (var distance = SearchStep; distance <= SearchReach; distance += SearchStep)
            foreach (var way in ways)
            {
                if (Physics.OverlapCircle(centre + way * distance, capsule.Bounds.Extents.X, motor.GroundLayer) is not null) continue;
                body.transform.Position += (way * distance).XYZ();
                body.SetVelocity(default);
                return;
            }
    }

    void HopIfStuck()
    {
        var isWalking = motor.MoveDirection.X != 0;
        var isStuck = isWalking && wasWalking && MathF.Abs(body.Position.X - lastX) < LeastProgress;
        (wasWalking, lastX) = (isWalking, body.Position.X);
        if (!isStuck || Clock.Now < nextHopTime) return;
        nextHopTime = Clock.Now + _hopInterval;
        motor.Jump();
    }
}
