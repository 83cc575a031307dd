namespace Norvane;

/// <summary>A collider that has touched a detector's trigger, with its owner.</summary>
public record struct TriggerEventArgs(
    BaseTriggerDetector Detector, IColliderOwnerPointer? ColliderOwnerPointer, Collider3D OtherCollider,
    bool HasCollidedMain, IActor? CollidedMain, ITagContainer? OwnerTagContainer, SceneObject? CollidedSceneObject);

public record struct TriggerEventArgs2D(
    BaseTriggerDetector2D Detector, IColliderOwnerPointer? ColliderOwnerPointer, Collider OtherCollider,
    bool HasCollidedMain, IActor? CollidedMain, ITagContainer? OwnerTagContainer, SceneObject? CollidedSceneObject);

/// <summary>Base class for forwarding the trigger events of its object to other objects, with or without the collider's owner.</summary>
public abstract class TriggerReporter<TCollider, TArgs> : Component where TCollider : Component
{
    [Authored] bool _useArgEvent;
    [Authored] bool _useDefault = true;

    public event Action<TCollider>? onTriggerEnter;
    public event Action<TCollider>? onTriggerExit;
    public event Action<TArgs>? onArgTriggerEnter;
    public event Action<TArgs>? onArgTriggerExit;

    public HashSet<TCollider> IgnoredColliders { get; set; } = [];
    /// <summary>The detector's own.</summary>
    public TCollider? Collider { get; private set; }

    protected override void WhenStarted() => Collider = GetComponent<TCollider>();

    protected abstract TArgs Describe(TCollider other);

    protected void ReportEnter(TCollider other) => Report(other, onTriggerEnter, onArgTriggerEnter);
    protected void ReportExit(TCollider other) => Report(other, onTriggerExit, onArgTriggerExit);

    void Report(TCollider other, Action<TCollider>? plain, Action<TArgs>? withOwner)
    {
        if (IgnoredColliders.Contains(other)) return;
        if (_useDefault) plain?.Invoke(other);
        if (_useArgEvent) withOwner?.Invoke(Describe(other));
    }

    /// <summary>Returns the last owner in the chain of pointers, and the tags that filters check.</summary>
    protected static (IColliderOwnerPointer? Pointer, IActor? Owner, ITagContainer? Tags, SceneObject? OwnerObject) OwnerOf(TCollider other)
    {
        if (other.sceneObject.RecallComponent<IColliderOwnerPointer>() is not { } pointer) return default;
        var (owner, ownerObject) = (pointer.GetFinalOwner(), pointer.GetFinalSceneObjectOwner());
        return (pointer, owner, owner ?? ownerObject?.RecallComponent<ITagContainer>(), ownerObject);
    }
}

public abstract class BaseTriggerDetector : TriggerReporter<Collider3D, TriggerEventArgs>
{
    protected override TriggerEventArgs Describe(Collider3D other)
    {
        var (pointer, owner, tags, ownerObject) = OwnerOf(other);
        return new(this, pointer, other, owner is not null, owner, tags, ownerObject);
    }
}

public abstract class BaseTriggerDetector2D : TriggerReporter<Collider, TriggerEventArgs2D>
{
    protected override TriggerEventArgs2D Describe(Collider other)
    {
        var (pointer, owner, tags, ownerObject) = OwnerOf(other);
        return new(this, pointer, other, owner is not null, owner, tags, ownerObject);
    }
}

public class TriggerDetector : BaseTriggerDetector, ITriggerListener3D
{
    void ITriggerListener3D.WhenTriggerEntered(Collider3D other) => ReportEnter(other);
    void ITriggerListener3D.WhenTriggerExited(Collider3D other) => ReportExit(other);
}

public class TriggerDetector2D : BaseTriggerDetector2D, ITriggerListener
{
    void ITriggerListener.WhenTriggerEntered(Collider other) => ReportEnter(other);
    void ITriggerListener.WhenTriggerExited(Collider other) => ReportExit(other);
}

/// <summary>Detects the triggers that it has entered, if they have a <see cref="TriggerDetectorInverseNotifier"/>.</summary>
[Toolkit]
public class TriggerDetectorInverse : BaseTriggerDetector
{
    public void NotifyEnter(Collider3D other) => ReportEnter(other);
    public void NotifyExit(Collider3D other) => ReportExit(other);

    // A trigger with an owner pointer counts as owned, even if the pointer is empty at the moment.
    protected override TriggerEventArgs Describe(Collider3D other)
    {
        var pointer = other.sceneObject.RecallComponent<IColliderOwnerPointer>();
        return new(this, pointer, other, pointer is not null, pointer?.GetFinalOwner(), null, null);
    }
}

/// <summary>Placed on a trigger, it notifies detectors that enter, if they have one of the allowed engine tags.</summary>
[Toolkit]
public class TriggerDetectorInverseNotifier : Component
{
    [Authored] List<string> _allowedTagList = [];
    TriggerDetector? _triggerDetector;
    Collider3D? _collider;

    protected override void WhenStarted()
    {
        _collider = GetComponent<Collider3D>();
        _triggerDetector = GetComponent<TriggerDetector>();
        if (_triggerDetector is null || _collider is null)
        {
            Log.Error($"{name} has no trigger detector with a collider that it could pass on.", this);
            return;
        }
        _triggerDetector.onTriggerEnter += OnEnter;
        _triggerDetector.onTriggerExit += OnExit;
    }

    protected override void WhenDestroyed()
    {
        if (_triggerDetector is null) return;
        _triggerDetector.onTriggerEnter -= OnEnter;
        _triggerDetector.onTriggerExit -= OnExit;
    }

    void OnEnter(Collider3D other) => Find(other)?.NotifyEnter(_collider!);
    void OnExit(Collider3D other) => Find(other)?.NotifyExit(_collider!);

    TriggerDetectorInverse? Find(Collider3D other) =>
        _allowedTagList.Contains(other.sceneObject.Tag) ? other.sceneObject.RecallComponent<TriggerDetectorInverse>() : null;
}

/// <summary>A detector that never detects anything, because particles have no triggers.</summary>
[Toolkit]
public class ParticleTriggerDetector : BaseTriggerDetector;
