namespace Blastrix;

/// <summary>
/// One cell of ground: what it is made of, what it looks like whole and cut, and whether its pixels are alive.
/// </summary>
public class DS_Destructible : DataSet
{
    /// <summary>A cell that a tile makes may leave this to the tile.</summary>
    [MayBeOmitted] public ItemKeyProvider ItemKeyProvider;
    public Renderer? Renderer;
    public DestructibleSprite DSpriteDestructible;
    public GroundCollider? DSpriteCollider;
    /// <summary>What is seen of a cell that nobody has cut.</summary>
    public SceneObject? StaticTile;
    public bool AlwaysActiveStaticTile;
    /// <summary>Holds the cell's full extent, solid before its pixels are.</summary>
    public SceneObject CollidersParent;
    public Collider? OriginalCollider;

    /// <summary>An accepted blast is about to cut.</summary>
    public Action<ExplosionSignalArgs>? onBeforeExplosionApplied;
    /// <summary>The cell's kind refuses the blast.</summary>
    public Action<ExplosionSignalArgs>? onExplosionDenied;
    /// <summary>The cell and whether its pixels are alive.</summary>
    public Action<IActor, bool>? onIsActiveChanged;
    public Action<IActor, bool>? onKeepDSpriteCacheOnlyChanged;

    bool _isActive, _keepDSpriteCacheOnly;

    public Bounds OriginalColliderBounds { get; private set; }
    /// <summary>While set, blasts do nothing here.</summary>
    public bool BlockDestruction { get; set; }

    public bool IsActive { get => _isActive; set => Change(ref _isActive, value, onIsActiveChanged); }

    /// <summary>The cell is far away: its cut pixels are kept, but neither drawn nor solid.</summary>
    public bool KeepDSpriteCacheOnly { get => _keepDSpriteCacheOnly; set => Change(ref _keepDSpriteCacheOnly, value, onKeepDSpriteCacheOnlyChanged); }

    protected override void OnConfigureEditorData(IActor actor)
    {
        base.OnConfigureEditorData(actor);
        OriginalCollider ??= CollidersParent.GetComponent<Collider>();
    }

    protected override void OnInitializeInstanceData(IDataSetContext context)
    {
        base.OnInitializeInstanceData(context);
        if (OriginalCollider is null) return;
        var bounds = OriginalCollider.Bounds;
        OriginalColliderBounds = bounds with { Extents = bounds.Extents + new Vector3(0, 0, 0.5f) };
    }
}

public class DestructibleManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_Destructible> _destructible = new();

    /// <summary>Names the kind of a cell whose blueprint leaves it open; call before the cell is initialized.</summary>
    public void SetKindIfMissing(ItemKeyProvider kind) => _destructible.DataSet!.ItemKeyProvider ??= kind;

    protected override void OnConfigureEditorData(IActor? actor)
    {
        base.OnConfigureEditorData(actor);
        if (actor is not null) _destructible.ConfigureEditorData(actor);
    }

    public override void OnInstallManifestData(IActor? actor) => _destructible.InstallField(actor);
}
