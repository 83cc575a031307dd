namespace Blastrix;

/// <summary>The packs that give a reward on each of several days.</summary>
public class DS_IAPProgressiveRewardGlobal : DataSet
{
    public IAPProgressiveRewardData[] IAPProgressiveRewards = [];
    /// <summary>The number of days in which the packs can be bought.</summary>
    public int IAPProgressiveRewardAvailableDayCount = 3;
}

public class IAPProgressiveRewardData
{
    /// <summary>The product that unlocks the gifts.</summary>
    public ItemKeyProvider IAPKey;
    /// <summary>The items of each day.</summary>
    public List<ItemKeyProviderCountPackArray> Rewards = [];
    /// <summary>The date from which each day's gift is collectable, or the minimum date if it was collected.</summary>
    [RunTime] public Dictionary<int, DateTime> RewardAvailableDates = [];

    public int OfferRewardDayCount => Rewards.Count;
}

/// <summary>The player's progress with each pack, by the minimized key of its product. Dates are in local time.</summary>
public class DS_IAPProgressiveRewardGlobalPersistent : DS_CloudDatabaseSynced
{
    [CloudSyncedVariable] public SyncedDictionaryVar<string, int> IAPProgressiveRewardCollectCounts = new();
    /// <summary>The ticks of the date from which the next gift is collectable.</summary>
    [CloudSyncedVariable] public SyncedDictionaryVar<string, long> IAPProgressiveRewardCollectableDates = new();
    /// <summary>The minimum date if the packs were never available.</summary>
    [CloudSyncedVariable] public DateTimeSyncVar IAPProgressiveRewardFirstShownDate = new();
    [CloudSyncedVariable] public BoolSyncVar IsProgressiveRewardOpenedShown = new();

    public override string TableName => "Common";

    /// <summary>Adds the entries of a pack that has been bought, which makes its first gift collectable.</summary>
    public void IntroducePurchasedReward(ItemKeyProvider itemKey)
    {
        var key = itemKey.MinimizedKey;
        var (hasDate, hasCount) =
            (IAPProgressiveRewardCollectableDates.ContainsKey(key), IAPProgressiveRewardCollectCounts.ContainsKey(key));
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
