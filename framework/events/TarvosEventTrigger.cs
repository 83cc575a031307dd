namespace Norvane;

/// <summary>Latches an event, so that a state machine can poll for it.</summary>
public sealed class TarvosEventTrigger
{
    [Authored, Inlined] EventField _event = new();
    bool _triggered;

    /// <summary>Invoked every time the event is raised.</summary>
    [RunTime] public Action<EventArgs>? onInvoked;

    public bool Triggered => _triggered;

    public void Register(IEventContext? context) => _event.Register(context, OnInvoked);
    public void Unregister(IEventContext? context) => _event.Unregister(context, OnInvoked);

    /// <summary>Returns whether the event was raised since the last call, and resets the latch.</summary>
    public bool GetAndUseTrigger()
    {
        var triggered = _triggered;
        _triggered = false;
        return triggered;
    }

    void OnInvoked(EventArgs args)
    {
        _triggered = true;
        onInvoked?.Invoke(args);
    }
}
