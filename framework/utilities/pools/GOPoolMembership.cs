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
    /// <summary>Asks the pool to take the object back; false if it was not in use.</summary>
    bool Return();
    bool ReturnForDestroy();
    bool IsRegistered { get; }
    /// <summary>Whether the object is in use.</summary>
    bool IsActive { get; }
    bool StartsActive { get; }
}

/// <summary>What happens to an object at each step of its pooled life.</summary>
public abstract class GOPMembershipOperator
{
    public virtual void OnStartActive(SceneObject sceneObject) { }
    public virtual void OnStartInactive(SceneObject sceneObject) { }
    public virtual void OnRegister(SceneObject sceneObject) { }
    public virtual void OnUnregister(SceneObject sceneObject) { }
    public virtual void OnRetrieve(SceneObject sceneObject) { }
    public virtual void OnReturn(SceneObject sceneObject) { }
}

/// <summary>Switches the object on when it is handed out and off when it comes back.</summary>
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

/// <summary>Keeps the books of one pooled object.</summary>
public class GOPoolMembership(SceneObject memberSceneObject, bool startsActive, GOPMembershipOperator[] operators) : IGOPoolMembership
{
    IGOPoolInstance? _registeredPool;

    public event Action<SceneObject>? onRegister;
    public event Action<SceneObject>? onReturnPool;
    public event Action<SceneObject>? onRetrieved;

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
        IsActive = false;
        foreach (var one in operators) one.OnReturn(memberSceneObject);
        onReturnPool?.Invoke(memberSceneObject);
    }

    public bool Return()
    {
        if (!IsActive) return false;
        _registeredPool!.Return(memberSceneObject);
        return true;
    }

    public bool ReturnForDestroy()
    {
        if (!IsActive) return false;
        IsActive = false;
        _registeredPool!.ReturnForDestroy(memberSceneObject);
        foreach (var one in operators) one.OnReturn(memberSceneObject);
        return true;
    }
}
