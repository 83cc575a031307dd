namespace Blastrix;

/// <summary>Spawns a missile each time the launch event reaches its actor, and then raises the launched event.</summary>
public class LauncherBaseState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<LauncherDataset> _launcherDataset = new();
    [Authored] EventField<LauncherSpawnArgs> _launchEvent = new();
    [Authored] EventField<LauncherSpawnArgs, IEnumerable<IActor>> _launchedEvent = new();

    public LauncherDataset Launcher => _launcherDataset.Required;
    public Transform DirectionTransform => Launcher.DirectionTransform!;

    /// <summary>While true, launches are refused without using ammunition.</summary>
    protected virtual bool IsBusy => false;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_launchEvent, LaunchWithAction);
    }

    protected virtual void LaunchWithAction(EventArgs eventArgs, LauncherSpawnArgs args) => Launch(args);

    protected virtual void Launch(LauncherSpawnArgs args)
    {
        if (IsBusy) return;
        if (args.Position is null)
        {
            Launcher.IncrementUsedSpawnPosition();
            args.Position = Launcher.SpawnPositions[Launcher.LastUsedSpawnPositionIndex].Position;
        }
        args.Rotation ??= GunShots.Facing(DirectionTransform.Up);
        args.User ??= Actor;
        if (args.UseAmmo)
        {
            if (Launcher.AmmoCount < 1) return;
            Launcher.AmmoCount--;
        }
        SpawnAt(args, []);
    }

    /// <param name="args">Its position, rotation and user are already set.</param>
    protected virtual void SpawnAt(LauncherSpawnArgs args, List<IActor> instances)
    {
        var missile = TakeMissile(args.Position!.Value, args.Rotation!.Value, args.User);
        args.OnSpawned?.Invoke(missile);
        missile.BeginIfNot();
        instances.Add(missile);
        RaiseLaunched(args, instances);
    }

    /// <summary>Returns a pooled missile that is placed, initialized and active, but has not begun yet.</summary>
    protected IActor TakeMissile(Vector3 position, Quaternion rotation, IActor? user)
    {
        var missile = GOPool!.Retrieve(Launcher.MissileBlueprint!, position, rotation)!.GetComponent<IActor>()!;
        missile.MovementTransform.SetPositionAndRotation(position, rotation);
        missile.InitializeIfNot();
        missile.UserActor = user;
        missile.sceneObject.SetActive(true);
        return missile;
    }

    protected void RaiseLaunched(LauncherSpawnArgs args, List<IActor> instances) => _launchedEvent.Raise(Actor, args, instances);
}

/// <summary>A launcher's missile, spawn points and ammunition.</summary>
public class LauncherDataset : DataSet
{
    /// <summary>Used in turn. Defaults to the actor's own position.</summary>
    public Transform[] SpawnPositions = [];
    /// <summary>Null until the defence unit's item sets it.</summary>
    public SceneObject? MissileBlueprint;
    /// <summary>Its up axis is the firing direction. Defaults to the actor's.</summary>
    public Transform? DirectionTransform;
    [Authored] int _ammoCount;

    /// <summary>Raised with the launcher, the old count and the new one.</summary>
    public event Action<IActor, int, int>? onAmmoCountChanged;

    public int AmmoCount { get => _ammoCount; set => Change(ref _ammoCount, value, onAmmoCountChanged); }
    public int LastUsedSpawnPositionIndex { get; set; }

    public void IncrementUsedSpawnPosition() => LastUsedSpawnPositionIndex = (LastUsedSpawnPositionIndex + 1) % SpawnPositions.Length;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        var moved = ((IActor)context!).MovementTransform;
        DirectionTransform ??= moved;
        if (SpawnPositions.Length == 0) SpawnPositions = [moved];
    }
}

public class LauncherManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<LauncherDataset> _launcherDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _launcherDataset.InstallField(actor);
}
