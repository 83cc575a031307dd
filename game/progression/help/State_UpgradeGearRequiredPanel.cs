namespace Blastrix;

/// <summary>Shows where to find the nearest gear that the unit's Power can reach, or else points to the store.</summary>
public class State_UpgradeGearRequiredPanel : MonoStateComponent
{
    const int DepthStep = 5;

    [Authored, Resolved] DSGetter<DS_UpgradeGearRequiredPanel> _panelData = new();

    public DS_UpgradeGearRequiredPanel Panel => _panelData.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        var power = GlobalServices.GetService<IGlobalAttributeProvideService>().GetAttributeStatus(BlastrixAttributeType.Power).FinalValue;
        var easiest = UncollectedGears().Where(gear => gear.Pressure <= power).MinBy(gear => gear.Pressure);
        Panel.FoundInMapPanel.SetActive(easiest is not null);
        Panel.FoundInMarketPanel.SetActive(easiest is null);
        if (easiest is null) return;

        var metres = GlobalServices.GetService<IPlayerDepthProvider>().GetMultipliedDepth(easiest.Depth);
        Panel.FoundMapTexts.Write(easiest.Map.GetItemName());
        Panel.FoundDepthTexts.Write($"{FloatValueRounder.RoundToValue(metres, DepthStep)} m");
    }

    static IEnumerable<BuriedGear> UncollectedGears()
    {
        var gear = DS_BlastrixCurrencyProvider.UpgradeGearKey;
        var collected = GlobalDataSets.GetDataSet<DS_UniqueTerrainSpawnedGlobalPersistent>().CollectedTerrainSpawns;
        var spawns = GlobalDataSets.GetDataSet<DS_UniqueTerrainSpawnedGlobal>().GlobalTerrainSpawns;
        foreach (var placement in spawns.Where(spawn => spawn.GivenItemPack?.ItemKey == gear).SelectMany(spawn => spawn.PlacementInMaps))
        {
            var pressure = placement.FoundMap.GetDataSet<DS_MapItem>().PressureCurve;
            foreach (var (index, depth) in placement.PlacedDepths.Index())
                if (!collected.Contains(placement.GetUniqueTerrainSpawnedId(index, gear)))
                    yield return new(placement.FoundMap, depth, pressure.Evaluate(depth));
        }
    }

    record BuriedGear(ItemKeyProvider Map, float Depth, float Pressure);
}

public class DS_UpgradeGearRequiredPanel : DataSet
{
    public SceneObject FoundInMapPanel;
    public SceneObject FoundInMarketPanel;
    public Label[] FoundMapTexts = [];
    public Label[] FoundDepthTexts = [];
}

public class MNF_UpgradeGearRequiredPanel : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_UpgradeGearRequiredPanel> _detailsPanel = new();

    public override void OnInstallManifestData(IActor? actor) => _detailsPanel.InstallField(actor);
}
