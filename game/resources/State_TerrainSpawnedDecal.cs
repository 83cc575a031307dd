/*
 * Chooses and loads the materials that blend an object into its ground. OnEnter hides the old
 * decals and arranges for Set to run once the game is in its Release state. Set looks up the
 * ground, picks one index for front and back, and requests both materials, whose callbacks then
 * show the decals. OnExit gives the materials back and cancels whatever is still waiting.
 */
namespace Blastrix;

/// <summary>Draws a little of the surrounding ground over the edge of an object, in the material of that ground.</summary>
public class State_TerrainSpawnedDecal : MonoStateComponent
{
    /// <summary>In seconds. An unused material is kept for this time, because there is usually another object nearby.</summary>
    const float UnloadDelay = 30;
    /// <summary>
    /// Shared by all instances to avoid allocating a list per lookup. FindGround clears it, fills
    /// it and reads it without yielding, and that must stay so.
    /// </summary>
    static readonly List<Vector2Int> _gridPositions = [];

    [Authored, Resolved] DSGetter<DS_TerrainSpawnedDecal> _terrainSpawnedDecal = new();
    [Authored, Resolved] DSGetter<DS_DayLight> _dayLight = DSGetter<DS_DayLight>.SingleGlobal();
    /// <summary>
    /// Not null from the request until Release, so these also record whether there is something to
    /// give back.
    /// </summary>
    LoadableReferenceHandlerMaterial? _requestedMaterialFront, _requestedMaterialBack;
    /// <summary>
    /// Must be set before the materials are requested, because ShowFront and ShowBack read it when
    /// loading ends.
    /// </summary>
    int _decalIndex;
    DS_BlastrixGameState _brixGameState = null!;
    DictionaryDataSet<Vector2Int, ItemKeyProvider> _occupiedWorldPositionsDataset = null!;

    DS_TerrainSpawnedDecal Decals => _terrainSpawnedDecal.Required;

    protected override void OnGetData()
    {
        base.OnGetData();
        _brixGameState = DS_BlastrixGameState.GlobalSingle;
        _occupiedWorldPositionsDataset = GlobalDataSets.GetOrAddDataset<DictionaryDataSet<Vector2Int, ItemKeyProvider>>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        // A pooled object still has those of the ground where it was last used.
        Hide(Decals.FrontDecals);
        Hide(Decals.BackDecals);
        // In the Release state the lookup waits one frame; otherwise it runs directly from the
        // state change.
        if (_brixGameState.GameState == BlastrixGameState.Release) StartRoutine(SetNextFrame());
        else _brixGameState.onGameStateChanged += OnGameStateChanged;
        FinishIfNot();
    }

    protected override void OnExit()
    {
        Release(ref _requestedMaterialFront, ShowFront);
        Release(ref _requestedMaterialBack, ShowBack);
        _brixGameState.onGameStateChanged -= OnGameStateChanged;
        // Stops a pending SetNextFrame, which would otherwise request materials after they were
        // released above.
        StopAllRoutines();
        base.OnExit();
    }

    void OnGameStateChanged(BlastrixGameState old, BlastrixGameState now)
    {
        if (now != BlastrixGameState.Release) return;
        // Unsubscribes first, so a later return to Release during the same stay does not request
        // the materials again.
        _brixGameState.onGameStateChanged -= OnGameStateChanged;
        Set();
    }

    IEnumerator SetNextFrame()
    {
        yield return null;
        Set();
    }

    void Set()
    {
        // Without a matching ground, or if either of these arrays is empty, the decals stay hidden
        // as OnEnter left them.
        if (FindGround() is not { FrontDecalMaterials.Length: > 0, BackDecalMaterials.Length: > 0 } ground) return;

        RelicRenderer.RemoveBehind(Actor.MovementTransform.Position.XY());
        // With 4 materials and 3 decals the bound is 3, so neither front array is overrun. The
        // back arrays and the variants without daylight use the same index and must be as long; a
        // fixed DecalIndex is not limited here and must fit as well.
        _decalIndex = Decals.UseRandomDecalIndex ? Chance.Range(0, Math.Min(ground.FrontDecalMaterials.Length, Decals.FrontDecals.Length))
            : Decals.DecalIndex;
        var hasDayLight = _dayLight.Required.HasDayLight(Actor);
        _requestedMaterialFront = (hasDayLight ? ground.FrontDecalMaterials : ground.FrontDecalMaterials_NoDaylight)[_decalIndex];
        _requestedMaterialBack = (hasDayLight ? ground.BackDecalMaterials : ground.BackDecalMaterials_NoDaylight)[_decalIndex];
        _requestedMaterialFront.RequestAsset(this, ShowFront).Forget(this);
        _requestedMaterialBack.RequestAsset(this, ShowBack).Forget(this);
    }

    /// <summary>Returns the first ground at the object's corners that has a decal material.</summary>
    DS_TerrainCellDecalMaterial? FindGround()
    {
        _gridPositions.Clear();
        if (Decals.OverlapCollider is { } extent)
        {
            _gridPositions.Add(Nearest(extent.Bounds.Min));
            _gridPositions.Add(Nearest(extent.Bounds.Max));
        }
        else _gridPositions.Add(Nearest(Actor.MovementTransform.Position));

        // The order decides: the minimum corner wins over the maximum one. Positions that are not
        // occupied, or whose kind has no decal materials, are passed over.
        foreach (var position in _gridPositions)
            if (_occupiedWorldPositionsDataset.TryGetValue(position, out var kind)
                && kind.TryGetDataSet<DS_TerrainCellDecalMaterial>(out var materials))
                return materials;
        return null;
    }

    void ShowFront(Material? material) => Show(Decals.FrontDecals[_decalIndex], material);
    void ShowBack(Material? material) => Show(Decals.BackDecals[_decalIndex], material);

    static void Show(MeshRenderer decal, Material? material)
    {
        decal.SharedMaterial = material;
        decal.sceneObject.SetActive(true);
    }

    /// <summary>
    /// Clearing the material as well keeps a reused object from holding on to one that it has
    /// already released.
    /// </summary>
    static void Hide(MeshRenderer[] decals)
    {
        foreach (var decal in decals)
        {
            decal.SharedMaterial = null;
            decal.sceneObject.SetActive(false);
        }
    }

    /// <summary>
    /// Passes the same owner and callback as the request. The field is null if Set never got as far
    /// as requesting, and it is cleared here so that nothing is released twice.
    /// </summary>
    void Release(ref LoadableReferenceHandlerMaterial? material, Action<Material?> onLoaded)
    {
        material?.RequestRelease(this, onLoaded, UnloadDelay);
        material = null;
    }

    /// <summary>
    /// Cells are keyed by whole numbers, so a position of (3.6, -2.4) belongs to cell (4, -2).
    /// </summary>
    static Vector2Int Nearest(Vector3 position) => new(position.X.RoundToInt(), position.Y.RoundToInt());
}

/// <summary>Sprites that blend an object into the ground around it.</summary>
public class DS_TerrainSpawnedDecal : DataSet
{
    public MeshRenderer[] FrontDecals = [];
    public MeshRenderer[] BackDecals = [];
    /// <summary>The ground is looked up at its corners; without it, at the object's centre.</summary>
    public Collider? OverlapCollider;
    public bool UseRandomDecalIndex = true;
    /// <summary>
    /// Used only if UseRandomDecalIndex is false.
    /// </summary>
    public int DecalIndex;
}

public class MNF_TerrainSpawnedDecal : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_TerrainSpawnedDecal> _terrainSpawned = new();

    public override void OnInstallManifestData(IActor? actor) => _terrainSpawned.InstallField(actor);
}
