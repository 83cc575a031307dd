/*
 * Prepares the placements of a map and installs them on its actor. InitializeActiveList comes
 * first, because it gives each set its width and builds the lists that the later steps go through.
 * The classes for mines then mark buried placements, append the overlay and buried lists to the
 * main one, and install that set, followed by the saved data. VIP ore has a set of its own, which
 * is installed after the saved data.
 */
namespace Blastrix;

/// <summary>Gives a map's actor its placements of one category of objects, with their saved data.</summary>
public abstract class MNF_TerrainSpawnedResourcePlacementBase : MBDataSetManifest, IChecked
{
    [Authored] float _horizontalBoundWidth = 25;
    public DSInstaller<MineResourcePlacementPersistentDataset> PersistentData = new();

    public float HorizontalBoundWidth => _horizontalBoundWidth;

    public abstract IEnumerable<DS_TerrainSpawnedResourcePlacement> GetActiveResourcePlacements();

    // Saved data counts as outdated if its length is not the placement's count.
    protected override void OnConfigureEditorData(IActor? actor)
    {
        base.OnConfigureEditorData(actor);
        // RefreshCount is called on the placements in the active lists, so these must be built
        // first.
        InitializeActiveList();
        foreach (var placements in GetActiveResourcePlacements())
            foreach (var placement in placements.ActiveResourcePlacements) placement.RefreshCount();
    }

    /// <summary>Placements are saved by ID, so two placements with the same ID would share their objects.</summary>
    IEnumerable<string> IChecked.Faults() =>
        from placement in GetActiveResourcePlacements().SelectMany(placements => placements.ActiveResourcePlacements)
        group placement.KeyPlacement.name by placement.ID into namesakes
        where namesakes.Count() > 1
        select $"The placements of {string.Join(" and ", namesakes)} have the same ID {namesakes.Key}. Give the new one another.";

    /// <summary>
    /// Installs only the saved data. A derived class must install its placement sets itself.
    /// </summary>
    public override void OnInstallManifestData(IActor? actor)
    {
        InitializeActiveList();
        PersistentData.InstallField(actor);
    }

    protected void InitializeActiveList()
    {
        foreach (var placements in GetActiveResourcePlacements())
        {
            // Set before the list is built, so that building it can already read the width.
            placements.HorizontalBoundWidth = _horizontalBoundWidth;
            placements.InitializeActiveList();
        }
    }
}

/// <summary>Combines three sets of ore: the map's own, an additional one, and a buried one.</summary>
public abstract class MNF_TerrainSpawnedResourcePlacementMinesBase : MNF_TerrainSpawnedResourcePlacementBase
{
    /// <summary>The set that is installed; in the end it contains all placements.</summary>
    public abstract DS_TerrainSpawnedResourcePlacement ResourcePlacementDataset { get; }
    public abstract DS_TerrainSpawnedResourcePlacement OverlayResourcePlacementDataset { get; }
    public abstract DS_TerrainSpawnedResourcePlacement BuriedResourcePlacementDataset { get; }

    /// <summary>
    /// InitializeActiveList uses each set without a null check, so all three installers need a data
    /// set, even if it has no placements.
    /// </summary>
    public override IEnumerable<DS_TerrainSpawnedResourcePlacement> GetActiveResourcePlacements() =>
        [ResourcePlacementDataset, OverlayResourcePlacementDataset, BuriedResourcePlacementDataset];
}

public abstract class MNF_TerrainSpawnedResourcePlacementMinesBase<TMainPlacement, TOverlayPlacement, TBuriedPlacement>
    : MNF_TerrainSpawnedResourcePlacementMinesBase
    where TMainPlacement : DS_TerrainSpawnedResourcePlacement
    where TOverlayPlacement : DS_TerrainSpawnedResourcePlacement
    where TBuriedPlacement : DS_TerrainSpawnedResourcePlacement
{
    [field: Authored("ResourcePlacementDataset")]
    public DSInstaller<TMainPlacement> ResourcePlacementDatasetInstaller { get; private set; } = new();
    [field: Authored("OverlayResourcePlacementDataset")]
    public DSInstaller<TOverlayPlacement> OverlayResourcePlacementDatasetInstaller { get; private set; } = new();
    [field: Authored("BuriedResourcePlacementDataset")]
    public DSInstaller<TBuriedPlacement> BuriedResourcePlacementDatasetInstaller { get; private set; } = new();

    public override DS_TerrainSpawnedResourcePlacement ResourcePlacementDataset => ResourcePlacementDatasetInstaller.DataSet!;
    public override DS_TerrainSpawnedResourcePlacement OverlayResourcePlacementDataset => OverlayResourcePlacementDatasetInstaller.DataSet!;
    public override DS_TerrainSpawnedResourcePlacement BuriedResourcePlacementDataset => BuriedResourcePlacementDatasetInstaller.DataSet!;

    /// <summary>
    /// Does not call the base method, which would install the saved data before the lists are
    /// joined.
    /// </summary>
    public override void OnInstallManifestData(IActor? actor)
    {
        InitializeActiveList();
        // Mark each set before the lists are joined. Bury goes through the whole list of a set, so
        // after joining, a main set with IsAllPlacementsBuried would also bury the overlay ore and
        // give it the main set's importance flags.
        SetBuried(ResourcePlacementDataset);
        SetBuried(OverlayResourcePlacementDataset);
        // This set is buried even if its own IsAllPlacementsBuried is false.
        Bury(BuriedResourcePlacementDataset);
        // This is the main set's own list, so the placements appended here are installed with it.
        // The overlay and buried installers are not installed themselves.
        var all = ResourcePlacementDataset.ActiveResourcePlacements;
        all.AddRange(OverlayResourcePlacementDataset.ActiveResourcePlacements);
        all.AddRange(BuriedResourcePlacementDataset.ActiveResourcePlacements);
        ResourcePlacementDatasetInstaller.InstallField(actor);
        PersistentData.InstallField(actor);
    }

    /// <summary>
    /// Does not clear IsBuried when the set's flag is false; placements that are already buried
    /// stay so.
    /// </summary>
    public void SetBuried(DS_TerrainSpawnedResourcePlacement placements)
    {
        if (placements.IsAllPlacementsBuried) Bury(placements);
    }

    static void Bury(DS_TerrainSpawnedResourcePlacement placements)
    {
        foreach (var placement in placements.ActiveResourcePlacements)
        {
            // MapDepthWealthData uses this to put the ore in its buried layer, which has a
            // separate collect rate.
            placement.IsBuried = true;
            // Both importance flags come from the set and overwrite the placement's own values,
            // also with false.
            placement.IsImportantBury = placements.IsAllPlacementsImportantBury;
            placement.IsVIPBury = placements.IsAllPlacementsVIPBury;
        }
    }
}

/// <summary>
/// Adds no code: the type arguments decide which kind of data set the main, overlay and buried
/// installers hold.
/// </summary>
public class MNF_TerrainSpawnedResourcePlacementMinesCombined : MNF_TerrainSpawnedResourcePlacementMinesBase<
    DS_TerrainSpawnedResourcePlacementCombined, DS_TerrainSpawnedResourcePlacementCombined, DS_TerrainSpawnedResourcePlacementCombined>;

public class MNF_TerrainSpawnedResourcePlacementMinesCurve : MNF_TerrainSpawnedResourcePlacementMinesBase<
    DS_TerrainSpawnedResourcePlacementCurve, DS_TerrainSpawnedResourcePlacementCurve, DS_TerrainSpawnedResourcePlacementCurve>;

/// <summary>Ore in grids, plus ore in rectangles.</summary>
public class MNF_TerrainSpawnedResourcePlacementMinesShapes : MNF_TerrainSpawnedResourcePlacementMinesBase<
    DS_TerrainSpawnedResourcePlacementGridShape, DS_TerrainSpawnedResourcePlacementRectShape, DS_TerrainSpawnedResourcePlacementCurve>;

[Toolkit]
public class MNF_TerrainSpawnedResourcePlacementMinesDLCMap : MNF_TerrainSpawnedResourcePlacementMinesBase<
    DS_TerrainSpawnedResourcePlacementDLCMap, DS_TerrainSpawnedResourcePlacementDLCMap, DS_TerrainSpawnedResourcePlacementCurve>;

/// <summary>VIP ore, for players who own the item for it.</summary>
public class MNF_TerrainSpawnedVIPBuriedMines : MNF_TerrainSpawnedResourcePlacementBase
{
    public DSInstaller<DS_TerrainSpawnedResourcePlacementCurve> VIPBuriedPlacement = new();

    public override IEnumerable<DS_TerrainSpawnedResourcePlacement> GetActiveResourcePlacements() => [VIPBuriedPlacement.DataSet!];

    public override void OnInstallManifestData(IActor? actor)
    {
        // The base method builds the active list, so it must run before the set is installed.
        base.OnInstallManifestData(actor);
        VIPBuriedPlacement.InstallField(actor);
    }
}
