namespace Norvane;

/// <summary>Turns an event into a latch that a polling state machine uses up.</summary>
public sealed class TarvosEventTrigger
{
    [Authored, Inlined] EventField _event = new();
    bool _triggered;

    /// <summary>Forwards every firing.</summary>
    [RunTime] public Action<EventArgs>? onInvoked;

    public bool Triggered => _triggered;

    public void Register(IEventContext? context) => _event.Register(context, OnInvoked);
    public void Unregister(IEventContext? context) => _event.Unregister(context, OnInvoked);

    /// <summary>Whether the event fired since the last question.</summary>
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
