namespace Engine;

/// <summary>A loaded scene: a name and the objects at the top of its trees.</summary>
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

/// <summary>A scene as authored: the blueprints of its objects, in order.</summary>
public sealed class SceneAsset : DataAsset
{
    public List<SceneObject> Roots { get { BuildIfNot(); return field; } set; } = [];

    /// <summary>Set until the scene's objects are built, which happens when they are first asked for.</summary>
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
/// The loaded scenes. A load takes effect at the beginning of a frame; one that replaces destroys the old scenes
/// completely before the first callback of the new one.
/// </summary>
public static class Scenes
{
    static readonly List<Scene> loaded = [];
    static readonly List<SceneLoading> loads = [];
    static readonly Scene kept = new("Kept");
    static Scene? active;

    static Scenes() => Statics.OnReset(() =>
    {
        RemoveAll();
        loads.Clear();
        active = null;
    });

    /// <summary>The scene last loaded as a replacement; objects made without a parent belong to it.</summary>
    public static Scene Active => active ??= loaded.Count > 0 ? loaded[^1] : AddNew("Main");

    public static IReadOnlyList<Scene> Loaded => loaded;

    /// <summary>Raised when a scene has been filled, before the first callback of its objects.</summary>
    public static event Action<Scene>? Entering;

    /// <summary>Every scene and the objects kept beside them.</summary>
    internal static List<Scene> All { get; } = [kept];

    public static Scene? Find(string name) => loaded.Find(scene => scene.Name == name);

    /// <summary>Loads a scene by name or path; frames go on meanwhile. A routine can wait for the result.</summary>
    public static SceneLoading Load(string name, SceneLoad how = SceneLoad.Replace)
    {
        var load = new SceneLoading(name, how);
        loads.Add(load);
        return load;
    }

    /// <summary>Destroys a scene by name, at once; also from a destruction callback.</summary>
    public static bool Unload(string name)
    {
        if (Find(name) is not { } scene) return false;
        Remove(scene);
        return true;
    }

    /// <summary>Lets a root object survive loads that replace; a child goes with its parent.</summary>
    public static void Keep(SceneObject sceneObject)
    {
        if (sceneObject.transform.Parent is not null)
        {
            Log.Warning($"Only an object without a parent can be kept across scenes, and {sceneObject.name} has one.", sceneObject);
            return;
        }
        sceneObject.Scene?.Remove(sceneObject);
        kept.Add(sceneObject);
    }

    /// <summary>Makes finished loads take effect.</summary>
    internal static void FinishLoads()
    {
        for (var i = 0; i < loads.Count; i++)
        {
            var load = loads[i];
            if (load.AskedIn >= Clock.Frame) continue;
            loads.RemoveAt(i--);
            Enter(load);
        }
    }

    /// <summary>
    /// Destroys every scene, then the kept objects, those kept last first: what serves all others, and so was there before
    /// them, outlives them.
    /// </summary>
    internal static void RemoveAll()
    {
        foreach (var scene in loaded.ToArray()) Remove(scene);
        for (var rounds = 0; kept.RootTransforms.Count > 0 && rounds < 1000; rounds++)
            Lifecycle.DestroyNow([kept.RootTransforms[^1].sceneObject]);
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
            foreach (var old in loaded.ToArray()) Remove(old);

        var scene = AddNew(asset.name);
        if (load.How == SceneLoad.Replace) active = scene;

        var roots = Cloner.CloneTogether(asset.Roots);
        foreach (var root in roots) scene.Add(root);
        if (Entering is { } listeners) Guard.Run(listeners, scene);
        Lifecycle.Enter(roots);
        load.Finish(scene);
    }

    static Scene AddNew(string name)
    {
        var scene = new Scene(name);
        loaded.Add(scene);
        All.Insert(All.Count - 1, scene);
        return scene;
    }

    static void Remove(Scene scene)
    {
        // Again for whatever the callbacks of the dying leave behind in it.
        for (var rounds = 0; scene.RootTransforms.Exists(root => !root.sceneObject.IsDying) && rounds < 10; rounds++)
            Lifecycle.DestroyNow(scene.RootTransforms.ConvertAll(root => root.sceneObject));
        loaded.Remove(scene);
        All.Remove(scene);
        if (active == scene) active = null;
    }
}

/// <summary>A scene on its way in.</summary>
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
    /// <summary>The scene, once loaded; null if there is none of that name.</summary>
    public Scene? Scene { get; private set; }
    internal int AskedIn { get; }

    internal void Finish(Scene? scene)
    {
        Scene = scene;
        Complete();
    }
}
