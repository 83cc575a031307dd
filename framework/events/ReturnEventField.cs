namespace Norvane;

/// <summary>The single target of an event that returns a value.</summary>
public enum ReturnEventAddressType
{
    Context = 0,
    ContextUser = 1,
    ContextRelative = 2,
    ContextUserRelative = 3,
    Global = 4,
    FromGroupFirstMember = 5,
    FinalUser = 6,
}

public static class EventConstructs
{
    /// <summary>Returns the target context, or null for the global table.</summary>
    public static IDataSetContext? GetReturnEventAddressMain(IDataSetContext? context, ReturnEventAddressType addressType,
        AssetRelationStack? stack, GenericKey? groupKey) => addressType switch
        {
            ReturnEventAddressType.ContextUser => context!.UserContext,
            ReturnEventAddressType.ContextRelative => context!.GetDataSet<RelationDataSet>().GetRelativeAtAddress(stack!.Stack),
            ReturnEventAddressType.ContextUserRelative =>
                context!.UserContext!.GetDataSet<RelationDataSet>().GetRelativeAtAddress(stack!.Stack),
            ReturnEventAddressType.Global => null,
            ReturnEventAddressType.FromGroupFirstMember => ActorUtility.GetOrCreateActorGroupList(groupKey!.ID).MainList[0],
            ReturnEventAddressType.FinalUser => HMainExtension.GetFinalUser(context!),
            _ => context,
        };
}

/// <summary>
/// The base class of fields for events that return a value. It has a key and one target, which is looked up on every call.
/// </summary>
public abstract class ReturnEventAddress<THandler> : IEventInstaller, ILoaded, IChecked where THandler : Delegate
{
    [Authored("address")] ReturnEventAddressType _addressType;
    [Authored("key"), Brief] EventKey? _eventKey;
    [Authored("group")] GenericKey? _groupKey;
    [Authored] AssetRelationStack? _relationStack;

    internal abstract EventTable<THandler> Table { get; }

    public EventKey? EventKey => _eventKey;
    public bool HasEventKey => _eventKey.IsAlive();

    public void Install(IEventContext? selfMain)
    {
        if (IsGlobal) Table.Install(_eventKey!.ID);
        else Table.Install(GetAddressMain(selfMain), _eventKey!.ID);
    }

    public void Remove()
    {
        if (IsGlobal) Table.Remove(_eventKey!.ID);
    }

    public void Register(IEventContext? selfMain, THandler handler)
    {
        if (!HasEventKey) return;
        if (IsGlobal) Table.Register(_eventKey!.ID, handler);
        else Table.Register(GetAddressMain(selfMain), _eventKey!.ID, handler);
    }

    public void Unregister(IEventContext? selfMain, THandler handler)
    {
        if (!HasEventKey) return;
        if (IsGlobal) Table.Unregister(_eventKey!.ID, handler);
        else Table.Unregister(GetAddressMain(selfMain), _eventKey!.ID, handler);
    }

    void ILoaded.WhenLoaded()
    {
        if (HasEventKey && _eventKey!.MustBeGlobal) _addressType = ReturnEventAddressType.Global;
    }

    IEnumerable<string> IChecked.Faults() => HasEventKey ? SignalCatalogue.Mismatches(_eventKey!.ID, GetType()) : [];

    bool IsGlobal => _addressType == ReturnEventAddressType.Global;

    /// <summary>Returns the handlers, and the context that they are registered on.</summary>
    protected THandler? FindHandlers(IEventContext? selfMain, out IEventContext? target)
    {
        target = IsGlobal ? null : GetAddressMain(selfMain);
        return target is null ? Table.Find(_eventKey!.ID) : Table.Find(target, _eventKey!.ID);
    }

    IEventContext GetAddressMain(IEventContext? selfMain) =>
        EventConstructs.GetReturnEventAddressMain(selfMain as IDataSetContext, _addressType, _relationStack, _groupKey) as IEventContext
        ?? throw new ArgumentException($"The return event {_eventKey?.ID} has no {_addressType} to go to.");
}

/// <summary>An authored field for raising or handling an event that returns a value and has no arguments.</summary>
public sealed class ReturnEventField<T> : ReturnEventAddress<Func<EventArgs, T>>
{
    [Authored] T? _defaultReturnValue;

    internal override EventTable<Func<EventArgs, T>> Table => ReturnEventRegistry<T>.Table;

    /// <summary>The result of the last raise.</summary>
    public T? LastReturnedValue { get; private set; }

    public T? Raise(IEventContext? selfMain)
    {
        if (!HasEventKey) return _defaultReturnValue;
        var handlers = FindHandlers(selfMain, out var target);
        return LastReturnedValue = handlers is null ? default : handlers(new(target, EventKey!.ID));
    }
}

/// <summary>An authored field for raising or handling an event that takes a <typeparamref name="T1"/> and returns a value.</summary>
public sealed class ReturnEventField<T1, T2> : ReturnEventAddress<Func<T1, T2>>
{
    [Authored] T2? _defaultReturnValue;

    internal override EventTable<Func<T1, T2>> Table => ReturnEventRegistry<T1, T2>.Table;

    public T2? Raise(IEventContext? selfMain, T1 arg1)
    {
        if (!HasEventKey) return _defaultReturnValue;
        var handlers = FindHandlers(selfMain, out _);
        return handlers is null ? default : handlers(arg1);
    }
}

/// <summary>An authored field for raising or handling an event that takes two arguments and returns a value.</summary>
public sealed class ReturnEventField<T1, T2, T3> : ReturnEventAddress<Func<T1, T2, T3>>
{
    internal override EventTable<Func<T1, T2, T3>> Table => ReturnEventRegistry<T1, T2, T3>.Table;

    public T3? Raise(IEventContext? selfMain, T1 arg1, T2 arg2)
    {
        var handlers = FindHandlers(selfMain, out _);
        return handlers is null ? default : handlers(arg1, arg2);
    }
}
