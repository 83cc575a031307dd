namespace Blastrix;

/// <summary>Replaces the unit's crawl with a movement module that can climb walls.</summary>
public class RuneActor_Climber : RuneActor_Attribute
{
    const float VerticalSpeedMultiplier = 0.3f;

    static readonly ClimbingProbe _probe = new(Rays: 7, Steps: 7, OverhangReach: 0.05f);

    [Authored] DSGetter<IBlastrixMovementController> _movementController = OfUnit<IBlastrixMovementController>();
    [Authored] DSGetter<BasePhysicsDataSet> _physicsDataSet = OfUnit<BasePhysicsDataSet>();
    [Authored] DSGetter<DS_InputDataset> _movementInput = OfUnit<DS_InputDataset>();
    [Authored] DSGetter<INumericAttribute> _movementSpeed = OfUnit<INumericAttribute>();
    [Authored] DSGetter<INumericAttribute> _fuel = OfUnit<INumericAttribute>();
    [Authored] DS_BlastrixMovementModule_Default _movementModule = new();
    /// <summary>Active while the rune is.</summary>
    [Authored] StateField _activeState = StateField.Optional();
    AttributeModificationArgs _verticalSpeedModification = null!;
    AttributeModificationArgs _rayAngleModification = null!;

    public DS_BlastrixMovementModule_Default MovementModule => _movementModule;
    public float MovementSpeed => _movementSpeed.Required.Current;
    public float VerticalMovementSpeed => _movementModule.VerticalMovementSpeedMultiplier * VerticalSpeedMultiplier;

    bool CanMove => _movementModule is { IsControlling: true, IsMovementFrozen: false }
        && _movementInput.Required is { HasDirectionalInput: true, Input: > ClimbingProbe.InputThreshold }
        && _fuel.Required.Current > 0 && MovementSpeed > 0;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        SetDataSet(_movementModule);
        _activeState.InitializeIfNeedsInitialize(SOPool);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _movementController.GetDataSet(this);
        _physicsDataSet.GetDataSet(this);
        _movementInput.GetDataSet(this);
        _movementSpeed.GetDataSet(this);
        _fuel.GetDataSet(this);

        var rune = (DS_RuneItem_Climber)_runeItem;
        _movementModule.AddVerticalMovementSpeedModifier(_verticalSpeedModification = Factor(rune.VerticalMovementSpeedAddition));
        _movementModule.AddMovementRayAngleModifier(_rayAngleModification = Factor(rune.RayAngleAddition));

        _movementModule.onIsControllingChanged += OnIsControllingChanged;
        _movementController.Required.TryRequestTakeControl(this);
        if (!_activeState.State.IsRunning) _activeState.State.CheckoutEnter(this);
    }

    protected override void OnStop()
    {
        base.OnStop();
        _movementModule.onIsControllingChanged -= OnIsControllingChanged;
        StaticUpdater.onFixedUpdate -= Climb;
        _movementController.Required.RequestReleaseControl(this);
        if (_activeState.State.IsRunning) _activeState.State.CheckoutExit();
        _movementModule.RemoveVerticalMovementSpeedModifier(_verticalSpeedModification);
        _movementModule.RemoveMovementRayAngleModifier(_rayAngleModification);
    }

    static DSGetter<T> OfUnit<T>() where T : class => new(DataSetInstallType.Single, DataSetAddressType.FinalUser);

    AttributeModificationArgs Factor(float amount) => new(amount, FinalUser, this, this, isFactor: true, maxValueIncreasingFactor: true);

    void OnIsControllingChanged(IActor? module, bool was, bool isControlling)
    {
        if (isControlling) StaticUpdater.onFixedUpdate += Climb;
        else StaticUpdater.onFixedUpdate -= Climb;
    }

    void Climb()
    {
        if (!CanMove)
        {
            _movementModule.AppliedVelocityDirection = default;
            return;
        }
        var physics = _physicsDataSet.Required;
        var body = physics.Rigidbody!;
        _probe.Climb(body, body.Position, physics.CircleCollider!.Radius, _movementInput.Required, _movementModule, MovementSpeed,
            VerticalMovementSpeed);
    }
}
