/*
 * Keeps asynchronous event operations under string keys, globally or for one context, and offers
 * static methods to register members and start events. The three static registries, for events
 * with no argument, one or two, each own a table and forward calls to the operation found there.
 * Registering, installing and starting go through Get, which creates a missing operation, so none
 * of them has to come first; looking up and unregistering use Find, which creates nothing. A
 * context's operations last until it raises requestRemoveEvents or a reset comes, the global ones
 * until the reset.
 */
namespace Norvane;

/// <summary>Stores the operations of one type by event ID, per context and globally. A context's operations are cleared with it.</summary>
public sealed class AsyncEventTable<TOperation> where TOperation : AsyncEventOperationBase, new()
{
    /// <summary>
    /// Contexts are compared by identity, so two that are equal through Equals still have separate
    /// events. The inner dictionary keeps insertion order, so a context's operations are cleared in
    /// the order they were created.
    /// </summary>
    readonly Dictionary<IEventContext, OrderedDictionary<string, TOperation>> _byContext = new(ReferenceEqualityComparer.Instance);
    readonly Dictionary<string, TOperation> _global = [];

    public AsyncEventTable() => Statics.OnReset(() =>
    {
        // The dictionaries are emptied in place because the table itself stays in a static
        // readonly field and is used again after the reset.
        _byContext.Clear();
        _global.Clear();
    });

    /// <summary>Returns the global operation, or null if it has not been created yet.</summary>
    public TOperation? Find(string key) => _global.GetValueOrDefault(key);

    /// <summary>Returns the context's operation, or null if it has not been created yet.</summary>
    public TOperation? Find(IEventContext context, string key)
    {
        // Get with a context also passes through here, so a null context is rejected before
        // anything is stored.
        ArgumentNullException.ThrowIfNull(context);
        // Null covers two cases: the context has no events at all, or it has some but not this
        // key.
        return _byContext.TryGetValue(context, out var events) ? events.GetValueOrDefault(key) : null;
    }

    /// <summary>Returns the global operation, creating it if needed.</summary>
    public TOperation Get(string key) => Find(key) ?? (_global[key] = new());

    /// <summary>Returns the context's operation, creating it if needed.</summary>
    public TOperation Get(IEventContext context, string key)
    {
        if (Find(context, key) is { } present) return present;
        // The dictionary and the subscription are made together, for a context's first key. After
        // Get(context, "Open"), a call with "Close" finds the dictionary and just adds a second
        // operation, without subscribing again.
        if (!_byContext.TryGetValue(context, out var events))
        {
            _byContext[context] = events = [];
            context.requestRemoveEvents += OnRequestRemoveData;
        }
        return events[key] = new();
    }

    void OnRequestRemoveData(IEventContext context)
    {
        // The entry is taken out before anything is cleared, so if Clear leads to a new Get for
        // this context, that call fills a fresh dictionary and not the one being enumerated. A
        // context whose entry is already gone, as after a reset, is ignored.
        if (!_byContext.Remove(context, out var events)) return;
        // This must come before the loop: if clearing made the context use an event again, Get
        // would subscribe anew, and unsubscribing afterwards would remove that new subscription.
        context.requestRemoveEvents -= OnRequestRemoveData;
        foreach (var operation in events.Values) operation.Clear();
    }
}

/// <summary>All asynchronous events without an argument.</summary>
public static class AsyncEventOperationRegistry
{
    internal static readonly AsyncEventTable<AsyncEventOperation> Table = new();

    /// <summary>
    /// An unknown key throws here, while the overload with a context returns null. Registering,
    /// installing or starting the key globally makes it known; using it on a context does not.
    /// </summary>
    public static AsyncEventOperation GetAsyncEvent(string key) =>
        Table.Find(key) ?? throw new KeyNotFoundException($"No asynchronous event {key} was ever used globally.");
    public static AsyncEventOperation? GetAsyncEvent(IEventContext context, string key) => Table.Find(context, key);
    /// <summary>
    /// Find has to run before Get, which creates the operation and would make the key look old. The
    /// first call for a key returns true, a second one false.
    /// </summary>
    public static bool TryInstallToGlobal(string key) { var isNew = Table.Find(key) is null; Table.Get(key); return isNew; }
    public static void Install(IEventContext main, string key) => Table.Get(main, key);
    public static bool TryRegister(string key, IAsyncEventOpMember member) => Table.Get(key).TryRegister(member);
    public static bool TryRegister(IEventContext main, string key, IAsyncEventOpMember member) => Table.Get(main, key).TryRegister(member);
    /// <summary>
    /// Find is used so that unregistering from an unknown key creates no operation; the result is
    /// then false.
    /// </summary>
    public static bool TryUnregister(string key, IAsyncEventOpMember member) => Table.Find(key)?.TryUnregister(member) ?? false;
    public static bool TryUnregister(IEventContext main, string key, IAsyncEventOpMember member) =>
        Table.Find(main, key)?.TryUnregister(member) ?? false;
    public static bool TryStartParallel(string key, Action<IEventContext?>? onEnded) => Table.Get(key).TryStartParallel(onEnded, null);
    public static bool TryStartParallel(IEventContext context, string key, Action<IEventContext?>? onEnded) =>
        Table.Get(context, key).TryStartParallel(onEnded, context);
    public static bool TryStartSequenced(string key, Action<IEventContext?>? onEnded) => Table.Get(key).TryStartSequenced(onEnded, null);
    public static bool TryStartSequenced(IEventContext context, string key, Action<IEventContext?>? onEnded) =>
        Table.Get(context, key).TryStartSequenced(onEnded, context);
}

/// <summary>All asynchronous events that carry a <typeparamref name="T"/>.</summary>
public static class AsyncEventOperationRegistry<T>
{
    /// <summary>
    /// A static field of a generic class exists once for each T, so the key "Hit" with an int and
    /// "Hit" with a string are unrelated events. The type must match exactly: starting the event
    /// for string does not reach a member registered for object.
    /// </summary>
    internal static readonly AsyncEventTable<AsyncEventOperation<T>> Table = new();

    public static AsyncEventOperation<T> GetAsyncEvent(string key) =>
        Table.Find(key) ?? throw new KeyNotFoundException($"No asynchronous event {key} was ever used globally.");
    public static AsyncEventOperation<T>? GetAsyncEvent(IEventContext context, string key) => Table.Find(context, key);
    public static bool TryInstallToGlobal(string key) { var isNew = Table.Find(key) is null; Table.Get(key); return isNew; }
    public static void Install(IEventContext main, string key) => Table.Get(main, key);
    public static bool TryRegister(string key, IAsyncEventOpMember<T> member) => Table.Get(key).TryRegister(member);
    public static bool TryRegister(IEventContext main, string key, IAsyncEventOpMember<T> member) =>
        Table.Get(main, key).TryRegister(member);
    public static bool TryUnregister(string key, IAsyncEventOpMember<T> member) => Table.Find(key)?.TryUnregister(member) ?? false;
    public static bool TryUnregister(IEventContext main, string key, IAsyncEventOpMember<T> member) =>
        Table.Find(main, key)?.TryUnregister(member) ?? false;
    public static bool TryStartParallel(string key, Action<IEventContext?, T>? onEnded, T eventArgs) =>
        Table.Get(key).TryStartParallel(onEnded, null, eventArgs);
    public static bool TryStartParallel(IEventContext context, string key, Action<IEventContext?, T>? onEnded, T eventArgs) =>
        Table.Get(context, key).TryStartParallel(onEnded, context, eventArgs);
    public static bool TryStartSequenced(string key, Action<IEventContext?, T>? onEnded, T eventArgs) =>
        Table.Get(key).TryStartSequenced(onEnded, null, eventArgs);
    public static bool TryStartSequenced(IEventContext context, string key, Action<IEventContext?, T>? onEnded, T eventArgs) =>
        Table.Get(context, key).TryStartSequenced(onEnded, context, eventArgs);
}

/// <summary>All asynchronous events that carry two values.</summary>
public static class AsyncEventOperationRegistry<T1, T2>
{
    /// <summary>
    /// The order of the type arguments matters: int with string and string with int use separate
    /// tables, even for the same key.
    /// </summary>
    internal static readonly AsyncEventTable<AsyncEventOperation<T1, T2>> Table = new();

    public static AsyncEventOperation<T1, T2> GetAsyncEvent(string key) =>
        Table.Find(key) ?? throw new KeyNotFoundException($"No asynchronous event {key} was ever used globally.");
    public static AsyncEventOperation<T1, T2>? GetAsyncEvent(IEventContext context, string key) => Table.Find(context, key);
    public static bool TryInstallToGlobal(string key) { var isNew = Table.Find(key) is null; Table.Get(key); return isNew; }
    public static void Install(IEventContext main, string key) => Table.Get(main, key);
    public static bool TryRegister(string key, IAsyncEventOpMember<T1, T2> member) => Table.Get(key).TryRegister(member);
    public static bool TryRegister(IEventContext main, string key, IAsyncEventOpMember<T1, T2> member) =>
        Table.Get(main, key).TryRegister(member);
    public static bool TryUnregister(string key, IAsyncEventOpMember<T1, T2> member) => Table.Find(key)?.TryUnregister(member) ?? false;
    public static bool TryUnregister(IEventContext main, string key, IAsyncEventOpMember<T1, T2> member) =>
        Table.Find(main, key)?.TryUnregister(member) ?? false;
    public static bool TryStartParallel(string key, Action<IEventContext?, T1, T2>? onEnded, T1 eventArgs1, T2 eventArgs2) =>
        Table.Get(key).TryStartParallel(onEnded, null, eventArgs1, eventArgs2);
    public static bool TryStartParallel(IEventContext context, string key, Action<IEventContext?, T1, T2>? onEnded, T1 eventArgs1,
        T2 eventArgs2) => Table.Get(context, key).TryStartParallel(onEnded, context, eventArgs1, eventArgs2);
    public static bool TryStartSequenced(string key, Action<IEventContext?, T1, T2>? onEnded, T1 eventArgs1, T2 eventArgs2) =>
        Table.Get(key).TryStartSequenced(onEnded, null, eventArgs1, eventArgs2);
    public static bool TryStartSequenced(IEventContext context, string key, Action<IEventContext?, T1, T2>? onEnded, T1 eventArgs1,
        T2 eventArgs2) => Table.Get(context, key).TryStartSequenced(onEnded, context, eventArgs1, eventArgs2);
}
