namespace Norvane;

/// <summary>Refuses to start an actor if a slot that it requires has an occupier of a higher priority.</summary>
public class TarvosDMRSlotValidatorState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<ActorUserDataSet> _runnerData = new();
    [Authored, Resolved] DSGetter<OccupiableSlotDataSet> _slotData = new();

    public ActorUserDataSet RunnerData => _runnerData.Required;
    public OccupiableSlotDataSet SlotData => _slotData.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        RunnerData.onValidateMainStart += OnValidate;
        UntilExit(() => RunnerData.onValidateMainStart -= OnValidate);
    }

    void OnValidate(AUValidateArgs args)
    {
        if (args.Blueprint.GetComponent<IActor>() is { } actor && actor.TryGetDataSet<SlotOccupierDataSet>(out var occupier))
            args.DelegateObject.DelegateObject &= SlotData.IsAllRequiredSlotsAvailableOrLowerOrSamePriority(occupier);
    }
}

/// <summary>Gives an actor its slots when it starts, cancels the previous occupiers, and releases the slots when it ends.</summary>
public class TarvosDMRSlotOccupyAndReleaseState : MonoStateComponent
{
    /// <summary>Occupiers that are cancelled for this reason leave their slots to the next one.</summary>
    const string Override = "CancelForOverride";

    [Authored, Resolved] DSGetter<ActorUserDataSet> _runnerData = new();
    [Authored, Resolved] DSGetter<OccupiableSlotDataSet> _slotData = new();

    public ActorUserDataSet RunnerData => _runnerData.Required;
    public OccupiableSlotDataSet SlotData => _slotData.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        RunnerData.onStartActorConfirmed += OnStart;
        RunnerData.onActorCancelledOrFinished += OnEnd;
        UntilExit(() =>
        {
            RunnerData.onStartActorConfirmed -= OnStart;
            RunnerData.onActorCancelledOrFinished -= OnEnd;
        });
    }

    void OnStart(AUEventArgs args)
    {
        if (!args.Instance.TryGetDataSet<SlotOccupierDataSet>(out var occupier)) return;
        var displaced = HHashSetPool<SlotOccupierDataSet>.Get();
        SlotData.FillSetByOccupiersInRequiredSlots(occupier, displaced);
        foreach (var old in displaced) RunnerData.RequestCancelAnActor(new AURequestCancelSendArgs(Override, old.BlueprintID, 0));
        HHashSetPool<SlotOccupierDataSet>.Return(displaced);
        SlotData.BeginOccupation(occupier);
    }

    void OnEnd(AUEventArgs args)
    {
        if (args.EventID == Override || !args.Instance.TryGetDataSet<SlotOccupierDataSet>(out var occupier)) return;
        if (SlotData.ContainsOccupier(occupier)) SlotData.ReleaseOccupation(args.MainID);
    }
}

/// <summary>
/// Occupies the actor's slots again when another occupier releases one of them. List such slots first, because the loop over the slots
/// stops at one that the actor already has.
/// </summary>
[Toolkit]
public class TarvosOnReleaseSlotTryReOccupyState : InitializedMonoStateComponent
{
    [Authored, Resolved] DSGetter<SlotOccupierDataSet> _occupier = new();
    [Authored, Resolved] DSGetter<OccupiableSlotDataSet> _slotDataSet = new();

    protected override void OnInitialize(ISOPool? pool) { }

    protected override void OnEnter()
    {
        base.OnEnter();
        var slots = _slotDataSet.Required;
        slots.onReleaseSlot += OnRelease;
        UntilExit(() => slots.onReleaseSlot -= OnRelease);
    }

    void OnRelease(IActor? sender, OccupationInfo old)
    {
        var own = _occupier.Required;
        if (!old.CompareOccupantIsSame(own) && own.IDToSlots.ContainsKey(old.ID)) _slotDataSet.Required.BeginOccupation(own);
    }
}

/// <summary>A state and the slots that it fills in for.</summary>
public struct TarvosSlotsToStateSetup()
{
    public GenericKey[] Slots = [];
    public StateField StateField = new();
}

/// <summary>Runs each state while the actor does not occupy all of that state's slots.</summary>
[Toolkit]
public class TarvosRunStateIfSlotOccupiedState : InitializedMonoStateComponent
{
    /// <summary>A note for authors; not used by the code.</summary>
    public string DescriptionNote = "Enters to states if ";
    [Authored] List<TarvosSlotsToStateSetup> _availableSetups = [];
    [Authored, Resolved] DSGetter<OccupiableSlotDataSet> _slotDataSet = new();
    [Authored, Resolved] DSGetter<SlotOccupierDataSet> _occupier = new();
    readonly Dictionary<IActorState, TarvosSlotsToStateSetup> _runningStates = new(ReferenceEqualityComparer.Instance);

    protected override void OnInitialize(ISOPool? pool)
    {
        foreach (var setup in _availableSetups) setup.StateField.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        Evaluate();
        var slots = _slotDataSet.Required;
        slots.onSlotOccupationChanged += OnChanged;
        UntilExit(() => slots.onSlotOccupationChanged -= OnChanged);
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var state in _runningStates.Keys) state.CheckoutExit();
        _runningStates.Clear();
    }

    void OnChanged(IActor? sender, OccupationInfo old, OccupationInfo taken) => Evaluate();

    void Evaluate()
    {
        for (var i = 0; i < _availableSetups.Count && IsRunning; i++)
        {
            var setup = _availableSetups[i];
            var state = setup.StateField.State;
            if (!IsHeld(setup)) { if (_runningStates.TryAdd(state, setup)) state.CheckoutEnter(Actor); }
            else if (_runningStates.Remove(state)) state.CheckoutExit();
        }
    }

    bool IsHeld(in TarvosSlotsToStateSetup setup)
    {
        foreach (var slot in setup.Slots)
            if (!_slotDataSet.Required.IsSlotOccupiedByOccupier(slot, _occupier.Required)) return false;
        return true;
    }
}

/// <summary>Lets a developer cancel everything that occupies a slot.</summary>
public class TarvosTestMindState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<ActorUserDataSet> _runnerData = new();
    [Authored, Resolved] DSGetter<OccupiableSlotDataSet> _slotData = new();

    [DebugOperation]
    public void CancelAllOccupiers()
    {
        // A copy, because each cancel removes its occupier from the list.
        foreach (var occupier in _slotData.Required.OccupierList.ToArray())
            _runnerData.Required.RequestCancelAnActor(new AURequestCancelSendArgs("Testing", occupier.BlueprintID, 0));
    }
}
