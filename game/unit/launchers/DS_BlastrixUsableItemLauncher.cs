namespace Blastrix;

/// <summary>A launcher: the gun from which a unit drops or shoots one kind of bomb.</summary>
public class DS_BlastrixUsableItemLauncher : DataSet
{
    public Transform GunStartPoint;
    /// <summary>The muzzle.</summary>
    public Transform GunEndPoint;
    /// <summary>A loose part that flies off when the unit dies.</summary>
    public Body? LaunchedRigidbodyOnBlastrixDied;
    public bool LookAtInputDirectionOnLaunch = true;
    /// <summary>Whether the launcher follows the player's aim.</summary>
    public bool IsControlable = true;
    public bool BlockShootingWhileInstanceActive;
    public AnimationPlayer? AnimPlayer;
    /// <summary>The movement of a shot.</summary>
    public AnimPlayerPlayData PlayData = new();
    IActor? _firedActorInstance;

    /// <summary>The bomb before and the bomb now; none once it has ended.</summary>
    public event Action<IActor?, IActor?>? onFireActorInstanceChanged;

    /// <summary>What was fired last, while it lives.</summary>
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

/// <summary>Makes an actor a launcher, with room for the numbers of its bomb.</summary>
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
