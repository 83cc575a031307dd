namespace Norvane;

/// <summary>
/// Filters objects by their tags. Without any tags, all actors and tagged objects pass. The optional tags are only checked if there are
/// neither required nor excluded ones.
/// </summary>
public sealed class InteractionFilter
{
    [Authored] GenericKey[] _mustHaveTags = [];
    [Authored] GenericKey[] _anyTags = [];
    [Authored] GenericKey[] _excludedTags = [];
    [Authored] bool _customContextAddress;
    [Authored] ContextAddress _contextAddress = new();

    /// <summary>Checks the tags of the object's actor, or its own ones if it has none. The actor is returned in any case.</summary>
    public bool ApplyFilter(SceneObject other, out IActor? actor) => CheckGroup(other, out actor);

    bool CheckGroup(SceneObject other, out IActor? actor)
    {
        if (!InteractionExtension.TryGetActorFrom(other, out actor)) return CheckForTags(other.RecallComponent<ITagContainer>());
        return CheckForTags(_customContextAddress && actor is not null ? _contextAddress.GetAddressMain(actor) : actor);
    }

    public bool CheckForTags(ITagContainer? tagOwner)
    {
        if (tagOwner?.Tags is not { } tags) return false;
        if (_mustHaveTags.Length + _anyTags.Length + _excludedTags.Length == 0) return true;
        if (HasAny(tags, _excludedTags)) return false;
        foreach (var key in _mustHaveTags)
            if (!tags.Contains(key.ID)) return false;
        return _mustHaveTags.Length + _excludedTags.Length > 0 || HasAny(tags, _anyTags);
    }

    static bool HasAny(HashSet<string> tags, GenericKey[] keys)
    {
        foreach (var key in keys)
            if (tags.Contains(key.ID)) return true;
        return false;
    }
}

/// <summary>
/// Finds the actor of an object that was touched. The object itself must be an actor or point to one; its parents do not count.
/// </summary>
public static class InteractionExtension
{
    /// <summary>Also returns true if the object has an owner pointer that is empty at the moment.</summary>
    public static bool TryGetActorFrom(SceneObject sceneObject, out IActor? actor)
    {
        actor = sceneObject.RecallComponent<IActor>();
        if (actor is not null) return true;
        if (sceneObject.RecallComponent<IColliderOwnerPointer>() is not { } pointer) return false;
        actor = pointer.Owner;
        return true;
    }

    public static bool TryGetActorFrom(Collider collider, out IActor? actor) => TryGetActorFrom(collider.TouchedObject(), out actor);
    public static bool TryGetActorFrom(Collider3D collider, out IActor? actor) => TryGetActorFrom(collider.TouchedObject(), out actor);

    public static IActor? GetActorFrom(SceneObject sceneObject)
    {
        TryGetActorFrom(sceneObject, out var actor);
        return actor;
    }

    /// <summary>Returns the object of the collider's body, or the collider's own object if it has no body.</summary>
    public static SceneObject TouchedObject(this Collider collider) => collider.Body.OrNull()?.sceneObject ?? collider.sceneObject;
    public static SceneObject TouchedObject(this Collider3D collider) => collider.Body.OrNull()?.sceneObject ?? collider.sceneObject;
}
