/*
 * Covers logging, raising events, switching objects and writing variables, each as a state without
 * update logic. The exit variants finish during entry and keep their action for OnExit, while the
 * entry variants act first and call FinishIfNot afterwards, where they call it at all. Only the
 * bool setter carries a value from entry to exit.
 */
namespace Norvane;

// Each of these does one small thing on entry or exit. Those that finish at once are suitable for sequences.

[Toolkit]
public class OnEnterDebugState : MonoStateComponent
{
    [Authored] string _message = "";
    [Authored] bool _finishAfterMessage;

    protected override void OnEnter()
    {
        base.OnEnter();
        Log.Info(_message, this);
        if (_finishAfterMessage) FinishIfNot();
    }
}

[Toolkit]
public class OnExitDebugState : MonoStateComponent
{
    [Authored] string _message = "";

    protected override void OnEnter()
    {
        base.OnEnter();
        // Nothing is left to do while running, so the state reports itself finished and the
        // message waits for OnExit.
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        Log.Info(_message, this);
    }
}

public class OnEnterRaiseEventState : MonoStateComponent
{
    [Authored] EventField _event = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _event.Raise(Actor);
        FinishIfNot();
    }
}

[Toolkit]
public class OnExitRaiseEventState : MonoStateComponent
{
    [Authored] EventField _event = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        _event.Raise(Actor);
    }
}

/// <summary>Raises an event with an actor as its argument: the state's own, or one that the address finds.</summary>
public class OnEnterRaiseActorEventState : MonoStateComponent
{
    [Authored] DSContextAddress _actorToSend = new();
    [Authored] EventField<IActor> _event = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        // If the address yields something that is not an actor, the cast gives null and the event
        // still goes out with null as its argument.
        _event.Raise(Actor, (_actorToSend.GetAddressMain(Actor) as IActor)!);
        FinishIfNot();
    }
}

public class OnEnterSetActiveSceneObjectList : MonoStateComponent
{
    [Authored] List<SceneObject> _sceneObjects = [];
    [Authored] bool _isActive;

    protected override void OnEnter()
    {
        base.OnEnter();
        // FinishIfNot is not called, so something else has to end this state.
        _sceneObjects.SetActiveAll(_isActive);
    }
}

public class OnEnterSetBoolState : MonoStateComponent
{
    [Authored, Resolved] DSVarGetter<bool> _bool = new();
    [Authored] bool _value;
    [Authored] bool _revertOnExit;
    bool _enterValue;

    protected override void OnEnter()
    {
        base.OnEnter();
        // Must be read before the write below. With the variable at true and _value false, a
        // revert on exit puts true back, whatever was written in between.
        _enterValue = _bool.Value;
        _bool.Value = _value;
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_revertOnExit) _bool.Value = _enterValue;
    }
}

[Toolkit]
public class OnEnterSetFloatState : MonoStateComponent
{
    [Authored, Resolved] DSVarGetter<float> _floatValue = new();
    [Authored] float _value;

    protected override void OnEnter()
    {
        base.OnEnter();
        _floatValue.Value = _value;
        FinishIfNot();
    }
}
