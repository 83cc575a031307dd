namespace Norvane;

/// <summary>Through this a component raises or hears an event without an argument.</summary>
public sealed class EventField : EventAddress<Action<EventArgs>>
{
    [Authored] bool _ignoreIfNull;

    internal override EventTable<Action<EventArgs>> Table => EventRegistry.Table;

    /// <summary>Without a key, raising this field does nothing.</summary>
    public bool IsKeyIgnored => _ignoreIfNull && !HasEventKey;

    public void Raise(IEventContext? selfMain)
    {
        if (!IsKeyIgnored) Visit(selfMain, new Raising());
    }

    /// <summary>Raises the event and logs what goes wrong.</summary>
    public void TryRaise(IEventContext? selfMain)
    {
        if (!HasEventKey) return;
        try { Raise(selfMain); }
        catch (Exception error) { Log.Exception(error, selfMain as EngineObject); }
    }

    /// <summary>Sets the key and gives a copy of the field as it now stands.</summary>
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

/// <summary>Through this a component raises or hears an event that carries a <typeparamref name="T"/>.</summary>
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

    // The user of a used actor: an actor that is not made to be used has none to address.
    protected override IDataSetContext? UserOf(IDataSetContext context) => context.GetDataSet<UsableActorDataSet>().User;

    readonly struct Raising(T arg1) : IVisitor
    {
        public void Global(string id) => EventRegistry<T>.Raise(id, arg1);
        public void Context(IEventContext context, string id) => EventRegistry<T>.Raise(context, id, arg1);
    }
}

/// <summary>Through this a component raises or hears an event that carries two values.</summary>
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
