/*
 * Records which pool an object belongs to and whether it is in use, and runs its operators and
 * events as that changes. The Checkout methods update the record, while Return and
 * ReturnForDestroy ask the pool to take the object back. The pool answers an accepted Return with
 * CheckoutReturn, which is where IsActive is cleared. SceneObjectActivationOperator is an operator
 * that switches the object on and off along the way.
 */
namespace Norvane;

public interface IGOPoolMembership
{
    SceneObject ClonedSceneObject { get; }
    event Action<SceneObject> onRegister;
    event Action<SceneObject> onReturnPool;
    void CheckoutRegister(IGOPoolInstance pool);
    void CheckoutUnregister();
    void CheckoutRetrieve();
    void CheckoutReturn();
    /// <summary>Returns the object to its pool. The result is false if it was not in use.</summary>
    bool Return();
    bool ReturnForDestroy();
    bool IsRegistered { get; }
    /// <summary>Whether the object is in use.</summary>
    bool IsActive { get; }
    bool StartsActive { get; }
}

/// <summary>A hook that runs at each step of a pooled object's life cycle.</summary>
public abstract class GOPMembershipOperator
{
    public virtual void OnStartActive(SceneObject sceneObject) { }
    public virtual void OnStartInactive(SceneObject sceneObject) { }
    public virtual void OnRegister(SceneObject sceneObject) { }
    public virtual void OnUnregister(SceneObject sceneObject) { }
    public virtual void OnRetrieve(SceneObject sceneObject) { }
    public virtual void OnReturn(SceneObject sceneObject) { }
}

/// <summary>Activates the object when it is retrieved and deactivates it when it is returned.</summary>
public class SceneObjectActivationOperator(bool deactivateOnReturn, bool activateOnRetrieve) : GOPMembershipOperator
{
    public override void OnStartActive(SceneObject sceneObject) => OnRetrieve(sceneObject);
    public override void OnStartInactive(SceneObject sceneObject) => OnReturn(sceneObject);

    public override void OnRetrieve(SceneObject sceneObject)
    {
        if (activateOnRetrieve) sceneObject.SetActive(true);
    }

    public override void OnReturn(SceneObject sceneObject)
    {
        if (deactivateOnReturn) sceneObject.SetActive(false);
    }
}

/// <summary>Tracks one pooled object: which pool it belongs to and whether it is in use.</summary>
public class GOPoolMembership(SceneObject memberSceneObject, bool startsActive, GOPMembershipOperator[] operators) : IGOPoolMembership
{
    IGOPoolInstance? _registeredPool;

    public event Action<SceneObject>? onRegister;
    public event Action<SceneObject>? onReturnPool;
    public event Action<SceneObject>? onRetrieved;

    /// <summary>
    /// Valid only while registered: the pool is null otherwise, and GOPoolMember.Original checks
    /// IsRegistered first.
    /// </summary>
    public SceneObject ClonedSceneObject => _registeredPool!.ClonedSceneObject;
    public bool IsRegistered { get; private set; }
    public bool IsActive { get; private set; }
    public bool StartsActive => startsActive;

    public void CheckoutRegister(IGOPoolInstance pool)
    {
        _registeredPool = pool;
        IsRegistered = true;
        foreach (var one in operators) one.OnRegister(memberSceneObject);
        onRegister?.Invoke(memberSceneObject);
        // Set after onRegister, whose handlers still see the earlier value, and before the
        // operators, because deactivating the object runs GOPoolMember.WhenDisabled, which reads
        // IsActive.
        IsActive = startsActive;
        foreach (var one in operators)
            if (startsActive) one.OnStartActive(memberSceneObject);
            else one.OnStartInactive(memberSceneObject);
    }

    public void CheckoutUnregister()
    {
        if (!IsRegistered)
        {
            Log.Info("Something is fishy you tried to unregister an object that wasn't registered with a pool", memberSceneObject);
            return;
        }
        // An object in use keeps its pool, so it has to be returned before it can be unregistered.
        if (IsActive)
        {
            Log.Error("Something is very very fishy, you are unregistering pool object that is in-use!", memberSceneObject);
            return;
        }
        _registeredPool = null;
        IsRegistered = false;
        foreach (var one in operators) one.OnUnregister(memberSceneObject);
    }

    public void CheckoutRetrieve()
    {
        IsActive = true;
        foreach (var one in operators) one.OnRetrieve(memberSceneObject);
        onRetrieved?.Invoke(memberSceneObject);
    }

    public void CheckoutReturn()
    {
        // Cleared before the operators. An operator may deactivate the object, and with
        // _returnOnDisable set, GOPoolMember.WhenDisabled would otherwise ask for another return.
        IsActive = false;
        foreach (var one in operators) one.OnReturn(memberSceneObject);
        onReturnPool?.Invoke(memberSceneObject);
    }

    public bool Return()
    {
        if (!IsActive) return false;
        // IsActive is not cleared here; the pool does it through CheckoutReturn. The result says
        // only that the request was made, as the pool can still refuse it, for example for a dying
        // object.
        _registeredPool!.Return(memberSceneObject);
        return true;
    }

    public bool ReturnForDestroy()
    {
        if (!IsActive) return false;
        // Cleared here because the pool does nothing for an object that its books do not list as
        // used, and CheckoutUnregister needs it false.
        IsActive = false;
        _registeredPool!.ReturnForDestroy(memberSceneObject);
        foreach (var one in operators) one.OnReturn(memberSceneObject);
        return true;
    }
}
