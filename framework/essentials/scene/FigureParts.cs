namespace Norvane;

/// <summary>Reports how an animator's clips would move its object.</summary>
public class AnimatorMotion : Component, IAnimatorMover
{
    [Authored] Animator? _animator;

    public event Action? onAnimatorRebind;
    public event Action<AnimatorMotion>? onAnimatorMove;

    /// <summary>Defaults to the one on the same object.</summary>
    public Animator Animator => _animator.IsAlive() ? _animator : _animator = GetComponent<Animator>()!;
    public Vector3 Velocity { get; private set; }
    public Vector3 AngularVelocity { get; private set; }

    void IAnimatorMover.WhenAnimatorMoved()
    {
        (Velocity, AngularVelocity) = (Animator.Velocity, Animator.AngularVelocity);
        onAnimatorMove?.Invoke(this);
    }

    public void Rebind()
    {
        Animator.Rebind();
        onAnimatorRebind?.Invoke();
    }
}

/// <summary>A rigid part that is attached to a bone of its user's figure, such as the hand.</summary>
public class BoneSlottedNonSkinnedMesh : Component
{
    [Authored] Actor _selfMain;
    /// <summary>The name of the bone.</summary>
    [Authored] TransformKey _transformKey;
    [Authored] List<Renderer> _renderers = [];

    public List<Renderer> Renderers => _renderers;

    public void FindRenderersInChildren()
    {
        _renderers.Clear();
        sceneObject.GetComponentsInChildren(_renderers);
    }

    public void BindToTransformInMainHierarchy()
    {
        var carrier = _selfMain.sceneObject.GetComponentInParentExcludeSelf<IActor>();
        var bone = carrier is null ? null : _transformKey.FindInMainHierarchy(carrier);
        if (bone is null) Log.Error("Could not for transform with key = " + _transformKey.ID, this);
        transform.SetParent(bone);
        transform.ResetLocalValues();
    }
}

/// <summary>A skinned part of one figure that follows the bones of the figure it is attached to.</summary>
public class BoundSkinnedMesh : Component
{
    /// <summary>The figure for which the part was made.</summary>
    [Authored] SceneObject _skinnedMeshFBX;
    [Authored] SkinnedMeshRenderer? _skinnedMesh;

    public event Action? onBind;

    public SkinnedMeshRenderer? SkinnedMeshRenderer => _skinnedMesh;

    public void FindMeshes() => _skinnedMesh = GetComponentInChildren<SkinnedMeshRenderer>(includeInactive: true);

    public void BindToAnimatorInHierarchy()
    {
        var part = _skinnedMesh!;
        part.TakeBonesOf(_skinnedMeshFBX, GetComponentInParent<Animator>()!.transform);
        onBind?.Invoke();
        part.transform.Parent?.sceneObject.SetActive(true);
    }
}

/// <summary>Creates a skinned part of one figure on another figure.</summary>
[Toolkit]
public class SkinnedMeshBinder : Component
{
    /// <summary>The figure for which the part was made.</summary>
    [Authored] SceneObject _boundMesh;
    [Authored] SceneObject _skinnedMeshObject;
    /// <summary>The root bone that it gets.</summary>
    [Authored] Transform _hipsTransform;
    [Authored] SceneObject _rigSceneObject;

    public void BindFromBlueprint()
    {
        var clone = Objects.Clone(_skinnedMeshObject, _rigSceneObject.transform);
        clone.GetComponent<SkinnedMeshRenderer>()!.TakeBonesOf(_boundMesh, _hipsTransform);
        clone.SetActive(true);
    }
}
