/*
 * Connects plain objects to the engine's ticks through three listeners: one per frame, one per
 * physics step and one for the late update. An owner subscribes to onInvoked, then calls
 * RegisterTry with a source and later UnregisterTry. Each listener holds at most one registration,
 * and repeated calls of either kind do nothing.
 */
namespace Norvane;

/// <summary>Lets a plain object tick: once per frame, from a tick source or in a slot of an update handler.</summary>
public sealed class UpdateListener
{
    IUpdateBehaviour? _behaviour;
    IConfiguredUpdateBehaviour? _updateHandler, _defaultUpdateHandler;
    string _registeredUpdateID = "", _defaultUpdateName = "";
    GenericKey? _defaultUpdateKey;
    bool _wasRegistered, _registeredWithUpdateHandler;

    public event Action? onInvoked;

    public bool IsRegistered => _wasRegistered;

    public void SetDefault(IConfiguredUpdateBehaviour updateHandler, string updateName, GenericKey key) =>
        (_defaultUpdateHandler, _defaultUpdateName, _defaultUpdateKey) = (updateHandler, updateName, key);

    /// <summary>
    /// Needs an earlier SetDefault, because the stored handler and key are used without a null
    /// check.
    /// </summary>
    public void RegisterTryDefaults() => RegisterTry(_defaultUpdateHandler!, _defaultUpdateName, _defaultUpdateKey!);

    public void RegisterTry(IConfiguredUpdateBehaviour updateHandler, string updateName, GenericKey key)
    {
        if (_wasRegistered) return;
        _updateHandler = updateHandler;
        // Handler and ID are kept apart from the defaults, so UnregisterTry still reaches the
        // right slot if SetDefault is called while registered.
        _registeredUpdateID = key.ID;
        updateHandler.RegisterConfiguredUpdate(_registeredUpdateID, new(updateName), Invoke);
        _wasRegistered = _registeredWithUpdateHandler = true;
    }

    public void RegisterTry(IUpdateBehaviour updateBehaviour)
    {
        if (_wasRegistered) return;
        _behaviour = updateBehaviour;
        updateBehaviour.onUpdate += Invoke;
        _wasRegistered = true;
        // Tells UnregisterTry which kind of source to leave, since _updateHandler may still hold
        // one from an earlier registration.
        _registeredWithUpdateHandler = false;
    }

    public void UnregisterTry()
    {
        if (!_wasRegistered) return;
        if (_registeredWithUpdateHandler) _updateHandler!.UnregisterConfiguredUpdate(_registeredUpdateID, Invoke);
        else _behaviour!.onUpdate -= Invoke;
        _wasRegistered = false;
    }

    void Invoke()
    {
        // A C# event being raised still calls handlers removed during that raise, so this check
        // drops a tick that arrives after UnregisterTry.
        if (_wasRegistered) onInvoked?.Invoke();
    }
}

/// <summary>Lets a plain object tick with the physics steps.</summary>
public sealed class FixedUpdateListener
{
    IFixedUpdateBehaviour? _behaviour;
    bool _wasRegistered;

    public event Action? onInvoked;

    public void RegisterTry(IFixedUpdateBehaviour behaviour)
    {
        // A second source is ignored, not swapped in; call UnregisterTry first to change it.
        if (_wasRegistered) return;
        _behaviour = behaviour;
        behaviour.onFixedUpdate += Invoke;
        _wasRegistered = true;
    }

    public void UnregisterTry()
    {
        if (!_wasRegistered) return;
        _behaviour!.onFixedUpdate -= Invoke;
        _wasRegistered = false;
    }

    void Invoke()
    {
        if (_wasRegistered) onInvoked?.Invoke();
    }
}

/// <summary>Lets a plain object tick in the late update.</summary>
public sealed class LateUpdateListener
{
    ILateUpdateBehaviour? _behaviour;
    bool _wasRegistered;

    public event Action? onInvoked;

    public void RegisterTry(ILateUpdateBehaviour behaviour)
    {
        if (_wasRegistered) return;
        _behaviour = behaviour;
        behaviour.onLateUpdate += Invoke;
        _wasRegistered = true;
    }

    public void UnregisterTry()
    {
        if (!_wasRegistered) return;
        _behaviour!.onLateUpdate -= Invoke;
        _wasRegistered = false;
    }

    void Invoke()
    {
        // Same guard as in the other listeners: nothing is passed on once unregistered.
        if (_wasRegistered) onInvoked?.Invoke();
    }
}
