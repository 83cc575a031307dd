namespace Blastrix;

/// <summary>The packs with a gift per day, in the order in which they are offered.</summary>
public class DS_IAPProgressiveRewardGlobal : DataSet
{
    public IAPProgressiveRewardData[] IAPProgressiveRewards = [];
    /// <summary>The number of days for which a pack is offered.</summary>
    public int IAPProgressiveRewardAvailableDayCount = 3;
}

public class IAPProgressiveRewardData
{
    /// <summary>The product. Its owner gets the gifts.</summary>
    public ItemKeyProvider IAPKey;
    /// <summary>The items of each day.</summary>
    public List<ItemKeyProviderCountPackArray> Rewards = [];
    /// <summary>The date from which each day's gift can be collected; the minimum date if it has been.</summary>
    [RunTime] public Dictionary<int, DateTime> RewardAvailableDates = [];

    public int OfferRewardDayCount => Rewards.Count;
}

/// <summary>The player's progress with each pack, by its product's minimized key. All dates are local.</summary>
public class DS_IAPProgressiveRewardGlobalPersistent : DS_CloudDatabaseSynced
{
    [CloudSyncedVariable] public SyncedDictionaryVar<string, int> IAPProgressiveRewardCollectCounts = new();
    /// <summary>The time in ticks from which the next gift can be collected.</summary>
    [CloudSyncedVariable] public SyncedDictionaryVar<string, long> IAPProgressiveRewardCollectableDates = new();
    /// <summary>The minimum date until the packs have been offered.</summary>
    [CloudSyncedVariable] public DateTimeSyncVar IAPProgressiveRewardFirstShownDate = new();
    [CloudSyncedVariable] public BoolSyncVar IsProgressiveRewardOpenedShown = new();

    public override string TableName => "Common";

    /// <summary>Makes the first gift available after a pack has been bought.</summary>
    public void IntroducePurchasedReward(ItemKeyProvider itemKey)
    {
        var key = itemKey.MinimizedKey;
        var (hasDate, hasCount) = (IAPProgressiveRewardCollectableDates.ContainsKey(key), IAPProgressiveRewardCollectCounts.ContainsKey(key));
        if (!hasDate) IAPProgressiveRewardCollectableDates.Add(key, Clock.LocalTime.Ticks);
        if (!hasCount) IAPProgressiveRewardCollectCounts.Add(key, 0);
        if (!hasDate || !hasCount) SaveData(null);
    }
}

public class MNF_IAPProgressiveRewardGlobal : MBDataSetManifest
{
    [Authored] DSInstaller<DS_IAPProgressiveRewardGlobal> _progressiveReward = new();
    [Authored] DSInstaller<DS_IAPProgressiveRewardGlobalPersistent> _progressiveRewardPersistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _progressiveReward.InstallField(actor);
        _progressiveRewardPersistent.InstallField(actor);
    }

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_progressiveReward, _progressiveRewardPersistent];
}
