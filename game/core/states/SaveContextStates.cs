namespace Blastrix;

// States that store what lasts of their actor.

/// <summary>Saves when its turn comes in a chain of work, which goes on whatever happens here.</summary>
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

public class State_SaveContextOnExit : MonoStateComponent
{
    protected override void OnExit()
    {
        base.OnExit();
        Guard.Run(Actor.SaveContextData, this);
    }
}
