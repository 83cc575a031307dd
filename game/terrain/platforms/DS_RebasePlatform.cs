namespace Blastrix;

/// <summary>The moving parts of a repaired platform.</summary>
public abstract class PlatformMachinery : DataSet
{
    public ParticleSystem? ChangeBlastrixParticle;
    public TimelineDirector? BlastrixChangeSound;
    public AudioSource? PipeMovementSound;
    /// <summary>The lift that holds the unit at the base.</summary>
    public SceneObject? RebasePump;
    public float RebasePumpActiveYPosition = 0.35f, RebasePumpDeactiveYPosition = 0.15f;
    /// <summary>Darkens the mine around the base.</summary>
    public SceneObject? RebaseDarkness;
    public AnimationCurve RebaseDarknessFadeInCurve = AnimationCurve.Linear(0, 0, 1, 1);
    public AnimationCurve RebaseDarknessFadeOutCurve = AnimationCurve.Linear(0, 0, 1, 1);
    public float RebaseDarknessDuration = 1, RebaseDarknessFadeOutDuration = 1;
    public PlatformModuleType DefaultModule;
    PlatformModuleType _activeModuleType;

    public event Action<IActor, PlatformModuleType, PlatformModuleType>? onActiveModuleTypeChanged;

    public PlatformModuleType ActiveModuleType
    {
        get => _activeModuleType;
        set
        {
            if (_activeModuleType == value) return;
            (var old, _activeModuleType) = (_activeModuleType, value);
            onActiveModuleTypeChanged?.Invoke(Actor!, old, value);
        }
    }

    protected abstract IEnumerable<PlatformModuleData> Modules { get; }

    public PlatformModuleData? GetPlatformModule(PlatformModuleType type) => Modules.FirstOrDefault(module => module.ModuleType == type);
}

/// <summary>A section's platform, where runs start and end. While the repaired visuals exist, it refers to their moving parts.</summary>
public class DS_RebasePlatform : PlatformMachinery
{
    public SceneObject Container;
    /// <summary>The visuals exist only while the unit is in this area.</summary>
    public ActorDetectingArea PlatformVisualsActivateArea;
    /// <summary>The landing position of the unit.</summary>
    public Transform RebaseTransform;
    public SceneObject EstablishedSceneObjectBlueprint, NotEstablishedSceneObjectBlueprint;

    public SceneObject? EstablishedSceneObject { get; set; }
    public SceneObject? NotEstablishedSceneObject { get; set; }
    public PlatformEstablishAnimation? EstablishAnimation { get; set; }
    public SignalingList<PlatformModuleData, PlatformModuleData> PlatformModules { get; } = new();

    protected override IEnumerable<PlatformModuleData> Modules => PlatformModules;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        PlatformModules.InitializeIfNot();
    }
}

public class MNF_RebasePlatform : TemplateSingleDataManifest<DS_RebasePlatform>;

public enum PlatformModuleType { Release = 0, Upgrade = 1 }

public class PlatformModuleData
{
    public PlatformModuleType ModuleType;
    [Authored] Actor _moduleActor;

    public event Action<Actor>? onModuleActorChanged;

    public Actor ModuleActor
    {
        get => _moduleActor;
        set
        {
            if (_moduleActor == value) return;
            _moduleActor = value;
            onModuleActorChanged?.Invoke(value);
        }
    }
}
