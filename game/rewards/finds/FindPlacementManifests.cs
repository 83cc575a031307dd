namespace Blastrix;

/// <summary>Base class for placing finds in rectangles and grids. Each placement defines whether it is buried.</summary>
public abstract class MNF_VisibleFindPlacement : MNF_TerrainSpawnedResourcePlacementBase
{
    public DSInstaller<DS_TerrainSpawnedResourcePlacementAllRectShapes> VisiblePlacement = new();

    public override IEnumerable<DS_TerrainSpawnedResourcePlacement> GetActiveResourcePlacements() => [VisiblePlacement.DataSet!];

    public override void OnInstallManifestData(IActor? actor)
    {
        base.OnInstallManifestData(actor);
        BeforeInstall(VisiblePlacement.DataSet!);
        VisiblePlacement.InstallField(actor);
    }

    protected virtual void BeforeInstall(DS_TerrainSpawnedResourcePlacementAllRectShapes placements) { }
}

/// <summary>Base class for placing finds in rectangles and grids, all of them buried.</summary>
public abstract class MNF_BuriedFindPlacement : MNF_TerrainSpawnedResourcePlacementBase
{
    public DSInstaller<DS_TerrainSpawnedResourcePlacementAllRectShapes> BuriedPlacement = new();

    public override IEnumerable<DS_TerrainSpawnedResourcePlacement> GetActiveResourcePlacements() => [BuriedPlacement.DataSet!];

    public override void OnInstallManifestData(IActor? actor)
    {
        base.OnInstallManifestData(actor);
        var all = BuriedPlacement.DataSet!;
        foreach (var placement in all.ActiveResourcePlacements)
            (placement.IsBuried, placement.IsImportantBury, placement.IsVIPBury) = (true, all.IsImportantBury, all.IsVIPBury);
        BuriedPlacement.InstallField(actor);
    }
}

public class MNF_TerrainSpawnedItemBoxSpawnVisible : MNF_VisibleFindPlacement;
public class MNF_TerrainSpawnedItemBoxSpawnBuried : MNF_BuriedFindPlacement;
public class MNF_TerrainSpawnedItemGiverSpawnVisible : MNF_VisibleFindPlacement;
public class MNF_TerrainSpawnedItemGiverSpawnBuried : MNF_BuriedFindPlacement;

/// <summary>Places boost boxes. Buried ones are always important, so that the radar detects them.</summary>
public class MNF_TerrainSpawnedBoostSpawn : MNF_VisibleFindPlacement
{
    protected override void BeforeInstall(DS_TerrainSpawnedResourcePlacementAllRectShapes placements)
    {
        if (!placements.IsBuried) return;
        foreach (var placement in placements.ActiveResourcePlacements) placement.IsBuried = placement.IsImportantBury = true;
    }
}
