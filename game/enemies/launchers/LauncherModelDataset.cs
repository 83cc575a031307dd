namespace Blastrix;

/// <summary>The moving parts and effects of a defence unit's visible model.</summary>
public class LauncherModelDataset : DataSet
{
    public ClipTransition? ShootAnimation;
    public AnimationPlayer AnimPlayerComponent;
    /// <summary>The part that turns with the aim.</summary>
    public Transform RotatingTransform;
    public BarrelPack[] BarrelPacks = [];
    /// <summary>The muzzle flash.</summary>
    public ParticleSystem? ShootParticle;
    /// <summary>The marker at the end of the aim line.</summary>
    public SceneObject Aim;
    /// <summary>Has a length of one unit at scale 1.</summary>
    public Transform AimLines;
    public bool HasBarrelSmoke;
    public ParticleSystem? BarrelSmoke;
    /// <summary>The time after the last shot until the barrel smokes.</summary>
    public Timer BarrelSmokeDelayTimer = new();
}

public class BarrelPack
{
    /// <summary>The barrel's mouth.</summary>
    public Transform SpawnPosition;
    public AnimationPlayer? BarrelAnimPlayer;
    public ClipTransition? BarrelShootAnimation;
}

/// <summary>The model of a launcher.</summary>
public class LauncherModelInstanceDataset : DataSet
{
    IActor? _launcherModelInstance;

    /// <summary>Raised with the launcher, the old model and the new one.</summary>
    public event Action<IActor, IActor?, IActor?>? onLauncherModelInstanceChanged;

    public IActor? LauncherModelInstance
    {
        get => _launcherModelInstance;
        set => Change(ref _launcherModelInstance, value, onLauncherModelInstanceChanged);
    }

    public LauncherModelDataset? ModelDataset { get; set; }

    public BarrelPack CurrentBarrel(LauncherDataset launcher) => ModelDataset!.BarrelPacks[launcher.LastUsedSpawnPositionIndex];
}

/// <summary>Additional parts of the electric launcher's model.</summary>
public class LauncherModel5Dataset : DataSet
{
    /// <summary>Where the arcs start.</summary>
    public SceneObject Orb;
    /// <summary>The reach of the arcs.</summary>
    public Collider OverlapCollider;
    public Trigger2DFilter? Enter, Exit;
}

public class LauncherModelManifest : MBDataSetManifest
{
    [Authored] DSInstaller<BoolVar> _isPlacedInLab = new();
    [Authored] DSInstaller<LauncherModelDataset> _launcher = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _isPlacedInLab.InstallField(actor);
        _launcher.InstallField(actor);
    }
}

public class LauncherModelInstanceManifest : TemplateSingleDataManifest<LauncherModelInstanceDataset>;

public class LauncherModel5Manifest : TemplateSingleDataManifest<LauncherModel5Dataset>;
