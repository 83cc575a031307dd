namespace Blastrix;

/// <summary>The player's boosts, which last across runs and maps.</summary>
public class DS_BlastrixBoostGlobal : BoostContainerDataSet
{
    public static DS_BlastrixBoostGlobal GlobalSingle => GlobalDataSets.GetDataSet<DS_BlastrixBoostGlobal>();

    protected override void FillDefaults(BoostTypeData type, BoostInstanceData instance)
    {
        if (string.IsNullOrEmpty(instance.ObtainedPanelDescription)) instance.ObtainedPanelDescription = type.DefaultObtainedPanelDescription;
    }
}

/// <summary>What is left of the boosts that came from timed tokens.</summary>
public class DS_BlastrixBoostGlobalPersistent : DS_CloudDatabaseSynced<DS_BlastrixBoostGlobalPersistent>
{
    /// <summary>Whole seconds by the ID of the boost key.</summary>
    [CloudSyncedVariable] public SyncedDictionaryVar<string, int> ActiveBoostsTimeDictionary = [];

    public override string TableName => "Equipments";
}

public class MNF_BlastrixBoostGlobal : MBDataSetManifest
{
    [Authored] DSInstaller<DS_BlastrixBoostGlobal> _data = new();
    [Authored] DSInstaller<DS_BlastrixBoostGlobalPersistent> _boostGlobalPersistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _data.InstallField(actor);
        _boostGlobalPersistent.InstallField(actor);
    }

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_data, _boostGlobalPersistent];
}
