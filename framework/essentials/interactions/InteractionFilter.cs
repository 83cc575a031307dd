namespace Norvane;

/// <summary>
/// Which objects count, by their tags. One that names no tags lets every actor and tagged object through. Any of the optional
/// tags is demanded only where there are neither required nor excluded ones.
/// </summary>
public sealed class InteractionFilter
{
    [Authored] GenericKey[] _mustHaveTags = [];
    [Authored] GenericKey[] _anyTags = [];
    [Authored] GenericKey[] _excludedTags = [];
    [Authored] bool _customContextAddress;
    [Authored] ContextAddress _contextAddress = new();

    /// <summary>Judges an object by the tags of its actor, or by its own if it has none. The actor is given either way.</summary>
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

/// <summary>From what was touched to its actor. The object itself must be one or point to one; those above it do not count.</summary>
public static class InteractionExtension
{
    /// <summary>True also for an object that points to an owner but has none at the moment.</summary>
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

    /// <summary>The object of the collider's body, or its own if it has none.</summary>
    public static SceneObject TouchedObject(this Collider collider) => collider.Body.OrNull()?.sceneObject ?? collider.sceneObject;
    public static SceneObject TouchedObject(this Collider3D collider) => collider.Body.OrNull()?.sceneObject ?? collider.sceneObject;
}
