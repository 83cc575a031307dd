namespace Norvane;

public enum SingletonInstanceType { Component = 0, Blueprint = 1 }

/// <summary>Describes how to create a singleton that no scene contains.</summary>
public struct SingletonInfo
{
    /// <summary>The class's simple name.</summary>
    public string Type;
    public SingletonInstanceType InstanceType;
    public SceneObject? Blueprint;

    public readonly bool InstanceTypeIsBlueprint => InstanceType == SingletonInstanceType.Blueprint;
    public override readonly string ToString() => $"({Type},{InstanceType},{Blueprint})";
}

public class SingletonSetup : DataAsset
{
    public List<SingletonInfo> Infos = [];
}

/// <summary>The non-generic base class of singletons that outlive scenes.</summary>
public abstract class PersistentSingleton : Component
{
    static PersistentSingleton() => Statics.OnReset(() => isInitialized = isQuiting = createdByRequirement = false);

    protected static bool isInitialized, isQuiting, createdByRequirement;

    public static bool IsInitialized => isInitialized;
    /// <summary>Whether any singleton had to be created because none was found.</summary>
    public static bool CreatedByRequirement => createdByRequirement;

    protected override void WhenQuitting() => isQuiting = true;
}

/// <summary>
/// A singleton that lives until the application quits. It is found in the loaded scenes or created on first use, from a blueprint if a
/// "SingletonSetup" asset names one.
/// </summary>
public abstract class PersistentSingleton<T> : PersistentSingleton where T : PersistentSingleton<T>
{
    static T? _instance;
    bool _hasInitialized;

    static PersistentSingleton() => Statics.OnReset(() => _instance = null);

    /// <summary>The instance, created on demand. Null once the application is quitting.</summary>
    public static T? instance
    {
        get
        {
            if (!_instance.IsAlive() && !isQuiting) CreatePersistentSingleton();
            return _instance.OrNull();
        }
    }

    /// <summary>The instance, or null if there is none. Never creates it.</summary>
    protected static T? Present => _instance.OrNull();

    public static void CreateIfNotExists()
    {
        if (!_instance.IsAlive()) CreatePersistentSingleton();
    }

    static void CreatePersistentSingleton()
    {
        _instance = Objects.FindFirst<T>();
        if (_instance is null)
        {
            createdByRequirement = true;
            _instance = SingletonSetups.TryGet(typeof(T).Name, out var info) && info.InstanceTypeIsBlueprint
                ? Objects.Clone(info.Blueprint!).GetComponent<T>()
                : new SceneObject(typeof(T).Name).AddComponent<T>();
        }
        SingletonInstance<T>.Instance = _instance;
    }

    protected override void WhenCreated()
    {
        sceneObject.name = $"[{typeof(T).Name}]";
        if (_instance.IsAlive() && _instance != this)
        {
            Log.Warning("There is two of the same type of PersistentSingleton<T> derives. This is not allowed. Removing this."
                + sceneObject.name, this);
            Objects.DestroyNow(sceneObject);
            return;
        }
        if (transform.Parent is null) Scenes.Keep(sceneObject);
        _instance = (T)this;
        _hasInitialized = true;
        OnInitialize();
        isInitialized = true;
        if (createdByRequirement) OnAfterRequirementInitialize();
        else OnAfterNormalInitialize();
    }

    protected override void WhenDestroyed()
    {
        if (_hasInitialized) OnInstanceDestroyed();
    }

    protected virtual void OnInstanceDestroyed() { }
    protected virtual void OnInitialize() { }
    protected virtual void OnAfterRequirementInitialize() { }
    protected virtual void OnAfterNormalInitialize() { }
}

/// <summary>The entries of all "SingletonSetup" assets by class name; the last one wins.</summary>
static class SingletonSetups
{
    const string ResourcesLocation = "SingletonSetup";
    static Dictionary<string, SingletonInfo>? _infos;

    static SingletonSetups() => Statics.OnReset(() => _infos = null);

    public static bool TryGet(string type, out SingletonInfo info) => (_infos ??= Load()).TryGetValue(type, out info);

    static Dictionary<string, SingletonInfo> Load()
    {
        var found = new Dictionary<string, SingletonInfo>();
        foreach (var setup in Assets.FindAll<SingletonSetup>(ResourcesLocation))
            foreach (var info in setup.Infos)
            {
                if (found.ContainsKey(info.Type))
                    Log.Info($"Singleton info of type = {info.Type} was already existing but replacing with one in {setup.name}", setup);
                found[info.Type] = info;
            }
        return found;
    }
}

/// <summary>Holds one instance of a type, and creates it if a setup entry names a blueprint.</summary>
public static class SingletonInstance<T>
{
    static T? _instance;

    static SingletonInstance() => Statics.OnReset(() => _instance = default);

    public static T? Instance
    {
        get
        {
            if (_instance is EngineObject && !_instance.IsAlive()) _instance = default;
            if (EqualityComparer<T>.Default.Equals(_instance, default) && SingletonSetups.TryGet(typeof(T).Name, out var info)
                && info.InstanceTypeIsBlueprint)
                _instance = Objects.Clone(info.Blueprint!).GetComponent<T>();
            return _instance;
        }
        set => _instance = value;
    }

    public static T? Get() => Instance;
}

public static class SingletonUtility
{
    public static T? Get<T>() => SingletonInstance<T>.Instance;
}
