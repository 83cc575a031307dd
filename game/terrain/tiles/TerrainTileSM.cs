namespace Blastrix;

/// <summary>A ride through the map. Tiles on the way neither record nor apply cuts until it is over.</summary>
public class TerrainTileTravelArgs
{
    public Vector3 TravelStartPosition;
    public Vector3 TravelEndPosition;
    public bool TravelEnded;
}

/// <summary>
/// Keeps only the tiles near the player active. A tile is activated when the player or the camera's target comes near, and deactivated when
/// both are further away than that.
/// </summary>
public class TerrainTileSM : BranchMonoStateComponent
{
    const int FramesBetweenChecks = 5, MaxFramesBeforeFirst = 4;
    /// <summary>The height of the view for which the inner zones are sized.</summary>
    const float UsualView = 8;

    [Authored] StateField _terrainTileActive = new();
    [Authored] StateField _terrainTileKeepDSpriteCacheOnly = new();
    [Authored] StateField _terrainTileNotActive = new();
    [Authored] DSGetter<BasePhysicsDataSet> _playerPhysics = new();
    [Authored, Resolved] DSGetter<DS_TerrainTile> _terrainTileDataset = new();
    [Authored] DSGetter<DS_CommandTile> _commandTile = new();
    [Authored] DSGetter<DS_BlastrixGameState> _gameState = DSGetter<DS_BlastrixGameState>.SingleGlobal();
    [Authored] DSVarGetter<Transform?> _cameraFollowTarget = new();
    [Authored] EventField<TerrainTileTravelArgs> _terrainTravel = new();
    [Authored] DSGetter<ListDataSet<Transform>> _playerBase = DSGetter<ListDataSet<Transform>>.SingleGlobal();
    [Authored] float _reCalculateCooldown = 5;
    [Authored] bool _startsActive;

    DS_TerrainTile _tile = null!;
    Rect _outerBoundsRect, _innerBoundsRect, _selfBoundsRect;

    public bool IsActive => _tile.IsActive;
    public bool IsActivationBlocked => _tile.ActivationBlockers.Count > 0;
    public TerrainTileState CurrentStateValue { get => _tile.CurrentState; set => _tile.CurrentState = value; }

    protected override IActorState InitialState
    {
        get
        {
            CurrentStateValue = _startsActive ? TerrainTileState.Active : TerrainTileState.NotActive;
            return StateOf(CurrentStateValue);
        }
    }

    protected override void OnGetData() => _tile = _terrainTileDataset.Required;

    protected override void OnInitialize(ISOPool? pool)
    {
        _terrainTileActive.InitializeIfNeedsInitialize(pool);
        _terrainTileKeepDSpriteCacheOnly.InitializeIfNeedsInitialize(pool);
        _terrainTileNotActive.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _tile.onCurrentStateChanged += OnCurrentStateChanged;
        UntilExit(() => _tile.onCurrentStateChanged -= OnCurrentStateChanged);
        _innerBoundsRect = RectOf(_tile.InnerCollider);
        _outerBoundsRect = RectOf(_tile.OuterCollider);
        _selfBoundsRect = RectOf(_tile.BoundsCollider);
        RegisterToEventField(_terrainTravel, OnTravel);
        StartRoutine(Check());
        UntilExit(StopAllRoutines);

        static Rect RectOf(Collider zone) => new(zone.Bounds.Min.XY(), zone.Bounds.Size.XY());
    }

    protected override void OnExit()
    {
        base.OnExit();
        // If the ride's end was missed, the tile must still record cuts again.
        _commandTile.GetDataSet(Actor)!.CommandsBlocked = false;
    }

    // Each tile starts in a random frame, to spread the checks.
    IEnumerator Check()
    {
        for (var frames = Chance.Range(1, MaxFramesBeforeFirst + 1); frames > 0; frames--) yield return null;
        while (true)
        {
            UpdateIt();
            for (var frames = FramesBetweenChecks; frames > 0; frames--) yield return null;
        }
    }

    void UpdateIt()
    {
        if (_playerPhysics.GetAddressMain(Actor) is null || !_playerPhysics.TryGetDataSet(Actor, out var physics)
            || physics.Rigidbody.OrNull() is not { } body) return;

        var player = body.transform.Position.XY();
        // If the player needs the tile, activate it at once, or the unit falls through missing ground.
        var isNeededNow = !IsActive && IsInReach(player);
        if (IsCoolingDown && !isNeededNow) return;

        var target = _cameraFollowTarget.Get(Actor)?.Value.OrNull();
        if (target == body.transform) target = null;
        if (IsActive)
        {
            if (IsActivationBlocked || !IsSomebodyIn(_outerBoundsRect)) CurrentStateValue = StateAsleep;
        }
        else if (!IsActivationBlocked && (isNeededNow || IsSomebodyIn(_innerBoundsRect))) CurrentStateValue = TerrainTileState.Active;
        _tile.IsPlayerInBounds = _selfBoundsRect.Contains(player);

        bool IsSomebodyIn(Rect zone) => zone.Contains(player) || target is not null && zone.Contains(target.Position.XY());
    }

    // The largest bombs widen the view before they explode, and their holes can be as large.
    bool IsInReach(Vector2 player)
    {
        if (_innerBoundsRect.Contains(player)) return true;
        if (Camera.Main is not { } camera) return false;
        var center = camera.transform.Position;
        var extra = camera.ViewportToWorldPoint(new(0.5f, 1, -center.Z)).Y - center.Y - UsualView / 2;
        // Not beyond the outer zone, where the tile would be deactivated again.
        var reach = Math.Clamp(extra, 0, (_outerBoundsRect.Height - _innerBoundsRect.Height) / 2) * Vector2.UnitY;
        return _innerBoundsRect.Contains(player + reach) || _innerBoundsRect.Contains(player - reach);
    }

    bool IsCoolingDown =>
        Clock.Now - _tile.LastActivationCalculatedTime < _reCalculateCooldown && !_gameState.GetDataSet(Actor)!.PlayerInBase;

    // Below the base the player will soon pass again.
    TerrainTileState StateAsleep
    {
        get
        {
            var baseHeight = _playerBase.TryGetDataSet(Actor, out var places) && places.Count > 0 ? places[0].Position.Y : 0;
            return _selfBoundsRect.Center.Y < baseHeight ? TerrainTileState.KeepDSpriteCacheOnly : TerrainTileState.NotActive;
        }
    }

    void OnCurrentStateChanged(IActor actor, TerrainTileState old, TerrainTileState state)
    {
        _tile.LastActivationCalculatedTime = Clock.Now;
        SwitchStateIfNotEntered(StateOf(state));
    }

    IActorState StateOf(TerrainTileState state) => state switch
    {
        TerrainTileState.Active => _terrainTileActive.State,
        TerrainTileState.KeepDSpriteCacheOnly => _terrainTileKeepDSpriteCacheOnly.State,
        _ => _terrainTileNotActive.State,
    };

    void OnTravel(EventArgs args, TerrainTileTravelArgs travel)
    {
        if (!_tile.InnerCollider.Contains(travel.TravelEndPosition.XY() - Vector2.UnitY)) StartRoutine(BlockUntilEnd(travel));
    }

    IEnumerator BlockUntilEnd(TerrainTileTravelArgs travel)
    {
        var store = _commandTile.GetDataSet(Actor)!;
        store.CommandsBlocked = true;
        while (!travel.TravelEnded) yield return null;
        store.CommandsBlocked = false;
    }
}

/// <summary>Deactivates a tile.</summary>
public class DeactivateTerrainTile : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_TerrainTile> _terrainTile = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var tile = _terrainTile.Required;
        foreach (var cell in tile.TerrainCells) cell.StopIfNot();
        foreach (var shown in tile.ActivationTransforms) shown.sceneObject.SetActive(false);
        if (tile.TileLimitParent is null) return;
        foreach (var wall in tile.TileLimitParent.Children) wall.sceneObject.SetActive(false);
    }
}
