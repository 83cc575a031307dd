/*
 * Lets a component address an asynchronous event through authored data, either to start it or to
 * take part in it. The base class resolves the address to a context, or to null for the global
 * table, and fetches the shared operation for the key from there. Registering makes the field
 * itself a member of that operation, which then calls the registered callback when it is this
 * field's turn and waits until FinishOperation is called. The sealed classes supply the table and
 * the typed calls for zero, one or two arguments.
 */
namespace Norvane;

/// <summary>The single context on which an asynchronous event is started and joined.</summary>
public enum AsyncEventAddressType
{
    Context = 0,
    ContextUser = 1,
    ContextRelative = 2,
    ContextUserRelative = 3,
    Global = 4,
    FromGroupFirstMember = 5,
}

/// <summary>
/// The base class of asynchronous event fields. A component uses one to start the event or to join it as a member. A member is called
/// when its turn comes, and must call <see cref="FinishOperation"/> on every code path.
/// </summary>
public abstract class AsyncEventAddress<TOperation, TStarted> : IAsyncEventOpMemberBase, IChecked
    where TOperation : AsyncEventOperationBase, new() where TStarted : Delegate
{
    [Authored("address")] AsyncEventAddressType _address;
    /// <summary>
    /// Lookups read its ID without a null check, so a key must be set before the field starts,
    /// joins or queries an event.
    /// </summary>
    [Authored("key"), Brief] EventKey? _key;
    /// <summary>
    /// Read only for the two relative address types.
    /// </summary>
    [Authored] AssetRelationStack? _relationStack;
    /// <summary>
    /// Read only for FromGroupFirstMember.
    /// </summary>
    [Authored("group")] GenericKey? _groupTag;
    /// <summary>
    /// Guards against joining twice, and makes a second unregister return false.
    /// </summary>
    bool _isRegistered;
    // Kept so that the member leaves the operation it joined, even if its user has changed since.
    TOperation? _joined;

    /// <summary>
    /// Set by registering and cleared by unregistering. The sealed classes invoke it when the
    /// operation starts this member.
    /// </summary>
    [RunTime] public TStarted? onOperationStarted;

    /// <summary>
    /// The operation subscribes when it starts this member and unsubscribes when the member is
    /// done. That is why a finish reported outside a turn does not move a run on.
    /// </summary>
    public event Action<IAsyncEventOpMemberBase>? OnOperationFinished;

    public int OperationPriority { get; set; }
    public string? DebugName { get; set; }
    public EventKey? EventKey => _key;

    /// <summary>Reports this member's work as done. Does nothing if it is not working.</summary>
    public void FinishOperation() => OnOperationFinished?.Invoke(this);

    /// <summary>Reports this member's work as done and skips the members after it.</summary>
    public void StopSequencedOperationIteration(IEventContext? context)
    {
        // The request must come before the finish, because finishing starts the next member at
        // once. In a parallel run the request is ignored, and only this member's work ends.
        GetOperation(context)?.StopSequencedOperationIterating();
        FinishOperation();
    }

    /// <summary>
    /// False also if the operation has not been created yet, since asking does not create it.
    /// </summary>
    public bool IsOperating(IEventContext? context) => GetOperation(context) is { IsOperating: true };

    /// <summary>Returns the operation, or null if it has not been created yet.</summary>
    public TOperation? GetOperation(IEventContext? context) =>
        GetContext(context) is { } where ? Table.Find(where, _key!.ID) : Table.Find(_key!.ID);

    /// <summary>Joins the event as a member; with a null context, the global one. A field can only be registered once.</summary>
    public bool TryRegisterEvent(IEventContext? context, TStarted onStarted, int operationPriority, string? debugName)
    {
        if (_isRegistered) return false;
        // Must be set before joining: if a sequenced run is in progress, joining places the member
        // in its queue by this priority straight away.
        OperationPriority = operationPriority;
        _isRegistered = true;
        onOperationStarted = onStarted;
        DebugName = debugName;
        // The context is resolved once, here. Later changes to the user or relatives do not move
        // the membership.
        _joined = Find(context, out _);
        Join(_joined);
        return true;
    }

    public bool TryRegisterEvent(IEventContext? context, TStarted onStarted, string? debugName) =>
        TryRegisterEvent(context, onStarted, 0, debugName);

    /// <summary>
    /// The context is not consulted, because the joined operation was remembered. If this member is
    /// working, leaving counts as finishing, so the run goes on instead of waiting for it.
    /// </summary>
    public bool TryUnregisterEvent(IEventContext? context)
    {
        if (!_isRegistered) return false;
        _isRegistered = false;
        onOperationStarted = null;
        if (_joined is not null) Leave(_joined);
        _joined = null;
        return true;
    }

    /// <summary>
    /// The sealed classes return a static table, so fields with the same type arguments, key and
    /// target share one operation.
    /// </summary>
    internal abstract AsyncEventTable<TOperation> Table { get; }
    /// <summary>
    /// Left to the sealed classes because only they implement the member interface, with the right
    /// arguments, that the operation accepts.
    /// </summary>
    protected abstract void Join(TOperation operation);
    protected abstract void Leave(TOperation operation);

    /// <summary>
    /// Hands out the resolved context as well. Starting a run passes that one on, so members and
    /// end callbacks see the event's target and not the context that the caller gave.
    /// </summary>
    protected TOperation Find(IEventContext? context, out IEventContext? where) =>
        (where = GetContext(context)) is null ? Table.Get(_key!.ID) : Table.Get(where, _key!.ID);

    /// <summary>
    /// Null means the global table. A null context gives that for every address type, not just for
    /// Global.
    /// </summary>
    IEventContext? GetContext(IEventContext? context)
    {
        if (context is null || _address == AsyncEventAddressType.Global) return null;
        // The relative and user addresses need a context that is an IDataSetContext; the cast
        // throws for another kind. Context itself falls to the last arm and is used as it is.
        var resolved = _address switch
        {
            AsyncEventAddressType.ContextUser => ((IDataSetContext)context).UserContext as IEventContext,
            AsyncEventAddressType.ContextRelative => ContextWalk.RelativeOf((IDataSetContext)context, _relationStack!),
            AsyncEventAddressType.ContextUserRelative => ContextWalk.RelativeOf(((IDataSetContext)context).UserContext!, _relationStack!),
            AsyncEventAddressType.FromGroupFirstMember => ActorUtility.GetGlobalList(_groupTag!.ID)![0],
            _ => context,
        };
        // A target that cannot be found must throw. Returning null would send the call to the
        // global event of the same key.
        return resolved ?? throw new ArgumentException($"The asynchronous event {_key?.ID} has no {_address} to go to.");
    }

    /// <summary>
    /// Copies the address but not the registration, callbacks, priority or debug name, so the copy
    /// starts out unregistered and can join by itself. The key, stack and group objects are shared
    /// with the source.
    /// </summary>
    protected T CopyInto<T>(T copy) where T : AsyncEventAddress<TOperation, TStarted>
    {
        (copy._address, copy._key, copy._relationStack, copy._groupTag) = (_address, _key, _relationStack, _groupTag);
        return copy;
    }

    /// <summary>
    /// Reports problems without changing the field. A key that must be global on a field that
    /// addresses Context yields the first message, followed by any mismatches from the catalogue.
    /// </summary>
    IEnumerable<string> IChecked.Faults()
    {
        if (_key is { MustBeGlobal: true } && _address != AsyncEventAddressType.Global)
            yield return $"The event {_key.ID} must be global, and this field addresses {_address}.";
        if (!_key.IsAlive()) yield break;
        foreach (var mismatch in SignalCatalogue.Mismatches(_key.ID, GetType())) yield return mismatch;
    }
}

public sealed class AsyncEventField : AsyncEventAddress<AsyncEventOperation, Action<IEventContext?>>, IAsyncEventOpMember
{
    /// <summary>
    /// Invoked when the operation skips this member or is cleared, not when the member finishes or
    /// unregisters.
    /// </summary>
    public event Action<AsyncEventOperation, IEventContext?>? OnOperationForcedToStopCallback;

    /// <summary>
    /// Returns false, and drops onEnded, if the operation is already running. If it has no members
    /// the run ends within this call, so onEnded is invoked before true is returned.
    /// </summary>
    public bool TryStartParallelEvent(IEventContext? context, Action<IEventContext?>? onEnded = null) =>
        Find(context, out var where).TryStartParallel(onEnded, where);
    public bool TryStartSequencedEvent(IEventContext? context, Action<IEventContext?>? onEnded = null) =>
        Find(context, out var where).TryStartSequenced(onEnded, where);
    /// <summary>
    /// Useful where one authored address must serve several members, as one field can hold only one
    /// registration.
    /// </summary>
    public AsyncEventField CreateCopy() => CopyInto(new AsyncEventField());

    internal override AsyncEventTable<AsyncEventOperation> Table => AsyncEventOperationRegistry.Table;
    protected override void Join(AsyncEventOperation operation) => operation.TryRegister(this);
    protected override void Leave(AsyncEventOperation operation) => operation.TryUnregister(this);
    /// <summary>
    /// Members are given the operation too, but the registered callback gets only the context.
    /// </summary>
    void IAsyncEventOpMember.OnOperationStarted(AsyncEventOperation op, IEventContext? context) => onOperationStarted?.Invoke(context);
    void IAsyncEventOpMember.OnOperationForcedToStop(AsyncEventOperation op, IEventContext? context) =>
        OnOperationForcedToStopCallback?.Invoke(op, context);
}

public sealed class AsyncEventField<T> : AsyncEventAddress<AsyncEventOperation<T>, Action<IEventContext?, T>>, IAsyncEventOpMember<T>
{
    public event Action<AsyncEventOperation<T>, IEventContext?, T>? OnOperationForcedToStopCallback;

    /// <summary>
    /// The same eventArgs value goes to the members and then to onEnded.
    /// </summary>
    public bool TryStartParallelEvent(IEventContext? context, Action<IEventContext?, T>? onEnded, T eventArgs) =>
        Find(context, out var where).TryStartParallel(onEnded, where, eventArgs);
    public bool TryStartSequencedEvent(IEventContext? context, Action<IEventContext?, T>? onEnded, T eventArgs) =>
        Find(context, out var where).TryStartSequenced(onEnded, where, eventArgs);
    public AsyncEventField<T> CreateCopy() => CopyInto(new AsyncEventField<T>());

    /// <summary>
    /// Fields with different T use different tables, so an equal key does not connect them.
    /// </summary>
    internal override AsyncEventTable<AsyncEventOperation<T>> Table => AsyncEventOperationRegistry<T>.Table;
    protected override void Join(AsyncEventOperation<T> operation) => operation.TryRegister(this);
    protected override void Leave(AsyncEventOperation<T> operation) => operation.TryUnregister(this);
    void IAsyncEventOpMember<T>.OnOperationStarted(AsyncEventOperation<T> op, IEventContext? context, T eventArgs) =>
        onOperationStarted?.Invoke(context, eventArgs);
    void IAsyncEventOpMember<T>.OnOperationForcedToStop(AsyncEventOperation<T> op, IEventContext? context, T eventArgs) =>
        OnOperationForcedToStopCallback?.Invoke(op, context, eventArgs);
}

public sealed class AsyncEventField<T1, T2>
    : AsyncEventAddress<AsyncEventOperation<T1, T2>, Action<IEventContext?, T1, T2>>, IAsyncEventOpMember<T1, T2>
{
    public event Action<AsyncEventOperation<T1, T2>, IEventContext?, T1, T2>? OnOperationForcedToStopCallback;

    public bool TryStartParallelEvent(IEventContext? context, Action<IEventContext?, T1, T2>? onEnded, T1 eventArgs1, T2 eventArgs2) =>
        Find(context, out var where).TryStartParallel(onEnded, where, eventArgs1, eventArgs2);
    /// <summary>
    /// Members run one at a time, and the two arguments are kept by the operation until the last of
    /// them is done.
    /// </summary>
    public bool TryStartSequencedEvent(IEventContext? context, Action<IEventContext?, T1, T2>? onEnded, T1 eventArgs1, T2 eventArgs2) =>
        Find(context, out var where).TryStartSequenced(onEnded, where, eventArgs1, eventArgs2);
    public AsyncEventField<T1, T2> CreateCopy() => CopyInto(new AsyncEventField<T1, T2>());

    internal override AsyncEventTable<AsyncEventOperation<T1, T2>> Table => AsyncEventOperationRegistry<T1, T2>.Table;
    protected override void Join(AsyncEventOperation<T1, T2> operation) => operation.TryRegister(this);
    protected override void Leave(AsyncEventOperation<T1, T2> operation) => operation.TryUnregister(this);
    void IAsyncEventOpMember<T1, T2>.OnOperationStarted(AsyncEventOperation<T1, T2> op, IEventContext? context, T1 eventArgs1,
        T2 eventArgs2) => onOperationStarted?.Invoke(context, eventArgs1, eventArgs2);
    /// <summary>
    /// Passes on the arguments of the interrupted run, so a listener can undo work that depended on
    /// them.
    /// </summary>
    void IAsyncEventOpMember<T1, T2>.OnOperationForcedToStop(AsyncEventOperation<T1, T2> op, IEventContext? context, T1 eventArgs1,
        T2 eventArgs2) => OnOperationForcedToStopCallback?.Invoke(op, context, eventArgs1, eventArgs2);
}
