using System.Collections;

namespace Engine;

/// <summary>
/// Base class for behaviour and visuals on a scene object. Override the <c>When…</c> callbacks that you need. An exception in a callback is
/// logged and does not affect other components.
/// </summary>
/// <remarks>
/// The common members <c>name</c>, <c>sceneObject</c>, <c>transform</c> and <c>enabled</c> are lower-case here and in all interfaces, so
/// that components implement these interfaces without extra code.
/// </remarks>
public abstract class Component : EngineObject
{
    bool _isEnabled = true;
    CancellationTokenSource? _lifetime;

    internal readonly Callbacks callbacks;
    internal TickSlots slots = TickSlots.None;
    internal Routine? routines;

    protected Component() => callbacks = CallbackTable.Of(GetType());

    public SceneObject sceneObject { get; internal set; } = null!;

    public Transform transform => sceneObject.transform;

    public override string name
    {
        get => sceneObject is null ? GetType().Name : sceneObject.name;
        set => sceneObject.name = value;
    }

    /// <summary>Whether the component itself is enabled. It is only active if its object is active too.</summary>
    public bool enabled
    {
        get => _isEnabled;
        set
        {
            if (_isEnabled == value) return;
            _isEnabled = value;
            if (sceneObject is null || !sceneObject.IsLive || IsDying) return;
            if (value) Lifecycle.Enable(this);
            else Lifecycle.Disable(this);
        }
    }

    public bool IsActiveAndEnabled => _isEnabled && sceneObject is { IsActive: true } && !IsGone;

    /// <summary>Cancelled when the component is destroyed. Pass it to async work that must end with the component.</summary>
    public CancellationToken DestroyToken
    {
        get
        {
            _lifetime ??= new CancellationTokenSource();
            if (IsGone) _lifetime.Cancel();
            return _lifetime.Token;
        }
    }

    internal bool IsCreated { get; set; }
    internal bool IsRunning { get; set; }
    internal bool IsStarted { get; set; }
    internal bool AwaitsStart { get; set; }

    /// <summary>Called once, when the object is first activated. Parents are called first.</summary>
    protected internal virtual void WhenCreated() { }
    protected internal virtual void WhenEnabled() { }
    /// <summary>Called at the start of the first frame in which the object is active.</summary>
    protected internal virtual void WhenStarted() { }
    protected internal virtual void WhenTicked() { }
    protected internal virtual void WhenFixedTicked() { }
    protected internal virtual void WhenLateTicked() { }
    protected internal virtual void WhenDisabled() { }
    protected internal virtual void WhenDestroyed() { }
    protected internal virtual void WhenPaused(bool paused) { }
    protected internal virtual void WhenFocused(bool focused) { }
    protected internal virtual void WhenQuitting() { }

    /// <summary>Runs the routine's first step immediately and the rest in the following frames, while the component is active.</summary>
    public Routine StartRoutine(IEnumerator body) => Routines.Start(this, body);
    public void StopRoutine(Routine? routine) => Routines.Stop(routine);
    public void StopRoutine(IEnumerator? body) => Routines.Stop(this, body);
    public void StopAllRoutines() => Routines.StopAll(this);

    public T? GetComponent<T>() => sceneObject.GetComponent<T>();
    public T[] GetComponents<T>() => sceneObject.GetComponents<T>();
    public void GetComponents<T>(List<T> found) => sceneObject.GetComponents(found);
    public T? GetComponentInParent<T>() => sceneObject.GetComponentInParent<T>();
    public T[] GetComponentsInParent<T>() => sceneObject.GetComponentsInParent<T>();
    public T? GetComponentInChildren<T>() => sceneObject.GetComponentInChildren<T>();
    public T? GetComponentInChildren<T>(bool includeInactive) => sceneObject.GetComponentInChildren<T>(includeInactive);
    public T[] GetComponentsInChildren<T>() => sceneObject.GetComponentsInChildren<T>();
    public T[] GetComponentsInChildren<T>(bool includeInactive) => sceneObject.GetComponentsInChildren<T>(includeInactive);
    public void GetComponentsInChildren<T>(List<T> found, bool includeInactive = false) =>
        sceneObject.GetComponentsInChildren(found, includeInactive);
    public bool TryGetComponent<T>([NotNullWhen(true)] out T? found) => sceneObject.TryGetComponent(out found);

    internal void EndLifetimeAndMarkGone()
    {
        MarkGone();
        if (_lifetime is not null) Guard.Run(_lifetime.Cancel, this);
    }
}
