namespace Blastrix;

/// <summary>How the steering of an AI unit varies around its direction.</summary>
public class DS_BrixAI_DirectedMoving : DataSet
{
    /// <summary>The maximum deviation on each side, in degrees.</summary>
    public float DirectableAngle;
    /// <summary>The pause between two changes of direction, and the duration of one, in seconds.</summary>
    public float DirectionChangeCooldown, DirectionChangeDuration;
    /// <summary>The strength of the steering during a change of direction.</summary>
    public AnimationCurve DirectionChangeInputValue = AnimationCurve.Constant(0, 1, 1);
    public NorqEasing.Ease DirectionEase;
    /// <summary>If true, the state presses and releases the input itself.</summary>
    public bool AutoInput = true;
}

public class MNF_BrixAI_DirectedMoving : MBDataSetManifest
{
    [Authored] DSInstaller<DS_BrixAI_DirectedMoving> _randomMoving = new();

    public override void OnInstallManifestData(IActor? actor) => _randomMoving.InstallField(actor);
}

/// <summary>
/// Steers the unit in its move direction, with variations like those of a player. It finishes at once and keeps steering.
/// </summary>
public class State_BrixAI_DirectedMove : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_InputDataset> _inputDataset = new();
    [Authored, Resolved] DSGetter<DS_BrixAI_DirectedMoving> _directedMove = new();

    DS_InputDataset Steering => _inputDataset.Required;
    Vector2 Direction => Actor.FinalUser.MoveDirection.XY();

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_directedMove.Required.AutoInput) Steering.HasInput = true;
        Steering.onHasInputChanged += OnHasInputChanged;
        if (Steering.HasInput) StartSteering();
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        Steering.onHasInputChanged -= OnHasInputChanged;
        if (_directedMove.Required.AutoInput) Steering.HasInput = false;
        StopSteering();
        Steering.Input = 0;
    }

    void OnHasInputChanged(IActor unit, bool old, bool hasInput)
    {
        if (hasInput) StartSteering();
        else StopSteering();
    }

    void StartSteering()
    {
        Steering.InputDirection = Direction;
        Steering.HasDirectionalInput = true;
        StartRoutine(Steer(_directedMove.Required));
    }

    void StopSteering()
    {
        StopAllRoutines();
        Steering.HasDirectionalInput = false;
    }

    IEnumerator Steer(DS_BrixAI_DirectedMoving settings)
    {
        yield return Wait.Frame;
        var last = Direction;
        while (true)
        {
            var initial = float.RadiansToDegrees(MathF.Atan2(last.X * Direction.Y - last.Y * Direction.X, Vector2.Dot(last, Direction)));
            var chosen = Chance.Range(-settings.DirectableAngle, settings.DirectableAngle);
            var ease = NorqEasing.GetEasingFunction(settings.DirectionEase) ?? NorqEasing.Linear;
            // At least one frame, because a duration of 0 would never yield.
            var elapsed = 0f;
            do
            {
                var progress = HMath.GetPercentage(0, settings.DirectionChangeDuration, elapsed += Clock.Delta).Clamp01();
                Steering.InputDirection = last = Direction.Rotate(float.Lerp(initial, chosen, ease(0, 1, progress)));
                Steering.Input = settings.DirectionChangeInputValue.Evaluate(progress);
                yield return Wait.Frame;
            }
            while (elapsed < settings.DirectionChangeDuration);

            for (var held = 0f; held < settings.DirectionChangeCooldown; held += Clock.Delta)
            {
                Steering.InputDirection = last;
                yield return Wait.Frame;
            }
        }
    }
}

/// <summary>Steers left and right alternately, with a pause before each turn.</summary>
[Toolkit]
public class State_BrixAI_Patroll : MonoStateComponent
{
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataset = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved] DSGetter<DS_InputDataset> _inputDataset = new();
    [Authored] float _patrollMoveDuration;
    [Authored] float _waitDurationBeforeChangeDirection;
    /// <summary>The strength of the steering during one direction.</summary>
    [Authored] AnimationCurve _inputCurve = AnimationCurve.Constant(0, 1, 1);

    protected override void OnEnter()
    {
        base.OnEnter();
        var input = _inputDataset.Required;
        input.HasInput = true;
        input.HasDirectionalInput = true;
        StartRoutine(Patrol(input));
        UntilExit(StopAllRoutines);
    }

    IEnumerator Patrol(DS_InputDataset input)
    {
        for (var side = -1; ; side = -side)
        {
            _physicsDataset.Required.Actor!.MoveDirection = new(side, 0, 0);
            input.InputDirection = new(side, 0);
            var elapsed = 0f;
            do
            {
                input.Input = _inputCurve.Evaluate(HMath.GetPercentage(0, _patrollMoveDuration, elapsed += Clock.Delta).Clamp01());
                yield return Wait.Frame;
            }
            while (elapsed < _patrollMoveDuration);

            for (var waited = 0f; waited < _waitDurationBeforeChangeDirection; waited += Clock.Delta)
            {
                input.InputDirection = Vector2.Zero;
                yield return Wait.Frame;
            }
        }
    }
}

/// <summary>Keeps updating the unit's move direction towards the closest of several targets. It finishes at once.</summary>
public class State_BrixAI_SetDirectionToClosest : MonoStateComponent
{
    [Authored, Resolved] DSGetter<ListDataSet<Transform>> _movementTargets = new();
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataset = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    /// <summary>The weight of each axis in the distance.</summary>
    [Authored] Vector3 _distanceAxisMultiplier = Vector3.One;
    Transform? _selectedClosest;

    protected override void OnEnter()
    {
        base.OnEnter();
        PointAtClosest();
        RegisterUpdate(UpdateMode.Update, PointAtClosest);
        FinishIfNot();
    }

    void PointAtClosest()
    {
        var unit = _physicsDataset.Required.Actor!;
        var position = unit.MovementTransform.Position;
        var least = 0f;
        _selectedClosest = null;
        foreach (var target in _movementTargets.Required.List)
        {
            if (!target.IsAlive()) continue;
            var distance = ((target.Position - position) * _distanceAxisMultiplier).LengthSquared();
            if (_selectedClosest is null || distance < least) (_selectedClosest, least) = (target, distance);
        }
        if (_selectedClosest is not null) unit.MoveDirection = position.DirectionTo(_selectedClosest);
    }
}

/// <summary>Sets the unit's move direction towards a point deep below the middle of the map.</summary>
public class State_BrixAI_SetDirectionToDown : MonoStateComponent
{
    static readonly Vector3 DeepPoint = new(0, -100, 0);

    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataset = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);

    protected override void OnEnter()
    {
        base.OnEnter();
        var unit = _physicsDataset.Required.Actor!;
        unit.MoveDirection = unit.MovementTransform.DirectionTo(DeepPoint);
        FinishIfNot();
    }
}
