namespace Blastrix;

/// <summary>Makes the actors that show one item.</summary>
static class ItemActors
{
    /// <summary>Clones the blueprint and gives its actor the item. The actor is initialized, but has not begun.</summary>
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
