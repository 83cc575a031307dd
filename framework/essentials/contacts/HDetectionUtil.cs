namespace Norvane;

/// <summary>Finds and checks objects by their tags.</summary>
public static class HDetectionUtil
{
    /// <summary>
    /// Returns whether a collider has the engine tag and its root has the other tag. The root is returned if the first condition is true.
    /// </summary>
    public static bool CheckIsAppropriateTrigger(Collider3D other, string colliderGOTag, string mustExistTagOnRoot, out Transform? root)
    {
        root = other.sceneObject.Tag == colliderGOTag ? other.GetPointedRootTransform() : null;
        return root?.GetComponent<TagContainer>() is { } container && container.Contains(mustExistTagOnRoot);
    }

    /// <summary>
    /// Returns whether the object has the tag. An object without any tag definition passes, unless <paramref name="mustHaveTagDefiner"/> is
    /// set.
    /// </summary>
    public static bool CheckTagDefiners(SceneObject go, string tag, bool mustHaveTagDefiner)
    {
        var definers = go.GetComponents<TagDefiner>();
        return definers.Length == 0 ? !mustHaveTagDefiner : Array.Exists(definers, definer => definer.Tag == tag);
    }

    /// <summary>Adds all active objects with the tag, including the parent. An actor's own tags count too.</summary>
    public static void FillSceneObjectListByTags(Transform parent, string tag, List<SceneObject> list)
    {
        foreach (var candidate in parent.GetChildSceneObjects())
            if (HasTag<ITagContainer, ITagDefiner>(candidate, tag)) list.Add(candidate);
    }

    /// <summary>Adds the components whose objects have the tag.</summary>
    public static void FillComponentListByTags<T>(Transform parent, string tag, List<T> list)
    {
        foreach (var candidate in parent.GetChildSceneObjects())
            if (HasTag<TagContainer, TagDefiner>(candidate, tag) && candidate.GetComponent<T>() is { } found) list.Add(found);
    }

    // An actor's tags are null until its data is prepared.
    static bool HasTag<TContainer, TDefiner>(SceneObject candidate, string tag) where TContainer : class, ITagContainer
        where TDefiner : class, ITagDefiner =>
            candidate.GetComponent<TContainer>()?.Tags?.Contains(tag) == true
            || Array.Exists(candidate.GetComponents<TDefiner>(), definer => definer.Tag == tag);
}

public static class HValidateUtil
{
    /// <summary>Removes destroyed objects and those of another type.</summary>
    public static void ValidateObjectListForType<T>(List<EngineObject?> list) => list.RemoveAll(one => !one.IsAlive() || one is not T);
}
