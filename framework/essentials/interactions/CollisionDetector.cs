namespace Norvane;

/// <summary>A 3D collision between a detector and a marked object, with that object's owner.</summary>
public record struct CollisionEventArgs(CollisionDetector Detector, CollisionDetectable Detectable, Contact3D Collision,
    IActor? CollidedMain);

public abstract class BaseCollisionDetector : Component
{
    public abstract event Action<CollisionEventArgs>? onCollisionEnter;
    public abstract event Action<CollisionEventArgs>? onCollisionExit;
    public abstract Collider3D? Collider { get; }
}

/// <summary>Reports 3D collisions, and separately those with marked objects of other owners.</summary>
[Toolkit]
public class CollisionDetector : BaseCollisionDetector, IContactListener3D
{
    [Authored] Actor? _ownerBehaviour;
    bool _foundCollider;
    Collider3D? _collider;

    public override event Action<CollisionEventArgs>? onCollisionEnter;
    public override event Action<CollisionEventArgs>? onCollisionExit;
    public event Action<Contact3D>? onAnyCollisionEnter;
    public event Action<Contact3D>? onAnyCollisionExit;

    public Actor? OwnerBehaviour { get => _ownerBehaviour; set => _ownerBehaviour = value; }

    /// <summary>Cached.</summary>
    public override Collider3D? Collider
    {
        get
        {
            if (!_foundCollider) _collider = GetComponent<Collider3D>();
            _foundCollider = true;
            return _collider;
        }
    }

    void IContactListener3D.WhenContactBegan(Contact3D contact) => Report(contact, onAnyCollisionEnter, onCollisionEnter);
    void IContactListener3D.WhenContactEnded(Contact3D contact) => Report(contact, onAnyCollisionExit, onCollisionExit);

    void Report(Contact3D contact, Action<Contact3D>? toAll, Action<CollisionEventArgs>? ofMarked)
    {
        toAll?.Invoke(contact);
        if (contact.Other.sceneObject.RecallComponent<CollisionDetectable>() is not { } detectable) return;
        var owner = detectable.Owner;
        if (_ownerBehaviour.IsAlive() && ReferenceEquals(_ownerBehaviour, owner)) return;
        ofMarked?.Invoke(new(this, detectable, contact, owner));
    }
}

/// <summary>Marks an object for collision detectors. Its owner is defined by the owner pointer on the same object.</summary>
[Toolkit]
public class CollisionDetectable : Component, IColliderOwnerPointer
{
    [Authored] ColliderOwnerPointer? _colliderOwnerPointer;
    bool _checkOccured;

    public IActor? Owner => Pointer?.Owner;
    public SceneObject? OwnerSceneObject => Pointer?.OwnerSceneObject;
    public bool OwnerIsMainBehaviour => Pointer is { OwnerIsMainBehaviour: true };
    public IActor? GetFinalOwner() => Pointer?.GetFinalOwner();
    public SceneObject? GetFinalSceneObjectOwner() => Pointer?.GetFinalSceneObjectOwner();
    public void SetInitialOwner(Actor owner) => Pointer?.SetInitialOwner(owner);
    public void SetOwner(IActor main) => Pointer?.SetOwner(main);
    public void SetOwner(SceneObject ownerSceneObject) => Pointer?.SetOwner(ownerSceneObject);

    ColliderOwnerPointer? Pointer
    {
        get
        {
            if (!_checkOccured && !_colliderOwnerPointer.IsAlive()) _colliderOwnerPointer = GetComponent<ColliderOwnerPointer>();
            _checkOccured = true;
            return _colliderOwnerPointer;
        }
    }
}

/// <summary>Raises an event for each 3D collision, without a filter.</summary>
[Toolkit]
public class CollisionEventSender : Component, IContactListener3D
{
    public event Action<Contact3D>? onCollisionEnter;
    public event Action<Contact3D>? onCollisionExit;

    void IContactListener3D.WhenContactBegan(Contact3D contact) => onCollisionEnter?.Invoke(contact);
    void IContactListener3D.WhenContactEnded(Contact3D contact) => onCollisionExit?.Invoke(contact);
}
