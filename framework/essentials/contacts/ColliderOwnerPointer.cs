namespace Norvane;

/// <summary>Points from an object with a collider to the actor that owns it.</summary>
public interface IColliderOwnerPointer : IComponentInterface
{
    void SetInitialOwner(Actor owner);
    void SetOwner(IActor main);
    void SetOwner(SceneObject ownerSceneObject);
    IActor? Owner { get; }
    SceneObject? OwnerSceneObject { get; }
    /// <summary>Returns the last owner, if owners point to other owners.</summary>
    IActor? GetFinalOwner();
    SceneObject? GetFinalSceneObjectOwner();
    /// <summary>True if the owner is an actor, not just an object.</summary>
    bool OwnerIsMainBehaviour { get; }
}

/// <summary>
/// Placed on a hit box, a body part or a tile to define its owner. By default, this is the nearest parent actor at the time of the first
/// call; afterwards only <c>SetOwner</c> changes it.
/// </summary>
public class ColliderOwnerPointer : Component, IReferencePointer<IActor>, IReferencePointer<Transform>, IColliderOwnerPointer
{
    [Authored] Actor? _initialOwner;
    [Authored] bool _tryToFindOwnerOnAwake = true;
    [Authored] bool _useSceneObject;
    [Authored] SceneObject? _initialSceneObjectOwner;

    SceneObject? _currentSceneObjectOwner;
    IActor? _currentOwner;
    Transform? _pointedTransform;
    bool _isCurrentOwnerSet, _ownerIsMain;

    IActor? IReferencePointer<IActor>.Pointed => Owner;
    IActor? IReferencePointer<IActor>.GetFinal() => GetFinalOwner();
    Transform? IReferencePointer<Transform>.Pointed => _pointedTransform.OrNull();

    Transform? IReferencePointer<Transform>.GetFinal()
    {
        EnsureInitialCurrentOwnerSet();
        return HPointerUtil.GetFinalPointed<Transform>(this);
    }

    public IActor? Owner
    {
        get
        {
            EnsureInitialCurrentOwnerSet();
            return _currentOwner.OrNull();
        }
    }

    public SceneObject? OwnerSceneObject
    {
        get
        {
            EnsureInitialCurrentOwnerSet();
            return _currentSceneObjectOwner.OrNull();
        }
    }

    public bool OwnerIsMainBehaviour
    {
        get
        {
            EnsureInitialCurrentOwnerSet();
            return _ownerIsMain;
        }
    }

    public IActor? GetFinalOwner() => HPointerUtil.GetFinalPointedInterface<IActor>(this);
    public SceneObject? GetFinalSceneObjectOwner() => ((IReferencePointer<Transform>)this).GetFinal()?.sceneObject;

    // These only have an effect before the owner is first read.

    public void SetInitialOwner(Actor owner) => _initialOwner = owner;

    public void SetInitialOwner(SceneObject owner)
    {
        _initialSceneObjectOwner = owner;
        _initialOwner = owner.GetComponent<Actor>();
    }

    public void SetOwner(IActor main) => Take(main, main.sceneObject);
    public void SetOwner(SceneObject ownerSceneObject) => Take(ownerSceneObject.GetComponent<IActor>(), ownerSceneObject);

    void EnsureInitialCurrentOwnerSet()
    {
        if (_isCurrentOwnerSet) return;
        if (_useSceneObject) _initialOwner = _initialSceneObjectOwner.OrNull()?.GetComponent<Actor>();
        if (!_initialOwner.IsAlive() && _tryToFindOwnerOnAwake) _initialOwner = GetComponentInParent<Actor>();
        Take(_initialOwner.OrNull(), _useSceneObject ? _initialSceneObjectOwner : _initialOwner.OrNull()?.sceneObject);
    }

    void Take(IActor? owner, SceneObject? ownerSceneObject)
    {
        _currentOwner = owner;
        _currentSceneObjectOwner = ownerSceneObject;
        _ownerIsMain = owner is not null;
        _pointedTransform = ownerSceneObject.OrNull()?.transform;
        _isCurrentOwnerSet = true;
    }
}
