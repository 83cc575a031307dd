namespace Engine;

/// <summary>Creates, destroys and finds objects.</summary>
public static class Objects
{
    /// <summary>
    /// Clones a scene object, a component with its whole object, or an asset. References inside the tree point to the copies, all others
    /// are shared. If the original is active, the callbacks for creating and enabling the clone run before this returns.
    /// </summary>
    public static T Clone<T>(T original, Transform? parent = null, bool keepWorldPose = false) where T : EngineObject =>
        Clone(original, null, null, parent, keepWorldPose);

    public static T Clone<T>(T original, Vector3 position, Quaternion rotation, Transform? parent = null) where T : EngineObject =>
        Clone(original, position, rotation, parent, false);

    static T Clone<T>(T original, Vector3? position, Quaternion? rotation, Transform? parent, bool keepWorldPose) where T : EngineObject
    {
        if (original is DataAsset asset) return (T)(EngineObject)Cloner.CloneAsset(asset);

        var source = original as SceneObject ?? ((Component)(EngineObject)original).sceneObject;
        var copy = Cloner.CloneTree(source);
        var result = original is SceneObject ? (T)(EngineObject)copy
            : (T)(EngineObject)copy.ComponentList[source.ComponentList.IndexOf((Component)(EngineObject)original)];

        if (parent is null) Scenes.Active.Add(copy);
        else copy.transform.SetParent(parent, keepWorldPose);
        if (position is { } at) copy.transform.Position = at;
        if (rotation is { } turn) copy.transform.Rotation = turn;

        if (parent is null || parent.sceneObject.IsLive) Lifecycle.Enter([copy]);
        else Lifecycle.Place(copy);
        return result;
    }

    /// <summary>
    /// Destroys the object, component or asset at the end of the frame, or after a delay in game seconds. It exists until then.
    /// </summary>
    public static void Destroy(EngineObject? thing, float delay = 0)
    {
        if (!thing.IsAlive()) return;
        if (delay > 0) Routines.Later(delay, () => Destroy(thing));
        else Lifecycle.Condemn(thing);
    }

    /// <summary>Destroys it immediately.</summary>
    public static void DestroyNow(EngineObject? thing)
    {
        if (thing.IsAlive()) Lifecycle.DestroyNow(thing);
    }

    /// <summary>Returns the first active component of the type in any scene.</summary>
    public static T? FindFirst<T>()
    {
        foreach (var scene in Scenes.All)
            foreach (var root in scene.RootTransforms)
                if (root.sceneObject.GetComponentInChildren<T>() is { } found) return found;
        return default;
    }

    /// <summary>Returns all components of the type on active objects, in scene order.</summary>
    public static List<T> FindAll<T>()
    {
        var found = new List<T>();
        foreach (var scene in Scenes.All)
            foreach (var root in scene.RootTransforms) root.sceneObject.GetComponentsInChildren(found);
        return found;
    }

    /// <summary>Returns the first active object with the tag.</summary>
    public static SceneObject? FindByTag(string tag)
    {
        foreach (var transform in FindAll<Transform>())
            if (transform.sceneObject.Tag == tag) return transform.sceneObject;
        return null;
    }
}
