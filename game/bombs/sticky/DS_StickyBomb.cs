namespace Blastrix;

/// <summary>How a thrown bomb feels for the rock that it sticks to.</summary>
public class DS_StickyBomb : DataSet
{
    /// <summary>Seconds from one touch to the next.</summary>
    public float OverlapDelay;
    /// <summary>Seconds until it can stick at all.</summary>
    public float ExplodeDelay = 0.1f;
    /// <summary>Seconds after which it explodes in mid-air.</summary>
    public float SelfExplosionTimer = 2;
    /// <summary>Whether it feels with its own collider's shape, a little larger, instead of the one written here.</summary>
    public bool UseColliderValuesForOverlap;
    public float ColliderOverlapMultiplier = 1.1f;
    /// <summary>With a circle or with a box.</summary>
    public bool OverlapSphere = true;
    public float OverlapRadius = 0.1f;
    public Vector2 OverlapBoxSize = Vector2.One;
    bool _isStuck;

    public Timer ExplosionTimer { get; private set; } = null!;
    public Timer ExplodeDelayTimer { get; private set; } = null!;

    public event Action<IActor?, bool>? onIsStuckChanged;

    public bool IsStuck { get => _isStuck; set => Change(ref _isStuck, value, onIsStuckChanged); }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        ExplosionTimer = new(SelfExplosionTimer);
        ExplodeDelayTimer = new(ExplodeDelay);
    }
}

public class MNF_StickyBomb : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_StickyBomb> _stickyBomb = new();

    public override void OnInstallManifestData(IActor? actor) => _stickyBomb.InstallField(actor);
}
