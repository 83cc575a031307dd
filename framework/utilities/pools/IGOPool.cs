namespace Norvane;

/// <summary>Pools copies of blueprints. Each blueprint has its own pool, created on demand.</summary>
public interface IGOPool : IBindableData
{
    void Initialize(bool isMainInstance);
    SceneObject? Retrieve(SceneObject blueprint, Vector3 position, Quaternion rotation);
    SceneObject? Retrieve(SceneObject blueprint);
    SceneObject? Retrieve(string id);
    SceneObject? Retrieve(string id, Vector3 position, Quaternion rotation);
    bool ContainsPool(SceneObject blueprint);
    bool TryGetPool(SceneObject blueprint, [NotNullWhen(true)] out IGOPoolInstance? pool);
    IGOPoolInstance? GetOrAddPool(SceneObject blueprint);
    bool ContainsPoolAndHasAvailableObject(SceneObject blueprint);
    /// <summary>Keeps the listed pools, removes all others and adds the missing ones.</summary>
    void OverridePools(List<PoolInfo> infos);
    void TryAddPool(Transform parent, SceneObject blueprint, List<SceneObject> instantiated, bool useDefaultInstanceAsClone,
        int initialCount);
    void TryRemovePool(SceneObject blueprint);
    void DeleteInactive(int count);
    void DeleteAllInactive();
    /// <summary>Destroys the free copies that exceed the measured average usage.</summary>
    void OptimizeByAverageUsage();
    /// <summary>Returns the instance that answers data lookups on the blueprint.</summary>
    SceneObject? GetDefaultInstance(SceneObject blueprint);
    IActor? GetDefaultInstanceActor(SceneObject blueprint);
    void Remove();
}

/// <summary>The copies of one blueprint, free and in use.</summary>
public interface IGOPoolInstance
{
    float AverageInactiveCountPerRetrieve { get; }
    Transform PoolObjectParent { get; }
    SceneObject ClonedSceneObject { get; }
    bool HasAvailableObject { get; }
    void Initialize(Transform poolObjectParent, SceneObject clonedObject, List<SceneObject> alreadyInstantiatedObjects,
        bool useDefaultInstanceAsClone, int initialCloneCount);
    SceneObject? DefaultInstance { get; }
    IActor? DefaultInstanceActor { get; }
    void RegisterInstantiatedObjects(List<SceneObject> objects);
    void DeleteInactive(int deletedCount);
    void DeleteAllInactive();
    SceneObject Retrieve(Vector3 position, Quaternion rotation);
    void Return(SceneObject sceneObject);
    void ReturnForDestroy(SceneObject sceneObject);
    void EvaluateUsage();
    void Remove();
    void SetPooledSceneObjectCount(int count);
}

/// <summary>Describes a pool that a level needs.</summary>
public struct PoolInfo()
{
    public Transform? Parent;
    public SceneObject Blueprint;
    public bool UseDefaultInstance;
    public List<SceneObject> AlreadyInstantiatedObjects = [];
    public int InitialCount;
}
