namespace Blastrix;

/// <summary>Creates the actors that display an item.</summary>
static class ItemActors
{
    /// <summary>Clones the blueprint and sets the item of its actor. The actor is initialized but not started.</summary>
    public static Actor Create(SceneObject blueprint, Transform parent, IActor? user, ItemKeyProvider item)
    {
        var actor = Objects.Clone(blueprint, parent).GetComponent<Actor>()!;
        actor.transform.ResetLocalValues();
        actor.UserActor = user;
        actor.InitializeIfNot();
        actor.GetDataSet<IVar<ItemKeyProvider>>().Value = item;
        return actor;
    }
}
