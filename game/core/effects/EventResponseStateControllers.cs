namespace Blastrix;

/// <summary>Answers an event: shakes, flashes, plays something.</summary>
public interface IEventResponseState
{
    void OnNotify();
}

/// <summary>The same for those who want to know more of the event.</summary>
public interface IEventResponseState<T> : IEventResponseState
{
    void OnNotify(T args);
}

/// <summary>
/// Runs the other states on its object and lets those among them that are responses answer each time its event is raised.
/// It counts as finished when all have finished, and still answers until it is left.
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

/// <summary>Answers an event that carries something. Responses that want it are told with it, and after the others.</summary>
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
