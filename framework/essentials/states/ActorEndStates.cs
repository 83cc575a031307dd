namespace Norvane;

/// <summary>Cancels the actors of a list when the state exits.</summary>
[Toolkit]
public class OnExitStopRunningActorsState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<ListDataSet<IActor>> _runningList = new();

    public ListDataSet<IActor> RunningList => _runningList.Required;

    // Iterate over a copy, because a cancelled actor may or may not be removed from the list.
    protected override void OnExit()
    {
        base.OnExit();
        foreach (var actor in RunningList.List.ToArray())
            if (RunningList.Contains(actor)) actor.ForceCancel("ExitCancel");
    }
}

/// <summary>Waits some time after the actor has finished before it stops it, for example for a last cloud of smoke.</summary>
[Toolkit]
public class AutoStopAfterFinish : MonoStateComponent
{
    [Authored] float _autoStopDelay = 1;
    [Authored] bool _ensureStopOnExit = true;
    bool _isRoutineRunning;

    protected override void OnEnter()
    {
        base.OnEnter();
        Actor.onActorCancelOrFinish += OnActorEnded;
        UntilExit(() => Actor.onActorCancelOrFinish -= OnActorEnded);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        _isRoutineRunning = false;
        if (_ensureStopOnExit) Actor.StopIfNot();
    }

    void OnActorEnded(UsableActorEventArgs args)
    {
        if (_isRoutineRunning) return;
        _isRoutineRunning = true;
        StartRoutine(StopLater());
    }

    IEnumerator StopLater()
    {
        yield return Wait.Seconds(_autoStopDelay);
        _isRoutineRunning = false;
        Actor.StopIfNot();
    }
}

/// <summary>Stops the actor when all other states on the object have finished.</summary>
[Toolkit]
public class State_StopActorOnGOMultiStateFinish : MonoStateComponent
{
    GOMultiState? _goMultiState;

    protected override void WhenCreated() => _goMultiState = GetComponent<GOMultiState>();

    protected override void OnEnter()
    {
        base.OnEnter();
        FinishIfNot();
        if (_goMultiState is null) Log.Error($"{name} has no group of states whose finish it could wait for.", this);
        else if (_goMultiState.IsFinished) EndActor();
        else _goMultiState.onStateFinish += OnGroupFinished;
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_goMultiState is not null) _goMultiState.onStateFinish -= OnGroupFinished;
    }

    protected virtual void EndActor() => Actor.StopIfNot();

    void OnGroupFinished(IActorState group) => EndActor();
}

/// <summary>Stops the actor when the time is up.</summary>
public class StopMainAfterTimerState : MonoStateComponent
{
    [Authored] Timer _timer = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!HasMain) return;
        _timer.Reset();
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    void OnUpdate()
    {
        if (!_timer.Tick()) Actor.StopIfNot();
    }
}
