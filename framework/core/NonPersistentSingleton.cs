/*
 * Keeps one component per scene as the instance of its type T. The engine's created, enabled and
 * started callbacks call Initialize as the two authored flags allow, and other code may call it
 * directly. Initialize claims the shared static instance, then runs OnInitialize once on the
 * winner.
 */
namespace Norvane;

public abstract class SingletonBase : Component
{
    public abstract void Initialize();
}

/// <summary>
/// A singleton that lives with its scene. The first one to initialize becomes the instance; later ones remove themselves.
/// </summary>
public abstract class NonPersistentSingleton<T> : SingletonBase where T : NonPersistentSingleton<T>
{
    [Authored] bool _initializeASAP;
    [Authored] bool _initializeOnEnable;
    bool _isInitialized;

    static NonPersistentSingleton() => Statics.OnReset(() => instance = null);

    protected static T? instance;

    public static T? Instance => instance.OrNull();
    public static bool IsInstanceReady => instance.IsAlive();
    public virtual string BlueprintLocation { get; } = "";

    protected override void WhenCreated()
    {
        if (_initializeASAP) Initialize();
    }

    protected override void WhenEnabled()
    {
        if (!_isInitialized && _initializeOnEnable) Initialize();
    }

    protected override void WhenStarted()
    {
        if (!_isInitialized && _initializeASAP) Initialize();
    }

    protected override void WhenDestroyed()
    {
        // A duplicate that Initialize turned away never ran OnInitialize, so it must not run the
        // matching teardown either.
        if (_isInitialized) OnValidDestroy();
    }

    public override void Initialize()
    {
        // The search covers this object and its children, inactive ones too, so the component
        // found may be another T than this one.
        if (!instance.IsAlive()) instance = sceneObject.GetComponentInChildren<T>(includeInactive: true);
        if (instance != this)
        {
            Log.Warning("There is two of the same type of PersistentSingleton<T> derives. This is not allowed. Removing this.",
                sceneObject);
            // Removes only this component; its scene object stays.
            Objects.Destroy(this);
            return;
        }
        if (_isInitialized) return;
        OnInitialize();
        _isInitialized = true;
    }

    protected abstract void OnInitialize();
    protected virtual void OnValidDestroy() { }
}
