using System.Collections;

namespace Engine;

/// <summary>
/// A piece of behaviour or appearance on a scene object. Derived classes override the <c>When…</c> callbacks they need;
/// the engine guards each call.
/// </summary>
/// <remarks>
/// The four words by which everything is read (<c>name</c>, <c>sceneObject</c>, <c>transform</c>, <c>enabled</c>) are
/// lower-case here and in every interface above, so that a component satisfies those interfaces as it is.
/// </remarks>
public abstract class Component : EngineObject
{
    bool isEnabled = true;
    CancellationTokenSource? lifetime;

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

    /// <summary>The component's own switch; it works only while its object is active.</summary>
    public bool enabled
    {
        get => isEnabled;
        set
        {
            if (isEnabled == value) return;
            isEnabled = value;
            if (sceneObject is null || !sceneObject.IsLive || IsDying) return;
            if (value) Lifecycle.Enable(this);
            else Lifecycle.Disable(this);
        }
    }

    public bool IsActiveAndEnabled => isEnabled && sceneObject is { IsActive: true } && !IsGone;

    /// <summary>Cancelled when the component is destroyed; hand it to awaited work that must not outlive it.</summary>
    public CancellationToken DestroyToken
    {
        get
        {
            lifetime ??= new CancellationTokenSource();
            if (IsGone) lifetime.Cancel();
            return lifetime.Token;
        }
    }

    internal bool IsCreated { get; set; }
    internal bool IsRunning { get; set; }
    internal bool IsStarted { get; set; }
    internal bool AwaitsStart { get; set; }

    /// <summary>Once, with the first activation of the object, parents first.</summary>
    protected internal virtual void WhenCreated() { }
    protected internal virtual void WhenEnabled() { }
    /// <summary>At the beginning of the first frame on which the object is active.</summary>
    protected internal virtual void WhenStarted() { }
    protected internal virtual void WhenTicked() { }
    protected internal virtual void WhenFixedTicked() { }
    protected internal virtual void WhenLateTicked() { }
    protected internal virtual void WhenDisabled() { }
    protected internal virtual void WhenDestroyed() { }
    protected internal virtual void WhenPaused(bool paused) { }
    protected internal virtual void WhenFocused(bool focused) { }
    protected internal virtual void WhenQuitting() { }

    /// <summary>Runs the routine's first step at once and the rest over the coming frames, as long as the component is active.</summary>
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
    public void GetComponentsInChildren<T>(List<T> found, bool includeInactive = false) => sceneObject.GetComponentsInChildren(found, includeInactive);
    public bool TryGetComponent<T>([NotNullWhen(true)] out T? found) => sceneObject.TryGetComponent(out found);

    internal void EndLifetimeAndMarkGone()
    {
        MarkGone();
        if (lifetime is not null) Guard.Run(lifetime.Cancel, this);
    }
}
