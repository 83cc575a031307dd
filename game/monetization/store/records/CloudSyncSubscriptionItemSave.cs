namespace Blastrix;

/// <summary>
/// The saved state of a subscription. All subscriptions share a document, with the item's name as a prefix for their fields.
/// </summary>
public class CloudSyncSubscriptionItemSave : SimpleCloudDatabaseSyncedImplementation, ISubscriptionSave
{
    [Authored] StringSyncVar _itemKey = new();
    [Authored] BoolSyncVar _isSubscriptionActive = new();
    [Authored] DateTimeSyncVar _subscriptionStart = new();
    [Authored] DateTimeSyncVar _subscriptionEnd = new();
    [Authored] DateTimeSyncVar _lastDailyRewardCollection = new();
    [Authored] DateTimeSyncVar _lastHourlyRewardCollection = new();
    [Authored] SyncedDictionaryVar<string, int> _collectedNonConsumableRewards = [];
    ItemKeyProvider? _representedItemKey;

    public override string TableName => "IAPSubscriptions";

    /// <summary>Null if the game no longer sells it. Then nothing is synced.</summary>
    public ItemKeyProvider? RepresentedItemKey
    {
        get => _representedItemKey;
        set
        {
            _representedItemKey = value;
            if (value is not null) DataSetNameIdentifier = value.MinimizedKey;
        }
    }

    public string ItemKey { get => _itemKey.Value ?? ""; set => _itemKey.Value = value; }
    public bool IsSubscriptionActive { get => _isSubscriptionActive.Value; set => _isSubscriptionActive.Value = value; }
    public DateTime SubscriptionStartDate { get => _subscriptionStart.Value; set => _subscriptionStart.Value = value; }
    public DateTime SubscriptionEndDate { get => _subscriptionEnd.Value; set => _subscriptionEnd.Value = value; }
    public DateTime LastDailyRewardCollectionDate
    {
        get => _lastDailyRewardCollection.Value;
        set => _lastDailyRewardCollection.Value = value;
    }

    public DateTime LastHourlyRewardCollectionDate
    {
        get => _lastHourlyRewardCollection.Value;
        set => _lastHourlyRewardCollection.Value = value;
    }
    // Each change requires an upload, so that another computer does not give the same items again.
    public IDictionary<string, int> CollectedNonConsumableRewards => _collectedNonConsumableRewards;

    public DateTime LastAnyRewardCollectionDate =>
        LastDailyRewardCollectionDate > LastHourlyRewardCollectionDate ? LastDailyRewardCollectionDate : LastHourlyRewardCollectionDate;

    protected override IEnumerable<(string Name, ISyncVar Variable)> GetSyncedVariables()
    {
        if (RepresentedItemKey is null) return [];
        var prefix = string.Join('_', RepresentedItemKey.GetCategories().Skip(1));
        return
        [
            (prefix + "_ItemKey", _itemKey),
            (prefix + "_IsSubscriptionActive", _isSubscriptionActive),
            (prefix + "_SubscriptionStartDate", _subscriptionStart),
            (prefix + "_SubscriptionEndDate", _subscriptionEnd),
            (prefix + "_LastDailyRewardCollectionDate", _lastDailyRewardCollection),
            (prefix + "_LastHourlyRewardCollectionDate", _lastHourlyRewardCollection),
            (prefix + "_CollectedNonConsumableRewards", _collectedNonConsumableRewards),
        ];
    }
}
