namespace Blastrix;

/// <summary>The targets of an enemy: what it searches for, what it has found, and the closest one.</summary>
public class DS_ActorTargeting : DataSet
{
    public enum DetectionModes { SphereCast = 0, TriggerDetector = 1 }

    [Authored] bool _is2D;
    [Authored] DetectionModes _detectionMode;
    [Authored] float _detectRadius;
    /// <summary>Seconds between two searches; 0 searches on every frame.</summary>
    [Authored] float _sphereCastFrequency;
    [Authored] List<GenericKey> _targetMustNotHaveTags = [];
    [Authored] List<GenericKey> _targetMustHaveTags = [];
    [Authored] LayerMask _layerMask = Layers.Everything;
    public TriggerDetector2D? Detector2D;
    public TriggerDetector? Detector;

    IActor? _closestTarget;

    public event Action<IActor?>? OnClosestTargetChanged;

    public bool Is2D => _is2D;
    public DetectionModes DetectionMode => _detectionMode;
    public float DetectRadius => _detectRadius;
    public float SphereCastFrequency => _sphereCastFrequency;
    public List<GenericKey> TargetMustNotHaveTags => _targetMustNotHaveTags;
    public List<GenericKey> TargetMustHaveTags => _targetMustHaveTags;
    public LayerMask LayerMask => _layerMask;
    public List<IActor> DetectedList { get; } = [];

    /// <summary>A target set by other code, such as a wave. It is chased at any distance.</summary>
    public IActor? ManualFocusTarget { get => field.IsAlive() ? field : null; set; }

    public IActor? ClosestTarget
    {
        get => _closestTarget.IsAlive() ? _closestTarget : null;
        set
        {
            if (_closestTarget == value) return;
            _closestTarget = value;
            OnClosestTargetChanged?.Invoke(value);
        }
    }

    public bool HasTarget => ClosestTarget is not null || ManualFocusTarget is not null;
}

/// <summary>Installs an enemy's targeting data.</summary>
public class MF_ActorTargeting : MBDataSetManifest, IChecked
{
    [Authored, Inlined] DSInstaller<DS_ActorTargeting> _actorTargetingData = new();

    public override void OnInstallManifestData(IActor? actor) => _actorTargetingData.InstallField(actor);

    IEnumerable<string> IChecked.Faults()
    {
        if (_actorTargetingData.DataSet is { DetectionMode: DS_ActorTargeting.DetectionModes.TriggerDetector, Detector2D: null })
            yield return "Targets are detected by a trigger, but there is none. Set Detector2D to a detector with a circle collider.";
    }
}
