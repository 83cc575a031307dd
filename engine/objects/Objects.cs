namespace Engine;

/// <summary>Making, ending and finding objects.</summary>
public static class Objects
{
    /// <summary>
    /// A copy of an object, a component with its whole object, or an asset. References inside the tree lead to the copies,
    /// all others stay. The copy of an active object is created and enabled inside the call.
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
        var result = original is SceneObject ? (T)(EngineObject)copy : (T)(EngineObject)copy.ComponentList[source.ComponentList.IndexOf((Component)(EngineObject)original)];

        if (parent is null) Scenes.Active.Add(copy);
        else copy.transform.SetParent(parent, keepWorldPose);
        if (position is { } at) copy.transform.Position = at;
        if (rotation is { } turn) copy.transform.Rotation = turn;

        if (parent is null || parent.sceneObject.IsLive) Lifecycle.Enter([copy]);
        else Lifecycle.Place(copy);
        return result;
    }

    /// <summary>Ends the object, component or asset at the end of the frame, or after some game seconds; until then it is present.</summary>
    public static void Destroy(EngineObject? thing, float delay = 0)
    {
        if (!thing.IsAlive()) return;
        if (delay > 0) Routines.Later(delay, () => Destroy(thing));
        else Lifecycle.Condemn(thing);
    }

    /// <summary>Ends it inside this call.</summary>
    public static void DestroyNow(EngineObject? thing)
    {
        if (thing.IsAlive()) Lifecycle.DestroyNow(thing);
    }

    /// <summary>The first active component of the type in any scene.</summary>
    public static T? FindFirst<T>()
    {
        foreach (var scene in Scenes.All)
            foreach (var root in scene.RootTransforms)
                if (root.sceneObject.GetComponentInChildren<T>() is { } found) return found;
        return default;
    }

    /// <summary>All components of the type on active objects, in the order of the scenes.</summary>
    public static List<T> FindAll<T>()
    {
        var found = new List<T>();
        foreach (var scene in Scenes.All)
            foreach (var root in scene.RootTransforms) root.sceneObject.GetComponentsInChildren(found);
        return found;
    }

    /// <summary>The first active object that bears the engine tag.</summary>
    public static SceneObject? FindByTag(string tag)
    {
        foreach (var transform in FindAll<Transform>())
            if (transform.sceneObject.Tag == tag) return transform.sceneObject;
        return null;
    }
}
