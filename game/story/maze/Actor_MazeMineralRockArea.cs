/*
 * Fills marked cells with randomly chosen rocks from a pool and hands them back when the unit goes
 * away. OnBegin derives a watched rectangle from OccupiedCells; each change of closeness first
 * clears the old rocks, then starts Spawn if the unit is near. Spawn picks a place and a weighted
 * type per rock, and Place records the rock in _spawnedRocks, which Despawn empties.
 * State_RestoreMineralRock resets health and the stable object, since a pooled rock may have been
 * damaged in its last use.
 */
namespace Blastrix;

/// <summary>Spawns rocks in some cells of a maze while the unit is near.</summary>
public class Actor_MazeMineralRockArea : Actor
{
    const int SubCells = 3;
    const float Reach = 10;

    public List<Vector3Int> OccupiedCells = [];
    public List<MineralRockType> MineralRockTypes = [];
    /// <summary>Range of the number of rocks in a cell.</summary>
    public Vector2Int SpawnRangePerCell = new(3, 5);
    [Authored] DSGetter<IGOPool> _goPoolData = new();
    [Authored] DSGetter<DS_Maze> _maze = new();

    readonly List<SceneObject> _spawnedRocks = [];
    ACM_PlayerCloseStateAndSceneObjectActivator _playerClose = null!;

    public DS_Maze Maze => _maze.Required;

    protected override void OnBegin()
    {
        base.OnBegin();
        _goPoolData.GetDataSet(this);
        _maze.GetDataSet(this);
        // Needs at least one cell, since Aggregate without a seed throws on an empty list.
        var centers = OccupiedCells.ConvertAll(cell => Maze.Grid.CellCenterToWorld(cell).XY());
        var (min, max) = (centers.Aggregate(Vector2.Min), centers.Aggregate(Vector2.Max));
        _playerClose = GetComponent<ACM_PlayerCloseStateAndSceneObjectActivator>()!;
        // Reach is added on each side of the outermost cell centers: a single cell gives a square
        // of 20 by 20.
        _playerClose.CheckedWorldBounds = Rect.FromCenter((min + max) / 2, max - min + new Vector2(2 * Reach));
        _playerClose.onIsPlayerCloseChanged += OnPlayerCloseChanged;
        _playerClose.StartChecking();
    }

    protected override void OnStop()
    {
        base.OnStop();
        _playerClose.onIsPlayerCloseChanged -= OnPlayerCloseChanged;
        Despawn();
    }

    void OnPlayerCloseChanged(bool isClose)
    {
        Despawn();
        if (isClose) StartRoutine(Spawn());
    }

    void Despawn()
    {
        // Stopping Spawn first keeps it from adding rocks after the list is cleared.
        StopAllRoutines();
        if (!IsBeingDestroyed)
            foreach (var rock in _spawnedRocks) rock.GetComponent<GOPoolMember>()!.ReturnToPool();
        _spawnedRocks.Clear();
    }

    IEnumerator Spawn()
    {
        var totalWeight = MineralRockTypes.Sum(type => type.SpawnProbability);
        if (totalWeight == 0) yield break;
        foreach (var cell in OccupiedCells)
        {
            var free = Enumerable.Range(0, SubCells * SubCells).ToList();
            // By default 3 to 5 rocks, as the upper end of Range is exclusive, but no more than
            // the 9 sub-cells, each used once.
            for (var left = Math.Min(Chance.Range(SpawnRangePerCell.X, SpawnRangePerCell.Y + 1), free.Count); left > 0; left--)
            {
                var subCell = free[Chance.Range(0, free.Count)];
                free.Remove(subCell);
                // Sub-cell 7 is column 2, row 1. The random part stays in the middle half of a
                // sub-cell, so rocks in neighbouring ones are at least half a sub-cell apart.
                var share = new Vector2(subCell / SubCells + Chance.Range(0.25f, 0.75f), subCell % SubCells + Chance.Range(0.25f, 0.75f))
                    / SubCells;
                var roll = Chance.Range(1, totalWeight + 1);
                Place(TypeFor(roll), Maze.Grid.CellToWorld(cell).XY() + share * Maze.Grid.CellSize);
                // One rock per frame spreads the cost.
                yield return Wait.Frame;
            }
        }
    }

    MineralRockType TypeFor(int roll)
    {
        // With weights 2, 0, 3, rolls 1 and 2 give the first type and 3 to 5 the third. The roll
        // must lie between 1 and the total weight, or the index runs off the list.
        var index = 0;
        while ((roll -= MineralRockTypes[index].SpawnProbability) > 0) index++;
        return MineralRockTypes[index];
    }

    void Place(MineralRockType type, Vector2 position)
    {
        var rock = _goPoolData.Required.Retrieve(type.Blueprint, new(position, transform.Position.Z), Quaternion.Identity)!;
        rock.transform.SetParent(transform);
        rock.transform.LocalScale = new(Chance.Range(type.SpawnSizeRange.X, type.SpawnSizeRange.Y));
        _spawnedRocks.Add(rock);
    }
}

public class MineralRockType
{
    public SceneObject Blueprint;
    /// <summary>Range of the scale.</summary>
    public Vector2 SpawnSizeRange = Vector2.One;
    /// <summary>A relative weight; 0 for never.</summary>
    public int SpawnProbability;
}

/// <summary>Restores a pooled rock.</summary>
public class State_RestoreMineralRock : MonoStateComponent
{
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _health = new();
    [Authored, Resolved] DSGetter<DS_TerrainSpawned> _terrainSpawned = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _health.Required.SetCurrentMaximum();
        _terrainSpawned.Required.StableSceneObject.SetActive(true);
    }
}
