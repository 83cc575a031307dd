/*
 * Pools scene objects cloned from one blueprint, and keeps the pool's own books in step with the
 * membership that each copy carries. Retrieve and Return first move the copy in PoolBooks, then
 * call the membership, whose operators can switch the object on or off, and then tell the
 * listening components. Initialize must come first, as cloning needs the blueprint and the parent.
 * Each copy needs an IGOPoolMember component. DefaultSceneObjectPoolFactory creates and
 * initializes a pool in one call.
 */
namespace Norvane;

/// <summary>The pool of one blueprint. It hands out the oldest free copy and clones more on demand.</summary>
public class GOPoolInstance : IGOPoolInstance
{
    readonly PoolBooks<SceneObject> _books = new();
    readonly UsageCalculator _usageCalculator = new();

    public Transform PoolObjectParent { get; private set; } = null!;
    public SceneObject ClonedSceneObject { get; private set; } = null!;
    public SceneObject? DefaultInstance { get; private set; }
    public IActor? DefaultInstanceActor { get; private set; }
    public float AverageInactiveCountPerRetrieve => _usageCalculator.AverageUsageCount;
    public bool HasAvailableObject => _books.FreeCount > 0;

    public void Initialize(Transform poolObjectParent, SceneObject clonedObject, List<SceneObject> alreadyInstantiatedObjects,
        bool useDefaultInstanceAsClone, int initialCloneCount)
    {
        _books.Clear();
        PoolObjectParent = poolObjectParent;
        ClonedSceneObject = clonedObject;
        MakeDefaultInstance(useDefaultInstanceAsClone);
        RegisterInstantiatedObjects(alreadyInstantiatedObjects);
        for (var i = 0; i < initialCloneCount; i++) Clone();
        _usageCalculator.SetInitial();
    }

    public void RegisterInstantiatedObjects(List<SceneObject> objects)
    {
        foreach (var one in objects)
        {
            if (_books.IsFree(one)) continue;
            var membership = MembershipOf(one);
            // An object that starts active counts as in use from the outset, so it can be returned
            // without having been retrieved.
            if (membership.StartsActive) _books.AddUsed(one);
            else _books.AddFree(one);
            membership.CheckoutRegister(this);
            Tell<IGOPoolRegisterListener>(one, static (listener, starts) => listener.OnRegisteredToSceneObjectPool(starts),
                membership.StartsActive);
        }
    }

    public SceneObject Retrieve(Vector3 position, Quaternion rotation)
    {
        while (!_books.OldestFree.IsAlive())
            if (_books.OldestFree is { } destroyed) _books.Remove(destroyed);
            else Clone();

        var copy = _books.OldestFree!;
        _books.Use(copy);
        // Placed before CheckoutRetrieve, which may activate the object, so that it does not wake
        // up at its previous position.
        copy.transform.SetPositionAndRotation(position, rotation);
        MembershipOf(copy).CheckoutRetrieve();
        Tell<ISceneObjectPoolRetrieveListener>(copy, static (listener, _) => listener.OnRetrievedFromSceneObjectPool());
        Sample();
        return copy;
    }

    public void Return(SceneObject sceneObject)
    {
        // A dying object is left in use here, so that GOPoolMember.WhenDestroyed still finds it
        // active and goes through ReturnForDestroy.
        if (sceneObject.GetComponent<IGOPoolMember>()!.IsBeingDestroyed) return;
        if (!_books.IsUsed(sceneObject))
        {
            Log.Error("Somethings really fishy, " + sceneObject.name + " wasn't considered as active by this pool", sceneObject);
            return;
        }
        TakeBack(sceneObject);
        if (PoolObjectParent.IsAlive()) sceneObject.transform.SetParent(PoolObjectParent);
        Sample();
    }

    /// <summary>
    /// Leaves out the error and the reparenting. The dying copy is booked as free, and Retrieve or
    /// SetPooledSceneObjectCount drops it later.
    /// </summary>
    public void ReturnForDestroy(SceneObject sceneObject)
    {
        if (!_books.IsUsed(sceneObject)) return;
        TakeBack(sceneObject);
        Sample();
    }

    public void DeleteInactive(int deletedCount)
    {
        // Deletes from the newest end, opposite to where Retrieve takes. A zero or negative count
        // deletes nothing, and the loop stops early when no free copy remains.
        for (; deletedCount > 0 && _books.NewestFree is { } copy; deletedCount--) Delete(copy);
    }

    public void DeleteAllInactive() => DeleteInactive(_books.FreeCount);

    public void Remove()
    {
        foreach (var copy in _books.All) Objects.Destroy(copy);
        _books.Clear();
    }

    public void SetPooledSceneObjectCount(int count)
    {
        // Destroyed entries go first, so that the count covers live copies. With 10 copies, 3 of
        // them free, a target of 6 asks for 4 deletions but gets 3, because copies in use are
        // kept. A target of 12 passes -2, deletes nothing and clones 2.
        _books.DropDestroyed();
        DeleteInactive(_books.Count - count);
        while (_books.Count < count) Clone();
    }

    public void EvaluateUsage() => _usageCalculator.EvaluateUsage(_books.UsedCount - _books.FreeCount);

    void Sample() => _usageCalculator.EvaluateUsage(_books.UsedCount - 1.5f * _books.FreeCount);

    // The default instance answers data lookups on the blueprint and is never handed out.
    void MakeDefaultInstance(bool isWanted)
    {
        DefaultInstance = null;
        DefaultInstanceActor = null;
        if (!isWanted) return;
        var wasActive = ClonedSceneObject.ActiveSelf;
        // The blueprint is switched off while it is cloned so that the default instance is created
        // inactive, and is then put back to its earlier state.
        ClonedSceneObject.SetActive(false);
        DefaultInstance = Objects.Clone(ClonedSceneObject, PoolObjectParent);
        ClonedSceneObject.SetActive(wasActive);
        DefaultInstance.GetComponent<IGOPoolMember>()!.IsDefaultBlueprintInstance = true;
        DefaultInstanceActor = DefaultInstance.GetComponent<IActor>();
        DefaultInstanceActor?.InitializeIfNot();
    }

    void Clone()
    {
        var copy = Objects.Clone(ClonedSceneObject, PoolObjectParent);
        var membership = MembershipOf(copy);
        // Registration runs before the listeners are told, so they already find the copy linked to
        // this pool.
        membership.CheckoutRegister(this);
        Tell<ISceneObjectPoolInstantiateListener>(copy, static (listener, _) => listener.OnInstantiatedBySceneObjectPool());
        Tell<IGOPoolRegisterListener>(copy, static (listener, isActive) => listener.OnRegisteredToSceneObjectPool(isActive),
            membership.IsActive);
        copy.name = copy.name.Replace("(Clone)", $" [Pooled_{_books.Count}]");
        _books.AddFree(copy);
    }

    void TakeBack(SceneObject copy)
    {
        _books.Release(copy);
        MembershipOf(copy).CheckoutReturn();
        Tell<ISceneObjectPoolReturnedListener>(copy, static (listener, _) => listener.OnReturnedToSceneObjectPool());
    }

    void Delete(SceneObject copy)
    {
        _books.Remove(copy);
        // An entry that is already destroyed only leaves the books. Otherwise unregistering comes
        // before Destroy, so that GOPoolMember.WhenDestroyed sees an unregistered member and stops
        // at once.
        if (!copy.IsAlive() || copy.GetComponent<IGOPoolMember>() is not { } member) return;
        member.PoolMembership.CheckoutUnregister();
        Tell<ISceneObjectPoolUnregisterListener>(copy, static (listener, _) => listener.OnUnregisterFromSceneObjectPool());
        Objects.Destroy(copy);
    }

    static IGOPoolMembership MembershipOf(SceneObject copy) => copy.GetComponent<IGOPoolMember>()!.PoolMembership;

    /// <summary>
    /// The value is passed as an argument so that the callbacks can be static lambdas, which
    /// capture nothing.
    /// </summary>
    static void Tell<TListener>(SceneObject copy, Action<TListener, bool> what, bool value = false) where TListener : class
    {
        for (var i = 0; i < copy.Components.Count; i++)
            if (copy.Components[i] is TListener listener) what(listener, value);
    }
}

public interface IDefaultSceneObjectPoolFactory
{
    IGOPoolInstance CreateSceneObjectPool(Transform parent, SceneObject sceneObject, bool useDefaultInstanceAsClone, int initialCount);
}

public class DefaultSceneObjectPoolFactory : IDefaultSceneObjectPoolFactory
{
    public IGOPoolInstance CreateSceneObjectPool(Transform parent, SceneObject sceneObject, bool useDefaultInstanceAsClone,
        int initialCount)
    {
        var pool = new GOPoolInstance();
        pool.Initialize(parent, sceneObject, [], useDefaultInstanceAsClone, initialCount);
        return pool;
    }
}
