namespace Blastrix;

/// <summary>How long a boosted unit can fly before it meets a wall, and how long it sticks there.</summary>
public class DS_DefaultBombClimbHelpingStick : DataSet
{
    public float MaxDurationToStickPoint = 2;
    public float StickDuration = 0.3f;
}

public class MNF_DefaultBombClimbHelpingStick : TemplateSingleDataManifest<DS_DefaultBombClimbHelpingStick>;

/// <summary>
/// An effect on a unit that a blast has thrown up: on contact with a wall or ceiling it sticks for a moment, which leaves time for the next
/// blast. It ends with that blast, when the time is up, or when the unit falls.
/// </summary>
public class State_DefaultBombClimbHelpingStick : MonoStateComponentWithCancellationToken, IDelegationObject
{
    const string FreezeRequestID = "ClimbHelper";

    [Authored] DSGetter<EffectApplierDataset> _effectApplierDataset = new();
    [Authored] DSGetter<IBlastrixMovementController> _movementDataSet = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] DSGetter<DS_Blastrix> _blastrix = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] DSGetter<BasePhysicsDataSet> _rigidbodyDataset = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] DSGetter<DS_DefaultBombClimbHelpingStick> _defaultBombClimbHelpingStick = new();
    bool _isStick;

    public event Action<IDelegationObject>? DelegationEnded;

    public int Priority { get; set; }
    public bool CanDelegate { get; set; }

    IBlastrixMovementController Movement => _movementDataSet.Required;
    Collision2DEnterCollector Bumps => _rigidbodyDataset.Required.Collision2DCollector!;

    protected override void OnEnter()
    {
        base.OnEnter();
        _movementDataSet.GetDataSet(Actor);
        _blastrix.GetDataSet(Actor);
        _rigidbodyDataset.GetDataSet(Actor);
        _defaultBombClimbHelpingStick.GetDataSet(Actor);
        _isStick = false;
        _effectApplierDataset.GetDataSet(Actor)!.DurationDelegation.Register(this);
        Bumps.Register(OnBump);
        UntilExit(() => Bumps.Unregister(OnBump));
        _blastrix.Required.onBlastrixUsedUsableItem += OnBombUsed;
        UntilExit(() => _blastrix.Required.onBlastrixUsedUsableItem -= OnBombUsed);
        MoveAndStick(_runningTokenSource!.Token).Forget(this);
    }

    protected override void OnExit()
    {
        base.OnExit();
        LetGo();
    }

    async Task MoveAndStick(CancellationToken token)
    {
        await Pass(_defaultBombClimbHelpingStick.Required.MaxDurationToStickPoint, whileStuck: false, token);
        if (!_isStick) DelegationEnded?.Invoke(this);
    }

    // Only the first contact counts.
    void OnBump(Contact contact)
    {
        Bumps.Unregister(OnBump);
        var cameDown = contact.RelativeVelocity.Y > 0;
        if (cameDown) DelegationEnded?.Invoke(this);
        else HoldOn(_runningTokenSource!.Token).Forget(this);
    }

    async Task HoldOn(CancellationToken token)
    {
        _isStick = true;
        Movement.RequestFreezeMovement(FreezeRequestID, resetVelocity: true);
        await Pass(_defaultBombClimbHelpingStick.Required.StickDuration, whileStuck: true, token);
        if (_isStick) LetGo();
    }

    void OnBombUsed(BlastrixUseBombRequestArgs use) => LetGo();

    void LetGo()
    {
        _isStick = false;
        Movement.RequestUnFreezeMovement(FreezeRequestID);
        DelegationEnded?.Invoke(this);
    }

    async Task Pass(float time, bool whileStuck, CancellationToken token)
    {
        for (; time > 0 && _isStick == whileStuck; time -= Clock.Delta) await Wait.Frame.For(token);
    }
}
