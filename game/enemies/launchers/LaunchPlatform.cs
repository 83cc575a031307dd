namespace Blastrix;

/// <summary>A platform on which one launcher is mounted.</summary>
public class LaunchPlatformDataset : DataSet
{
    public Transform LauncherSpawnPosition;
    public Transform? PlatformRotating;
    IActor? _launcherInstance;

    /// <summary>Raised with the platform, the old launcher and the new one.</summary>
    public event Action<IActor, IActor?, IActor?>? onLauncherInstanceChanged;

    public IActor? LauncherInstance { get => _launcherInstance; set => Change(ref _launcherInstance, value, onLauncherInstanceChanged); }
}

public class LaunchPlatformManifest : MBDataSetManifest
{
    [Authored] DSInstaller<LaunchPlatformDataset> _launchDataset = new();
    [Authored] DSInstaller<DS_InputDataset> _inputDataset = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _launchDataset.InstallField(actor);
        _inputDataset.InstallField(actor);
    }
}

/// <summary>Gives the platform the launcher of its defence-unit item, and makes the platform solid while there is one.</summary>
public class LauncherPlatformSpawnState : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<LaunchPlatformDataset> _platformDataset = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        SetSolid(true);
    }

    protected override void OnExit()
    {
        base.OnExit();
        SetSolid(false);
        Evaluate(null);
    }

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        var platform = _platformDataset.Required;
        if (platform.LauncherInstance.IsAlive()) platform.LauncherInstance.StopIfNot();
        // The pool may return the same launcher again; set null first, so that the change is raised.
        platform.LauncherInstance = null;
        if (itemKey is not null)
            platform.LauncherInstance = GOPool!.Retrieve(itemKey.GetDataSet<DefenceUnitDataset>().LauncherSceneObject)!
                .GetComponent<IActor>();
    }

    void SetSolid(bool isSolid)
    {
        foreach (var collider in Actor.sceneObject.GetComponents<Collider>()) collider.enabled = isSolid;
    }
}

/// <summary>Mounts and begins each launcher that the platform gets.</summary>
public class LauncherPlatformLauncherInitializeState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<LaunchPlatformDataset> _platformDataset = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var platform = _platformDataset.Required;
        OnLauncherChanged(Actor, null, platform.LauncherInstance);
        platform.onLauncherInstanceChanged += OnLauncherChanged;
        UntilExit(() => platform.onLauncherInstanceChanged -= OnLauncherChanged);
    }

    void OnLauncherChanged(IActor platform, IActor? old, IActor? launcher)
    {
        if (old.IsAlive()) old.StopIfNot();
        if (launcher is null) return;
        launcher.transform.SetParent(_platformDataset.Required.LauncherSpawnPosition, keepWorldPose: false);
        launcher.transform.ResetLocalPosRot();
        launcher.InitializeIfNot();
        launcher.UserActor = Actor;
        launcher.BeginIfNot();
    }
}

/// <summary>Sets the idle joystick to the launcher's direction, so that the first touch does not jerk the launcher around.</summary>
public class IronSetJoystickInitialInputState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_UIJoystick> _joystickDataset = DSGetter<DS_UIJoystick>.SingleGlobal();
    [Authored, Resolved] DSGetter<LaunchPlatformDataset> _launcherPlatformDataset = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var joystick = _joystickDataset.Required;
        if (_launcherPlatformDataset.Required.LauncherInstance?.GetDataSet<LauncherModelInstanceDataset>().ModelDataset is { } model)
            joystick.CurrentDeActiveInput = model.RotatingTransform.Up.XY() * joystick.JoystickRadius;
        FinishIfNot();
    }
}

public static class LaunchPlatformExtensions
{
    /// <summary>Puts the unit on a platform and lets the player control its launcher until the lease ends.</summary>
    /// <param name="manned">The platform's state that reads the joystick.</param>
    /// <param name="view">The camera's target during that time.</param>
    public static void Man(this MovementLease lease, Actor unit, Actor platform, MonoStateComponent manned, Transform seat, Transform view)
    {
        lease.Begin(unit);
        lease.Freeze("LaunchPlatform");
        unit.MovementTransform.Position = seat.Position;
        lease.Follow(view);

        var blockers = unit.GetDataSet<DS_Blastrix>().ExplosionBlockers;
        blockers.Add(platform);
        lease.OnEnd(() => blockers.Remove(platform));
        manned.TryInitializeIfInitializedSubState(platform.SOPool);
        manned.CheckoutEnter(platform);
        lease.OnEnd(manned.CheckoutExit);
    }
}
