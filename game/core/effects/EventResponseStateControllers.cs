namespace Blastrix;

/// <summary>A reaction to an event, such as a shake, a flash or a sound.</summary>
public interface IEventResponseState
{
    void OnNotify();
}

/// <summary>A reaction that also gets the event's argument.</summary>
public interface IEventResponseState<T> : IEventResponseState
{
    void OnNotify(T args);
}

/// <summary>
/// Runs the other states on its object, and notifies those that are responses each time its event is raised. It is finished when all of
/// them are, but still notifies them until it exits.
/// </summary>
public class CustomEventResponseStateController : ParallelState
{
    [Authored] EventField _event = new() { IsOptional = true };
    protected readonly List<IEventResponseState> _responses = [];

    protected override void OnInitialized()
    {
        base.OnInitialized();
        GetComponents(_responses);
    }

    protected override void OnEnter()
    {
        var entry = Entry;
        base.OnEnter();
        if (entry == Entry && _instanceStates.Count > 0) Listen();
    }

    protected virtual void Listen() => RegisterToEventField(_event, OnEvent);

    protected override bool MustStopEntering(bool hadRunningActor) => false;

    void OnEvent(EventArgs eventArgs) => NotifyStates();

    public virtual void NotifyStates()
    {
        foreach (var response in _responses) response.OnNotify();
    }
}

/// <summary>For an event with an argument. Responses that take the argument are notified after the others.</summary>
public class CustomEventResponseStateController<T> : CustomEventResponseStateController
{
    [Authored] EventField<T> _genericEvent = new() { IsOptional = true };
    readonly List<IEventResponseState<T>> _genericResponses = [];

    protected override void OnInitialized()
    {
        base.OnInitialized();
        GetComponents(_genericResponses);
        _responses.RemoveAll(response => response is IEventResponseState<T>);
    }

    protected override void Listen()
    {
        base.Listen();
        RegisterToEventField(_genericEvent, OnEvent);
    }

    void OnEvent(EventArgs eventArgs, T args) => NotifyStates(args);

    public virtual void NotifyStates(T args)
    {
        NotifyStates();
        foreach (var response in _genericResponses) response.OnNotify(args);
    }
}

public class CameraRigImpulseEventResponseStateController : CustomEventResponseStateController<CameraRigImpulseArgs>;
