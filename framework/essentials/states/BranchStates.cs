namespace Norvane;

/// <summary>Runs the state for the current value of a text variable.</summary>
[Toolkit]
public class DictionaryBranchState : BranchMonoStateComponent, IChecked
{
    public struct StateFieldSetup()
    {
        public string Key = "";
        public StateField State = new();
    }

    [Authored] List<StateFieldSetup> _setup = [];
    [Authored, Resolved] DSVarGetter<string> _currentKey = new();
    readonly Dictionary<string, StateField> _states = [];

    protected override IActorState? InitialState => StateFor(_currentKey.Value);

    protected override void OnInitialize(ISOPool? pool)
    {
        foreach (var setup in _setup)
        {
            setup.State.InitializeIfNeedsInitialize(pool);
            _states.TryAdd(setup.Key, setup.State);
        }
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _currentKey.onValueChanged += OnKeyChanged;
        UntilExit(() => _currentKey.onValueChanged -= OnKeyChanged);
    }

    void OnKeyChanged(IDataSetContext? context, string old, string now)
    {
        if (StateFor(now) is { } state) SwitchStateIfNotEntered(state);
    }

    IActorState? StateFor(string? key)
    {
        if (key is not null && _states.TryGetValue(key, out var found)) return found.State;
        Log.Error($"{name} has no state for \"{key}\".", this);
        return null;
    }

    IEnumerable<string> IChecked.Faults() =>
        _setup.GroupBy(setup => setup.Key).Where(same => same.Count() > 1).Select(same => $"There are several states for \"{same.Key}\".");
}

/// <summary>Runs one state while its actor is active, and another when the actor has finished.</summary>
[Toolkit]
public class FinishedStatusBranchState : BranchMonoStateComponent
{
    [Authored] StateField _notFinished = new();
    [Authored] StateField _finished = new();

    protected override IActorState InitialState => (Actor.IsFinishedOrCancelled ? _finished : _notFinished).State;

    protected override void OnInitialize(ISOPool? pool)
    {
        _notFinished.InitializeIfNeedsInitialize(pool);
        _finished.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        Actor.onFinishStateChanged += OnFinishStateChanged;
        UntilExit(() => Actor.onFinishStateChanged -= OnFinishStateChanged);
    }

    void OnFinishStateChanged(IActor actor) => SwitchStateIfNotEntered(InitialState);
}

/// <summary>Base class for states that run one of two states and check the condition every frame.</summary>
public abstract class PolledBranchState : BranchMonoStateComponent
{
    protected abstract (StateField Yes, StateField No) Branches { get; }
    protected abstract bool Holds { get; }

    protected override IActorState InitialState => (Holds ? Branches.Yes : Branches.No).State;

    protected override void OnInitialize(ISOPool? pool)
    {
        Branches.Yes.InitializeIfNeedsInitialize(pool);
        Branches.No.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        Follow();
    }

    protected virtual void Follow() => RegisterUpdate(UpdateMode.Update, OnUpdate);

    protected void OnUpdate()
    {
        if (IsRunning) SwitchStateIfNotEntered(InitialState);
    }
}

/// <summary>Runs one state while an actor has a tag, and another while it does not.</summary>
public class ActorTagBranchState : PolledBranchState
{
    /// <summary>The actor's update slot in which the condition is checked; every frame if there is none.</summary>
    [Authored] ConfiguredUpdateField? _updateField;
    [Authored] NorqTagChecker _tagCheck;
    [Authored] StateField _hasTag = new();
    [Authored] StateField _noTag = new();

    protected override (StateField Yes, StateField No) Branches => (_hasTag, _noTag);
    protected override bool Holds => _tagCheck.ContainsTag(Actor);

    protected override void Follow()
    {
        if (_updateField is null) base.Follow();
        else _updateField.RegisterUpdate(this, OnUpdate);
    }

    protected override void OnExit()
    {
        _updateField?.UnregisterUpdate(this, OnUpdate);
        base.OnExit();
    }
}

/// <summary>Runs one state while a variable contains an actor, and another while it is empty.</summary>
[Toolkit]
public class ActorVariableIsNullBranchState : PolledBranchState
{
    [Authored, Resolved] DSVarGetter<IActor> _actor = new();
    [Authored] StateField _notNull = new();
    [Authored] StateField _null = new();

    protected override (StateField Yes, StateField No) Branches => (_notNull, _null);
    protected override bool Holds => _actor.Value.IsAlive();
}

/// <summary>Carries the three phases of an ability, for code that runs them.</summary>
[Toolkit]
public class StartLoopEndAbilityExecutioner : MonoStateComponent, IAnimationMaintainer
{
    [Authored] protected SceneObject? _startingAbility;
    [Authored] protected SceneObject? _loopingAbility;
    [Authored] protected SceneObject? _endingAbility;
}
