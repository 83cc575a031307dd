namespace Norvane;

/// <summary>Anything that events can be addressed to.</summary>
public interface IEventContext : ICastableInterface
{
    /// <summary>Raised once, when the context is destroyed, so that every registry removes its handlers.</summary>
    event Action<IEventContext> requestRemoveEvents;
}

/// <summary>Passed with every event: the context it was raised on (null for global events) and the event's ID.</summary>
public record struct EventArgs(IEventContext? EventContext, string EventName)
{
    public IEventContext? EventContext = EventContext;
    public string EventName = EventName;

    /// <summary>The context as an actor, if it is one.</summary>
    public IActor? Sender
    {
        readonly get => EventContext as IActor;
        set => EventContext = value;
    }
}

/// <summary>A custom way to find an address's target context, starting from the caller's.</summary>
public interface IContextGetter
{
    IDataSetContext? GetAddressMain(IDataSetContext context);
    IEventContext? GetAddressEventContext(IEventContext context);
}
