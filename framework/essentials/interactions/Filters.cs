namespace Norvane;

// These check the object of the collider's body, or the collider's own object if it has no body.

public class Collision2DFilter : BaseInteractionFilter<Collision2DCollector, Contact>
{
    protected override void OnInteraction(Contact contact)
    {
        if (ApplyFilter(contact.SceneObject, out var actor)) Raise(contact, actor);
    }
}

[Toolkit]
public class CollisionFilter : BaseInteractionFilter<CollisionCollector, Contact3D>
{
    protected override void OnInteraction(Contact3D contact)
    {
        if (ApplyFilter(contact.SceneObject, out var actor)) Raise(contact, actor);
    }
}

public class Trigger2DFilter : BaseInteractionFilter<Trigger2DCollector, Collider>
{
    [Authored] bool _log;

    protected override void OnInteraction(Collider other)
    {
        if (_log) Log.Info($"Trigger from {name} , trigger to {other} will be checked", this);
        if (ApplyFilter(other.TouchedObject(), out var actor)) Raise(other, actor);
    }
}

public class TriggerFilter : BaseInteractionFilter<TriggerCollector, Collider3D>
{
    [Authored] bool _log;

    protected override void OnInteraction(Collider3D other)
    {
        if (_log) Log.Info($"Trigger from {name} , trigger to {other} will be checked", this);
        if (ApplyFilter(other.TouchedObject(), out var actor)) Raise(other, actor);
    }
}
