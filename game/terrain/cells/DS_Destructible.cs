namespace Blastrix;

/// <summary>One cell of ground: its kind, its look when whole and when cut, and whether its pixels exist.</summary>
public class DS_Destructible : DataSet
{
    /// <summary>Can be left empty for a cell that a tile creates, because the tile sets it.</summary>
    [MayBeOmitted] public ItemKeyProvider ItemKeyProvider;
    public Renderer? Renderer;
    public DestructibleSprite DSpriteDestructible;
    public GroundCollider? DSpriteCollider;
    /// <summary>Visible while the cell has no cuts.</summary>
    public SceneObject? StaticTile;
    public bool AlwaysActiveStaticTile;
    /// <summary>Its collider covers the whole cell, and is solid before the pixels exist.</summary>
    public SceneObject CollidersParent;
    public Collider? OriginalCollider;

    /// <summary>Called before an accepted blast cuts the cell.</summary>
    public Action<ExplosionSignalArgs>? onBeforeExplosionApplied;
    /// <summary>Called when the cell's kind is immune to the blast.</summary>
    public Action<ExplosionSignalArgs>? onExplosionDenied;
    /// <summary>Arguments: the cell, and whether its pixels exist.</summary>
    public Action<IActor, bool>? onIsActiveChanged;
    public Action<IActor, bool>? onKeepDSpriteCacheOnlyChanged;

    bool _isActive, _keepDSpriteCacheOnly;

    public Bounds OriginalColliderBounds { get; private set; }
    /// <summary>If true, blasts have no effect here.</summary>
    public bool BlockDestruction { get; set; }

    public bool IsActive { get => _isActive; set => Change(ref _isActive, value, onIsActiveChanged); }

    /// <summary>True while the cell is far away: its pixels are kept, but neither drawn nor solid.</summary>
    public bool KeepDSpriteCacheOnly
    {
        get => _keepDSpriteCacheOnly;
        set => Change(ref _keepDSpriteCacheOnly, value, onKeepDSpriteCacheOnlyChanged);
    }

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

    /// <summary>Sets the kind if the blueprint has none. Call it before the cell is initialized.</summary>
    public void SetKindIfMissing(ItemKeyProvider kind) => _destructible.DataSet!.ItemKeyProvider ??= kind;

    protected override void OnConfigureEditorData(IActor? actor)
    {
        base.OnConfigureEditorData(actor);
        if (actor is not null) _destructible.ConfigureEditorData(actor);
    }

    public override void OnInstallManifestData(IActor? actor) => _destructible.InstallField(actor);
}
