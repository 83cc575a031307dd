namespace Blastrix;

/// <summary>Where the objects of one item lie in a band of the ground. Depths count from the surface, positions from the world's middle.</summary>
public interface ITerrainSpawnedItemPlacement
{
    ItemKeyProvider KeyPlacement { get; set; }
    /// <summary>Ties the placement to its saved record; no other one of the map has it.</summary>
    int ID { get; set; }
    /// <summary>How many objects there are, counted when content is loaded.</summary>
    int Count { get; }
    /// <summary>The top of the band: a depth, or its world height, which is negative.</summary>
    float StartDepth { get; set; }
    /// <summary>The height of the band.</summary>
    float Range { get; set; }
    /// <summary>The objects hide in the rock until they are revealed.</summary>
    bool IsBuried { get; set; }
    /// <summary>Buried objects that exist near the player all the same, and come to light in a free spot.</summary>
    bool IsImportantBury { get; set; }
    /// <summary>There only for players who own the item for it.</summary>
    bool IsVIPBury { get; set; }
    /// <summary>Half the width of the ground.</summary>
    float HorizontalBoundWidth { get; set; }

    /// <summary>Draws new places.</summary>
    List<Vector2> CalculatePositions();
    void RefreshCount();
    /// <summary>Whether a saved record of so many objects can be one of this placement.</summary>
    bool Fits(int savedCount);
}

/// <summary>What all placements have.</summary>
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

    /// <summary>The world height at which the band begins.</summary>
    protected float Top => _startDepth > 0 ? -_startDepth : _startDepth;

    public abstract List<Vector2> CalculatePositions();
    public virtual bool Fits(int savedCount) => savedCount == Count;
    public void RefreshCount() => _count = CalculatePositions().Count;
}
