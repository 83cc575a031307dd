namespace Norvane;

/// <summary>Base class for slots on a model that hold cosmetic objects.</summary>
public abstract class CustomizationSlotBase : Component
{
    public event Action<CustomizationObject>? onCustomizationBind;
    public event Action<CustomizationObject>? onCustomizationUnbind;

    public void Initialize() => OnInitialize();
    public bool AddCustomizationObject(CustomizationObject customizationObject) => TryAddCustomizationObject(customizationObject);

    /// <summary>Returns whether the slot took the object.</summary>
    public abstract bool TryAddCustomizationObject(CustomizationObject customizationObject);
    /// <summary>Empties the slot and returns its object, which is neither moved nor destroyed.</summary>
    public abstract bool TryUnbindCustomizationObject(string customizationKey, [NotNullWhen(true)] out CustomizationObject? unbindedObject);

    protected virtual void OnInitialize() { }
    protected virtual void OnBound(CustomizationObject bound) => onCustomizationBind?.Invoke(bound);
    protected virtual void OnUnbound(CustomizationObject unbound) => onCustomizationUnbind?.Invoke(unbound);
}

/// <summary>Holds one object as its child, at its own pose.</summary>
[Toolkit]
public class BasicCustomizationSlot : CustomizationSlotBase
{
    [Authored] CustomizationObject? _currentOccupyingObject;
    /// <summary>If true, a new object replaces the current one, which is destroyed; otherwise the new one is refused.</summary>
    [Authored] bool _autoReplace;

    public CustomizationObject? CurrentOccupyingObject => _currentOccupyingObject.OrNull();
    public bool AutoReplaces => _autoReplace;

    public override bool TryAddCustomizationObject(CustomizationObject customizationObject)
    {
        if (CurrentOccupyingObject is { } current)
        {
            if (current == customizationObject) return true;
            if (!_autoReplace || !TryUnbindCustomizationObject(current.CustomizationKey, out var replaced)) return false;
            Discard(replaced);
        }
        _currentOccupyingObject = customizationObject;
        customizationObject.transform.SetParent(transform);
        customizationObject.transform.TeleportWorld(transform);
        OnBound(customizationObject);
        return true;
    }

    /// <summary>There is only one object, so the key is not compared.</summary>
    public override bool TryUnbindCustomizationObject(string customizationKey, [NotNullWhen(true)] out CustomizationObject? unbindedObject)
    {
        (unbindedObject, _currentOccupyingObject) = (CurrentOccupyingObject, null);
        if (unbindedObject is not null) OnUnbound(unbindedObject);
        return unbindedObject is not null;
    }

    protected virtual void Discard(CustomizationObject replaced) => Objects.Destroy(replaced.sceneObject);
}

/// <summary>Moves the skinned parts of its object onto the model's rig, so that they follow its animation.</summary>
[Toolkit]
public class SkinnedObjectCustomizationSlot : BasicCustomizationSlot
{
    [Authored] Transform _rootBoneTransform;
    [Authored] SceneObject _rigParent;
    [Authored] AnimatorMotion? _animatorMotion;
    /// <summary>Defaults to the first one on the rig.</summary>
    [Authored] Animator? _animator;
    readonly List<SceneObject?> _skinnedMeshRendererObjects = [];
    readonly Dictionary<SkinnedMeshRenderer, Bounds> _localBoundsDictionary = [];
    bool _triedAnimatorGet;

    public override bool TryAddCustomizationObject(CustomizationObject customizationObject)
    {
        FindAnimator();
        _animator?.enabled = false;
        var isAdded = base.TryAddCustomizationObject(customizationObject);
        _animator?.enabled = true;
        _animatorMotion?.Rebind();
        return isAdded;
    }

    /// <summary>Restores the bounds that the parts had when they were added.</summary>
    public void RefreshLocalBounds()
    {
        foreach (var (part, bounds) in _localBoundsDictionary) part.LocalBounds = bounds;
    }

    protected override void OnBound(CustomizationObject bound)
    {
        var sources = bound.GetComponentsInChildren<Transform>(true).Where(part => part != bound.transform).ToArray();
        foreach (var copy in SkinnedMeshUtility.CreateSkinnedMeshFromMeshObject(bound.sceneObject, _rootBoneTransform, _rigParent))
        {
            if (copy?.GetComponent<SkinnedMeshRenderer>() is not { } part) continue;
            _localBoundsDictionary[part] = part.LocalBounds;
            _skinnedMeshRendererObjects.Add(copy);
        }
        foreach (var source in sources) Objects.Destroy(source.sceneObject);
        base.OnBound(bound);
    }

    protected override void OnUnbound(CustomizationObject unbound)
    {
        FindAnimator();
        _animatorMotion?.Rebind();
        base.OnUnbound(unbound);
    }

    protected override void Discard(CustomizationObject replaced)
    {
        base.Discard(replaced);
        _localBoundsDictionary.Clear();
        _skinnedMeshRendererObjects.DestroyAllSceneObjects();
        _skinnedMeshRendererObjects.Clear();
        Log.Info("Destroyed older", this);
    }

    void FindAnimator()
    {
        if (_animator is null && !_triedAnimatorGet) _animator = _rigParent.GetComponentInChildren<Animator>();
        _triedAnimatorGet = true;
    }
}
