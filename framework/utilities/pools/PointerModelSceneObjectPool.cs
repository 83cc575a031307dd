/*
 * Hands out copies of blueprints from a table with one pool per blueprint. A request passes from
 * Retrieve to GetOrAddPool, which finds the pool or has CreateDefaultPool make one, and then to
 * the pool's own Retrieve; copies go back through the pool instance, not through the registry. The
 * abstract class owns the table, the ID map and the static main instance, and its subclass
 * supplies the pool creation. GOPoolDataSet forwards to such a component, and DefaultPoolProvider
 * reaches a registry through injected data, independently of MainInstance. Initialize installs an
 * empty table, so it has to run before pools are added.
 */
namespace Norvane;

/// <summary>Keeps one pool per blueprint, looked up by the blueprint or its ID.</summary>
public abstract class PointerModelSceneObjectPool : Component, IGOPool
{
    static IGOPool? _mainInstance;
    Dictionary<SceneObject, IGOPoolInstance> _sceneObjectPools = [];
    /// <summary>
    /// Filled when GetOrAddPool creates a pool. An ID stays known after its pool is removed, so
    /// retrieving by that ID creates the pool again.
    /// </summary>
    readonly Dictionary<string, SceneObject> _knownDictionary = [];
    bool _isApplicationQuit, _isInitialized;

    /// <summary>
    /// The static field would otherwise still point to the old registry after a reset of the
    /// statics.
    /// </summary>
    static PointerModelSceneObjectPool() => Statics.OnReset(() => _mainInstance = null);

    /// <summary>The main pool registry, created on demand.</summary>
    public static IGOPool MainInstance
    {
        get
        {
            // IsAlive also catches a registry that was destroyed while the field still refers to
            // it. Initialize stores the new component in _mainInstance, which is why the return
            // below can rely on it.
            if (!_mainInstance.IsAlive())
                new SceneObject("[Runtime Initialized Pool]").AddComponent<PMDefaultHandledSceneObjectPool>()
                    .Initialize(isMainInstance: true);
            return _mainInstance!;
        }
    }

    public virtual void Initialize(bool isMainInstance)
    {
        _sceneObjectPools = [];
        if (isMainInstance) _mainInstance = this;
        _isInitialized = true;
    }

    public virtual SceneObject? Retrieve(SceneObject blueprint) => Retrieve(blueprint, Vector3.Zero, Quaternion.Identity);
    public virtual SceneObject? Retrieve(SceneObject blueprint, Vector3 position, Quaternion rotation) =>
        GetOrAddPool(blueprint)?.Retrieve(position, rotation);
    public virtual SceneObject? Retrieve(string id) => Retrieve(id, Vector3.Zero, Quaternion.Identity);

    /// <summary>
    /// Returns null for an ID that has not been recorded, since there is no blueprint from which to
    /// make a pool.
    /// </summary>
    public virtual SceneObject? Retrieve(string id, Vector3 position, Quaternion rotation) =>
        _knownDictionary.TryGetValue(id, out var blueprint) ? Retrieve(blueprint, position, rotation) : null;

    public virtual bool ContainsPool(SceneObject blueprint) => _sceneObjectPools.ContainsKey(blueprint);
    public virtual bool TryGetPool(SceneObject blueprint, [NotNullWhen(true)] out IGOPoolInstance? pool) =>
        _sceneObjectPools.TryGetValue(blueprint, out pool);
    public virtual bool ContainsPoolAndHasAvailableObject(SceneObject blueprint) => TryGetPool(blueprint, out var pool)
        && pool.HasAvailableObject;

    public virtual IGOPoolInstance? GetOrAddPool(SceneObject blueprint)
    {
        if (_sceneObjectPools.TryGetValue(blueprint, out var present)) return present;
        // Existing pools still answer during shutdown, but no new one is made, as that could
        // create scene objects while the application closes.
        if (_isApplicationQuit) return null;
        // Has to come before the pool is added, because Initialize replaces the table.
        InitializeIfNot();
        if (CreateDefaultPool(blueprint) is not { } pool)
        {
            Log.Error("Pool doesn't exist for," + blueprint.name + ", could not create a default pool for it as well, returning null!",
                blueprint);
            return null;
        }
        // If two blueprints share an ID, the first one recorded keeps it.
        if (blueprint.GetComponent<IIDDefiner>() is { ID: { } id }) _knownDictionary.TryAdd(id, blueprint);
        return AddPool(blueprint, pool);
    }

    /// <summary>Adds the pool and returns it. If the blueprint already has a pool, returns that one instead.</summary>
    public IGOPoolInstance AddPool(SceneObject blueprint, IGOPoolInstance poolInstance)
    {
        if (_sceneObjectPools.TryAdd(blueprint, poolInstance)) return poolInstance;
        Log.Info("Already contains pool for " + blueprint.name, blueprint);
        return _sceneObjectPools[blueprint];
    }

    public virtual void OverridePools(List<PoolInfo> infos)
    {
        InitializeIfNot();
        // Throws if two infos name the same blueprint, before any pool has been removed.
        var wanted = infos.ToDictionary(info => info.Blueprint);
        // Loops over a snapshot because TryRemovePool changes the table. With pools A and B and
        // infos for B and C, A is removed, B is kept as it is and C is added. If B's parent was
        // destroyed, B is removed too and rebuilt by the second loop.
        foreach (var (blueprint, pool) in _sceneObjectPools.ToArray())
            if (!pool.PoolObjectParent.IsAlive() || !wanted.ContainsKey(blueprint)) TryRemovePool(blueprint);
        foreach (var info in infos)
            if (!ContainsPool(info.Blueprint))
                TryAddPool(info.Parent.OrNull() ?? new SceneObject(name + "[PoolParent]").transform, info.Blueprint,
                    info.AlreadyInstantiatedObjects, info.UseDefaultInstance, info.InitialCount);
    }

    public virtual void TryAddPool(Transform parent, SceneObject blueprint, List<SceneObject> instantiated, bool useDefaultInstanceAsClone,
        int initialCount)
    {
        InitializeIfNot();
        // An existing pool wins: the parent, instances and count passed here are then ignored.
        if (ContainsPool(blueprint)) return;
        var pool = new GOPoolInstance();
        pool.Initialize(parent, blueprint, instantiated, useDefaultInstanceAsClone, initialCount);
        _sceneObjectPools.Add(blueprint, pool);
    }

    public virtual void TryRemovePool(SceneObject blueprint)
    {
        InitializeIfNot();
        if (_sceneObjectPools.Remove(blueprint, out var pool)) pool.Remove();
    }

    /// <summary>
    /// The count applies to each pool separately: with 3 pools, a count of 2 requests up to 6
    /// deletions.
    /// </summary>
    public virtual void DeleteInactive(int count)
    {
        foreach (var pool in _sceneObjectPools.Values) pool.DeleteInactive(count);
    }

    public virtual void DeleteAllInactive()
    {
        foreach (var pool in _sceneObjectPools.Values) pool.DeleteAllInactive();
    }

    public virtual void OptimizeByAverageUsage()
    {
        foreach (var pool in _sceneObjectPools.Values)
        {
            pool.EvaluateUsage();
            // The cast drops the fraction, so an average of -2.7 requests 2 deletions and -0.5
            // requests 0.
            if (pool.AverageInactiveCountPerRetrieve < 0) pool.DeleteInactive((int)-pool.AverageInactiveCountPerRetrieve);
        }
    }

    /// <summary>
    /// Creates the pool if there is none yet, so even a data lookup can add objects to the scene.
    /// </summary>
    public virtual SceneObject? GetDefaultInstance(SceneObject blueprint) => GetOrAddPool(blueprint)?.DefaultInstance;
    public virtual IActor? GetDefaultInstanceActor(SceneObject blueprint) => GetOrAddPool(blueprint)?.DefaultInstanceActor;

    /// <summary>Destroys all copies; the pools stay.</summary>
    public virtual void Remove()
    {
        foreach (var pool in _sceneObjectPools.Values) pool.Remove();
    }

    /// <summary>
    /// Without an override, a registry serves just the pools that were added explicitly, and
    /// GetOrAddPool logs an error for other blueprints.
    /// </summary>
    protected virtual IGOPoolInstance? CreateDefaultPool(SceneObject blueprint) => null;

    protected override void WhenQuitting() => _isApplicationQuit = true;

    /// <summary>
    /// A registry initialized implicitly does not become the main instance; that takes an explicit
    /// call.
    /// </summary>
    void InitializeIfNot()
    {
        if (!_isInitialized) Initialize(isMainInstance: false);
    }
}

/// <summary>Creates a pool for any requested blueprint. UI objects are kept under a canvas.</summary>
public class PMDefaultHandledSceneObjectPool : PointerModelSceneObjectPool
{
    [Authored] SceneObject? _canvasParent;
    [Authored] bool _useDefaultInstanceAsClone;

    public DefaultSceneObjectPoolFactory DefaultFactory { get; } = new();

    protected override IGOPoolInstance? CreateDefaultPool(SceneObject blueprint)
    {
        // The exact type comparison picks out blueprints whose transform is a subclass, as for UI
        // objects. These share the canvas if it is alive; otherwise the pool gets a parent of its
        // own.
        var home = blueprint.transform.GetType() != typeof(Transform) && _canvasParent.IsAlive() ? _canvasParent
            : new SceneObject(blueprint.name + "[PoolParent]");
        home.transform.SetParent(transform);
        return DefaultFactory.CreateSceneObjectPool(home.transform, blueprint, _useDefaultInstanceAsClone, 1);
    }
}

/// <summary>Makes a pool registry available as the <see cref="IGOPool"/> data set.</summary>
public class GOPoolDataSet : DataSet, IGOPool
{
    /// <summary>
    /// Holds all the pool state. The forwarding methods use it without a null check, so it has to
    /// be assigned before the first call.
    /// </summary>
    [Authored] PMDefaultHandledSceneObjectPool _pool;

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        // Binds under the interface as well, the type that DefaultPoolProvider's getter asks for.
        BindField<IGOPool>(context);
    }

    /// <summary>
    /// Passing true makes the wrapped component the main instance, not this data set.
    /// </summary>
    public void Initialize(bool isMainInstance) => _pool.Initialize(isMainInstance);
    public SceneObject? Retrieve(SceneObject blueprint, Vector3 position, Quaternion rotation) =>
        _pool.Retrieve(blueprint, position, rotation);
    public SceneObject? Retrieve(SceneObject blueprint) => _pool.Retrieve(blueprint);
    public SceneObject? Retrieve(string id) => _pool.Retrieve(id);
    public SceneObject? Retrieve(string id, Vector3 position, Quaternion rotation) => _pool.Retrieve(id, position, rotation);
    public bool ContainsPool(SceneObject blueprint) => _pool.ContainsPool(blueprint);
    public bool TryGetPool(SceneObject blueprint, [NotNullWhen(true)] out IGOPoolInstance? pool) => _pool.TryGetPool(blueprint, out pool);
    public IGOPoolInstance? GetOrAddPool(SceneObject blueprint) => _pool.GetOrAddPool(blueprint);
    public bool ContainsPoolAndHasAvailableObject(SceneObject blueprint) => _pool.ContainsPoolAndHasAvailableObject(blueprint);
    public void OverridePools(List<PoolInfo> infos) => _pool.OverridePools(infos);
    public void TryAddPool(Transform parent, SceneObject blueprint, List<SceneObject> instantiated, bool useDefaultInstanceAsClone,
        int initialCount) =>
            _pool.TryAddPool(parent, blueprint, instantiated, useDefaultInstanceAsClone, initialCount);
    public void TryRemovePool(SceneObject blueprint) => _pool.TryRemovePool(blueprint);
    public void DeleteInactive(int count) => _pool.DeleteInactive(count);
    public void DeleteAllInactive() => _pool.DeleteAllInactive();
    public void OptimizeByAverageUsage() => _pool.OptimizeByAverageUsage();
    public SceneObject? GetDefaultInstance(SceneObject blueprint) => _pool.GetDefaultInstance(blueprint);
    public IActor? GetDefaultInstanceActor(SceneObject blueprint) => _pool.GetDefaultInstanceActor(blueprint);
    public void Remove() => _pool.Remove();
}

/// <summary>Gives code without an actor access to the global pools.</summary>
public class DefaultPoolProvider : InjectionPersistentSingleton<DefaultPoolProvider>
{
    [Authored] DSGetter<ISOPool> _soPool = DSGetter<ISOPool>.SingleGlobal();
    [Authored] DSGetter<IGOPool> _goPool = DSGetter<IGOPool>.SingleGlobal();
    bool _isReady;

    protected override void OnInitializeInjected()
    {
        base.OnInitializeInjected();
        _soPool.GetDataSet(null);
        _goPool.GetDataSet(null);
        // Set last, so that Ask does not read a getter before both lookups have run.
        _isReady = true;
    }

    /// <summary>
    /// Data is read anew on each call rather than cached here.
    /// </summary>
    public static IGOPool? GetGOPool() => Ask(provider => provider._goPool.Data);
    public static ISOPool? GetSOPool() => Ask(provider => provider._soPool.Data);
    public static SceneObject? Retrieve(SceneObject blueprint) => GetGOPool()?.Retrieve(blueprint);
    public static SceneObject? Retrieve(SceneObject blueprint, Vector3 position, Quaternion rotation) =>
        GetGOPool()?.Retrieve(blueprint, position, rotation);

    /// <summary>
    /// Guards both getters: before initialization or injection it logs the reason and returns null,
    /// which the static Retrieve methods pass on. The pattern also covers a missing instance.
    /// </summary>
    static T? Ask<T>(Func<DefaultPoolProvider, T?> pool) where T : class
    {
        if (instance is not { _isReady: true } provider) Log.Error("Instance not ready!, returning null");
        else if (!provider.IsApplicationInjected) Log.Error("Application not injected, returning null");
        else return pool(provider);
        return null;
    }
}

public static class HPoolExtension
{
    /// <summary>Retrieves a copy as a child of the parent, at the parent's position.</summary>
    public static SceneObject? Retrieve(this IGOPool keeper, SceneObject blueprint, Transform parent)
    {
        // The pose is passed in before the parent is set, so the copy is already in place when it
        // leaves its pool's parent. The result can be null, hence the check below.
        var copy = keeper.Retrieve(blueprint, parent.Position, parent.Rotation);
        copy?.transform.SetParent(parent);
        return copy;
    }
}
