namespace Blastrix;

/// <summary>
/// Spawns the actors of a pack's objects while they are near the view. Each frame, it checks some objects, in a loop, and spawns a few.
/// That is fast enough for a falling player, who must not see any appear.
/// </summary>
public class State_SpawnTerrainSpawnedResourcePackContent : MonoStateComponent
{
    const int ChecksPerFrame = 60, ChangesPerFrame = 3, FramesBeforeFirstPass = 2;
    const float ViewMargin = 1;
    /// <summary>Slightly closer to the camera than the ground.</summary>
    const float Z = -0.01f;

    [Authored, Resolved] DSGetter<DS_TerrainSpawnedItemPack> _terrainSpawnedItemPack = new();
    [Authored] DSGetter<NumericAttributeDataSet> _health = new();
    [Authored, Resolved]
    DSGetter<DS_TerrainSpawnedResourcesGlobal> _terrainSpawnedResourceGlobal = DSGetter<DS_TerrainSpawnedResourcesGlobal>.SingleGlobal();
    /// <summary>Areas in which the ground has collapsed. Not every level has them.</summary>
    [Authored, Resolved(Optional = true)] DSGetter<ListDataSet<Rect>> _mineSpawnForbidden = DSGetter<ListDataSet<Rect>>.SingleGlobal();
    /// <summary>The middle of the view. If null, the camera is used.</summary>
    [Authored, Resolved] DSVarGetter<Transform?> _followedTransform = DSVarGetter<Transform?>.Optional();
    [Authored, Resolved] DSVarGetter<Bounds> _worldBounds = DSVarGetter<Bounds>.SingleGlobal();

    readonly List<Rect> _collapsingBounds = [];
    Rect _selfRect;
    DS_TerrainSpawnedItem _terrainSpawnedItem = null!;
    Vector2 _activationWindow;
    bool _onceBuried;
    Camera? _camera;
    int _next, _framesToWait;

    public DS_TerrainSpawnedItemPack TerrainSpawnedItemPack => _terrainSpawnedItemPack.Required;
    public TerrainSpawnedItemsSave SpawnedItemsSave
    {
        get => TerrainSpawnedItemPack.SpawnedItemsSave;
        set => TerrainSpawnedItemPack.SpawnedItemsSave = value;
    }

    public IActor?[] SpawnedActors => TerrainSpawnedItemPack.SpawnedActors;
    public DS_TerrainSpawnedResourcesGlobal TerrainSpawnedGlobal => _terrainSpawnedResourceGlobal.Required;

    ITerrainSpawnedItemPlacement Placement => TerrainSpawnedItemPack.TerrainSpawnedItemPlacement;

    protected override void OnGetData()
    {
        base.OnGetData();
        _terrainSpawnedItem = Placement.KeyPlacement.GetDataSet<DS_TerrainSpawnedItem>();
        _activationWindow = _terrainSpawnedItem.SpawnedItemActivationWindow;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _onceBuried = Placement.IsBuried;
        var world = _worldBounds.Value;
        _selfRect = new(world.Min.X, Placement.StartDepth - Placement.Range, world.Size.X, Placement.Range);
        if (_mineSpawnForbidden.Data is { } areas) areas.onListModified += UpdateCollapsingBounds;
        UpdateCollapsingBounds();
        TerrainSpawnedItemPack.OnBuryCancelRequested += OnBuryCancelRequested;
        UntilExit(() => TerrainSpawnedItemPack.OnBuryCancelRequested -= OnBuryCancelRequested);
        TerrainSpawnedItemPack.onSaveDataRegenerated += OnSaveRegenerated;
        UntilExit(() => TerrainSpawnedItemPack.onSaveDataRegenerated -= OnSaveRegenerated);
        (_next, _framesToWait) = (0, FramesBeforeFirstPass);
        RegisterUpdate(UpdateMode.Update, LookAtSome);
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_mineSpawnForbidden.Data is { } areas) areas.onListModified -= UpdateCollapsingBounds;
        StopAll();
    }

    public void UpdateCollapsingBounds()
    {
        _collapsingBounds.Clear();
        if (_mineSpawnForbidden.Data is not { } areas) return;
        foreach (var area in areas.List)
            if (area.Overlaps(_selfRect)) _collapsingBounds.Add(area);
    }

    public void OnSaveRegenerated(DS_TerrainSpawnedItemPack pack) => StopAll();

    /// <summary>
    /// The object has been detected. It may be spawned now, but stays buried until the sonar's animation has revealed it.
    /// </summary>
    public void OnBuryCancelRequested(int id)
    {
        if (SpawnedItemsSave.SetBuried(id, false))
        {
            TerrainSpawnedGlobal.RemoveBuriedMineIndex(TerrainSpawnedItemPack, id);
            if (TerrainSpawnedItemPack.IsImportantBury)
                SpawnedItemsSave.Move(id, ImportantBuryPositionSetter.FindBestPosition(TerrainSpawnedItemPack, id));
            TerrainSpawnedItemPack.OnBuryCancelled?.Invoke(id);
        }
        if (SpawnedItemsSave.Healths[id] > 0) SpawnedActors[id] ??= SpawnInstance(id, isBuried: true);
    }

    public bool IsInActivationWindow(Vector2 itemPosition, Vector2 targetPosition) =>
        MathF.Abs(itemPosition.X - targetPosition.X) < _activationWindow.X
        && MathF.Abs(itemPosition.Y - targetPosition.Y) < _activationWindow.Y;

    public bool IsInCollapsingBounds(Vector2 position)
    {
        foreach (var area in _collapsingBounds)
            if (area.Contains(position)) return true;
        return false;
    }

    void LookAtSome()
    {
        if (_framesToWait-- > 0) return;
        if (!_camera.IsAlive()) _camera = Camera.Main;
        if ((_followedTransform.Data?.Value.OrNull() ?? _camera?.transform) is not { } middle) return;
        _activationWindow.X = Math.Max(_terrainSpawnedItem.SpawnedItemActivationWindow.X, SeenReachFrom(middle.Position.X));

        var changes = 0;
        for (var checks = 0; checks < ChecksPerFrame && changes < ChangesPerFrame && IsRunning; checks++)
        {
            if (_next >= SpawnedItemsSave.Positions.Length)
            {
                _next = 0;
                return;
            }
            var before = SpawnedActors[_next];
            LookAt(_next, middle.Position.XY());
            if (SpawnedActors[_next++] != before) changes++;
        }
    }

    /// <summary>
    /// Returns the horizontal distance of visible objects. A bomb's camera in a wide window can show more than the default distance.
    /// </summary>
    float SeenReachFrom(float x)
    {
        if (_camera is null) return 0;
        var eye = _camera.transform.Position;
        var halfWidth = _camera.ViewportToWorldPoint(new(1, 0.5f, -eye.Z)).X - eye.X;
        return MathF.Abs(eye.X - x) + halfWidth + ViewMargin;
    }

    void LookAt(int id, Vector2 middle)
    {
        var isAlive = SpawnedItemsSave.Healths[id] > 0;
        var isInWindow = IsInActivationWindow(SpawnedItemsSave.Positions[id], middle);
        if (TerrainSpawnedItemPack.IsIDBuried(id))
        {
            if (!TerrainSpawnedItemPack.IsImportantBury || !isAlive || !isInWindow) Stop(id);
            else if (ValidateBuriedItem(id)) SpawnedActors[id] ??= SpawnInstance(id, isBuried: true);
        }
        else if (!isInWindow) Stop(id);
        else if (isAlive && SpawnedActors[id] is null)
        {
            if (IsInCollapsingBounds(SpawnedItemsSave.Positions[id])) SpawnedItemsSave.SetHealthAtIndex(id, 0);
            else SpawnedActors[id] = SpawnInstance(id, isBuried: false);
        }
    }

    /// <summary>Returns whether the ground around the object still exists. Otherwise the object is removed too.</summary>
    public bool ValidateBuriedItem(int id)
    {
        if (!IsInCollapsingBounds(SpawnedItemsSave.Positions[id])) return true;
        SpawnedItemsSave.SetHealthAtIndex(id, 0);
        SpawnedItemsSave.SetBuried(id, false);
        TerrainSpawnedGlobal.RemoveBuriedMineIndex(TerrainSpawnedItemPack, id);
        TerrainSpawnedItemPack.OnBuryCancelled?.Invoke(id);
        return false;
    }

    IActor? SpawnInstance(int id, bool isBuried)
    {
        if (_terrainSpawnedItem.SpawnedSceneObject is not { } blueprint) return null;
        var place = SpawnedItemsSave.Positions[id].XYZ(Z);
        var spawned = GOPool!.Retrieve(blueprint, place, Quaternion.Identity)!;
        spawned.GetComponent<MakeStaticOnEnable>()?.Teleport(place);
        spawned.SetActive(true);
        var item = spawned.GetComponent<IActor>()!;
        item.InitializeIfNot();

        var data = item.GetDataSet<DS_TerrainSpawned>();
        data.ID = id;
        data.IsBuried = isBuried;
        data.OnceBuried = _onceBuried;
        data.ItemKey = Placement.KeyPlacement;
        _health.GetDataSet(item)!.Current = SpawnedItemsSave.Healths[id];
        item.UserActor = Actor;
        if (item.TryGetDataSet<IMiniMapDiscoverableRendererContent>(out var discoverable))
        {
            discoverable.IsActive = TerrainSpawnedItemPack.MiniMapRegisterIDs.TryGetValue(id, out var contentID);
            discoverable.MiniMapContentName = contentID;
        }
        // One blueprint is used for all placements of an item, so only the pack knows whether the sonar should point at it.
        if (item.TryGetDataSet<DS_RadarDetectable>(out var detectable))
            detectable.IsImportantForRadar = TerrainSpawnedItemPack.IsImportantBury;
        item.BeginIfNot();
        return item;
    }

    void StopAll()
    {
        for (var i = 0; i < SpawnedActors.Length; i++) Stop(i);
    }

    void Stop(int id)
    {
        var item = SpawnedActors[id];
        SpawnedActors[id] = null;
        if (item is null) return;
        item.StopIfNot();
        // The pool outlives the map, and a reference in a pooled item would keep the whole map in memory.
        if (item.UserActor == Actor) item.UserActor = null;
    }
}
