namespace Blastrix;

/// <summary>How a thrown bomb detects the rock that it sticks to.</summary>
public class DS_StickyBomb : DataSet
{
    /// <summary>Seconds between two checks.</summary>
    public float OverlapDelay;
    /// <summary>Seconds after the throw until it can stick.</summary>
    public float ExplodeDelay = 0.1f;
    /// <summary>Seconds after which it explodes in the air.</summary>
    public float SelfExplosionTimer = 2;
    /// <summary>If true, checks with a slightly enlarged copy of its own collider instead of the shape defined here.</summary>
    public bool UseColliderValuesForOverlap;
    public float ColliderOverlapMultiplier = 1.1f;
    /// <summary>True for a circle, false for a box.</summary>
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

public class MNF_StickyBomb : TemplateSingleDataManifest<DS_StickyBomb>;
