namespace Engine;

/// <summary>
/// Anything the engine gives a life of its own: scene objects, their components, and assets. Equality is identity.
/// </summary>
public abstract class EngineObject
{
    static int lastIdentity;

    readonly int identity = Interlocked.Increment(ref lastIdentity);

    /// <summary>Raised once, when the object ceases to be present; also for objects that never were active.</summary>
    public event Action<EngineObject>? Gone;

    /// <summary>The object's name; a component bears that of its scene object.</summary>
    public virtual string name { get; set; } = "";

    /// <summary>Set before anything of a destruction can be felt: from here on there is no way back.</summary>
    public bool IsDying { get; internal set; }

    internal bool IsGone { get; private set; }

    public sealed override bool Equals(object? other) => ReferenceEquals(this, other);

    public sealed override int GetHashCode() => identity;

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

/// <summary>The one test of presence, for classes and interfaces alike.</summary>
public static class Presence
{
    /// <summary>Whether the thing is there: not null, and not destroyed if it is an engine object.</summary>
    public static bool IsAlive([NotNullWhen(true)] this object? thing) =>
        thing is EngineObject engineObject ? !engineObject.IsGone : thing is not null;

    /// <summary>The thing itself while it is present, null afterwards; lets <c>??</c> and <c>?.</c> see destroyed objects as absent.</summary>
    public static T? OrNull<T>(this T? thing) where T : class => thing.IsAlive() ? thing : null;
}

/// <summary>Runs foreign code so that its error is logged and ends nothing but itself.</summary>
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
