namespace Norvane;

/// <summary>Anything that events can be addressed to.</summary>
public interface IEventContext : ICastableInterface
{
    /// <summary>Raised once, when the context is destroyed: every registry drops its handlers.</summary>
    event Action<IEventContext> requestRemoveEvents;
}

/// <summary>Comes with every event: the context on which it was raised (none for the global table) and its ID.</summary>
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

/// <summary>A pluggable way to pick the context that an address means, starting from the caller's own.</summary>
public interface IContextGetter
{
    IDataSetContext? GetAddressMain(IDataSetContext context);
    IEventContext? GetAddressEventContext(IEventContext context);
}
