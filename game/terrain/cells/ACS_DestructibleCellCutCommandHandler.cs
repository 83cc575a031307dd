namespace Blastrix;

/// <summary>Applies cuts to one cell of ground.</summary>
public interface ICutCommandHandler
{
    /// <summary>Raised for each new cut as it is stamped, but not for replayed ones.</summary>
    Action<CutCommandArgs>? onCutCommandCreated { get; set; }
    void HandleCutCommand(CutCommandArgs cutCommandArgs, bool isNewCommand);
}

/// <summary>
/// Cuts a cell's pixels. A cut on a sleeping cell wakes it first; then cuts wait until the stamp of their shape is loaded, and
/// all that have gathered by then are cut in one pass.
/// </summary>
public class ACS_DestructibleCellCutCommandHandler : ActorMonoService<ICutCommandHandler>, ICutCommandHandler
{
    /// <summary>Smaller cuts use the small stamp, in world units.</summary>
    const float SmallTextureSize = 2;

    static readonly int isActiveId = PropertyId.Of("_IsDSpriteActive");
    static readonly List<PaintRequest> paintRequests = [];
    static readonly PropertySet block = new();

    [Authored] DSGetter<DS_Destructible> _destructible = new();
    [Authored] DSGetter<DS_DayLight> _dayLight = DSGetter<DS_DayLight>.SingleGlobal();
    [Authored] DSGetter<DS_MapLoad> _mapLoad = DSGetter<DS_MapLoad>.SingleGlobal();
    [Authored] bool _rebuildFast = true;

    readonly record struct QueuedCommand(CutCommandArgs CutCommandArgs, bool IsNewCommand);

    readonly Queue<QueuedCommand> notReady = [];
    readonly Dictionary<ExplosionTextureInfo, Queue<QueuedCommand>> ready = [];
    readonly HashSet<ExplosionTextureInfo> preparing = [];

    DS_Destructible cell;
    DS_TerrainCellItem kind;
    bool isReady;

    public Action<CutCommandArgs>? onCutCommandCreated { get; set; }
    protected override bool BeginOnActorInitialize => true;
    protected override ICutCommandHandler Service => this;

    protected override void OnAfterInitialize()
    {
        base.OnAfterInitialize();
        cell = _destructible.GetDataSet(Actor)!;
        kind = cell.ItemKeyProvider.GetDataSet<DS_TerrainCellItem>();
    }

    public override void OnServiceBegin()
    {
        isReady = false;
        cell.onIsActiveChanged += OnIsActiveChanged;
        cell.onKeepDSpriteCacheOnlyChanged += OnKeepDSpriteCacheOnlyChanged;
        OnIsActiveChanged(Actor, cell.IsActive);
    }

    public override void OnServiceStop()
    {
        cell.onIsActiveChanged -= OnIsActiveChanged;
        cell.onKeepDSpriteCacheOnlyChanged -= OnKeepDSpriteCacheOnlyChanged;
        DropAll();
    }

    public void HandleCutCommand(CutCommandArgs cutCommandArgs, bool isNewCommand)
    {
        var command = new QueuedCommand(cutCommandArgs, isNewCommand);
        if (!isReady)
        {
            notReady.Enqueue(command);
            cell.IsActive = true;
        }
        else if (Sort(command) is { } texture) Prepare(texture);
    }

    void OnIsActiveChanged(IActor actor, bool isActive)
    {
        isReady = false;
        if (!isActive)
        {
            DropAll();
            return;
        }
        if (cell.Renderer is { } renderer) renderer.SharedMaterial = kind.GetActiveMaterial(_dayLight.GetDataSet(Actor)!.HasDayLight(Actor));
        cell.DSpriteDestructible.enabled = true;
        StartRoutine(Activate());
    }

    void DropAll()
    {
        StopAllRoutines();
        notReady.Clear();
        foreach (var texture in ready.Keys) texture.ReleaseTexture(this, OnExplosionTextureLoaded);
        ready.Clear();
        preparing.Clear();
    }

    IEnumerator Activate()
    {
        yield return null;
        var sprite = cell.DSpriteDestructible;
        if (!sprite.IsReady)
        {
            if (_rebuildFast && sprite is DestructibleRenderer solid) solid.RebuildFast(0);
            else sprite.Rebuild();
        }

        if (sprite.RendererHandler is not null) yield return null;
        MarkAsActive(sprite);
        if (cell.KeepDSpriteCacheOnly) sprite.DestroyAlphaTexture();
        isReady = true;

        while (notReady.TryDequeue(out var command)) Sort(command);
        if (ready.Count == 0)
        {
            if (cell.DSpriteCollider is null) yield break;
            yield return null;
            yield return null;
            cell.DSpriteCollider.enabled = !cell.KeepDSpriteCacheOnly;
            yield break;
        }
        yield return null;
        foreach (var texture in ready.Keys.ToArray()) Prepare(texture);
    }

    void MarkAsActive(DestructibleSprite sprite)
    {
        if (sprite.MaterialInstance is { } material)
        {
            material.SetFloat(isActiveId, 1);
            return;
        }
        var renderer = sprite.RendererHandler?.Renderer ?? sprite.GetComponent<Renderer>()!;
        renderer.GetProperties(block);
        block.SetFloat(isActiveId, 1);
        renderer.SetProperties(block);
        renderer.enabled = !cell.KeepDSpriteCacheOnly;
    }

    /// <summary>Queues a cut with the others of its shape. Returns null and drops the cut if the shape is unknown.</summary>
    ExplosionTextureInfo? Sort(in QueuedCommand command)
    {
        var shape = command.CutCommandArgs.CutShapeIndex;
        if (!kind.OverridenExplosionTexturesDictionary.TryGetValue(shape, out var texture))
            texture = _mapLoad.GetDataSet(Actor)!.ActiveMapItem?.GetTexture(shape);
        if (texture is null) return null;
        if (!ready.TryGetValue(texture, out var queue)) ready.Add(texture, queue = []);
        queue.Enqueue(command);
        return texture;
    }

    void Prepare(ExplosionTextureInfo texture)
    {
        if (preparing.Add(texture)) texture.PrepareTexture(this, OnExplosionTextureLoaded);
    }

    void OnExplosionTextureLoaded(ExplosionTextureInfo texture)
    {
        // Also with nothing to cut: while the shape counts as preparing, later cuts only queue up.
        preparing.Remove(texture);
        if (!ready.TryGetValue(texture, out var queue) || queue.Count == 0) return;
        paintRequests.Clear();
        while (queue.TryDequeue(out var command))
        {
            var cut = command.CutCommandArgs;
            var stamp = cut.CutSize.X < SmallTextureSize && texture.HasSmallTexture ? texture.SmallSizeAsset! : texture.MediumSizeAsset!;
            stamp.SetColorCache();
            var size = stamp.Texture2D.LoadedAsset!;
            var matrix = PaintRequest.StampMatrix(cut.Position, cut.CutSize * texture.ScaleMultiplier, cut.Rotation);
            paintRequests.Add(new(matrix, stamp.ColorCache!, new(size.Width, size.Height), cut.CutColor, stamp.ShadesFor(cut.CutSize.X)));
            if (command.IsNewCommand) onCutCommandCreated?.Invoke(cut);
        }
        cell.DSpriteDestructible.CutMinRGB(paintRequests);
        paintRequests.Clear();
        if (cell.KeepDSpriteCacheOnly) cell.DSpriteDestructible.DestroyAlphaTexture();
        if (cell.DSpriteCollider is { } collider && ready.Values.All(waiting => waiting.Count == 0)) collider.enabled = !cell.KeepDSpriteCacheOnly;
    }

    void OnKeepDSpriteCacheOnlyChanged(IActor actor, bool isCacheOnly)
    {
        if (cell.Renderer is { } renderer) renderer.enabled = !isCacheOnly;
        if (!cell.IsActive) return;
        if (isCacheOnly)
        {
            if (cell.DSpriteCollider is { } collider) collider.enabled = false;
            cell.DSpriteDestructible.DestroyAlphaTexture();
        }
        else if (cell.DSpriteCollider is not null) StartRoutine(EnableColliderIn(Chance.Range(2, 7)));
    }

    // At random, so that the cells of a tile don't build their outlines all in one frame.
    IEnumerator EnableColliderIn(int frames)
    {
        for (; frames > 0; frames--) yield return null;
        if (cell is { IsActive: true, KeepDSpriteCacheOnly: false }) cell.DSpriteCollider!.enabled = true;
    }
}
