namespace Norvane;

/// <summary>Follows pointers whose target has another pointer of the same kind.</summary>
public static class HPointerUtil
{
    /// <summary>A longer chain must be a cycle, and is not followed further.</summary>
    const int LongestChain = 100;

    /// <summary>Returns the last component in the chain; null if a pointer has no target.</summary>
    public static T? GetFinalPointed<T>(IReferencePointer<T> reference) where T : Component =>
        Follow(reference, static pointed => pointed.sceneObject);

    /// <summary>For pointers to interfaces.</summary>
    public static T? GetFinalPointedInterface<T>(IReferencePointer<T> reference) where T : class, IComponentInterface =>
        Follow(reference, static pointed => pointed.sceneObject);

    static T? Follow<T>(IReferencePointer<T> reference, Func<T, SceneObject> objectOf) where T : class
    {
        var current = reference;
        for (var step = 0; ; step++)
        {
            if (current.Pointed is not { } pointed) return null;
            if (objectOf(pointed).RecallComponent<IReferencePointer<T>>() is not { } next || next == current || step == LongestChain)
                return pointed;
            current = next;
        }
    }

    /// <summary>Returns the owner of the last pointer in the chain.</summary>
    public static IActor? GetFinalColliderOwner(IColliderOwnerPointer reference)
    {
        var current = reference;
        for (var step = 0; step < LongestChain; step++)
        {
            if (current.Owner?.sceneObject.RecallComponent<IColliderOwnerPointer>() is not { } next || next == current) break;
            current = next;
        }
        return current.Owner;
    }
}

/// <summary>Refers to another transform that represents this object.</summary>
[Toolkit]
public class TransformPointer : Component, IReferencePointer<Transform>, IComponentInterface
{
    [Authored] Transform? _pointedTransform;

    public Transform? PointedTransform => _pointedTransform;
    public Transform? Pointed => _pointedTransform.OrNull();
    public Transform? GetFinal() => HPointerUtil.GetFinalPointed(this);
}

/// <summary>Refers to the transform to use when this one is tracked.</summary>
[Toolkit]
public class TrackingPointer : Component
{
    const int LongestChain = 100;

    [Authored] Transform? _transform;

    public Transform? PointedTransform => _transform;

    public Transform? GetFinal()
    {
        var current = this;
        for (var step = 0; step < LongestChain; step++)
        {
            if (current._transform.OrNull()?.sceneObject.RecallComponent<TrackingPointer>() is not { } next || next == current) break;
            current = next;
        }
        return current._transform;
    }
}
