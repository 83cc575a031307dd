namespace Blastrix;

// States that save the actor's persistent data sets.

/// <summary>Saves as a step of a sequenced event. The sequence continues even if saving fails.</summary>
[Toolkit]
public class State_SaveContextOnDelegationEvent : MonoStateComponent
{
    [Authored] AsyncEventField _saveEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _saveEvent.TryRegisterEvent(Actor, OnSave, "SaveContextOnDelegationEvent_" + Actor.name);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _saveEvent.TryUnregisterEvent(Actor);
    }

    void OnSave(IEventContext? context)
    {
        Guard.Run(Actor.SaveContextData, this);
        _saveEvent.FinishOperation();
    }
}

[Toolkit]
public class State_SaveContextOnEvent : MonoStateComponent
{
    [Authored] EventField _saveEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_saveEvent, OnSave);
    }

    void OnSave(EventArgs eventArgs) => Actor.SaveContextData();
}

[Toolkit]
public class State_SaveContextOnExit : MonoStateComponent
{
    protected override void OnExit()
    {
        base.OnExit();
        Guard.Run(Actor.SaveContextData, this);
    }
}
