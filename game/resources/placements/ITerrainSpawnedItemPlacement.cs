namespace Blastrix;

/// <summary>
/// Defines where the objects of one item are placed within a range of depths. Depths are relative to the surface, positions to the world's
/// origin.
/// </summary>
public interface ITerrainSpawnedItemPlacement
{
    ItemKeyProvider KeyPlacement { get; set; }
    /// <summary>Identifies the placement's saved data; unique on its map.</summary>
    int ID { get; set; }
    /// <summary>The number of objects, calculated when the content is loaded.</summary>
    int Count { get; }
    /// <summary>The top of the range: a depth, or its world height, which is negative.</summary>
    float StartDepth { get; set; }
    /// <summary>The height of the range.</summary>
    float Range { get; set; }
    /// <summary>If true, the objects are hidden in the rock until they are revealed.</summary>
    bool IsBuried { get; set; }
    /// <summary>True for buried objects that are spawned near the player anyway, and are revealed at a free position.</summary>
    bool IsImportantBury { get; set; }
    /// <summary>If true, only a player who owns the item for it can find the objects.</summary>
    bool IsVIPBury { get; set; }
    /// <summary>Half the width of the ground.</summary>
    float HorizontalBoundWidth { get; set; }

    /// <summary>Returns new random positions.</summary>
    List<Vector2> CalculatePositions();
    void RefreshCount();
    /// <summary>Returns whether saved data with this number of objects can belong to this placement.</summary>
    bool Fits(int savedCount);
}

/// <summary>Base class for placements.</summary>
public abstract class MineResourcePlacement : ITerrainSpawnedItemPlacement
{
    public ItemKeyProvider ItemKeyProvider;
    [Authored] int _id;
    [Authored] int _count;
    [Authored] float _startDepth;

    public ItemKeyProvider KeyPlacement { get => ItemKeyProvider; set => ItemKeyProvider = value; }
    public int ID { get => _id; set => _id = value; }
    public int Count => _count;
    public float StartDepth { get => _startDepth; set => _startDepth = value; }
    public abstract float Range { get; set; }
    [field: Authored("IsBuried")] public bool IsBuried { get; set; }
    [field: Authored("IsImportantBury")] public bool IsImportantBury { get; set; }
    [field: Authored("IsVIPBury")] public bool IsVIPBury { get; set; }
    public float HorizontalBoundWidth { get; set; }

    /// <summary>The world height of the top of the range.</summary>
    protected float Top => _startDepth > 0 ? -_startDepth : _startDepth;

    public abstract List<Vector2> CalculatePositions();
    public virtual bool Fits(int savedCount) => savedCount == Count;
    public void RefreshCount() => _count = Simulation.Isolate(_id, CalculatePositions).Count;
}
