namespace Blastrix;

public enum TerrainTileState
{
    NotActive = 0,
    Active = 1,
    /// <summary>Hidden below the base: cells keep their cut pixels, but are invisible and have no colliders.</summary>
    KeepDSpriteCacheOnly = 2,
}

public class IntegerActorDictionary : EngineSerializedDictionary<int, Actor>;

/// <summary>
/// A block of ground that is activated and deactivated as a whole. Some of its cells are part of the scene; the others are created when the
/// tile is activated. Each cell has a number, which identifies it in saves.
/// </summary>
public class DS_TerrainTile : DataSet
{
    /// <summary>Each parent of placed cells has a range of 200 numbers, after the first 200 for created cells.</summary>
    const int CellsPerGroup = 200;
    const float OuterMargin = 35, InnerMargin = 20;

    /// <summary>The tile is deactivated when there is nothing relevant inside.</summary>
    public BoxCollider OuterCollider;
    /// <summary>The tile is activated when something relevant enters.</summary>
    public BoxCollider InnerCollider;
    public BoxCollider BoundsCollider;
    public TerrainTileInstantiateSetup CellInstantiateSetup;
    /// <summary>All existing cells.</summary>
    public List<Actor> TerrainCells = [];
    public IntegerActorDictionary TerrainCellDictionary = [];
    /// <summary>Only active while the tile is active.</summary>
    public Transform[] ActivationTransforms = [];
    public Actor[] ShapeGenerators = [];
    public Actor[] ActorsToBeginAfterActivation = [];
    /// <summary>The parent of the walls at the tile's border.</summary>
    public Transform? TileLimitParent;

    /// <summary>Arguments: tile, old state, new state.</summary>
    public Action<IActor, TerrainTileState, TerrainTileState>? onCurrentStateChanged;
    public Action<IActor, bool>? onIsPlayerInBoundsChanged;
    public Action<IActor, int>? OnTerrainTileCellAdded;
    public Action<IActor, int>? OnTerrainTileCellRemoved;

    TerrainTileState _currentState;
    bool _isPlayerInBounds;

    /// <summary>While this set has entries, the tile stays inactive.</summary>
    public HashSet<object> ActivationBlockers { get; } = [];
    public float LastActivationCalculatedTime { get; set; } = -1;
    public Routine? BeginRoutine { get; set; }
    public bool IsBeginRoutineWorking { get; set; }
    public bool IsActive => _currentState == TerrainTileState.Active;

    public TerrainTileState CurrentState { get => _currentState; set => Change(ref _currentState, value, onCurrentStateChanged); }

    public bool IsPlayerInBounds { get => _isPlayerInBounds; set => Change(ref _isPlayerInBounds, value, onIsPlayerInBoundsChanged); }

    /// <summary>Numbers the placed cells, names the shapes and measures the tile, once when the content is loaded.</summary>
    protected override void OnConfigureEditorData(IActor actor)
    {
        base.OnConfigureEditorData(actor);
        var tile = actor.sceneObject;
        NumberPlacedCells(tile);
        NameShapes(tile);

        var bounds = Measure(tile);
        var offset = (bounds.Center - tile.transform.Position).XY();
        Fit(BoundsCollider, 0);
        Fit(InnerCollider, InnerMargin);
        Fit(OuterCollider, OuterMargin);

        void Fit(BoxCollider zone, float margin) => (zone.Offset, zone.Size) = (offset, new(bounds.Size.X, bounds.Size.Y + margin));
    }

    void NumberPlacedCells(SceneObject tile)
    {
        TerrainCells.Clear();
        TerrainCellDictionary.Clear();
        var groups = tile.GetComponentsInChildren<DestructibleManifest>(true)
            .Select(manifest => manifest.GetComponentInParent<Actor>()!)
            .GroupBy(cell => cell.transform.Parent!)
            .Where(group => group.Key != CellInstantiateSetup.transform);
        var start = CellsPerGroup;
        foreach (var group in groups)
        {
            var id = start;
            foreach (var cell in group)
            {
                cell.GetComponentInChildren<IGameCommandListener<CutCommandArgs>>(true)!.CommandListenerID = id;
                TerrainCellDictionary[id++] = cell;
                TerrainCells.Add(cell);
            }
            start += CellsPerGroup;
        }
    }

    void NameShapes(SceneObject tile)
    {
        ShapeGenerators = [.. tile.GetComponentsInChildren<TerrainPredefinedShapeActor>(true)];
        foreach (var (index, shape) in ShapeGenerators.Index())
        {
            shape.sceneObject.name = $"PreDefinedShape_{tile.GetComponent<TerrainSaveDataManifest>()!.TerrainID}_{index}";
            shape.GetComponent<GOIDDefiner>()!.ID = shape.sceneObject.name;
        }
    }

    Bounds Measure(SceneObject tile)
    {
        var bounds = new Bounds(tile.transform.Position, Vector3.One / 2);
        foreach (var collider in tile.GetComponentsInChildren<Collider>(true))
            if (collider.sceneObject != tile && collider.transform.Parent != TileLimitParent) Include(collider.Bounds, collider);
        foreach (var renderer in tile.GetComponentsInChildren<Renderer>(true))
            if (renderer.sceneObject != tile && renderer is not (ParticleSystem or LineRenderer)
                && renderer.sceneObject.Layer != (int)BrixLayersHelper.KnownLayers.BoundWalls)
                Include(renderer.Bounds, renderer);
        var cells = CellInstantiateSetup.GetWorldSpaceBounds();
        Log.Info("Cell Instantiate Setup Bounds : " + cells);
        return bounds.Encapsulate(cells);

        void Include(Bounds added, Component part)
        {
            if (added.Max.Y > bounds.Max.Y) Log.Info($"max y {added.Max.Y} {part.name}");
            if (added.Min.X < bounds.Min.X) Log.Info($"min x {added.Min.X} {part.name}");
            bounds = bounds.Encapsulate(added);
        }
    }
}

public class MNF_TerrainTile : MBDataSetManifest
{
    [Authored] DSInstaller<DS_TerrainTile> _terrainTile = new();
    [Authored] DSInstaller<DS_CommandTile> _commandTile = new();

    protected override void OnConfigureEditorData(IActor? actor)
    {
        base.OnConfigureEditorData(actor);
        if (actor is not null) _terrainTile.ConfigureEditorData(actor);
    }

    public override void OnInstallManifestData(IActor? actor)
    {
        _terrainTile.InstallField(actor);
        _commandTile.InstallField(actor);
    }
}

/// <summary>The cells that a tile creates when it is activated. Its object is their parent.</summary>
public class TerrainTileInstantiateSetup : Component
{
    public List<TerrainTileBlueprintInstantiateData> Setup = [];
    /// <summary>
    /// A picture of the tile around the object's position, in rows from the top, with a letter for the kind of each cell.
    /// </summary>
    public string[] Rows = [];
    List<TerrainTileInstantiateData>? _instantiateData;

    // Cells that an author has left there must not exist twice.
    protected override void WhenCreated()
    {
        for (var i = transform.ChildCount - 1; i >= 0; i--) Objects.Destroy(transform.GetChild(i).sceneObject);
    }

    /// <summary>One entry per cell; its index is the cell's number.</summary>
    public List<TerrainTileInstantiateData> InstantiateData => _instantiateData ??=
        [.. Setup.SelectMany(kind => kind.LocalPositions, (kind, place) => kind.CellAt(place)), .. DrawnCells()];

    IEnumerable<TerrainTileInstantiateData> DrawnCells()
    {
        for (var y = 0; y < Rows.Length; y++)
            for (var x = 0; x < Rows[y].Length; x++)
                if (Setup.Find(kind => kind.Letter.Contains(Rows[y][x])) is { } kind)
                    yield return kind.CellAt(kind.Size * new Vector2(x - (Rows[y].Length - 1) / 2f, (Rows.Length - 1) / 2f - y));
    }

    public Rect AreaOf(TerrainTileInstantiateData cell) => Rect.FromCenter(transform.TransformPoint(cell.LocalPosition).XY(), cell.Size);

    public Bounds GetWorldSpaceBounds()
    {
        var bounds = new Bounds(transform.Position, default);
        var isFirst = true;
        foreach (var data in InstantiateData)
        {
            var cell = new Bounds(transform.TransformPoint(data.LocalPosition), data.Size.XYZ(0) / 2);
            if (isFirst) bounds = cell;
            else bounds = bounds.Encapsulate(cell);
            isFirst = false;
        }
        return bounds;
    }
}

/// <summary>The cells of one kind and size, and their positions.</summary>
public class TerrainTileBlueprintInstantiateData
{
    public SceneObject Blueprint;
    public ItemKeyProvider ItemKeyProvider;
    public Vector2 Size;
    /// <summary>The letter for this kind in the rows.</summary>
    public string Letter = "";
    public List<Vector2> LocalPositions = [];

    public TerrainTileInstantiateData CellAt(Vector2 place) =>
        new() { Blueprint = Blueprint, ItemKeyProvider = ItemKeyProvider, Size = Size, LocalPosition = place.XYZ(0) };
}

/// <summary>A cell that can be created.</summary>
public class TerrainTileInstantiateData
{
    public Vector3 LocalPosition;
    public Vector2 Size;
    public SceneObject? Blueprint;
    public ItemKeyProvider ItemKeyProvider;
    public SceneObject? Instance;
    public Actor? ActorInstance;

    public void Instantiate(Transform parent)
    {
        if (Instance is not null || Blueprint is null) return;
        Instance = Objects.Clone(Blueprint, parent);
        Instance.transform.LocalPosition = LocalPosition;
        Instance.GetComponent<DestructibleManifest>()?.SetKindIfMissing(ItemKeyProvider);
        ActorInstance = Instance.GetComponent<Actor>();
        if (ActorInstance is null) Log.Error("Blueprint does not contain an Actor component. Please add one.", Instance);
    }

    public void ClearInstance()
    {
        Objects.Destroy(Instance);
        (Instance, ActorInstance) = (null, null);
    }
}

/// <summary>Marks a wall at a tile's border that does not limit the camera.</summary>
public class TerrainTileLimitCollider : Component
{
    [Authored] bool _limitCamera;

    public bool LimitCamera => _limitCamera;
}

public static class TerrainTilesHelper
{
    const string TileGroup = "TerrainTileGroup";

    /// <summary>Returns the tiles at a position; they may overlap.</summary>
    public static List<IActor> GetBelongingTerrainTilesAtPoint(Vector2 point)
    {
        var tiles = new List<IActor>();
        foreach (var actor in ActorUtility.GetOrCreateActorGroupList(TileGroup).MainList)
            if (actor.IsInitialized && actor.TryGetDataSet<DS_TerrainTile>(out var tile) && tile.BoundsCollider.Contains(point))
                tiles.Add(actor);
        return tiles;
    }
}
