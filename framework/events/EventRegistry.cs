/*
 * Static entry points for events, with one class for each number of arguments, all of which
 * delegate to an EventTable. The overloads without a context use the table's global entries, and
 * those with a context use only that context's entries, so one raise never reaches both. Raise
 * looks up the combined delegate and calls it with an EventArgs that holds the context and key.
 * Event fields use the same tables, so handlers added through a field and through these methods
 * share one list.
 */
namespace Norvane;

/// <summary>
/// The handlers of events without arguments. They are called in registration order, and exceptions reach the caller of Raise.
/// </summary>
public static class EventRegistry
{
    internal static readonly EventTable<Action<EventArgs>> Table = new();

    /// <summary>
    /// Adds an entry without handlers, and leaves an existing entry and its handlers as they are.
    /// </summary>
    public static void Install(string key) => Table.Install(key);
    public static void Install(IEventContext main, string key) => Table.Install(main, key);
    /// <summary>Removes a global event and its handlers.</summary>
    public static void Remove(string key) => Table.Remove(key);
    /// <summary>
    /// Returns the combined handlers after the addition. Registering the same handler twice makes
    /// it run twice.
    /// </summary>
    public static Action<EventArgs>? Register(string key, Action<EventArgs>? action) => Table.Register(key, action);
    /// <summary>
    /// The first entry for a context also subscribes to its requestRemoveEvents, which later drops
    /// the context's whole table.
    /// </summary>
    public static Action<EventArgs>? Register(IEventContext main, string key, Action<EventArgs>? action) =>
        Table.Register(main, key, action);
    /// <summary>
    /// Takes out the last matching handler only, so one registered twice still runs once. Returns
    /// what remains, or null if nothing does or the key is absent.
    /// </summary>
    public static Action<EventArgs>? Unregister(string key, Action<EventArgs>? action) => Table.Unregister(key, action);
    public static Action<EventArgs>? Unregister(IEventContext main, string key, Action<EventArgs>? action) =>
        Table.Unregister(main, key, action);
    /// <summary>
    /// Does nothing if the key is absent or has no handlers. The delegate is fetched once, so
    /// handlers registered during the call first run at the next raise.
    /// </summary>
    public static void Raise(string key) => Table.Find(key)?.Invoke(new(null, key));
    public static void Raise(IEventContext main, string key) => Table.Find(main, key)?.Invoke(new(main, key));
    /// <summary>
    /// Only forwards to Raise, so exceptions are not caught here, unlike in EventField.TryRaise.
    /// </summary>
    public static void TryRaise(IEventContext main, string key) => Raise(main, key);
    /// <summary>
    /// Looks for an entry, not for handlers, so a key that was only installed counts too.
    /// </summary>
    public static bool ContainsEvent(string key) => Table.Contains(key);
    public static bool ContainsEvent(IEventContext main, string key) => Table.Contains(main, key);
}

/// <summary>All handlers of events that carry a <typeparamref name="T"/>.</summary>
public static class EventRegistry<T>
{
    /// <summary>
    /// Each type argument has its own table. A handler in EventRegistry&lt;int&gt; under "Hit" is
    /// not called by EventRegistry&lt;string&gt;.Raise("Hit", "x").
    /// </summary>
    internal static readonly EventTable<Action<EventArgs, T>> Table = new();

    public static void Install(string key) => Table.Install(key);
    public static void Install(IEventContext main, string key) => Table.Install(main, key);
    /// <summary>
    /// Affects the global entry only; handlers registered on contexts under the same key stay.
    /// </summary>
    public static void Remove(string key) => Table.Remove(key);
    public static void Register(string key, Action<EventArgs, T>? action) => Table.Register(key, action);
    public static void Register(IEventContext main, string key, Action<EventArgs, T>? action) => Table.Register(main, key, action);
    public static void Unregister(string key, Action<EventArgs, T>? action) => Table.Unregister(key, action);
    public static void Unregister(IEventContext main, string key, Action<EventArgs, T>? action) => Table.Unregister(main, key, action);
    public static void Raise(string key, T arg1) => Table.Find(key)?.Invoke(new(null, key), arg1);
    public static void Raise(IEventContext main, string key, T arg1) => Table.Find(main, key)?.Invoke(new(main, key), arg1);
    public static void TryRaise(IEventContext main, string key, T arg1) => Raise(main, key, arg1);
    public static bool ContainsEvent(string key) => Table.Contains(key);
    public static bool ContainsEvent(IEventContext main, string key) => Table.Contains(main, key);
}

/// <summary>All handlers of events that carry two values.</summary>
public static class EventRegistry<T1, T2>
{
    /// <summary>
    /// The order of the types matters: &lt;int, string&gt; and &lt;string, int&gt; are separate
    /// tables, even for the same key.
    /// </summary>
    internal static readonly EventTable<Action<EventArgs, T1, T2>> Table = new();

    public static void Install(string key) => Table.Install(key);
    public static void Install(IEventContext main, string key) => Table.Install(main, key);
    public static void Remove(string key) => Table.Remove(key);
    public static void Register(string key, Action<EventArgs, T1, T2>? action) => Table.Register(key, action);
    public static void Register(IEventContext main, string key, Action<EventArgs, T1, T2>? action) => Table.Register(main, key, action);
    public static void Unregister(string key, Action<EventArgs, T1, T2>? action) => Table.Unregister(key, action);
    public static void Unregister(IEventContext main, string key, Action<EventArgs, T1, T2>? action) => Table.Unregister(main, key, action);
    public static void Raise(string key, T1 arg1, T2 arg2) => Table.Find(key)?.Invoke(new(null, key), arg1, arg2);
    /// <summary>
    /// The lookup creates no table for an unknown context, so raising on one without handlers
    /// leaves nothing behind.
    /// </summary>
    public static void Raise(IEventContext main, string key, T1 arg1, T2 arg2) => Table.Find(main, key)?.Invoke(new(main, key), arg1, arg2);
    public static void TryRaise(IEventContext main, string key, T1 arg1, T2 arg2) => Raise(main, key, arg1, arg2);
    public static bool ContainsEvent(string key) => Table.Contains(key);
    public static bool ContainsEvent(IEventContext main, string key) => Table.Contains(main, key);
}
