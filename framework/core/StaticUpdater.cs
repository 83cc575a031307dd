namespace Norvane;

/// <summary>Forwards the engine's ticks, pause and quit as events, for code that is not a component or ticks only for a while.</summary>
public class StaticUpdater : PersistentSingleton<StaticUpdater>, IUpdateBehaviour, IFixedUpdateBehaviour, ILateUpdateBehaviour
{
    readonly CallbackList _onUpdatePrivate = new(), _onFixedUpdatePrivate = new(), _onLateUpdatePrivate = new();

    static StaticUpdater() => Statics.OnReset(() => onApplicationQuit = onApplicationPause = null);

    public static StaticUpdater Instance => instance!;

    /// <summary>Raised once, when the application quits. Each callback is guarded.</summary>
    public static event Action? onApplicationQuit;
    /// <summary>Raised when the application pauses, but not when it resumes.</summary>
    public static event Action? onApplicationPause;

    // Subscribing creates the updater on demand. Unsubscribing never does, so states can still exit during shutdown.
    public static event Action onUpdate
    {
        add => instance?._onUpdatePrivate.Add(value);
        remove => Present?._onUpdatePrivate.Remove(value);
    }

    public static event Action onFixedUpdate
    {
        add => instance?._onFixedUpdatePrivate.Add(value);
        remove => Present?._onFixedUpdatePrivate.Remove(value);
    }

    public static event Action onLateUpdate
    {
        add => instance?._onLateUpdatePrivate.Add(value);
        remove => Present?._onLateUpdatePrivate.Remove(value);
    }

    event Action IUpdateBehaviour.onUpdate { add => onUpdate += value; remove => onUpdate -= value; }
    event Action IFixedUpdateBehaviour.onFixedUpdate { add => onFixedUpdate += value; remove => onFixedUpdate -= value; }
    event Action ILateUpdateBehaviour.onLateUpdate { add => onLateUpdate += value; remove => onLateUpdate -= value; }

    /// <summary>Runs a routine for code that has no component of its own.</summary>
    public static Routine StartStaticRoutine(IEnumerator routine) => Instance.StartRoutine(routine);
    public static void StopStaticRoutine(IEnumerator? routine) => Present?.StopRoutine(routine);
    public static void StopStaticRoutine(Routine? handle) => Present?.StopRoutine(handle);

    protected override void WhenTicked() => _onUpdatePrivate.Invoke();
    protected override void WhenFixedTicked() => _onFixedUpdatePrivate.Invoke();
    protected override void WhenLateTicked() => _onLateUpdatePrivate.Invoke();

    protected override void WhenPaused(bool paused)
    {
        if (paused) onApplicationPause.InvokeSafe();
    }

    protected override void WhenQuitting()
    {
        base.WhenQuitting();
        onApplicationQuit.InvokeSafe();
    }
}
