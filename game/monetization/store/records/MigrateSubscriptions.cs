namespace Blastrix;

/// <summary>Moves subscriptions from an old data set that was not synced.</summary>
public class MigrateSubscriptions : InitializeSaveFileProcess
{
    public string ProcessName => "The subscriptions move to a data set that follows the player";

    public void Process()
    {
        if (SaveMigrations.Load<DS_DefaultSubscriptionSaveProvider>(DataSet.DefaultCategoryString) is not { } old) return;
        var synced = SaveMigrations.Load<DS_BlastrixIAPSubscriptionSaveProvider>(DataSet.DefaultCategoryString) ?? new();
        foreach (var save in old.SubscriptionItemSaves)
            if (!synced.SubscriptionItemSaves.Exists(known => known.ItemKey == save.ItemKey)) synced.SubscriptionItemSaves.Add(Moved(save));
        SaveMigrations.Save(DataSet.DefaultCategoryString, synced);
        SaveMigrations.Remove<DS_DefaultSubscriptionSaveProvider>(DataSet.DefaultCategoryString);
    }

    static CloudSyncSubscriptionItemSave Moved(SubscriptionItemSave save)
    {
        var moved = new CloudSyncSubscriptionItemSave
        {
            ItemKey = save.ItemKey,
            IsSubscriptionActive = save.IsSubscriptionActive,
            SubscriptionStartDate = save.SubscriptionStartDate,
            SubscriptionEndDate = save.SubscriptionEndDate,
            LastDailyRewardCollectionDate = save.LastDailyRewardCollectionDate,
            LastHourlyRewardCollectionDate = save.LastHourlyRewardCollectionDate,
        };
        foreach (var (item, count) in save.CollectedNonConsumableRewards) moved.CollectedNonConsumableRewards[item] = count;
        return moved;
    }
}
