namespace Engine;

/// <summary>A loaded scene, with a name and its root objects.</summary>
public sealed class Scene(string name)
{
    internal readonly List<Transform> RootTransforms = [];

    public string Name { get; } = name;

    public IEnumerable<SceneObject> Roots => RootTransforms.Select(root => root.sceneObject);

    internal void Add(SceneObject root)
    {
        root.Scene = this;
        if (!RootTransforms.Contains(root.transform)) RootTransforms.Add(root.transform);
    }

    internal void Remove(SceneObject root)
    {
        RootTransforms.Remove(root.transform);
        root.Scene = null;
    }
}

/// <summary>A scene in content files: the blueprints of its objects, in order.</summary>
public sealed class SceneAsset : DataAsset
{
    public List<SceneObject> Roots { get { BuildIfNot(); return field; } set; } = [];

    /// <summary>Set until the scene's objects are built, which happens on first access.</summary>
    internal Action? PendingBuild { get; set; }

    internal void BuildIfNot()
    {
        if (PendingBuild is not { } build) return;
        PendingBuild = null;
        build();
    }
}

public enum SceneLoad { Replace, Add }

/// <summary>
/// The loaded scenes. A scene is loaded at the start of a frame. If it replaces the others, they are completely destroyed before the first
/// callback of the new one.
/// </summary>
public static class Scenes
{
    static readonly List<Scene> _loaded = [];
    static readonly List<SceneLoading> _loads = [];
    static readonly Scene _kept = new("Kept");
    static Scene? _active;

    static Scenes() => Statics.OnReset(() =>
    {
        RemoveAll();
        _loads.Clear();
        _active = null;
    });

    /// <summary>The last scene that was loaded with replace. Objects that are created without a parent are added to it.</summary>
    public static Scene Active => _active ??= _loaded.Count > 0 ? _loaded[^1] : AddNew("Main");

    public static IReadOnlyList<Scene> Loaded => _loaded;

    /// <summary>Raised when a scene's objects have been created, before their first callback.</summary>
    public static event Action<Scene>? Entering;

    /// <summary>All scenes, including the one for kept objects.</summary>
    internal static List<Scene> All { get; } = [_kept];

    public static Scene? Find(string name) => _loaded.Find(scene => scene.Name == name);

    /// <summary>Loads a scene by name or path. Frames continue in the meantime, and a routine can wait for the result.</summary>
    public static SceneLoading Load(string name, SceneLoad how = SceneLoad.Replace)
    {
        var load = new SceneLoading(name, how);
        _loads.Add(load);
        return load;
    }

    /// <summary>Loads a scene before it returns.</summary>
    public static SceneLoading LoadNow(string name, SceneLoad how = SceneLoad.Replace)
    {
        var load = new SceneLoading(name, how);
        Enter(load);
        return load;
    }

    /// <summary>Destroys a scene by name immediately. Can also be called from a destroy callback.</summary>
    public static bool Unload(string name)
    {
        if (Find(name) is not { } scene) return false;
        Remove(scene);
        return true;
    }

    /// <summary>Keeps a root object when a scene load replaces the others.</summary>
    public static void Keep(SceneObject sceneObject)
    {
        if (sceneObject.transform.Parent is not null)
        {
            Log.Warning($"Only an object without a parent can be kept across scenes, and {sceneObject.name} has one.", sceneObject);
            return;
        }
        sceneObject.Scene?.Remove(sceneObject);
        _kept.Add(sceneObject);
    }

    /// <summary>Activates the scenes that have finished loading.</summary>
    internal static void FinishLoads()
    {
        for (var i = 0; i < _loads.Count; i++)
        {
            var load = _loads[i];
            if (load.AskedIn >= Clock.Frame) continue;
            _loads.RemoveAt(i--);
            Enter(load);
        }
    }

    /// <summary>
    /// Destroys all scenes, and then the kept objects in reverse order. So an object that others depend on, and which was therefore kept
    /// first, is destroyed last.
    /// </summary>
    internal static void RemoveAll()
    {
        foreach (var scene in _loaded.ToArray()) Remove(scene);
        for (var rounds = 0; _kept.RootTransforms.Count > 0 && rounds < 1000; rounds++)
            Lifecycle.DestroyNow([_kept.RootTransforms[^1].sceneObject]);
    }

    static void Enter(SceneLoading load)
    {
        var asset = Assets.Find<SceneAsset>(load.Name);
        if (asset is null)
        {
            Log.Error($"There is no scene {load.Name} to load.");
            load.Finish(null);
            return;
        }
        if (load.How == SceneLoad.Replace)
            foreach (var old in _loaded.ToArray()) Remove(old);

        var scene = AddNew(asset.name);
        if (load.How == SceneLoad.Replace) _active = scene;

        var roots = Cloner.CloneTogether(asset.Roots);
        foreach (var root in roots) scene.Add(root);
        if (Entering is { } listeners) Guard.Run(listeners, scene);
        Lifecycle.Enter(roots);
        load.Finish(scene);
    }

    static Scene AddNew(string name)
    {
        var scene = new Scene(name);
        _loaded.Add(scene);
        All.Insert(All.Count - 1, scene);
        return scene;
    }

    static void Remove(Scene scene)
    {
        // Repeat this for objects that destroy callbacks have added to the scene.
        for (var rounds = 0; scene.RootTransforms.Exists(root => !root.sceneObject.IsDying) && rounds < 10; rounds++)
            Lifecycle.DestroyNow(scene.RootTransforms.ConvertAll(root => root.sceneObject));
        _loaded.Remove(scene);
        All.Remove(scene);
        if (_active == scene) _active = null;
    }
}

/// <summary>A scene that is being loaded.</summary>
public sealed class SceneLoading : AsyncWork
{
    internal SceneLoading(string name, SceneLoad how)
    {
        Name = name;
        How = how;
        AskedIn = Clock.Frame;
    }

    public string Name { get; }
    public SceneLoad How { get; }
    /// <summary>The loaded scene; null until then, or if there is none of that name.</summary>
    public Scene? Scene { get; private set; }
    internal int AskedIn { get; }

    internal void Finish(Scene? scene)
    {
        Scene = scene;
        Complete();
    }
}
