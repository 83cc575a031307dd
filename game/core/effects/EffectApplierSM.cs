namespace Blastrix;

/// <summary>What makes an actor an effect: its keys, who caused it and what keeps it running.</summary>
public class EffectApplierDataset : DataSet
{
    /// <summary>The kinds of effect it is. The actor has them as tags while it runs.</summary>
    public GenericKey[] EffectGK = [];
    public DelegationClass DurationDelegation = new();

    /// <summary>The end of the chain of users of whoever caused it.</summary>
    public IActor? EffectFinalOwner { get; set; }
    public IActor? EffectOwner { get; set; }
    /// <summary>Set while the effect is active on its target.</summary>
    public AppliedEffectRecord? EffectRecord { get; set; }

    /// <summary>Creates a request to change an attribute, with the effect's cause as requester.</summary>
    public AttributeModificationArgs Request(float amount, bool isFactor = false, bool movesMaximum = false) =>
        new(amount, EffectFinalOwner, EffectOwner, Actor, isFactor, movesMaximum);
}

/// <summary>Gives an actor an <see cref="EffectApplierDataset"/>, which makes it an effect.</summary>
public class EffectApplierManifest : EffectManifest<EffectApplierDataset>;

/// <summary>
/// Runs an effect: offers it to its target, runs while something keeps it running, and ends with the target. If nothing keeps it running,
/// it ends in the call that begins it.
/// </summary>
public class EffectApplierSM : InitializedMonoStateComponent
{
    [Authored] DSGetter<EffectApplyAbleDataset> _applyAbleDataset = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored] DSGetter<EffectApplierDataset> _applierDataset = new();
    [Authored] StateField _effectPassed = new();
    [Authored] StateField _effectDenied = new();
    readonly List<GenericKey> _appliedTags = [];
    EffectApplierDataset? _applier;
    EffectApplyAbleDataset? _receiver;
    IActor? _target;
    IActorState? _activeState;

    protected override void OnInitialize(ISOPool? pool)
    {
        _effectPassed.InitializeIfNeedsInitialize(pool);
        _effectDenied.InitializeIfNeedsInitialize(pool);
    }

    // Handlers, listeners and the effect's own states can end the effect or its target, and the pool may already have reused it when they
    // return. Hence the checks of the entry.
    protected override void OnEnter()
    {
        base.OnEnter();
        var entry = Entry;
        _applier = _applierDataset.GetDataSet(Actor)!;
        _receiver = _applyAbleDataset.GetDataSet(Actor)!;
        TagWithKeys();

        var isAccepted = _receiver.TryAddEffect(Actor);
        if (entry != Entry) return;
        if (isAccepted)
        {
            _target = Actor.UserActor!;
            _target.onActorStop += OnTargetStopped;
        }
        _activeState = (isAccepted ? _effectPassed : _effectDenied).State;
        _activeState.CheckoutEnter(Actor);
        if (entry != Entry) return;

        if (!isAccepted)
        {
            Actor.StopIfNot();
            return;
        }
        _applier.DurationDelegation.onDelegationEnded += OnDelegationEnded;
        _applier.DurationDelegation.BeginDelegation();
    }

    protected override void OnExit()
    {
        _receiver?.RemoveEffect(Actor);
        if (_target is not null) _target.onActorStop -= OnTargetStopped;
        if (_applier is not null) _applier.DurationDelegation.onDelegationEnded -= OnDelegationEnded;
        if (_activeState is { IsRunning: true }) _activeState.CheckoutExit();
        // The actor is pooled: do not carry these over into its next use.
        _applier?.DurationDelegation.Clear();
        (_receiver, _target, _activeState) = (null, null, null);
        base.OnExit();
    }

    void TagWithKeys()
    {
        foreach (var key in _appliedTags) Actor.RemoveTag(key.ID);
        _appliedTags.Clear();
        foreach (var key in _applier!.EffectGK)
        {
            Actor.AddTag(key.ID);
            _appliedTags.Add(key);
        }
    }

    void OnTargetStopped(IActor stopped) => Actor.StopIfNot();
    void OnDelegationEnded(DelegationClass delegation) => Actor.StopIfNot();
}

/// <summary>Keeps its effect running for some seconds after entry.</summary>
public class State_EffectTimer : MonoStateComponent, IDelegationObject
{
    [Authored] DSGetter<EffectApplierDataset> _applier = new();
    [Authored] float _duration = 1;
    bool _isDelegationActive;

    public int Priority => 0;
    public bool CanDelegate { get; set; }
    public event Action<IDelegationObject>? DelegationEnded;

    protected override void OnEnter()
    {
        base.OnEnter();
        _isDelegationActive = true;
        _applier.GetDataSet(Actor)!.DurationDelegation.Register(this);
        StartRoutine(Wear());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        if (_isDelegationActive) End();
    }

    IEnumerator Wear()
    {
        yield return Wait.Seconds(_duration);
        End();
    }

    void End()
    {
        _isDelegationActive = false;
        DelegationEnded?.Invoke(this);
    }
}
