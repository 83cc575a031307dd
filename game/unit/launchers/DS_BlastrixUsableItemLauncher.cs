namespace Blastrix;

/// <summary>A launcher: the part of a unit that drops or shoots one kind of bomb.</summary>
public class DS_BlastrixUsableItemLauncher : DataSet
{
    public Transform GunStartPoint;
    /// <summary>The muzzle.</summary>
    public Transform GunEndPoint;
    /// <summary>A loose part that flies off when the unit dies.</summary>
    public Body? LaunchedRigidbodyOnBlastrixDied;
    public bool LookAtInputDirectionOnLaunch = true;
    /// <summary>If true, the launcher follows the player's aim.</summary>
    public bool IsControlable = true;
    public bool BlockShootingWhileInstanceActive;
    public AnimationPlayer? AnimPlayer;
    /// <summary>The animation of a shot.</summary>
    public AnimPlayerPlayData PlayData = new();
    IActor? _firedActorInstance;

    /// <summary>Arguments: old bomb, new bomb (null when it has ended).</summary>
    public event Action<IActor?, IActor?>? onFireActorInstanceChanged;

    /// <summary>The last fired bomb while it is active.</summary>
    public IActor? FireActorInstance
    {
        get => _firedActorInstance;
        set
        {
            var old = _firedActorInstance;
            _firedActorInstance = value;
            if (!ReferenceEquals(old, value)) onFireActorInstanceChanged?.Invoke(old, value);
        }
    }

    public Vector3 GunDirection => GunStartPoint.Position.DirectionTo(GunEndPoint.Position);

    public void PlayAnimation()
    {
        if (AnimPlayer.IsAlive()) PlayData.PlayOnAnimPlayer(AnimPlayer);
    }
}

/// <summary>Makes an actor a launcher, with the attributes of its bomb.</summary>
public class MNF_BlastrixUsableItemLauncher : MBDataSetManifest
{
    [Authored] DSInstaller<DS_BlastrixUsableItemLauncher> _gunDisplayDataset = new();
    [Authored] DSInstaller<RefVar<BombAttributes>> _bombAttributes = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _gunDisplayDataset.InstallField(actor);
        _bombAttributes.InstallField(actor);
    }
}
