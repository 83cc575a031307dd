/*
 * Stands in for the character on a limb: it leads from a collider to the owning actor, carries
 * tags of its own and switches its colliders. Owner and tags are worked out on first use and then
 * kept. Pool returns and destruction are passed on as events, so that holders of a reference can
 * let go. A separate small component only stores a priority and a flag for objects that can be
 * hidden.
 */
namespace Norvane;

/// <summary>Sits on a limb with colliders, so that a hit on it reaches the character.</summary>
public class CharacterBodyPart : ColliderOwnerPointer, IReferencePointer<IActor>, IReferencePointer<SceneObject>, IColliderOwnerPointer,
    ITagContainer, IColliderHandler, ISceneObjectBeing
{
    [Authored] GOPoolMember? _poolMember;
    [Authored] bool _alsoUseTagDefiners;
    readonly HashSet<string> _tagSet = [];
    [Authored("tags")] List<string> _tagList = [];
    bool _createdSet, _retrievedTagDefiners;
    [Authored] List<Collider3D> _colliders = [];
    bool _isRegisteredToPoolMember;
    IActor? _currentOwner;
    bool _currentOwnerHasSet;

    public event Action<IColliderHandler>? onEnableColliders;
    public event Action<IColliderHandler>? onDisableColliders;
    /// <summary>
    /// Raised on destruction as well as from OnReturnPool, so a pooled part can raise it more than
    /// once in its life.
    /// </summary>
    public event Action<ISceneObjectBeing>? onAnyDispose;
    public event Action<ISceneObjectBeing>? onDestroy;
    event Action<ISceneObjectBeing>? onReturnPoolPrivate;

    public event Action<ISceneObjectBeing>? onReturnPool
    {
        add
        {
            // The pool member is hooked when the first listener arrives, and the flag keeps later
            // listeners from hooking it twice, which would raise each return twice.
            if (!_isRegisteredToPoolMember && _poolMember.IsAlive())
            {
                _poolMember.onReturnPool += OnReturnPool;
                _isRegisteredToPoolMember = true;
            }
            onReturnPoolPrivate += value;
        }
        remove => onReturnPoolPrivate -= value;
    }

    public GOPoolMember? PoolMember { get => _poolMember; set => _poolMember = value; }
    public virtual List<Collider3D> Colliders => _colliders;

    public virtual HashSet<string> Tags
    {
        get
        {
            // The authored list is merged once, so later changes to it have no effect. Callers get
            // the set itself, not a copy, and what they add to it stays.
            if (!_createdSet) _tagSet.UnionWith(_tagList);
            _createdSet = true;
            if (!_alsoUseTagDefiners || _retrievedTagDefiners) return _tagSet;
            foreach (var definer in GetComponents<TagDefiner>()) _tagSet.Add(definer.Tag);
            _retrievedTagDefiners = true;
            return _tagSet;
        }
    }

    IActor? IReferencePointer<IActor>.Pointed => _currentOwner.OrNull();
    IActor? IReferencePointer<IActor>.GetFinal() => GetFinalOwner();
    SceneObject? IReferencePointer<SceneObject>.Pointed => _currentOwner.OrNull()?.sceneObject;
    SceneObject? IReferencePointer<SceneObject>.GetFinal() => GetFinalOwner()?.sceneObject;

    /// <summary>Returns the character, or the actor that the character's own pointer leads to.</summary>
    public new IActor? GetFinalOwner()
    {
        // Has to run before the search, because Pointed reads only the cached field. The separate
        // flag lets a null owner count as looked up, so it is not fetched again.
        if (!_currentOwnerHasSet) (_currentOwner, _currentOwnerHasSet) = (Owner, true);
        return HPointerUtil.GetFinalPointedInterface<IActor>(this);
    }

    /// <summary>
    /// Replaces the whole list, including colliders that were assigned by hand.
    /// </summary>
    public virtual void InsertCollidersOnObject() => _colliders = [.. GetComponents<Collider3D>()];

    public virtual void EnableColliders()
    {
        foreach (var collider in _colliders) collider.enabled = true;
        onEnableColliders?.Invoke(this);
    }

    public virtual void DisableColliders()
    {
        foreach (var collider in _colliders) collider.enabled = false;
        onDisableColliders?.Invoke(this);
    }

    protected override void WhenDestroyed()
    {
        onDestroy?.Invoke(this);
        onAnyDispose?.Invoke(this);
        // Detaches from the pool member, which would otherwise keep calling into a destroyed part.
        if (_isRegisteredToPoolMember) _poolMember!.onReturnPool -= OnReturnPool;
    }

    void OnReturnPool()
    {
        onAnyDispose?.Invoke(this);
        onReturnPoolPrivate?.Invoke(this);
    }
}

/// <summary>Marks an object that can be hidden, by priority.</summary>
public class TarvosCharacterDisableObject : Component
{
    [Authored] int _priority;
    [Authored] bool _perAssignReenter;

    public int Priority => _priority;
    public bool PerAssignReenter => _perAssignReenter;
}
