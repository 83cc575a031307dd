/*
 * Offers two ways to call a delegate that may be null, plus a global save request built on the
 * first. InvokeSafe walks the invocation list and catches per handler, so a handler's exception is
 * not passed to the caller. SafeInvoke makes one plain call, so the first exception skips the
 * remaining handlers. Saving all data sets goes through the event and InvokeSafe, while saving one
 * type goes straight to its DataSetRegistry.
 */
namespace Norvane;

/// <summary>Invokes each handler of a delegate separately. If one throws, the exception is logged and the rest still run.</summary>
public static class ActionExtension
{
    public static void InvokeSafe(this Action? action)
    {
        if (action is null) return;
        // The delegate is immutable, so a handler that subscribes or unsubscribes during the loop
        // changes only later calls.
        foreach (var handler in Delegate.EnumerateInvocationList(action))
            try { handler(); }
            catch (Exception error) { Log.Exception(error); }
    }

    public static void InvokeSafe<T>(this Action<T>? action, T arg)
    {
        if (action is null) return;
        // Each handler gets the same arg, so a change that one makes to a referenced object is
        // visible to the next.
        foreach (var handler in Delegate.EnumerateInvocationList(action))
            try { handler(arg); }
            catch (Exception error) { Log.Exception(error); }
    }

    public static void InvokeSafe<T1, T2>(this Action<T1, T2>? action, T1 arg1, T2 arg2)
    {
        if (action is null) return;
        foreach (var handler in Delegate.EnumerateInvocationList(action))
            try { handler(arg1, arg2); }
            catch (Exception error) { Log.Exception(error); }
    }

    public static void InvokeSafe<T1, T2, T3>(this Action<T1, T2, T3>? action, T1 arg1, T2 arg2, T3 arg3)
    {
        if (action is null) return;
        foreach (var handler in Delegate.EnumerateInvocationList(action))
            try { handler(arg1, arg2, arg3); }
            catch (Exception error) { Log.Exception(error); }
    }

    public static void InvokeSafe<T1, T2, T3, T4>(this Action<T1, T2, T3, T4>? action, T1 arg1, T2 arg2, T3 arg3, T4 arg4)
    {
        if (action is null) return;
        foreach (var handler in Delegate.EnumerateInvocationList(action))
            try { handler(arg1, arg2, arg3, arg4); }
            catch (Exception error) { Log.Exception(error); }
    }
}

/// <summary>Invokes a callback unless it is null. Exceptions reach the caller.</summary>
public static class KEngineActionExtension
{
    public static void SafeInvoke(this Action? action) => action?.Invoke();
    public static void SafeInvoke<T>(this Action<T>? action, T arg) => action?.Invoke(arg);
    public static void SafeInvoke<T1, T2>(this Action<T1, T2>? action, T1 arg1, T2 arg2) => action?.Invoke(arg1, arg2);
    public static void SafeInvoke<T1, T2, T3>(this Action<T1, T2, T3>? action, T1 arg1, T2 arg2, T3 arg3) =>
        action?.Invoke(arg1, arg2, arg3);
}

/// <summary>Requests to save the persistent global data sets.</summary>
public static class GlobalEvents
{
    /// <summary>
    /// Runs before the first use of the class, so the reset callback is in place before anyone can
    /// subscribe. Without it, handlers from before a reset would stay in the static event.
    /// </summary>
    static GlobalEvents() => Statics.OnReset(() => onSaveGlobalPersistentDatas = null);

    public static event Action? onSaveGlobalPersistentDatas;

    /// <summary>
    /// With InvokeSafe, one failing save does not stop the others, and the caller learns of it only
    /// from the log.
    /// </summary>
    public static void SaveAllGlobalPersistentData() => onSaveGlobalPersistentDatas.InvokeSafe();

    /// <summary>Saves the global data sets of one type.</summary>
    public static void SaveGlobalPersistentData<T>() where T : class => DataSetRegistry<T>.SaveGlobalPersistentData();
}
