namespace Blastrix.VideoAd;

/// <summary>A chest on the set: how it opens, and whether it has.</summary>
public class DS_ItemChest : DataSet
{
    /// <summary>The closed chest.</summary>
    public SceneObject Model;
    public ParticleSystem HitParticle;
    public AudioSource OpenSound;
    /// <summary>Seconds from the hit to the opening.</summary>
    public float OpenDelay = 1;
    /// <summary>Whether it also opens when something passes <see cref="TriggerFilter"/>.</summary>
    public bool OpenOnTrigger;
    public Trigger2DFilter? TriggerFilter;
    /// <summary>Whether explosions don't open it.</summary>
    public bool TriggerOnly;
    bool _isOpened;

    /// <summary>Arguments: chest, new value.</summary>
    public event Action<IActor?, bool>? onIsOpenedChanged;

    public bool IsOpened
    {
        get => _isOpened;
        set
        {
            if (_isOpened == value) return;
            _isOpened = value;
            onIsOpenedChanged?.Invoke(Actor, value);
        }
    }
}

public class MNF_ItemChest : MBDataSetManifest
{
    [Authored] DSInstaller<DS_ItemChest> _chest = new();

    public override void OnInstallManifestData(IActor? actor) => _chest.InstallField(actor);

    /// <summary>For authored calls.</summary>
    public void Open() => _chest.DataSet!.IsOpened = true;
}
