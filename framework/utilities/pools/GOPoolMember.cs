/*
 * Lets a scene object return itself to its pool, at once, after a delay, or when it is disabled or
 * destroyed. The component creates a GOPoolMembership on first use and hands requests to it; the
 * membership calls the pool, and the pool calls back OnReturnedToSceneObjectPool, which ends the
 * return. Two flags shared by these paths stop a second return from starting while one is under
 * way.
 */
namespace Norvane;

public interface IGOPoolMember
{
    string BlueprintID { get; }
    IGOPoolMembership PoolMembership { get; }
    int DefaultInitialCount { get; }
    bool IsDefaultBlueprintInstance { get; set; }
    bool IsBeingDestroyed { get; }
    bool IsRegistered { get; }
    void ReturnToPool();
}

// Callbacks that the components of a pooled object can implement.
public interface ISceneObjectPoolInstantiateListener { void OnInstantiatedBySceneObjectPool(); }
public interface IGOPoolRegisterListener { void OnRegisteredToSceneObjectPool(bool startsActive); }
public interface ISceneObjectPoolRetrieveListener { void OnRetrievedFromSceneObjectPool(); }
public interface ISceneObjectPoolReturnedListener { void OnReturnedToSceneObjectPool(); }
public interface ISceneObjectPoolUnregisterListener { void OnUnregisterFromSceneObjectPool(); }

/// <summary>Put this on a pooled object, so that it can return itself to its pool instead of being destroyed.</summary>
public class GOPoolMember
    : Component, IGOPoolMember, IIDDefiner, ISceneObjectPoolReturnedListener, ISceneObjectPoolRetrieveListener, IConfigured
{
    [Authored] string _blueprintID = "";
    [Authored] bool _debug;
    [Authored] int _defaultInitialCount;
    [Authored] bool _deactivateOnReturn = true;
    [Authored] bool _activateOnRetrieve = true;
    [Authored] bool _setActiveFalseIfNotRegistered = true;
    [Authored] bool _startsActive;
    [Authored] bool _returnOnDisable;
    GOPoolMembership? _poolMembership;
    string? _id;
    bool _isReturning, _isDelayed;

    public event Action? onReturnPool;
    public event Action? onRetrieved;

    public string BlueprintID => _blueprintID;
    public int DefaultInitialCount => _defaultInitialCount;
    public bool IsDefaultBlueprintInstance { get; set; }
    public bool IsBeingDestroyed => IsDying;
    public bool IsRegistered => _poolMembership is { IsRegistered: true };
    public SceneObject Original => IsRegistered ? _poolMembership!.ClonedSceneObject : sceneObject;
    public string ID { get => string.IsNullOrEmpty(_id) ? _blueprintID : _id; set => _id = value; }

    /// <summary>
    /// Built on first access, so the authored flags are read then and later changes to them have no
    /// effect on it.
    /// </summary>
    public IGOPoolMembership PoolMembership =>
        _poolMembership ??= new(sceneObject, _startsActive, [new SceneObjectActivationOperator(_deactivateOnReturn, _activateOnRetrieve)]);

    void IConfigured.WhenConfigured()
    {
        if (_blueprintID == "") _blueprintID = name;
    }

    protected override void WhenDisabled()
    {
        if (_isDelayed)
        {
            // Disabling stops the delayed-return routine, so return right away.
            _isDelayed = false;
            // Calls the membership directly, because ReturnToPool would stop at _isReturning,
            // which the delayed return has set.
            _poolMembership!.Return();
        }
        else if (_returnOnDisable && _poolMembership is { IsActive: true }) ReturnToPool();
    }

    protected override void WhenDestroyed()
    {
        if (!IsRegistered) return;
        // ReturnForDestroy clears IsActive. Without it, CheckoutUnregister would log an error and
        // leave the object registered.
        if (_poolMembership!.IsActive) _poolMembership.ReturnForDestroy();
        _poolMembership.CheckoutUnregister();
    }

    public void ReturnToPool()
    {
        // Also true while a delayed return waits, so an immediate call does not shorten the delay.
        if (_isReturning) return;
        if (IsRegistered)
        {
            if (_poolMembership!.IsActive)
            {
                _isReturning = true;
                _poolMembership.Return();
            }
            if (_debug) Log.Info("Returning To Pool - " + name, this);
        }
        else if (_setActiveFalseIfNotRegistered)
        {
            if (_debug && _poolMembership is not null) Log.Info("SetActive(false) - " + name, this);
            sceneObject.SetActive(false);
        }
    }

    /// <summary>Returns the object after a delay in scaled seconds, or earlier if it is deactivated.</summary>
    public void ReturnToPool(float delay)
    {
        // An object without a pool is ignored here, unlike in the overload without a delay, which
        // may deactivate it.
        if (_isReturning || _poolMembership is not { IsRegistered: true, IsActive: true }) return;
        _isReturning = _isDelayed = true;
        StartRoutine(ReturnDelayed(delay));
    }

    public void OnReturnedToSceneObjectPool()
    {
        // Cleared before the event, so that a handler that retrieves the object again can also
        // return it.
        _isReturning = false;
        onReturnPool?.Invoke();
    }

    public void OnRetrievedFromSceneObjectPool() => onRetrieved?.Invoke();

    IEnumerator ReturnDelayed(float delay)
    {
        yield return Wait.Seconds(delay);
        // Cleared first, because the return may deactivate the object, and WhenDisabled would then
        // take its delayed branch.
        _isDelayed = false;
        _poolMembership!.Return();
    }
}
