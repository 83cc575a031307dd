namespace Blastrix;

/// <summary>What the senders on the analytics actor need to know about the player.</summary>
public class DS_BrixAnalyticsActor : DataSet
{
    [Authored] DSGetter<DS_MapLoad> _mapLoad = DSGetter<DS_MapLoad>.SingleGlobal();
    [Authored]
    DSGetter<ICoreApplicationPersistentDataSet> _applicationPersistent = DSGetter<ICoreApplicationPersistentDataSet>.SingleGlobal();
    [Authored] ItemKeyProvider _coin;

    public DSGetter<DS_MapLoad> MapLoad => _mapLoad;
    public DSGetter<ICoreApplicationPersistentDataSet> ApplicationPersistent => _applicationPersistent;
    public ItemKeyProvider Coin => _coin;
    public int PlayerLevel => GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel;
    /// <summary>The number of runs.</summary>
    public int PersistentAttemptCount => GlobalDataSets.GetDataSet<IProgressionDataSet>().CurrentLevelIndex;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        _mapLoad.GetDataSet(context);
        _applicationPersistent.GetDataSet(context);
    }
}

public class MNF_BrixAnalyticsActor : TemplateSingleDataManifest<DS_BrixAnalyticsActor>;
