namespace Norvane;

/// <summary>
/// From a collider to the actor it belongs to. Pointers and actors count on the collider's own object, not above it, and the
/// answer is quick enough to be asked for at every contact.
/// </summary>
public static class KColliderExtension
{
    /// <summary>The transform that the collider's object stands for.</summary>
    public static Transform? GetPointedRootTransform(this Collider3D collider) =>
        collider.sceneObject.RecallComponent<IReferencePointer<Transform>>() is { } pointer ? pointer.GetFinal() : collider.transform;

    /// <summary>The owner that the collider names itself, whomever that one points on to.</summary>
    public static void GetPointedColliderOwner(this Collider3D collider, out IActor? owner, out Transform ownerTransform)
    {
        ownerTransform = collider.transform;
        if (collider.sceneObject.RecallComponent<IColliderOwnerPointer>() is not { } pointer)
        {
            owner = collider.sceneObject.RecallComponent<IActor>();
            return;
        }
        owner = pointer.Owner;
        if (owner is not null) ownerTransform = owner.transform;
    }

    /// <summary>The owner at the end of the chain; false if the collider belongs to nobody.</summary>
    public static bool GetFinalPointedColliderOwner(this Collider3D collider, [NotNullWhen(true)] out IActor? owner, out Transform ownerTransform) =>
        FindFinalOwner(collider, out owner, out ownerTransform);

    public static bool GetFinalPointedCollider2DOwner(this Collider collider, [NotNullWhen(true)] out IActor? owner, out Transform ownerTransform) =>
        FindFinalOwner(collider, out owner, out ownerTransform);

    static bool FindFinalOwner(Component collider, [NotNullWhen(true)] out IActor? owner, out Transform ownerTransform)
    {
        var sceneObject = collider.sceneObject;
        ownerTransform = sceneObject.transform;
        if (sceneObject.RecallComponent<IColliderOwnerPointer>() is not { } pointer)
        {
            owner = sceneObject.RecallComponent<IActor>();
            return owner is not null;
        }
        owner = pointer.GetFinalOwner();
        if (owner is null) return false;
        ownerTransform = owner.transform;
        return true;
    }
}
