namespace Norvane;

/// <summary>The base class of states whose children are the other states on an object, in component order.</summary>
public abstract class CompositeState : MonoStateComponent, IInitializedSubState
{
    protected List<IActorState> _instanceStates = [];
    bool _isInitialized;

    public virtual bool IsInitialized => _isInitialized;
    public override StateFlags Flags => base.Flags | (_isInitialized ? StateFlags.Initialized : 0);

    public virtual void Initialize(ISOPool? dataAssetPool)
    {
        if (_isInitialized) return;
        _instanceStates = [.. ChildrenHome.GetComponents<IActorState>()];
        _instanceStates.Remove(this);
        foreach (var state in _instanceStates) state.TryInitializeIfInitializedSubState(dataAssetPool);
        _isInitialized = true;
        OnInitialized();
    }

    protected virtual Transform ChildrenHome => transform;
    protected virtual void OnInitialized() { }

    protected void ExitRunningChildren()
    {
        foreach (var state in _instanceStates)
            if (state.IsRunning) state.CheckoutExit();
    }
}

/// <summary>Runs several states in parallel and finishes when all of them have finished.</summary>
public abstract class ParallelState : CompositeState
{
    int _finishCount;
    Action<IActorState>? _onChildFinished;

    protected override void OnEnter()
    {
        _finishCount = 0;
        _onChildFinished ??= OnChildFinished; // made once, since it goes to every child at every entry
        var entry = Entry;
        var hasRunningActor = HasMain && Actor.IsRunning;
        foreach (var state in _instanceStates)
        {
            state.CheckoutEnter(Actor);
            if (entry != Entry) return;
            state.onStateFinish += _onChildFinished;
            if (state.IsFinished) _finishCount++;
            if (MustStopEntering(hasRunningActor)) break;
        }
        if (_finishCount == _instanceStates.Count) FinishIfNot();
    }

    protected override void OnExit()
    {
        foreach (var state in _instanceStates) state.onStateFinish -= _onChildFinished;
        ExitRunningChildren();
    }

    /// <summary>Checked while the children are entered; true skips the remaining ones.</summary>
    protected abstract bool MustStopEntering(bool hadRunningActor);

    void OnChildFinished(IActorState state)
    {
        if (++_finishCount == _instanceStates.Count) FinishIfNot();
    }
}

/// <summary>Runs all other states on its object in parallel. If one of them stops the actor on entry, the rest are not entered.</summary>
public class MultiStateComponent : ParallelState
{
    public override string Description => "Runs all states on this object at the same time and finishes when all have finished.";

    // Initialize states are entered before the actor runs, so only react if the actor was running before.
    protected override bool MustStopEntering(bool hadRunningActor)
    {
        if (!hadRunningActor || Actor.IsRunning) return false;
        FinishIfNot();
        return true;
    }
}

/// <summary>Runs the states on an object in parallel, as a group that can be ended early.</summary>
public class GOMultiState : ParallelState
{
    public override string Description => "Runs all states on this object at the same time; the group can be finished early.";

    public void ForceFinish() => FinishIfNot();

    protected override bool MustStopEntering(bool hadRunningActor) => IsFinished;
}

/// <summary>Runs the states on an object one after another, once or in a loop.</summary>
public class SequencedMultiState : CompositeState
{
    [Authored] Transform? _transformToGetStates;
    [Authored] bool _looping;
    [Authored] bool _checkoutExitStateOnStateFinished = true;
    [Authored] bool _loopEveryFrame;
    [Authored] int _loopLimitPerFrame = 1;
    [Authored] float _loopCooldown = 0.5f;
    int _currentStateIndex, _loopCountInFrame, _lastUpdatedFrame;
    Routine? _routine;

    public override string Description => "Runs the states on an object one after another.";

    protected override Transform ChildrenHome => _transformToGetStates ??= transform;

    // At least one frame, so that a new pass never starts in the frame in which the previous one ended.
    protected override void OnInitialized() => _loopCooldown = Math.Max(_loopCooldown, Clock.Delta);

    protected override void OnEnter()
    {
        _currentStateIndex = _loopCountInFrame = 0;
        _lastUpdatedFrame = Clock.Frame;
        if (_instanceStates.Count == 0) FinishIfNot();
        else Advance();
    }

    protected override void OnExit()
    {
        StopRoutine(_routine);
        foreach (var state in _instanceStates) state.onStateFinish -= OnChildFinished;
        ExitRunningChildren();
    }

    // Loops rather than recurses over children that finish immediately.
    void Advance()
    {
        while (IsRunning)
        {
            if (_currentStateIndex >= _instanceStates.Count && !BeginNextPass()) return;
            var child = _instanceStates[_currentStateIndex];
            var entry = Entry;
            child.CheckoutEnter(Actor);
            if (entry != Entry) return;
            if (!child.IsFinished)
            {
                child.onStateFinish += OnChildFinished;
                return;
            }
            Leave(child);
        }
    }

    void OnChildFinished(IActorState child)
    {
        child.onStateFinish -= OnChildFinished;
        Leave(child);
        Advance();
    }

    void Leave(IActorState child)
    {
        _currentStateIndex++;
        if (_looping && _checkoutExitStateOnStateFinished && child.IsRunning) child.CheckoutExit();
    }

    bool BeginNextPass()
    {
        if (!_looping)
        {
            FinishIfNot();
            return false;
        }
        _currentStateIndex = 0;
        if (!_loopEveryFrame)
        {
            _routine = StartRoutine(AdvanceAfter(Wait.Seconds(_loopCooldown)));
            return false;
        }
        if (Clock.Frame != _lastUpdatedFrame) (_lastUpdatedFrame, _loopCountInFrame) = (Clock.Frame, 0);
        else if (++_loopCountInFrame >= _loopLimitPerFrame)
        {
            _routine = StartRoutine(AdvanceAfter(Wait.Frame));
            return false;
        }
        return true;
    }

    IEnumerator AdvanceAfter(Wait wait)
    {
        if (!_checkoutExitStateOnStateFinished) ExitRunningChildren();
        yield return wait;
        (_lastUpdatedFrame, _loopCountInFrame) = (Clock.Frame, 0);
        Advance();
    }
}
