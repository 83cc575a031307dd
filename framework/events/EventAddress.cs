namespace Norvane;

/// <summary>Where an event is raised or listened for, relative to the context that uses the field. Flags can be combined.</summary>
[Flags]
public enum EventAddressType
{
    /// <summary>Only the caller's context.</summary>
    OnlyContext = 0,
    Context = 1,
    ContextUser = 2,
    ContextRelative = 4,
    ContextUserRelative = 8,
    Global = 16,
    FromGroupFirstMember = 32,
    ToAllGroupMembers = 64,
    ContextGetter = 128,
    FinalUser = 256,
}

public interface IEventInstaller
{
    void Install(IEventContext? selfMain);
    void Remove();
}

/// <summary>
/// The base class of event fields: a key that names the event, and an address that selects its targets. Every operation looks up the
/// targets again, in a fixed order, and handles each one before looking up the next.
/// </summary>
public abstract class EventAddress : IEventInstaller, ILoaded, IChecked, IEquatable<EventAddress>
{
    [Authored("address")] protected EventAddressType _addressType;
    [Authored("key"), Brief] protected EventKey? _eventKey;
    [Authored("group")] GenericKey? _groupKey;
    [Authored] IContextGetter? _contextGetter;
    [Authored] AssetRelationStack? _relationStack;

    /// <summary>Whether content may leave the key out. The owner then raises the event only if there is a key.</summary>
    public bool IsOptional { get; init; }

    public EventKey? EventKey => _eventKey;
    public bool HasEventKey => _eventKey.IsAlive();
    /// <summary>Whether the address includes the global table.</summary>
    public bool IsForAll => (_addressType & EventAddressType.Global) != 0;
    public bool IsFromGroup => (_addressType & (EventAddressType.FromGroupFirstMember | EventAddressType.ToAllGroupMembers)) != 0;
    public bool IsContextGetter => (_addressType & EventAddressType.ContextGetter) != 0;
    public bool FromRelative => _addressType == EventAddressType.ContextRelative;
    public bool FromUserRelative => _addressType == EventAddressType.ContextUserRelative;

    public abstract void Install(IEventContext? selfMain);
    public abstract void Remove();

    /// <summary>Forces the address to Global if the key requires that.</summary>
    public void OnEventKeyChanged()
    {
        if (HasEventKey && _eventKey!.MustBeGlobal) _addressType = EventAddressType.Global;
    }

    void ILoaded.WhenLoaded() => OnEventKeyChanged();

    /// <summary>Whether the key's argument types match this field's.</summary>
    public bool ValidateCurrentKey()
    {
        if (!HasEventKey) return true;
        OnEventKeyChanged();
        var carried = GetType().GetGenericArguments();
        return _eventKey!.Arg1Type == NameOf(0) && _eventKey.Arg2Type == NameOf(1) && _eventKey.ReturnType == "";

        string NameOf(int place) => place < carried.Length ? TypeNames.Written(carried[place]) : "";
    }

    IEnumerable<string> IChecked.Faults() => HasEventKey ? SignalCatalogue.Mismatches(_eventKey!.ID, GetType()) : [];

    IEnumerable<string> IChecked.Omissions() =>
        HasEventKey || IsOptional ? [] : ["The event field has no key. Wire it in content/signals, or give it a \"key\" here."];

    public bool Equals(EventAddress? other) =>
        other is not null && other.GetType() == GetType() && other._addressType == _addressType && other._eventKey == _eventKey &&
        other._groupKey == _groupKey && Equals(other._contextGetter, _contextGetter) && other._relationStack == _relationStack;

    public sealed override bool Equals(object? other) => Equals(other as EventAddress);
    public sealed override int GetHashCode() => HashCode.Combine(_addressType, _eventKey, _groupKey);

    /// <summary>Returns the contexts that the address currently leads to; null stands for the global table.</summary>
    internal List<IEventContext?> TargetsOf(IEventContext? selfMain)
    {
        var targets = new List<IEventContext?>();
        Visit(selfMain, new Collect(targets));
        return targets;
    }

    /// <summary>Returns the context's user. Field types differ in how they find it.</summary>
    protected virtual IDataSetContext? UserOf(IDataSetContext context) => context.UserContext;

    protected interface IVisitor
    {
        void Global(string id);
        void Context(IEventContext context, string id);
    }

    protected void Visit<TVisitor>(IEventContext? selfMain, TVisitor visitor) where TVisitor : struct, IVisitor
    {
        if (_addressType == EventAddressType.OnlyContext)
        {
            visitor.Context(selfMain!, RequiredID);
            return;
        }
        if (Has(EventAddressType.Global)) visitor.Global(RequiredID);
        if (Has(EventAddressType.Context)) visitor.Context(selfMain!, RequiredID);
        if (Has(EventAddressType.ContextUser)) visitor.Context((IEventContext)UserOf(DataOf(selfMain))!, RequiredID);
        if (Has(EventAddressType.ContextRelative)) visitor.Context(RelativeOf(DataOf(selfMain))!, RequiredID);
        if (Has(EventAddressType.ContextUserRelative)) visitor.Context(RelativeOf(UserOf(DataOf(selfMain))!)!, RequiredID);
        if (Has(EventAddressType.FromGroupFirstMember)) visitor.Context(ActorUtility.GetGlobalList(_groupKey!.ID)![0], RequiredID);
        if (Has(EventAddressType.ToAllGroupMembers)) VisitGroup(visitor);
        if (Has(EventAddressType.ContextGetter)) visitor.Context(_contextGetter!.GetAddressEventContext(selfMain!)!, RequiredID);
        if (Has(EventAddressType.FinalUser)) visitor.Context(((IActor)selfMain!).FinalUser, RequiredID);
    }

    // Read after the target has been found, so that a field without a key only fails if there is a target.
    string RequiredID => HasEventKey ? _eventKey!.ID : throw new InvalidOperationException("This event field has no key.");
    bool Has(EventAddressType part) => (_addressType & part) != 0;

    static IDataSetContext DataOf(IEventContext? context) => (IDataSetContext)context!;

    IActor? RelativeOf(IDataSetContext context) => context.GetDataSet<RelationDataSet>().GetRelativeAtAddress(_relationStack!.Stack);

    // Iterates over a copy, because a handler may add or remove group members.
    void VisitGroup<TVisitor>(TVisitor visitor) where TVisitor : struct, IVisitor
    {
        var group = ActorUtility.GetGlobalGroup(_groupKey!.ID)!;
        var members = HListPool<IActor>.Get();
        members.AddRange(group.MainList);
        try
        {
            foreach (var member in members)
                if (group.Contains(member)) visitor.Context(member, RequiredID);
        }
        finally { HListPool<IActor>.Return(members); }
    }

    readonly struct Collect(List<IEventContext?> targets) : IVisitor
    {
        public void Global(string id) => targets.Add(null);
        public void Context(IEventContext context, string id) => targets.Add(context);
    }

    protected readonly struct Installing<THandler>(EventTable<THandler> table) : IVisitor where THandler : Delegate
    {
        public void Global(string id) => table.Install(id);
        public void Context(IEventContext context, string id) => table.Install(context, id);
    }

    protected readonly struct Registering<THandler>(EventTable<THandler> table, THandler handler) : IVisitor where THandler : Delegate
    {
        public void Global(string id) => table.Register(id, handler);
        public void Context(IEventContext context, string id) => table.Register(context, id, handler);
    }

    protected readonly struct Unregistering<THandler>(EventTable<THandler> table, THandler handler) : IVisitor where THandler : Delegate
    {
        public void Global(string id) => table.Unregister(id, handler);
        public void Context(IEventContext context, string id) => table.Unregister(context, id, handler);
    }
}

/// <summary>An event field with a handler type. Subclasses add the Raise methods.</summary>
public abstract class EventAddress<THandler> : EventAddress where THandler : Delegate
{
    internal abstract EventTable<THandler> Table { get; }

    /// <summary>Creates the event's entry on every target, without adding a handler.</summary>
    public override void Install(IEventContext? selfMain) => Visit(selfMain, new Installing<THandler>(Table));

    /// <summary>Removes the global event and its handlers, if the address includes it.</summary>
    public override void Remove()
    {
        if (HasEventKey && (_addressType & EventAddressType.Global) != 0) Table.Remove(_eventKey!.ID);
    }

    public void Register(IEventContext? selfMain, THandler action)
    {
        if (HasEventKey) Visit(selfMain, new Registering<THandler>(Table, action));
    }

    public void Unregister(IEventContext? selfMain, THandler action)
    {
        if (HasEventKey) Visit(selfMain, new Unregistering<THandler>(Table, action));
    }
}
