namespace Blastrix;

/// <summary>Base class for tasks that walk to the closest target, or to a point at a distance from it.</summary>
/// <param name="turnRate">How fast the enemy turns to face the target while it keeps a distance, in degrees per second.</param>
public abstract class WalkingTask(string logName, string proxyName, float turnRate) : BehaviourTask
{
    const float FollowTolerance = 0.5f;

    protected AIMovement? _movement;
    Transform? _distanceProxy;
    float? _savedSpeed;

    protected override void WhenStarted()
    {
        _movement = this.RequireTreeActor(logName)?.FinalUser.MovementTransform.GetComponent<AIMovement>();
        _movement?.IsReachedDestination = false;
        _movement?.GetComponent<Body>()?.Type = BodyType.Dynamic;
    }

    protected sealed override TaskResult Tick()
    {
        if (_movement is null) return TaskResult.Failure;
        if (this.ClosestTarget() is { } target)
            return Walk(_movement, target.TryGetDataSet<BasePhysicsDataSet>()?.Rigidbody?.transform ?? target.MovementTransform);
        WhenTargetMissing();
        return TaskResult.Failure;
    }

    protected override void WhenEnded()
    {
        _movement?.SetTarget(null, rotateTowards: false);
        if (_savedSpeed is { } speed) _movement!.SetMoveSpeed(speed);
        _savedSpeed = null;
        if (_distanceProxy.IsAlive()) Objects.Destroy(_distanceProxy.sceneObject);
        _distanceProxy = null;
    }

    protected abstract TaskResult Walk(AIMovement movement, Transform target);
    protected virtual void WhenTargetMissing() { }

    /// <summary>Multiplies the walking speed until the task ends.</summary>
    protected void SpeedUp(float multiplier)
    {
        _savedSpeed = _movement?.GetMoveSpeed();
        if (_savedSpeed is { } speed) _movement!.SetMoveSpeed(speed * multiplier);
    }

    protected float DistanceTo(Transform target) => Vector3.Distance(_movement!.transform.Position, target.Position);

    /// <summary>
    /// Backs away from a target that is too close. Otherwise walks to its left side if the distance is negative, else to its right.
    /// </summary>
    protected TaskResult Follow(Transform target, float signedDistance)
    {
        var distance = MathF.Abs(signedDistance);
        // Use the world's x axis, because the unit rotates with the ground.
        var offset = DistanceTo(target) < distance ? target.DirectionTo(_movement!.transform) * distance : Vector3.UnitX * signedDistance;
        return Hold(target, distance, FollowTolerance, offset);
    }

    /// <summary>Faces the target, and walks to the offset from it until the distance is right.</summary>
    protected TaskResult Hold(Transform target, float distance, float tolerance, Vector3 offset)
    {
        _movement!.transform.TurnTowards(target.Position.X, turnRate * Clock.Delta);
        if (MathF.Abs(DistanceTo(target) - distance) <= tolerance) return TaskResult.Success;
        if (!_distanceProxy.IsAlive()) _distanceProxy = new SceneObject(proxyName).transform;
        _distanceProxy.Position = target.Position + offset;
        _movement.Target = _distanceProxy;
        return TaskResult.Running;
    }
}

/// <summary>Runs up to the target, or follows it at a distance.</summary>
public class BT_ChaseTarget() : WalkingTask(nameof(BT_ChaseTarget), "DistanceProxy", turnRate: 10)
{
    /// <summary>The chase succeeds this near to the target. With 0, only when the walker has arrived.</summary>
    [Authored] float _reachDistance;
    [Authored] bool _followWithDistance;
    /// <summary>Negative for the target's left side.</summary>
    [Authored] float _targetFollowDistance = 2;

    protected override void WhenStarted()
    {
        base.WhenStarted();
        _movement?.RotateTowardsTarget = !_followWithDistance;
    }

    protected override TaskResult Walk(AIMovement movement, Transform target)
    {
        if (_followWithDistance) return Follow(target, _targetFollowDistance);
        movement.Target = target;
        return movement.IsReachedDestination || _reachDistance != 0 && DistanceTo(target) <= _reachDistance ? TaskResult.Success
            : TaskResult.Running;
    }

    protected override void WhenTargetMissing() => Log.Error("[BT_ChaseTarget] Missing target.", Tree);
}

/// <summary>Walks to the place in the queue that the group has assigned to this fighter.</summary>
public class BT_GroupFighterChaseWithDistance() : WalkingTask(nameof(BT_ChaseTarget), "DistanceProxy", turnRate: 10)
{
    public float MoveSpeedMultiplier = 1.5f;
    EnemyGroupFighter? _fighter;

    protected override void WhenStarted()
    {
        base.WhenStarted();
        _fighter = Tree.GetComponent<EnemyGroupFighter>();
        SpeedUp(MoveSpeedMultiplier);
    }

    protected override TaskResult Walk(AIMovement movement, Transform target) =>
        _fighter is null ? TaskResult.Failure : Follow(target, _fighter.TargetFollowDistance);
}

/// <summary>Walks to a distance from the target, on the enemy's current side.</summary>
public class BT_KeepDistance() : WalkingTask(nameof(BT_KeepDistance), "KeepDistanceProxy", turnRate: 360)
{
    public float TargetDistance = 3;
    public float DistanceThreshold = 0.3f;
    public float MoveSpeedMultiplier = 1.5f;
    public bool RotateTowardsTarget = true;

    protected override void WhenStarted()
    {
        base.WhenStarted();
        _movement?.RotateTowardsTarget = RotateTowardsTarget;
        SpeedUp(MoveSpeedMultiplier);
    }

    protected override TaskResult Walk(AIMovement movement, Transform target)
    {
        var side = movement.transform.Position.X >= target.Position.X ? 1 : -1;
        return Hold(target, TargetDistance, DistanceThreshold, Vector3.UnitX * (side * TargetDistance));
    }
}

/// <summary>Walks back to the enemy's starting position.</summary>
public class BT_GoToRestPosition : BehaviourTask
{
    /// <summary>For a shorter distance it does not turn around.</summary>
    const float TurnDistance = 5;

    [Authored] DSVarGetter<SceneObject> _restPositionTransform = new();
    AIMovement _movement = null!;

    protected override void WhenStarted()
    {
        var rest = _restPositionTransform.Get(this.TreeActor())!.Value.transform;
        _movement = this.Owner()!.MovementTransform.GetComponent<AIMovement>()!;
        (_movement.Target, _movement.IsReachedDestination) = (rest, false);
        if (MathF.Abs(rest.Position.X - _movement.transform.Position.X) > TurnDistance) _movement.RotateTowardsTarget = true;
    }

    protected override TaskResult Tick() => _movement.IsReachedDestination ? TaskResult.Success : TaskResult.Running;
    protected override void WhenEnded() => _movement.SetTarget(null, rotateTowards: false);
}
