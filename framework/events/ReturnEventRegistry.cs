/*
 * Lets code that holds only a string key, and no authored field, install, raise and handle events
 * that return a value, with one static class for each number of arguments. The calls go to a
 * static table, which the return event fields with the same type arguments also use, so both
 * routes reach the same handlers. Overloads that take a context address that context's event, and
 * those without one address the global event. Raising invokes the combined delegate that the table
 * finds, or gives the default value if it finds none.
 */
namespace Norvane;

/// <summary>The handlers of events that return a value and have no arguments. All are called; the last one's result is returned.</summary>
public static class ReturnEventRegistry<T>
{
    /// <summary>
    /// Static in a generic class, so each T has its own table. A handler registered for int is not
    /// found by a raise for object, even with an equal key.
    /// </summary>
    internal static readonly EventTable<Func<EventArgs, T>> Table = new();

    public static void Install(string key) => Table.Install(key);
    public static void Install(IEventContext main, string key) => Table.Install(main, key);
    public static void Remove(string key) => Table.Remove(key);
    public static void Register(string key, Func<EventArgs, T>? action) => Table.Register(key, action);
    public static void Register(IEventContext main, string key, Func<EventArgs, T>? action) => Table.Register(main, key, action);
    public static void Unregister(string key, Func<EventArgs, T>? action) => Table.Unregister(key, action);
    public static void Unregister(IEventContext main, string key, Func<EventArgs, T>? action) => Table.Unregister(main, key, action);
    /// <summary>
    /// With no handler the result is default, which looks the same as a handler that returned
    /// default: for an int event both give 0. The arguments carry a null context, which tells
    /// handlers that the raise was global.
    /// </summary>
    public static T? Raise(string key) => Table.Find(key) is { } handlers ? handlers(new(null, key)) : default;
    public static T? Raise(IEventContext main, string key) => Table.Find(main, key) is { } handlers ? handlers(new(main, key)) : default;
    /// <summary>
    /// Gives default for an event without handlers, exactly as Raise does, so the result does not
    /// show whether anything answered.
    /// </summary>
    public static T? TryRaise(IEventContext main, string key) => Raise(main, key);
    /// <summary>Whether the event has a handler.</summary>
    public static bool ContainsEvent(string key) => Table.Find(key) is not null;
    public static bool ContainsEvent(IEventContext main, string key) => Table.Find(main, key) is not null;
}

/// <summary>The handlers of events that take one argument and return a <typeparamref name="T2"/>.</summary>
public static class ReturnEventRegistry<T1, T2>
{
    /// <summary>
    /// The return type is part of the table's identity too: the same key under two return types
    /// leads to two unrelated events.
    /// </summary>
    internal static readonly EventTable<Func<T1, T2>> Table = new();

    public static void Install(string key) => Table.Install(key);
    public static void Install(IEventContext main, string key) => Table.Install(main, key);
    public static void Remove(string key) => Table.Remove(key);
    public static void Register(string key, Func<T1, T2>? action) => Table.Register(key, action);
    public static void Register(IEventContext main, string key, Func<T1, T2>? action) => Table.Register(main, key, action);
    public static void Unregister(string key, Func<T1, T2>? action) => Table.Unregister(key, action);
    public static void Unregister(IEventContext main, string key, Func<T1, T2>? action) => Table.Unregister(main, key, action);
    /// <summary>
    /// Handlers get the bare argument and no EventArgs, so they do not learn the key or the context
    /// from the call.
    /// </summary>
    public static T2? Raise(string key, T1 arg1) => Table.Find(key) is { } handlers ? handlers(arg1) : default;
    public static T2? Raise(IEventContext main, string key, T1 arg1) => Table.Find(main, key) is { } handlers ? handlers(arg1) : default;
    public static T2? TryRaise(IEventContext main, string key, T1 arg1) => Raise(main, key, arg1);
    public static bool ContainsEvent(string key) => Table.Contains(key);
    public static bool ContainsEvent(IEventContext main, string key) => Table.Contains(main, key);
}

/// <summary>The handlers of events that take two arguments and return a <typeparamref name="T3"/>.</summary>
public static class ReturnEventRegistry<T1, T2, T3>
{
    /// <summary>
    /// ReturnEventField with the same three type arguments exposes this instance as its Table.
    /// </summary>
    internal static readonly EventTable<Func<T1, T2, T3>> Table = new();

    public static void Install(string key) => Table.Install(key);
    public static void Install(IEventContext main, string key) => Table.Install(main, key);
    public static void Remove(string key) => Table.Remove(key);
    public static void Register(string key, Func<T1, T2, T3>? action) => Table.Register(key, action);
    public static void Register(IEventContext main, string key, Func<T1, T2, T3>? action) => Table.Register(main, key, action);
    public static void Unregister(string key, Func<T1, T2, T3>? action) => Table.Unregister(key, action);
    public static void Unregister(IEventContext main, string key, Func<T1, T2, T3>? action) => Table.Unregister(main, key, action);
    public static T3? Raise(string key, T1 arg1, T2 arg2) => Table.Find(key) is { } handlers ? handlers(arg1, arg2) : default;
    /// <summary>
    /// The context only selects the handlers and is not passed on to them.
    /// </summary>
    public static T3? Raise(IEventContext main, string key, T1 arg1, T2 arg2) =>
        Table.Find(main, key) is { } handlers ? handlers(arg1, arg2) : default;
    public static T3? TryRaise(IEventContext main, string key, T1 arg1, T2 arg2) => Raise(main, key, arg1, arg2);
    public static bool ContainsEvent(string key) => Table.Contains(key);
    public static bool ContainsEvent(IEventContext main, string key) => Table.Contains(main, key);
}
