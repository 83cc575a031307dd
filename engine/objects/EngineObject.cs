namespace Engine;

/// <summary>
/// Base class for everything with an engine lifecycle: scene objects, components and assets. They are compared by reference.
/// </summary>
public abstract class EngineObject
{
    static int _lastIdentity;

    readonly int _identity = Interlocked.Increment(ref _lastIdentity);

    /// <summary>Raised once when the object is destroyed, even if it was never active.</summary>
    public event Action<EngineObject>? Gone;

    /// <summary>The object's name. Components have the name of their scene object.</summary>
    public virtual string name { get; set; } = "";

    /// <summary>Set before the first callback of the destruction, which cannot be undone from then on.</summary>
    public bool IsDying { get; internal set; }

    internal bool IsGone { get; private set; }

    public sealed override bool Equals(object? other) => ReferenceEquals(this, other);

    public sealed override int GetHashCode() => _identity;

    public override string ToString() => $"{name} ({GetType().Name})";

    internal void MarkGone()
    {
        if (IsGone) return;
        IsGone = true;

        var listeners = Gone;
        Gone = null;
        if (listeners is null) return;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
            Guard.Run(listener, this, this);
    }
}

/// <summary>Checks whether an object exists; works for both classes and interfaces.</summary>
public static class Presence
{
    /// <summary>Returns whether the object is not null and, if it is an engine object, has not been destroyed.</summary>
    public static bool IsAlive([NotNullWhen(true)] this object? thing) =>
        thing is EngineObject engineObject ? !engineObject.IsGone : thing is not null;

    /// <summary>
    /// Returns the object, or null if it has been destroyed. Allows <c>??</c> and <c>?.</c> to treat destroyed objects as null.
    /// </summary>
    public static T? OrNull<T>(this T? thing) where T : class => thing.IsAlive() ? thing : null;
}

/// <summary>Runs callbacks so that an exception is logged and does not affect the caller.</summary>
public static class Guard
{
    public static void Run(Action action, EngineObject? context = null)
    {
        try { action(); }
        catch (Exception error) { Log.Exception(error, context); }
    }

    public static void Run<T>(Action<T> action, T argument, EngineObject? context = null)
    {
        try { action(argument); }
        catch (Exception error) { Log.Exception(error, context); }
    }
}
