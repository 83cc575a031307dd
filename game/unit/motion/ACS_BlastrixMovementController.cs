namespace Blastrix;

/// <summary>
/// Lets the strongest of all modules that want to drive the unit do so; the others wait for their turn. The unit's own crawl
/// always wants to.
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
    /// <summary>Those who hold the unit still.</summary>
    public List<string> MovementFreezeRequesters { get; } = [];
    /// <summary>Those who want to drive, the strongest last.</summary>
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
            // A bomb that drives the unit gives up here, and may let go of its body.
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
        // It need not be the one who asks: a stronger module may still wait from before the unit's last stop.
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
        _physicsDataSet.IsStatic = false;
        _activeModuleData?.IsMovementFrozen = false;
        Rigidbody.SetVelocity(_lastVelocity);
        Rigidbody.SetAngularVelocity(_lastAngularVelocity);
    }

    void Freeze()
    {
        (_lastVelocity, _lastAngularVelocity) = (Rigidbody!.Velocity, Rigidbody.AngularVelocity);
        // A static body has no speed.
        _physicsDataSet.IsStatic = true;
        _activeModuleData?.IsMovementFrozen = true;
    }

    // Each stands here once, and the newest request comes first among equals.
    void Enlist(IActor movementModule)
    {
        MovementModules.Remove(movementModule);
        var priority = DataOf(movementModule).Priority;
        var place = MovementModules.FindIndex(other => DataOf(other).Priority > priority);
        MovementModules.Insert(place < 0 ? MovementModules.Count : place, movementModule);
    }

    // All is settled before anyone hears of it, since modules answer by asking for control or letting go of it. Once that has
    // changed the order again, and has been told, the rest of this is history.
    void HandOver()
    {
        var handover = ++_handovers;
        var (old, oldData) = (ActiveModule, _activeModuleData);
        var isOverridden = old is not null && MovementModules.Contains(old);
        var now = ActiveModule = MovementModules.Count > 0 ? MovementModules[^1] : null;
        // With nobody after it, the last module's data stay readable.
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
