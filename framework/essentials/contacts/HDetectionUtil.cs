namespace Norvane;

/// <summary>Finds and judges objects by their tags.</summary>
public static class HDetectionUtil
{
    /// <summary>Whether a collider bears the engine tag and belongs to a root with the other tag; the root is told when the first holds.</summary>
    public static bool CheckIsAppropriateTrigger(Collider3D other, string colliderGOTag, string mustExistTagOnRoot, out Transform? root)
    {
        root = other.sceneObject.Tag == colliderGOTag ? other.GetPointedRootTransform() : null;
        return root?.GetComponent<TagContainer>() is { } container && container.Contains(mustExistTagOnRoot);
    }

    /// <summary>Whether the object defines the tag. One that defines none passes unless it must.</summary>
    public static bool CheckTagDefiners(SceneObject go, string tag, bool mustHaveTagDefiner)
    {
        var definers = go.GetComponents<TagDefiner>();
        return definers.Length == 0 ? !mustHaveTagDefiner : Array.Exists(definers, definer => definer.Tag == tag);
    }

    /// <summary>Adds the objects with the tag, of the parent and all active ones below it. Actors count by their tags too.</summary>
    public static void FillSceneObjectListByTags(Transform parent, string tag, List<SceneObject> list)
    {
        foreach (var candidate in parent.GetChildSceneObjects())
            if (HasTag<ITagContainer, ITagDefiner>(candidate, tag)) list.Add(candidate);
    }

    /// <summary>Adds the components that stand on objects which are tagged by a container or a definer.</summary>
    public static void FillComponentListByTags<T>(Transform parent, string tag, List<T> list)
    {
        foreach (var candidate in parent.GetChildSceneObjects())
            if (HasTag<TagContainer, TagDefiner>(candidate, tag) && candidate.GetComponent<T>() is { } found) list.Add(found);
    }

    // An actor has no tags before its data is prepared.
    static bool HasTag<TContainer, TDefiner>(SceneObject candidate, string tag) where TContainer : class, ITagContainer where TDefiner : class, ITagDefiner =>
        candidate.GetComponent<TContainer>()?.Tags?.Contains(tag) == true || Array.Exists(candidate.GetComponents<TDefiner>(), definer => definer.Tag == tag);
}

public static class HValidateUtil
{
    /// <summary>Leaves only what is there and of the type.</summary>
    public static void ValidateObjectListForType<T>(List<EngineObject?> list) => list.RemoveAll(one => !one.IsAlive() || one is not T);
}
