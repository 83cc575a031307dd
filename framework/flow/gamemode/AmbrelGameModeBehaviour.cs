/*
 * Connects the life cycle of a component, pooled or not, to the hooks of a level. A component
 * registers with AmbrelGameModeBehaviourController when it starts, and a pooled one also when it
 * is enabled later; the controller then calls its hooks, beginning with missed ones. A return to
 * the pool removes it again, and so does its destruction.
 */
namespace Norvane;

public interface IAmbrelGameModeBehaviour
{
    bool IsGameModeWin { get; set; }
    void Configure(ISOPool? soPool, IGOPool? goPool);
    void OnGameModeInjected(bool wasInjected);
    void OnGameModeInitialize(bool wasInitialized);
    void OnGameModeGreet(bool wasGreet);
    void OnGameModeStart(bool wasRunning);
    void OnGameModeStopped(bool wasStopped);
    void OnGameModeContinue();
    void OnGameModeEnding(bool wasEnding);
    void OnGameModeEnd(bool wasEnded);
    void OnGameModeFinalize(bool wasFinalized);
}

/// <summary>
/// Base class for scene components that act at certain moments of a level. The argument of a hook is true if the moment had already passed
/// when the component was added.
/// </summary>
public abstract class AmbrelGameModeBehaviour : Component, IAmbrelGameModeBehaviour
{
    [Authored] bool _pooled;
    [Authored] GOPoolMember? _poolMember;
    [Authored] bool _canDebug;
    bool _isRegisteredToController;

    public IGOPool? GOPool { get; set; }
    public ISOPool? SOPool { get; set; }
    /// <summary>Valid after the end of the level.</summary>
    public bool IsGameModeWin { get; set; }
    public bool StartCalled { get; set; }
    public GOPoolMember? PoolMember => _poolMember;
    public bool CanDebug => _canDebug;
    public bool IsGameModeRunning { get; private set; }
    /// <summary>True while the object is in its pool.</summary>
    public bool IsInPool => _poolMember.IsAlive() && _poolMember.PoolMembership is { IsRegistered: true, IsActive: false };

    public virtual void Configure(ISOPool? soPool, IGOPool? goPool) => (SOPool, GOPool) = (soPool, goPool);
    public virtual void OnGameModeInjected(bool wasInjected) { }
    /// <summary>Called when the level is prepared.</summary>
    public virtual void OnGameModeInitialize(bool wasInitialized) { }
    public virtual void OnGameModeGreet(bool wasGreet) { }
    /// <summary>
    /// Overrides must call the base method here and in OnGameModeEnd, or IsGameModeRunning is no
    /// longer right.
    /// </summary>
    public virtual void OnGameModeStart(bool wasRunning) => IsGameModeRunning = true;
    public virtual void OnGameModeStopped(bool wasStopped) { }
    public virtual void OnGameModeContinue() { }
    public virtual void OnGameModeEnding(bool wasEnding) { }
    public virtual void OnGameModeEnd(bool wasEnded) => IsGameModeRunning = false;
    public virtual void OnGameModeFinalize(bool wasFinalized) { }

    protected virtual void OnStart() { }
    protected virtual void OnEnabled() { }
    protected virtual void OnDisabled() { }
    protected virtual void OnValidDestroy() { }
    protected virtual void OnRetrievedFromPool() { }
    /// <summary>
    /// Stops the hooks for an object that waits in its pool. An override must call the base method,
    /// or the object stays registered.
    /// </summary>
    protected virtual void OnReturnPool()
    {
        AmbrelGameModeBehaviourController.Unregister(this);
        _isRegisteredToController = false;
    }

    protected override void WhenStarted()
    {
        if (_pooled)
        {
            // A pooled component needs a _poolMember. Subscribe before Register, because a missed
            // hook called there may already return the object to its pool.
            _poolMember!.onReturnPool += OnReturnPool;
            _poolMember.onRetrieved += OnRetrievedFromPool;
        }
        // The missed hooks run inside this call, so they come before OnStart.
        Register();
        StartCalled = true;
        OnStart();
    }

    protected override void WhenEnabled()
    {
        // An enabling before the start is left to WhenStarted. A later one may follow a return to
        // the pool, which removed the registration.
        if (StartCalled && _pooled) Register();
        OnEnabled();
    }

    /// <summary>
    /// Disabling alone does not unregister, so a disabled component can still get hooks.
    /// </summary>
    protected override void WhenDisabled() => OnDisabled();

    protected override void WhenDestroyed()
    {
        if (!_isRegisteredToController) return;
        if (_pooled)
        {
            _poolMember!.onReturnPool -= OnReturnPool;
            _poolMember.onRetrieved -= OnRetrievedFromPool;
        }
        AmbrelGameModeBehaviourController.Unregister(this);
        OnValidDestroy();
    }

    void Register()
    {
        // Set before the call: if a missed hook returns the object to its pool, OnReturnPool sets
        // this to false, and it must stay false.
        _isRegisteredToController = true;
        AmbrelGameModeBehaviourController.Register(this);
    }
}
