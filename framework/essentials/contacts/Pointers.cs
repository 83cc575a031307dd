namespace Norvane;

/// <summary>Follows pointers whose target carries a pointer of the same kind, to the end.</summary>
public static class HPointerUtil
{
    /// <summary>A longer chain can only be a circle, and is left where it stands by then.</summary>
    const int LongestChain = 100;

    /// <summary>The last component of the chain; none where a pointer leads nowhere.</summary>
    public static T? GetFinalPointed<T>(IReferencePointer<T> reference) where T : Component => Follow(reference, static pointed => pointed.sceneObject);

    /// <summary>The same for pointers to what components are by their interface.</summary>
    public static T? GetFinalPointedInterface<T>(IReferencePointer<T> reference) where T : class, IComponentInterface =>
        Follow(reference, static pointed => pointed.sceneObject);

    static T? Follow<T>(IReferencePointer<T> reference, Func<T, SceneObject> objectOf) where T : class
    {
        var current = reference;
        for (var step = 0; ; step++)
        {
            var pointed = current.Pointed;
            if (!pointed.IsAlive()) return null;
            if (objectOf(pointed).RecallComponent<IReferencePointer<T>>() is not { } next || next == current || step == LongestChain) return pointed;
            current = next;
        }
    }

    /// <summary>The owner named by the last owner pointer of the chain.</summary>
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

/// <summary>Names another transform that stands for this object.</summary>
public class TransformPointer : Component, IReferencePointer<Transform>, IComponentInterface
{
    [Authored] Transform? _pointedTransform;

    public Transform? PointedTransform => _pointedTransform;
    public Transform? Pointed => _pointedTransform;
    public Transform? GetFinal() => HPointerUtil.GetFinalPointed(this);
}

/// <summary>Names the transform to look at when this one is tracked.</summary>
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
