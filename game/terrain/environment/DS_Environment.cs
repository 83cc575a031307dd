/*
 * Holds the tiles of a map and takes them through their life. In the editor, the manifest has the
 * tile actors collected from the children of one parent and numbers them into a dictionary. At run
 * time, one state initializes the tiles and another begins them on entry and stops them on exit.
 * Both states read a dictionary by ID and not the list, so a tile without an entry there is not
 * run by them.
 */
namespace Blastrix;

/// <summary>The ground of a map.</summary>
public class DS_Environment : DataSet
{
    [Authored] Transform _terrainTilesParent;
    public List<Actor> TerrainTiles = [];

    public Transform TerrainTilesParent => _terrainTilesParent;

    protected override void OnConfigureEditorData(IActor actor)
    {
        base.OnConfigureEditorData(actor);
        // Takes direct children only; OfType drops those without an Actor.
        TerrainTiles = [.. _terrainTilesParent.Children.Select(child => child.sceneObject.GetComponent<Actor>()).OfType<Actor>()];
    }
}

/// <summary>Actors by ID.</summary>
public class DS_IDActorDictionary : DataSet, IEnumerable<KeyValuePair<int, Actor>>
{
    public IntegerActorDictionary Dictionary = [];

    public Actor this[int id] { get => Dictionary[id]; set => Dictionary[id] = value; }

    public void Clear() => Dictionary.Clear();
    /// <summary>
    /// Replaces an existing entry with the same ID, as the indexer does, while TryAdd keeps the old
    /// one and returns false.
    /// </summary>
    public void Add(int id, Actor actor) => Dictionary[id] = actor;
    public bool TryAdd(int id, Actor actor) => Dictionary.TryAdd(id, actor);
    public bool Remove(int id) => Dictionary.Remove(id);
    public bool ContainsKey(int id) => Dictionary.ContainsKey(id);
    public bool TryGetValue(int id, [NotNullWhen(true)] out Actor? actor) => Dictionary.TryGetValue(id, out actor);
    public IEnumerator<KeyValuePair<int, Actor>> GetEnumerator() => Dictionary.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        // Loops over a copy, because entries are removed on the way. Dropping dead actors here
        // keeps them out of later loops over the tiles.
        foreach (var (id, actor) in Dictionary.ToArray())
        {
            if (actor.IsAlive()) continue;
            Dictionary.Remove(id);
            HDebug.Log($"Removed null actor with ID: {id} in {Actor}");
        }
    }
}

public class MNF_Environment : MBDataSetManifest
{
    [Authored] DSInstaller<DS_Environment> _environment = new();
    [Authored] DSInstaller<DS_IDActorDictionary> _terrainTiles = new();

    protected override void OnConfigureEditorData(IActor? actor)
    {
        base.OnConfigureEditorData(actor);
        if (actor is null) return;
        // Has to come before the numbering, which reads the list that this call fills.
        _environment.ConfigureEditorData(actor);
        // Numbers only an empty dictionary, so IDs once given stay with their tiles when the list
        // changes. To number anew, empty the dictionary first.
        if (_terrainTiles.DataSet is not { Dictionary.Count: 0 } numbered) return;
        // IDs start at 1: the tile at index 0 gets 1, the one at index 4 gets 5.
        foreach (var (index, tile) in _environment.DataSet!.TerrainTiles.Index()) numbered.Add(index + 1, tile);
    }

    public override void OnInstallManifestData(IActor? actor)
    {
        _environment.InstallField(actor);
        _terrainTiles.InstallField(actor);
    }
}

/// <summary>Initializes all tiles of the map, which save to the map's file.</summary>
public class State_InitializeTerrainTiles : MonoStateComponent
{
    [Authored] DSGetter<DS_IDActorDictionary> _terrainTiles = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        OccupiedWorldPositions.Clear(); // it still contains the ground of the last map
        foreach (var (_, tile) in _terrainTiles.GetDataSet(Actor)!)
        {
            // Set before the initialization, so that the tile already has the map's category and
            // user while it runs.
            tile.CategoryID = Actor.CategoryID;
            tile.UserActor = Actor;
            tile.InitializeIfNot();
        }
        FinishIfNot();
    }
}

/// <summary>Runs the tiles. It also keeps the map's blast shapes loaded, or the first blast would have to wait for them.</summary>
public class State_BeginTerrainTiles : MonoStateComponent
{
    [Authored] DSGetter<DS_IDActorDictionary> _terrainTiles = new();
    [Authored] DSGetter<DS_MapLoad> _mapLoad = DSGetter<DS_MapLoad>.SingleGlobal();
    ExplosionTextureInfo[] _shapes = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var (_, tile) in _terrainTiles.GetDataSet(Actor)!) tile.BeginIfNot();
        // Kept in a field so that the exit releases exactly the shapes prepared here, even if
        // another map is active by then. Without an active map the array is empty and both loops
        // do nothing.
        _shapes = _mapLoad.GetDataSet(Actor)!.ActiveMapItem?.Shared ?? [];
        foreach (var shape in _shapes) shape.PrepareTexture(this, null);
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var shape in _shapes) shape.ReleaseTexture(this, null);
        foreach (var (_, tile) in _terrainTiles.GetDataSet(Actor)!) tile.StopIfNot();
    }
}
