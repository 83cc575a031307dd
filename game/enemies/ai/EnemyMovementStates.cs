namespace Blastrix;

/// <summary>Walks towards the closest target, and keeps that target until none is left.</summary>
public class State_EnemyChaseTarget : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_ActorTargeting> _targetingData = new();
    /// <summary>Resolved on the target.</summary>
    [Authored] DSGetter<BasePhysicsDataSet> _physicsData = new();

    AIMovement _movement = null!;
    Transform? _lastFoundTarget;

    protected override void OnEnter()
    {
        base.OnEnter();
        _lastFoundTarget = null;
        _movement = this.OwnerMovement();
        _movement.RotateTowardsTarget = true;
        _movement.GetComponent<Body>()!.Type = BodyType.Dynamic;
        RegisterUpdate(UpdateMode.Update, Follow);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _movement.SetTarget(null, rotateTowards: false);
    }

    void Follow()
    {
        // A state that exits during a frame still gets that frame's tick.
        if (!IsRunning) return;
        if (_targetingData.Required.ClosestTarget is not { } target) _movement.Target = null;
        else if (!_lastFoundTarget.IsAlive() || _movement.Target != _lastFoundTarget)
            _movement.Target = _lastFoundTarget =
                _physicsData.TryGetDataSet(target, out var physics) ? physics.Rigidbody!.transform : target.MovementTransform;
    }
}

/// <summary>
/// Keeps its distance without turning: steps back from a near target and towards a far one. Then finishes its group of states.
/// </summary>
public class State_AIStalking : MonoStateComponent
{
    const float StepLength = 5;

    [Authored, Resolved] DSGetter<DS_ActorTargeting> _targetingData = new();
    [Authored] Transform _followTransform;
    [Authored] Vector2 _randomStrafeTime;
    [Authored] Vector2 _randomChangeDirectionTime;

    AIMovement _movement = null!;
    float _endStrafeTime, _nextChangeTime;

    protected override void OnEnter()
    {
        base.OnEnter();
        _endStrafeTime = Clock.Now + _randomStrafeTime.GetRandomFloat();
        _nextChangeTime = Clock.Now + _randomChangeDirectionTime.GetRandomFloat();
        _movement = this.OwnerMovement();
        _movement.Target = _followTransform;
        RegisterUpdate(UpdateMode.Update, Tick);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _movement.Target = null;
    }

    void Tick()
    {
        if (!IsRunning) return;
        if (Clock.Now > _endStrafeTime)
        {
            _movement.Target = null;
            GetComponent<GOMultiState>()?.ForceFinish();
        }
        else if (Clock.Now >= _nextChangeTime) ChangeDirection();
    }

    void ChangeDirection()
    {
        _nextChangeTime = Clock.Now + _randomChangeDirectionTime.GetRandomFloat();
        if (_targetingData.Required.ClosestTarget is not { } target) return;
        var body = _movement.transform;
        var offset = MathF.Abs(target.MovementTransform.Position.X - body.Position.X) > StepLength ? StepLength : -StepLength;
        _followTransform.Position = (body.Position + body.Right * offset).WithZ(_followTransform.Position.Z);
        _movement.SetTarget(_followTransform, rotateTowards: false);
    }
}

/// <summary>Walks back to the enemy's starting position, then finishes its group of states.</summary>
public class State_GoToRestPosition : MonoStateComponent
{
    const float ArrivalDistance = 0.1f, TurnDistance = 5;

    [Authored, Resolved] DSVarGetter<SceneObject> _restPositionTransform = new();

    AIMovement _movement = null!;

    float Distance => MathF.Abs(_restPositionTransform.Value.transform.Position.X - _movement.transform.Position.X);

    protected override void OnEnter()
    {
        base.OnEnter();
        _movement = this.OwnerMovement();
        _movement.Target = _restPositionTransform.Value.transform;
        _movement.IsReachedDestination = false;
        if (Distance > TurnDistance) _movement.RotateTowardsTarget = true;
        RegisterUpdate(UpdateMode.Update, Tick);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _movement.SetTarget(null, rotateTowards: false);
    }

    void Tick()
    {
        if (!IsRunning) return;
        // The motor stops at its own distance and would never get closer.
        if (Distance >= MathF.Max(ArrivalDistance, _movement.ReachedStopDistance)) return;
        _movement.Target = null;
        GetComponent<GOMultiState>()?.ForceFinish();
    }
}

/// <summary>Stops the enemy's body on entry, and can hold it in place until the exit.</summary>
public class State_EnemyAIResetVelocity : MonoStateComponent
{
    [Authored] bool _enterKinematic;

    protected override void OnEnter()
    {
        base.OnEnter();
        var body = Actor.FinalUser.sceneObject.GetComponent<Body>()!;
        body.SetVelocity(default);
        if (!_enterKinematic) return;
        body.Type = BodyType.Static;
        UntilExit(() => body.Type = BodyType.Dynamic);
    }
}
