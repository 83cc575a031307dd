namespace Blastrix;

/// <summary>
/// Lets the unit swim in lava: it passes through everything, sinks at a constant speed, steers sideways and leaves a glowing trail.
/// </summary>
public class State_LavaMovement : MonoStateComponent
{
    const float SecondsBetweenChecks = 0.1f, CheckRadius = 0.4f, TrailLingerSeconds = 2, TrailZ = -0.01f;
    static readonly QueryFilter _foreGround = new(BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround), WithTriggers: true);

    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _blastrixPhysics = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved]
    DSGetter<IBlastrixMovementController> _movementController = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved] DSGetter<DS_InputDataset> _inputDataset = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved] DSGetter<DS_BlastrixMovementModule> _movementModule = new();
    [Authored] SceneObject _inLavaEffects;
    [Authored] InteractionFilter _lavaFilter = new();
    /// <summary>The sideways force at full input, and the downward force.</summary>
    [Authored] Vector2 _lavaSpeed;
    [Authored] float _lavaPointDistance = 1;
    [Authored] LineRenderer _lavaTrail;
    readonly Collider[] _lavaColliders = new Collider[10];
    bool _isSwimming;
    float _nextCheck, _trailEnd, _sinceLastPoint;

    public bool InLava { get; private set; }

    Body Body => _blastrixPhysics.Required.Rigidbody!;

    protected override void OnEnter()
    {
        base.OnEnter();
        LeaveAtOnce();
        BrixGameStateProvider.onPlayerReleasedChanged += OnReleasedChanged;
        UntilExit(() => BrixGameStateProvider.onPlayerReleasedChanged -= OnReleasedChanged);
        RegisterUpdate(UpdateMode.Update, Tick);
        RegisterUpdate(UpdateMode.FixedUpdate, Swim);
    }

    protected override void OnExit()
    {
        base.OnExit();
        LeaveAtOnce();
    }

    void OnReleasedChanged(bool isReleased) => LeaveAtOnce();

    void LeaveAtOnce()
    {
        SetInLava(false);
        SetSwimming(false);
        _lavaTrail.OrNull()?.PointCount = 0;
    }

    void Tick()
    {
        if (!IsRunning || !BrixGameStateProvider.IsPlayerReleased) return;
        if (Clock.Now >= _nextCheck)
        {
            _nextCheck = Clock.Now + SecondsBetweenChecks;
            SetInLava(TouchesLava());
        }
        if (InLava) ExtendTrail();
        else if (_lavaTrail.PointCount > 0) FadeTrail();
    }

    bool TouchesLava()
    {
        var count = Physics.OverlapCircle(Body.Position, CheckRadius, _foreGround, _lavaColliders);
        foreach (var collider in _lavaColliders.AsSpan(0, count))
            if ((collider.GetComponent<Actor>() ?? collider.transform.Parent?.GetComponent<Actor>()) is { } owner
                && _lavaFilter.ApplyFilter(owner.sceneObject, out _)) return true;
        return false;
    }

    void SetInLava(bool inLava)
    {
        if (InLava == inLava) return;
        InLava = inLava;
        _inLavaEffects.OrNull()?.SetActive(inLava);
        if (inLava)
        {
            _sinceLastPoint = 0;
            _lavaTrail.SetPoints(Body.Position.XYZ());
            _lavaTrail.Material.Color = Color.White;
            _movementController.Required.TryRequestTakeControl(Actor);
            return;
        }
        _trailEnd = Clock.Now + TrailLingerSeconds;
        _movementController.Required.RequestReleaseControl(Actor);
    }

    void ExtendTrail()
    {
        var last = _lavaTrail.PointCount - 1;
        _sinceLastPoint += Vector2.Distance(Body.Position, _lavaTrail[last].XY());
        if (_sinceLastPoint <= _lavaPointDistance) return;
        _sinceLastPoint = 0;
        _lavaTrail.PointCount = last + 2;
        _lavaTrail[last + 1] = Body.Position.XYZ(TrailZ);
    }

    void FadeTrail()
    {
        var alpha = (_trailEnd - Clock.Now) / TrailLingerSeconds;
        if (alpha > 0) _lavaTrail.Material.Color = Color.White.WithAlpha(alpha);
        else _lavaTrail.PointCount = 0;
    }

    void Swim()
    {
        SetSwimming(IsRunning && _movementModule.Required.IsControlling);
        if (!_isSwimming) return;
        // After a long fall, the unit sticks to the grate below the surface.
        _movementController.Required.RequestUnFreezeMovement(State_BlastrixStickEffect.FreezeRequestID);
        var input = _inputDataset.Required;
        var steering = input.HasDirectionalInput ? input.InputDirection.X : 0;
        Body.AddForce(new(steering * _lavaSpeed.X, -Physics.Gravity.Y - _lavaSpeed.Y));
    }

    // Only when it changes, because bombs also enable and disable this collider.
    void SetSwimming(bool swims)
    {
        if (_isSwimming == swims) return;
        _isSwimming = swims;
        _blastrixPhysics.Required.Collider.OrNull()?.IsTrigger = swims;
    }
}
