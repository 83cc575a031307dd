namespace Blastrix;

/// <summary>Base class for states that react to blasts on their actor.</summary>
public abstract class ExplosionListenState : MonoStateComponent
{
    [Authored] EventField<ExplosionSignalArgs> _explosionEventSignal = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_explosionEventSignal, OnExplosion);
    }

    protected abstract void OnExplosion(EventArgs eventArgs, ExplosionSignalArgs explosion);
}

/// <summary>Converts a blast to a cut, unless the cell's kind is immune to the bomb.</summary>
public class State_DestructibleExplosionEventHandler : ExplosionListenState
{
    [Authored, Resolved] DSGetter<DS_Destructible> _destructible = new();

    DS_Destructible _cell = null!;
    DS_TerrainCellItem _kind = null!;
    ICutCommandHandler _handler = null!;

    protected override void OnGetData()
    {
        _cell = _destructible.Required;
        _kind = _cell.ItemKeyProvider.GetDataSet<DS_TerrainCellItem>();
        _handler = Actor.GetDataSet<ICutCommandHandler>();
    }

    protected override void OnExplosion(EventArgs eventArgs, ExplosionSignalArgs explosion)
    {
        if (_cell.BlockDestruction) return;
        if (_kind.Refuses(explosion.DamageBlueprint))
        {
            _cell.onExplosionDenied?.Invoke(explosion);
            return;
        }
        _cell.onBeforeExplosionApplied?.Invoke(explosion);
        _handler.HandleCutCommand(
            new(explosion.Position.XY(), explosion.Size, explosion.ExplosionShape, explosion.Color, explosion.Rotation), true);
    }
}

/// <summary>Base class for the small states of a cell.</summary>
public abstract class DestructibleState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Destructible> _destructible = new();

    protected DS_Destructible Cell { get; private set; } = null!;

    protected override void OnGetData() => Cell = _destructible.Required;
}

/// <summary>Tells the player which bomb is required when the ground has resisted another one.</summary>
public class State_RequestBombOnDestructionDenied : DestructibleState
{
    [Authored] EventField<ItemKeyProvider> _bombRequiredPanel = new();
    [Authored] EventField<ItemKeyProvider> _bombRequiredSprite = new();
    [Authored] ItemKeyProvider _requiredBomb;
    /// <summary>Blasts with this damage shape the map and are ignored.</summary>
    [Authored] SceneObject? _shapeGenerationDamage;
    [Authored] float _cooldown = 30;

    float _lastDeniedTime;

    protected override void OnEnter()
    {
        base.OnEnter();
        Cell.onExplosionDenied += OnExplosionDenied;
        UntilExit(() => Cell.onExplosionDenied -= OnExplosionDenied);
    }

    void OnExplosionDenied(ExplosionSignalArgs explosion)
    {
        if (_shapeGenerationDamage is not null && explosion.DamageBlueprint == _shapeGenerationDamage
            || Clock.Now - _lastDeniedTime < _cooldown) return;
        _lastDeniedTime = Clock.Now;
        _bombRequiredPanel.Raise(Actor, _requiredBomb);
        _bombRequiredSprite.Raise(Actor, _requiredBomb);
    }
}

/// <summary>Runs one state while the cell's pixels exist and another while they do not.</summary>
public class SM_DestructibleSprite : BranchMonoStateComponent
{
    [Authored] StateField _falseState = new();
    [Authored] StateField _trueState = new();
    [Authored, Resolved] DSGetter<DS_Destructible> _destructible = new();

    DS_Destructible _cell = null!;

    public bool IsActive => _cell.IsActive;
    protected override IActorState InitialState => StateFor(IsActive);

    protected override void OnInitialize(ISOPool? pool)
    {
        _falseState.InitializeIfNeedsInitialize(pool);
        _trueState.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnGetData() => _cell = _destructible.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        _cell.onIsActiveChanged += OnIsActiveChanged;
        UntilExit(() => _cell.onIsActiveChanged -= OnIsActiveChanged);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // A stopped cell must not keep its pixels.
        _cell.IsActive = false;
    }

    void OnIsActiveChanged(IActor actor, bool isActive) => SwitchStateIfNotEntered(StateFor(isActive));
    IActorState StateFor(bool isActive) => (isActive ? _trueState : _falseState).State;
}

/// <summary>Also reacts when the cell is kept in memory only.</summary>
public abstract class CacheOnlyAwareState : DestructibleState
{
    protected override void OnEnter()
    {
        base.OnEnter();
        Cell.onKeepDSpriteCacheOnlyChanged += Follow;
        UntilExit(() => Cell.onKeepDSpriteCacheOnlyChanged -= Follow);
    }

    protected abstract void OnCacheOnlyChanged(bool isCacheOnly);

    void Follow(IActor actor, bool isCacheOnly) => OnCacheOnlyChanged(isCacheOnly);
}

public class State_ActivateDSpriteRenderer : CacheOnlyAwareState
{
    [Authored] bool _activate = true;

    protected override void OnEnter()
    {
        base.OnEnter();
        OnCacheOnlyChanged(Cell.KeepDSpriteCacheOnly);
    }

    // Called after the cell's cut handler, which enables the renderer even if the cell is whole and its static tile is visible.
    protected override void OnCacheOnlyChanged(bool isCacheOnly) =>
        Cell.DSpriteDestructible.GetComponent<Renderer>()!.enabled = _activate && !isCacheOnly;
}

public class State_ActivateDestructibleBGAndCollider : CacheOnlyAwareState
{
    protected override void OnEnter()
    {
        base.OnEnter();
        OnCacheOnlyChanged(Cell.KeepDSpriteCacheOnly);
        if (!Cell.AlwaysActiveStaticTile) Cell.StaticTile?.SetActive(false);
    }

    protected override void OnCacheOnlyChanged(bool isCacheOnly) => Cell.CollidersParent.SetActive(!isCacheOnly);
}

public class State_DeactivateDestructibleBGAndCollider : CacheOnlyAwareState
{
    protected override void OnEnter()
    {
        base.OnEnter();
        Cell.CollidersParent.SetActive(false);
        OnCacheOnlyChanged(Cell.KeepDSpriteCacheOnly);
    }

    protected override void OnCacheOnlyChanged(bool isCacheOnly) => Cell.StaticTile?.SetActive(!isCacheOnly);
}

/// <summary>Releases the cell's pixels; the cell looks whole again.</summary>
public class State_DeactivateDSpriteDestructible : DestructibleState
{
    static readonly int _isActiveId = PropertyId.Of("_IsDSpriteActive");

    [Authored] DSGetter<DS_DayLight> _dayLight = DSGetter<DS_DayLight>.SingleGlobal();

    protected override void OnEnter()
    {
        base.OnEnter();
        var sprite = Cell.DSpriteDestructible;
        if (sprite.IsReady)
        {
            sprite.Clear();
            if (sprite.UsesPropertyBlock) (sprite.RendererHandler?.Renderer ?? sprite.GetComponent<Renderer>()!).SetProperties(null);
            else sprite.MaterialInstance?.SetFloat(_isActiveId, 0);
        }
        sprite.enabled = false;
        if (Cell.DSpriteCollider is { } collider) collider.enabled = false;
        if (Cell.Renderer is not { } renderer) return;
        var kind = Cell.ItemKeyProvider.GetDataSet<DS_TerrainCellItem>();
        renderer.SharedMaterial = kind.GetDeactiveMaterial(_dayLight.GetDataSet(Actor)!.HasDayLight(Actor));
    }
}

/// <summary>Keeps the textures of the cell's kind loaded while the cell is visible.</summary>
public class State_DestructibleTextureLoadRequest : CacheOnlyAwareState
{
    [Authored] DSGetter<DS_LoadableTextureOwner> _destructibleTexture = new(DataSetInstallType.Key, DataSetAddressType.Context);
    [Authored] DSGetter<DS_LoadableTextureOwner> _staticTexture = new(DataSetInstallType.Key, DataSetAddressType.Context);

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!Cell.KeepDSpriteCacheOnly) Request();
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (!Cell.KeepDSpriteCacheOnly) Release();
    }

    protected override void OnCacheOnlyChanged(bool isCacheOnly)
    {
        if (isCacheOnly) Release();
        else Request();
    }

    void Request()
    {
        foreach (var owner in Owners) owner.RequestTexture(null);
    }

    void Release()
    {
        foreach (var owner in Owners) owner.RequestReleaseTexture(null);
    }

    IEnumerable<DS_LoadableTextureOwner> Owners
    {
        get
        {
            var context = Cell.ItemKeyProvider.GetDefaultKeeperItemContext();
            yield return _destructibleTexture.GetDataSet(context)!;
            if (context.GetDataSet<DS_TerrainCellItem>().StaticCellMaterial is not null) yield return _staticTexture.GetDataSet(context)!;
        }
    }
}

/// <summary>Registers the points that the cell covers.</summary>
[Toolkit]
public class State_DestructibleRegisterSelfToOccupiedWorldPositions : DestructibleState
{
    readonly List<Vector2Int> _points = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        OccupiedWorldPositions.Register(OccupiedWorldPositions.AreaOf(Actor, transform), Cell.ItemKeyProvider, _points);
    }

    protected override void OnExit()
    {
        base.OnExit();
        OccupiedWorldPositions.Forget(_points);
    }
}
