namespace Blastrix;

// Small states that begin or stop other actors.

[Toolkit]
public class State_InitializeActors : MonoStateComponent
{
    [Authored] Actor[] _mainBehaviours = [];
    [Authored] bool _setAsUser;

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var actor in _mainBehaviours)
        {
            actor.InitializeIfNot();
            if (_setAsUser) actor.UserActor = Actor;
        }
        FinishIfNot();
    }
}

public class State_StopActorOnEnter : MonoStateComponent
{
    [Authored] Actor _stoppedActor;

    protected override void OnEnter()
    {
        base.OnEnter();
        _stoppedActor.StopIfNot();
    }
}

[Toolkit]
public class State_StopActorOnExit : MonoStateComponent
{
    [Authored("actor")] Actor _stoppedActor;

    protected override void OnExit()
    {
        base.OnExit();
        _stoppedActor.StopIfNot();
    }
}

/// <summary>Finishes the actor when all other states on this object have finished.</summary>
[Toolkit]
public class State_FinishActorOnMultiStateFinish : State_StopActorOnGOMultiStateFinish
{
    protected override void EndActor() => Actor.CheckoutFinished("MultiStateFinished");
}

/// <summary>Stops the actor when another state finishes or has already finished.</summary>
[Toolkit]
public class StopActorOnStateFinishedState : MonoStateComponent
{
    [Authored] MonoStateComponent _state;
    /// <summary>If true, waits a frame, so that listeners of the finish can do their work first.</summary>
    [Authored] bool _stopOneFrameLater = true;

    protected override void OnEnter()
    {
        base.OnEnter();
        FinishIfNot();
        if (_state.IsFinished) OnFinished(_state);
        else _state.onStateFinish += OnFinished;
    }

    protected override void OnExit()
    {
        _state.onStateFinish -= OnFinished;
        base.OnExit();
    }

    void OnFinished(IActorState state)
    {
        if (_stopOneFrameLater) StartRoutine(StopLater());
        else Actor.StopIfNot();
    }

    IEnumerator StopLater()
    {
        yield return null;
        Actor.StopIfNot();
    }
}

/// <summary>Stops the actor the next time another state finishes.</summary>
[Toolkit]
public class StopMainOnStateFinished : MonoStateComponent
{
    [Authored] StateField _state = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _state.State.onStateFinish += OnFinished;
        UntilExit(() => _state.State.onStateFinish -= OnFinished);
        FinishIfNot();
    }

    void OnFinished(IActorState state) => Actor.StopIfNot();
}
