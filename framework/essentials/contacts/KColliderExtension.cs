namespace Norvane;

/// <summary>
/// Finds the actor of a collider. Only pointers and actors on the collider's own object count, not on its parents. Fast enough to be called
/// for every contact.
/// </summary>
public static class KColliderExtension
{
    /// <summary>Returns the transform that represents the collider's object.</summary>
    public static Transform? GetPointedRootTransform(this Collider3D collider) =>
        collider.sceneObject.RecallComponent<IReferencePointer<Transform>>() is { } pointer ? pointer.GetFinal() : collider.transform;

    /// <summary>Returns the collider's direct owner, which may point to another one.</summary>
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

    /// <summary>Returns the last owner in the chain; false if the collider has no owner.</summary>
    public static bool GetFinalPointedColliderOwner(this Collider3D collider, [NotNullWhen(true)] out IActor? owner,
        out Transform ownerTransform) =>
            FindFinalOwner(collider, out owner, out ownerTransform);

    public static bool GetFinalPointedCollider2DOwner(this Collider collider, [NotNullWhen(true)] out IActor? owner,
        out Transform ownerTransform) =>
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
