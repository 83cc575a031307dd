/*
 * Wraps a delegate in an object, so that code holding the same wrapper shares one callback list.
 * Delegates are immutable, and adding to a plain delegate variable would change only that
 * variable. Add, Remove and the operators replace the Action field, which Invoke then reads. The
 * interface exposes adding and removing but not invoking.
 */
namespace Norvane;

/// <summary>A callback list that can be passed around by reference.</summary>
public interface ICallbackHolder<in TCallback>
{
    /// <summary>
    /// A null callback leaves the list unchanged, here and in Remove.
    /// </summary>
    void Add(TCallback? callback);
    void Remove(TCallback? callback);
}

public sealed class NorvaneActionWrapper : ICallbackHolder<Action>
{
    public Action? Action;

    public void Invoke() => Action?.Invoke();
    public void Add(Action? callback) => Action += callback;
    public void Remove(Action? callback) => Action -= callback;

    /// <summary>
    /// Changes the left wrapper and returns it, so after b = a + f, both a and b are the same
    /// object.
    /// </summary>
    public static NorvaneActionWrapper operator +(NorvaneActionWrapper wrapper, Action? action) { wrapper.Add(action); return wrapper; }
    public static NorvaneActionWrapper operator -(NorvaneActionWrapper wrapper, Action? action) { wrapper.Remove(action); return wrapper; }
}

public sealed class NorvaneActionWrapper<T> : ICallbackHolder<Action<T>>
{
    public Action<T>? Action;

    public void Invoke(T value) => Action?.Invoke(value);
    public void Add(Action<T>? callback) => Action += callback;
    public void Remove(Action<T>? callback) => Action -= callback;

    public static NorvaneActionWrapper<T> operator +(NorvaneActionWrapper<T> wrapper, Action<T>? action)
    {
        wrapper.Add(action);
        return wrapper;
    }
    public static NorvaneActionWrapper<T> operator -(NorvaneActionWrapper<T> wrapper, Action<T>? action)
    {
        wrapper.Remove(action);
        return wrapper;
    }
}

public sealed class NorvaneActionWrapper<T1, T2> : ICallbackHolder<Action<T1, T2>>
{
    public Action<T1, T2>? Action;

    /// <summary>
    /// An exception from one callback reaches the caller and skips those after it.
    /// </summary>
    public void Invoke(T1 value1, T2 value2) => Action?.Invoke(value1, value2);
    public void Add(Action<T1, T2>? callback) => Action += callback;
    /// <summary>
    /// Removes the last match only, and does nothing if there is none.
    /// </summary>
    public void Remove(Action<T1, T2>? callback) => Action -= callback;

    public static NorvaneActionWrapper<T1, T2> operator +(NorvaneActionWrapper<T1, T2> wrapper, Action<T1, T2>? action)
    {
        wrapper.Add(action);
        return wrapper;
    }
    public static NorvaneActionWrapper<T1, T2> operator -(NorvaneActionWrapper<T1, T2> wrapper, Action<T1, T2>? action)
    {
        wrapper.Remove(action);
        return wrapper;
    }
}
