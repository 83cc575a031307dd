namespace Blastrix;

/// <summary>The player's boosts, which are kept between runs and maps.</summary>
public class DS_BlastrixBoostGlobal : BoostContainerDataSet
{
    public static DS_BlastrixBoostGlobal GlobalSingle => GlobalDataSets.GetDataSet<DS_BlastrixBoostGlobal>();

    /// <summary>Returns whether the player has the boost for good, so that nothing else that gives it is of use.</summary>
    public static bool IsOwned(GenericKey boostKey) =>
        GlobalSingle.GetBoostTypeDataByKey(boostKey) is { } type && type.ActiveBoosts.Exists(static boost => boost.IsOwned);

    protected override void FillDefaults(BoostTypeData type, BoostInstanceData instance)
    {
        if (string.IsNullOrEmpty(instance.ObtainedPanelDescription))
            instance.ObtainedPanelDescription = type.DefaultObtainedPanelDescription;
    }
}

/// <summary>The saved remaining time of boosts from timed tokens.</summary>
public class DS_BlastrixBoostGlobalPersistent : DS_CloudDatabaseSynced<DS_BlastrixBoostGlobalPersistent>
{
    /// <summary>In seconds, by the ID of the boost's key.</summary>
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
