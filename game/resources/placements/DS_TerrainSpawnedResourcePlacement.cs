/*
 * Turns the authored placement lists of a map into one active list, from which packs are made.
 * InitializeActiveList lets the subclass fill that list and then gives the placements the ground's
 * width, so HorizontalBoundWidth has to be set before. OnInitializeData works on the same list,
 * merging set-wide flags into the placements and collecting the buried ones, so it needs the list
 * to be filled already. The subclasses differ mainly in which kinds of placement they combine, and
 * in what order.
 */
namespace Blastrix;

/// <summary>A map's placements of one category of objects. Each active one gets a pack.</summary>
public abstract class DS_TerrainSpawnedResourcePlacement : DataSet
{
    /// <summary>
    /// Subclasses assign a new list on initialization, so a reference taken earlier would keep
    /// showing the old placements.
    /// </summary>
    public List<ITerrainSpawnedItemPlacement> ActiveResourcePlacements { get; protected set; } = [];
    public List<ITerrainSpawnedItemPlacement> BuriedResourcePlacements { get; } = [];
    /// <summary>
    /// Filled by State_SpawnTerrainSpawnedResourcePacks as it makes the packs, not by this class.
    /// </summary>
    public List<IActor> ActiveResourcePacks { get; } = [];
    /// <summary>Half the width of the ground.</summary>
    public float HorizontalBoundWidth { get; set; }

    /// <summary>
    /// These defaults add nothing, which leaves the decision to the flags of the single placements.
    /// </summary>
    public virtual bool IsAllPlacementsBuried => false;
    public virtual bool IsAllPlacementsImportantBury => false;
    public virtual bool IsAllPlacementsVIPBury => false;

    public void InitializeActiveList()
    {
        OnInitializeActiveList();
        // The width is copied, so a later change of the property does not reach the placements
        // until this runs again.
        foreach (var placement in ActiveResourcePlacements) placement.HorizontalBoundWidth = HorizontalBoundWidth;
    }

    /// <summary>Lists the placements in the order of their packs.</summary>
    protected abstract void OnInitializeActiveList();

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        foreach (var placement in ActiveResourcePlacements)
        {
            // Reads the placement's own flag. IsAllPlacementsBuried is not merged here, so a
            // subclass that wants it to count must apply it before calling this method.
            if (placement.IsBuried) BuriedResourcePlacements.Add(placement);
            // Merging with |= can switch a flag on but not off: a placement marked VIP stays so in
            // a set that is not.
            placement.IsVIPBury |= IsAllPlacementsVIPBury;
            placement.IsImportantBury |= IsAllPlacementsImportantBury;
        }
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        // Binds with the base type, which is the one the pack spawner asks for, rather than with
        // the concrete subclass.
        BindField<DS_TerrainSpawnedResourcePlacement>(context);
    }
}

/// <summary>Base class for data sets whose placements can all be buried at once.</summary>
public abstract class DS_BuryableResourcePlacement : DS_TerrainSpawnedResourcePlacement
{
    public bool IsBuried;
    public bool IsImportantBury;
    public bool IsVIPBury;

    public override bool IsAllPlacementsBuried => IsBuried;
    public override bool IsAllPlacementsImportantBury => IsImportantBury;
    public override bool IsAllPlacementsVIPBury => IsVIPBury;
}

public class DS_TerrainSpawnedResourcePlacementCurve : DS_BuryableResourcePlacement
{
    public List<MineResourcePlacementCurve> ResourcePlacements = [];

    /// <summary>
    /// Copies the list but not its elements. Adding to the active list leaves the authored one
    /// alone, while flags written to a placement show up in both.
    /// </summary>
    protected override void OnInitializeActiveList() => ActiveResourcePlacements = [.. ResourcePlacements];

    protected override void OnInitializeData(IDataSetContext? context)
    {
        // Has to come before the base call, which lists a placement as buried only if its own flag
        // is already set.
        foreach (var placement in ActiveResourcePlacements) placement.IsBuried |= IsAllPlacementsBuried;
        base.OnInitializeData(context);
    }
}

/// <summary>Combines lines, shapes and curves. Each of them can be switched off.</summary>
public class DS_TerrainSpawnedResourcePlacementCombined : DS_BuryableResourcePlacement
{
    public bool UseDefaultPlacement = true;
    public List<MineResourcePlacementCurve> ResourcePlacements = [];
    /// <summary>If true, ore from curves is grouped in pockets. Buried objects stay separate, so that each has to be found.</summary>
    public bool HasPockets;
    public bool UseLinePlacement;
    public List<LineMineResourcePlacement> LineResourcePlacements = [];
    public bool UseShapePlacement;
    public List<ShapeMineResourcePlacementGeneric> ShapeResourcePlacements = [];

    protected override void OnInitializeActiveList()
    {
        ActiveResourcePlacements = [];
        if (UseLinePlacement)
        {
            // The width is passed as an argument because the placements receive theirs only after
            // this method has returned.
            LineMineResourcePlacement.ShareGrid(LineResourcePlacements, HorizontalBoundWidth);
            ActiveResourcePlacements.AddRange(LineResourcePlacements);
        }
        if (UseShapePlacement) ActiveResourcePlacements.AddRange(ShapeResourcePlacements);
        // Curves come last, so this early return skips nothing else. Lines and shapes that were
        // added above remain active.
        if (!UseDefaultPlacement) return;
        // Assigned in both cases, so a value from before is overwritten. With HasPockets on, a
        // curve with IsBuried false is grouped and one with IsBuried true is not; the set's own
        // IsBuried plays no part.
        foreach (var placement in ResourcePlacements) placement.IsInPockets = HasPockets && !placement.IsBuried;
        ActiveResourcePlacements.AddRange(ResourcePlacements);
    }
}

/// <summary>For event maps: objects are only buried if the placement says so.</summary>
[Toolkit]
public class DS_TerrainSpawnedResourcePlacementDLCMap : DS_TerrainSpawnedResourcePlacement
{
    public List<LineMineResourcePlacement> LineResourcePlacements = [];
    public List<ShapeMineResourcePlacementRect> ShapeResourcePlacements = [];

    protected override void OnInitializeActiveList()
    {
        LineMineResourcePlacement.ShareGrid(LineResourcePlacements, HorizontalBoundWidth);
        // The order matters to the spawner, which makes packs in list order: lines first, then
        // rectangles.
        ActiveResourcePlacements = [.. LineResourcePlacements, .. ShapeResourcePlacements];
    }
}

public class DS_TerrainSpawnedResourcePlacementRectShape : DS_BuryableResourcePlacement
{
    public List<ShapeMineResourcePlacementRect> ShapeResourcePlacements = [];

    protected override void OnInitializeActiveList() => ActiveResourcePlacements = [.. ShapeResourcePlacements];
}

public class DS_TerrainSpawnedResourcePlacementGridShape : DS_BuryableResourcePlacement
{
    public List<ShapeMineResourcePlacementGrid> ShapeResourcePlacements = [];

    protected override void OnInitializeActiveList() => ActiveResourcePlacements = [.. ShapeResourcePlacements];
}

public class DS_TerrainSpawnedResourcePlacementAllRectShapes : DS_BuryableResourcePlacement
{
    public List<ShapeMineResourcePlacementRect> RegularPlacements = [];
    public List<ShapeMineResourcePlacementGrid> GridPlacements = [];

    /// <summary>
    /// Both kinds go into one list, regular rectangles before grids, and are treated alike from
    /// here on.
    /// </summary>
    protected override void OnInitializeActiveList() => ActiveResourcePlacements = [.. RegularPlacements, .. GridPlacements];
}
