namespace Blastrix;

/// <summary>Steers the motor on its object horizontally towards a transform, and turns the enemy in its walking direction.</summary>
public class AIMovement : ActorBehaviour
{
    [Authored] DSGetter<DS_InputDataset> _inputDataset = new();
    public float ReachedStopDistance = 0.5f;
    /// <summary>After arriving, it walks again once the target is further away than this.</summary>
    public float InterruptReachDistance = 1;
    [Authored] GenericKey? _movementBlockTag;
    /// <summary>If true, it faces left by rotating about the vertical axis instead of mirroring its scale.</summary>
    public bool UseYRotation;
    /// <summary>Degrees per second.</summary>
    public float RotationSpeed;
    public bool RotateTowardsTarget;
    public bool IsReachedDestination;
    public Transform? Target;
    /// <summary>Copied to the actor's input data, for testing.</summary>
    public Vector3 TestInputDir;
    public float TestInput;

    PlatformerMotor? _motor;
    Vector2 _moveInput;

    public PlatformerMotor Motor => _motor ??= GetComponent<PlatformerMotor>()!;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _inputDataset.TryGetDataSet(Actor);
        RegisterUpdate(UpdateMode.Update, Steer);
        RegisterUpdate(UpdateMode.FixedUpdate, Turn);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        Motor.SetMoveDirection(_moveInput = default);
    }

    public void SetTarget(Transform? target, bool rotateTowards) => (Target, RotateTowardsTarget) = (target, rotateTowards);

    public float GetMoveSpeed() => Motor.GetMoveSpeed();
    public void SetMoveSpeed(float speed) => Motor.SetMoveSpeed(speed);

    void Steer()
    {
        if (_inputDataset.Data is { } input) (input.InputDirection, input.Input) = (TestInputDir.XY(), TestInput);
        if (Actor.HasTag(_movementBlockTag) || !Target.IsAlive())
        {
            Motor.SetMoveDirection(default);
            return;
        }

        var dx = Target.Position.X - transform.Position.X;
        if (!IsReachedDestination && dx != 0)
        {
            _moveInput.X = MathF.Sign(dx);
            if (!UseYRotation) transform.LocalScale = transform.LocalScale.WithX(_moveInput.X);
        }
        if (MathF.Abs(dx) < ReachedStopDistance) (_moveInput.X, IsReachedDestination) = (0, true);
        else if (MathF.Abs(dx) > InterruptReachDistance) IsReachedDestination = false;
        Motor.SetMoveDirection(_moveInput);
    }

    void Turn()
    {
        if (Target.IsAlive() && !IsReachedDestination && UseYRotation && RotateTowardsTarget)
            transform.TurnTowards(Target.Position.X, RotationSpeed * Clock.Delta);
    }
}

/// <summary>Creates a rest point at the position where the actor begins, and removes it when the actor stops.</summary>
public class CharacterRestPositionSetter : ActorBehaviour
{
    [Authored] DSVarGetter<SceneObject> _restPositionTransform = new();
    [Authored] Transform _restTransform;

    Transform? _home;
    Vector3 _offset;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        (_home, _offset) = (_restTransform.Parent, _restTransform.LocalPosition);
        _restTransform.SetParent(null);
        _restPositionTransform.Get(Actor)!.Value = _restTransform.sceneObject;
    }

    // Enemies are pooled and streamed, so the point is created again at the next begin.
    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        if (!_restTransform.IsAlive()) return;
        if (Actor.IsBeingDestroyed || !_home.IsAlive()) Objects.Destroy(_restTransform.sceneObject);
        else
        {
            _restTransform.SetParent(_home);
            _restTransform.LocalPosition = _offset;
        }
    }
}
