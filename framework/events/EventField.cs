namespace Norvane;

/// <summary>An authored field for raising or subscribing to an event without arguments.</summary>
public sealed class EventField : EventAddress<Action<EventArgs>>
{
    [Authored] bool _ignoreIfNull;

    internal override EventTable<Action<EventArgs>> Table => EventRegistry.Table;

    /// <summary>True if the field has no key and is set to do nothing when raised without one.</summary>
    public bool IsKeyIgnored => _ignoreIfNull && !HasEventKey;

    public void Raise(IEventContext? selfMain)
    {
        if (!IsKeyIgnored) Visit(selfMain, new Raising());
    }

    /// <summary>Raises the event and logs exceptions instead of throwing them. Does nothing without a key.</summary>
    public void TryRaise(IEventContext? selfMain)
    {
        if (!HasEventKey) return;
        try { Raise(selfMain); }
        catch (Exception error) { Log.Exception(error, selfMain as EngineObject); }
    }

    /// <summary>Sets the key and returns a copy of the updated field.</summary>
    public EventField SetEventKey(EventKey? key)
    {
        _eventKey = key;
        return (EventField)MemberwiseClone();
    }

    readonly struct Raising : IVisitor
    {
        public void Global(string id) => EventRegistry.Raise(id);
        public void Context(IEventContext context, string id) => EventRegistry.Raise(context, id);
    }
}

/// <summary>An authored field for raising or subscribing to an event with a <typeparamref name="T"/> argument.</summary>
public sealed class EventField<T> : EventAddress<Action<EventArgs, T>>
{
    internal override EventTable<Action<EventArgs, T>> Table => EventRegistry<T>.Table;

    public override void Install(IEventContext? selfMain)
    {
        if (HasEventKey) base.Install(selfMain);
    }

    public void Raise(IEventContext? selfMain, T arg1) => Visit(selfMain, new Raising(arg1));

    public void TryRaise(IEventContext? selfMain, T arg1)
    {
        if (!HasEventKey) return;
        try { Raise(selfMain, arg1); }
        catch (Exception error) { Log.Exception(error, selfMain as EngineObject); }
    }

    public EventField<T> SetEventKey(EventKey? key)
    {
        _eventKey = key;
        return (EventField<T>)MemberwiseClone();
    }

    // Finds the user through <see cref="UsableActorDataSet"/>, so the context must have one.
    protected override IDataSetContext? UserOf(IDataSetContext context) => context.GetDataSet<UsableActorDataSet>().User;

    readonly struct Raising(T arg1) : IVisitor
    {
        public void Global(string id) => EventRegistry<T>.Raise(id, arg1);
        public void Context(IEventContext context, string id) => EventRegistry<T>.Raise(context, id, arg1);
    }
}

/// <summary>An authored field for raising or subscribing to an event with two arguments.</summary>
public sealed class EventField<T1, T2> : EventAddress<Action<EventArgs, T1, T2>>
{
    [Authored] bool _ignoreIfNull;

    internal override EventTable<Action<EventArgs, T1, T2>> Table => EventRegistry<T1, T2>.Table;

    public bool IsKeyIgnored => _ignoreIfNull && !HasEventKey;

    public override void Install(IEventContext? selfMain)
    {
        if (HasEventKey) base.Install(selfMain);
    }

    public void Raise(IEventContext? selfMain, T1 arg1, T2 arg2)
    {
        if (!IsKeyIgnored) Visit(selfMain, new Raising(arg1, arg2));
    }

    public void TryRaise(IEventContext? selfMain, T1 arg1, T2 arg2)
    {
        if (!HasEventKey) return;
        try { Raise(selfMain, arg1, arg2); }
        catch (Exception error) { Log.Exception(error, selfMain as EngineObject); }
    }

    public EventField<T1, T2> SetEventKey(EventKey? key)
    {
        _eventKey = key;
        return (EventField<T1, T2>)MemberwiseClone();
    }

    readonly struct Raising(T1 arg1, T2 arg2) : IVisitor
    {
        public void Global(string id) => EventRegistry<T1, T2>.Raise(id, arg1, arg2);
        public void Context(IEventContext context, string id) => EventRegistry<T1, T2>.Raise(context, id, arg1, arg2);
    }
}
