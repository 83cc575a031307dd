namespace Norvane;

/// <summary>Runs the state that belongs to the current text of a variable.</summary>
public class DictionaryBranchState : BranchMonoStateComponent, IChecked
{
    public struct StateFieldSetup()
    {
        public string Key = "";
        public StateField State = new();
    }

    [Authored] List<StateFieldSetup> _setup = [];
    [Authored] DSVarGetter<string> _currentKey = new();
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

    protected override void OnGetData()
    {
        base.OnGetData();
        _currentKey.Get(Actor);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _currentKey.onValueChanged += OnKeyChanged;
    }

    protected override void OnExit()
    {
        base.OnExit();
        _currentKey.onValueChanged -= OnKeyChanged;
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

/// <summary>Runs one state while its actor is at work and another once the actor's run is over.</summary>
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
    }

    protected override void OnExit()
    {
        base.OnExit();
        Actor.onFinishStateChanged -= OnFinishStateChanged;
    }

    void OnFinishStateChanged(IActor actor) => SwitchStateIfNotEntered(InitialState);
}
