namespace Blastrix;

/// <summary>
/// Gives control of the unit to the movement module with the highest priority; the others wait. The unit's own crawl is always in the list.
/// </summary>
public class ACS_BlastrixMovementController : ActorMonoService<IBlastrixMovementController>, IBlastrixMovementController
{
    [Authored] Actor _defaultMovementModule;
    BasePhysicsDataSet _physicsDataSet = null!;
    DS_BlastrixMovementModule? _activeModuleData;
    Vector2 _lastVelocity;
    float _lastAngularVelocity;
    int _handovers;

    public event Action<IActor?, IActor?>? ActiveModuleChanged;
    public event Action<DS_BlastrixMovementModule?, DS_BlastrixMovementModule?>? ActiveModuleDataChanged;

    public IActor DefaultModule => _defaultMovementModule;
    public IActor? ActiveModule { get; private set; }
    public DS_BlastrixMovementModule? ActiveModuleData => _activeModuleData;
    /// <summary>The IDs of the requests to freeze the unit.</summary>
    public List<string> MovementFreezeRequesters { get; } = [];
    /// <summary>The modules that want control, highest priority last.</summary>
    public List<IActor> MovementModules { get; } = [];
    public bool IsMovementFrozen => MovementFreezeRequesters.Count > 0;
    public float MaxRigidbodySpeed => 12;
    public Body? Rigidbody => _physicsDataSet.Rigidbody;

    protected override bool BeginOnActorInitialize => true;
    protected override IBlastrixMovementController Service => this;

    public override void OnServiceBegin()
    {
        _physicsDataSet = Actor.GetDataSet<BasePhysicsDataSet>();
        _defaultMovementModule.UserActor = Actor;
        _defaultMovementModule.InitializeIfNot();
    }

    public override void OnServiceStop() { }

    protected override void OnActorBegin(IActor actor)
    {
        base.OnActorBegin(actor);
        _defaultMovementModule.BeginIfNot();
        _physicsDataSet.Velocity = default;
        _physicsDataSet.IsStatic = IsMovementFrozen;
        TryRequestTakeControl(_defaultMovementModule);
    }

    protected override void OnActorStop(IActor actor)
    {
        base.OnActorStop(actor);
        var driving = _activeModuleData;
        (ActiveModule, _activeModuleData) = (null, null);
        if (driving is not null)
        {
            ActiveModuleDataChanged?.Invoke(driving, null);
            // A bomb that controls the unit stops here, and may restore the unit's body.
            driving.IsControlling = false;
        }
        _physicsDataSet.Velocity = default;
        _physicsDataSet.IsStatic = true;
        RequestReleaseControl(_defaultMovementModule);
        _defaultMovementModule.StopIfNot();
    }

    public bool TryRequestTakeControl(IActor movementModule)
    {
        if (movementModule == ActiveModule) return true;
        Enlist(movementModule);
        // This need not be the module that makes the request: one with a higher priority may still be waiting from before the unit was last
        // stopped.
        if (MovementModules[^1] != ActiveModule) HandOver();
        if (movementModule == ActiveModule) return true;
        DataOf(movementModule).IsControlling = false;
        Log.Info("Movement module " + movementModule + " requested control but was overridden by " + ActiveModule);
        return false;
    }

    public bool RequestReleaseControl(IActor movementModule)
    {
        MovementModules.Remove(movementModule);
        var wasDriving = movementModule == ActiveModule;
        if (wasDriving) HandOver();
        else DataOf(movementModule).IsControlling = false;
        return wasDriving;
    }

    public void RequestFreezeMovement(string requestID, bool resetVelocity)
    {
        if (!MovementFreezeRequesters.Contains(requestID))
        {
            MovementFreezeRequesters.Add(requestID);
            if (MovementFreezeRequesters.Count == 1) Freeze();
        }
        if (resetVelocity) (_lastVelocity, _lastAngularVelocity) = (default, 0);
    }

    public void RequestUnFreezeMovement(string requestID)
    {
        if (!MovementFreezeRequesters.Remove(requestID) || IsMovementFrozen) return;
        _activeModuleData?.IsMovementFrozen = false;
        // A bomb that began in the meantime may hold the body.
        if (Rigidbody!.Type == BodyType.Kinematic) return;
        _physicsDataSet.IsStatic = false;
        Rigidbody.SetVelocity(_lastVelocity);
        Rigidbody.SetAngularVelocity(_lastAngularVelocity);
    }

    void Freeze()
    {
        (_lastVelocity, _lastAngularVelocity) = (Rigidbody!.Velocity, Rigidbody.AngularVelocity);
        // A static body has no velocity.
        _physicsDataSet.IsStatic = true;
        _activeModuleData?.IsMovementFrozen = true;
    }

    // Each module is only listed once, and for equal priorities the newest request comes first.
    void Enlist(IActor movementModule)
    {
        MovementModules.Remove(movementModule);
        var priority = DataOf(movementModule).Priority;
        var place = MovementModules.FindIndex(other => DataOf(other).Priority > priority);
        MovementModules.Insert(place < 0 ? MovementModules.Count : place, movementModule);
    }

    // Update all data before raising the events, because listeners may request or release control. If that changes the active module again,
    // skip the remaining events, which are outdated.
    void HandOver()
    {
        var handover = ++_handovers;
        var (old, oldData) = (ActiveModule, _activeModuleData);
        var isOverridden = old is not null && MovementModules.Contains(old);
        var now = ActiveModule = MovementModules.Count > 0 ? MovementModules[^1] : null;
        // If there is no next module, keep the data of the last one.
        if (now is not null) _activeModuleData = DataOf(now);

        oldData?.IsControlling = false;
        if (isOverridden) oldData!.onMovementModuleOverridenByOther?.Invoke(now!);
        if (handover == _handovers && oldData != _activeModuleData) ActiveModuleDataChanged?.Invoke(oldData, _activeModuleData);
        if (handover == _handovers && now is not null)
        {
            _activeModuleData!.IsMovementFrozen = IsMovementFrozen;
            _activeModuleData.IsControlling = true;
        }
        if (handover == _handovers) ActiveModuleChanged?.Invoke(old, now);
    }

    static DS_BlastrixMovementModule DataOf(IActor movementModule) => movementModule.GetDataSet<DS_BlastrixMovementModule>();
}
