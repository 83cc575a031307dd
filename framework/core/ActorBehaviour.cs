/*
 * Lets a component follow an actor's runs without managing subscriptions itself. WhenEnabled finds
 * the actor and binds to it, or waits for onDataReady if its data is not prepared. Once bound,
 * HandleBegin and HandleStop relay the actor's runs, and _isBehaviourReadyToStart marks the time
 * in which callbacks in _updates are attached to StaticUpdater. SceneObjectBeing is independent of
 * actors and reports the end of its object's use.
 */
namespace Norvane;

/// <summary>
/// The base class of components that belong to an actor but are not states. It binds to the actor once the actor's data is ready, and
/// ticks only while the actor runs and the component is enabled.
/// </summary>
public abstract class ActorBehaviour : Component, INorvaneObject
{
    [Authored] bool _explicitActor;
    [Authored] Actor? _explicitReference;
    readonly List<(UpdateMode Mode, Action Callback)> _updates = [];
    /// <summary>
    /// The first is set while waiting for an actor's data, the second while bound to an actor.
    /// </summary>
    IActor? _onInitializeRegisteredActor, _actor;
    /// <summary>
    /// _isAwaitingStop is true between a handled begin and its stop. Actor can raise onActorStop
    /// without onActorBegin when OnBegin ends the run, and HandleStop uses this flag to ignore
    /// that.
    /// </summary>
    bool _unregisteredOrStopped, _isBehaviourReadyToStart, _isAwaitingStop;

    public IActor Actor => _actor!;

    protected virtual void OnActorBegin() { }
    protected virtual void OnActorStop() { }
    protected virtual void OnRegisterActor() { }
    protected virtual void OnUnregisterActor() { }
    /// <summary>Called once per run of the actor: when it stops or when this component unbinds, whichever comes first.</summary>
    protected virtual void OnUnregisterOrStopAfterActorBegin() { }

    /// <summary>Called once the actor is running and the component is enabled. Register updates here.</summary>
    protected virtual void OnBehaviourReadyToStart()
    {
        foreach (var (mode, callback) in _updates) AddTick(mode, callback);
        // Set after the loop, so a callback is attached once whether an override registers it
        // before calling the base method, through the loop, or afterwards, directly in
        // RegisterUpdate.
        _isBehaviourReadyToStart = true;
    }

    protected virtual void OnBehaviourReadyToStop()
    {
        foreach (var (mode, callback) in _updates) RemoveTick(mode, callback);
        // Disabling the component comes through here too, so callbacks must be registered again at
        // the next start.
        _updates.Clear();
        _isBehaviourReadyToStart = false;
    }

    protected override void WhenEnabled()
    {
        if (_actor is not null)
        {
            // The component stayed bound while disabled, so only its ticking has to resume, and
            // only if a run is in progress.
            if (_actor.IsRunning && !_isBehaviourReadyToStart) OnBehaviourReadyToStart();
            return;
        }
        var candidate = _explicitActor ? _explicitReference : GetComponentInParent<IActor>();
        // Nothing is remembered here, so the search is repeated the next time the component is
        // enabled.
        if (candidate is null) return;
        if (candidate.IsDataPrepared) Bind(candidate);
        else
        {
            _onInitializeRegisteredActor = candidate;
            candidate.onDataReady += OnDataReady;
        }
    }

    protected override void WhenDisabled()
    {
        // A wait is abandoned and starts afresh on the next enable. An existing binding is kept,
        // so OnActorBegin and OnActorStop still arrive while disabled.
        StopAwaiting();
        if (_isBehaviourReadyToStart) OnBehaviourReadyToStop();
    }

    protected override void WhenDestroyed()
    {
        StopAwaiting();
        Unbind();
    }

    /// <summary>
    /// Ticks the callback while the actor runs and the component is enabled. The registration is dropped at the next stop.
    /// </summary>
    public void RegisterUpdate(UpdateMode mode, Action onUpdate)
    {
        // Kept even when not ready, to be attached at the next start. Registering the same pair
        // twice makes it tick twice.
        _updates.Add((mode, onUpdate));
        if (_isBehaviourReadyToStart) AddTick(mode, onUpdate);
    }

    public void UnregisterUpdate(UpdateMode mode, Action onUpdate)
    {
        // Matches by mode and delegate equality, so pass the same delegate that was registered,
        // not a newly written lambda.
        _updates.Remove((mode, onUpdate));
        RemoveTick(mode, onUpdate);
    }

    public void RegisterConfiguredUpdate(string key, UpdateArgs args, Action action) => Actor.RegisterConfiguredUpdate(key, args, action);
    public void UnregisterConfiguredUpdate(string key, Action action) => Actor.UnregisterConfiguredUpdate(key, action);

    void OnDataReady(IDataSetContext context)
    {
        StopAwaiting();
        // The cast holds because Actor raises onDataReady with itself as the context.
        Bind((IActor)context);
    }

    void StopAwaiting()
    {
        if (_onInitializeRegisteredActor is null) return;
        _onInitializeRegisteredActor.onDataReady -= OnDataReady;
        _onInitializeRegisteredActor = null;
    }

    void Bind(IActor actor)
    {
        _actor = actor;
        actor.onDestroyActor += OnActorDestroyed;
        actor.onActorBegin += HandleBegin;
        actor.onActorStop += HandleStop;
        OnRegisterActor();
        // The actor's onActorBegin was raised before this subscription, so the begin is replayed
        // by hand.
        if (actor.IsRunning) HandleBegin(actor);
    }

    void Unbind()
    {
        if (_actor is not { } actor) return;
        // Called while _actor is still set, so overrides can use Actor. A second Unbind, such as
        // on destruction after the actor is gone, returns above.
        OnUnregisterActor();
        if (!_unregisteredOrStopped)
        {
            OnUnregisterOrStopAfterActorBegin();
            _unregisteredOrStopped = true;
        }
        actor.onDestroyActor -= OnActorDestroyed;
        actor.onActorBegin -= HandleBegin;
        actor.onActorStop -= HandleStop;
        _isAwaitingStop = false;
        _actor = null;
    }

    void OnActorDestroyed(IActor actor) => Unbind();

    void HandleBegin(IActor actor)
    {
        _unregisteredOrStopped = false;
        // Set before OnActorBegin, so a stop triggered from inside it is still handled. The check
        // of IsRunning below then keeps ticking from starting.
        _isAwaitingStop = true;
        OnActorBegin();
        if (IsActiveAndEnabled && !_isBehaviourReadyToStart && actor.IsRunning) OnBehaviourReadyToStart();
    }

    void HandleStop(IActor actor)
    {
        if (!_isAwaitingStop) return;
        _isAwaitingStop = false;
        // Each callback is guarded separately, so an exception in one does not keep the others
        // from running.
        Guard.Run(static self => self.OnActorStop(), this, this);
        if (_isBehaviourReadyToStart) Guard.Run(static self => self.OnBehaviourReadyToStop(), this, this);
        // OnActorStop may have unbound the component, in which case Unbind has already made this
        // call.
        if (!_unregisteredOrStopped) Guard.Run(static self => self.OnUnregisterOrStopAfterActorBegin(), this, this);
        _unregisteredOrStopped = true;
    }

    static void AddTick(UpdateMode mode, Action callback)
    {
        if (mode == UpdateMode.Update) StaticUpdater.onUpdate += callback;
        else if (mode == UpdateMode.FixedUpdate) StaticUpdater.onFixedUpdate += callback;
        else StaticUpdater.onLateUpdate += callback;
    }

    static void RemoveTick(UpdateMode mode, Action callback)
    {
        if (mode == UpdateMode.Update) StaticUpdater.onUpdate -= callback;
        else if (mode == UpdateMode.FixedUpdate) StaticUpdater.onFixedUpdate -= callback;
        else StaticUpdater.onLateUpdate -= callback;
    }
}

/// <summary>Raises one event for its actor; buttons and clips call it.</summary>
[Toolkit]
public class MonoTarvosEventSender : ActorBehaviour
{
    [Authored] EventField _eventToSend = new();

    public void SendTarvosEvent() => _eventToSend.Raise(Actor);
}

public interface ISceneObjectBeing : IComponentInterface
{
    /// <summary>
    /// SceneObjectBeing raises this before the specific event. An object that is returned to its
    /// pool and later destroyed raises it both times, so a listener that wants one notice must
    /// unsubscribe.
    /// </summary>
    event Action<ISceneObjectBeing> onAnyDispose;
    event Action<ISceneObjectBeing> onDestroy;
    event Action<ISceneObjectBeing> onReturnPool;
}

/// <summary>Raises events when its object is destroyed or returned to its pool.</summary>
[Toolkit]
public class SceneObjectBeing : Component, ISceneObjectBeing, ISceneObjectPoolReturnedListener
{
    public event Action<ISceneObjectBeing>? onAnyDispose;
    public event Action<ISceneObjectBeing>? onDestroy;
    public event Action<ISceneObjectBeing>? onReturnPool;

    public void OnReturnedToSceneObjectPool()
    {
        onAnyDispose?.Invoke(this);
        onReturnPool?.Invoke(this);
    }

    protected override void WhenDestroyed()
    {
        onAnyDispose?.Invoke(this);
        onDestroy?.Invoke(this);
    }
}
