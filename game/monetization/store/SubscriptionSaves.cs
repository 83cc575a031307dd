/*
 * Keeps the state of each subscription behind interfaces, with a default version that lives in a
 * data set. Callers work on a signaling list of interfaces, while a plain list of concrete entries
 * holds the data of the save. The first is built from the second on initialization, and each
 * reported change of the first rebuilds the second. Both hold the same entry objects.
 */
namespace Blastrix;

public interface ISubscriptionSaveProvider : IBindableData, ICastableInterface, INorvaneObject
{
    IList<ISubscriptionSave> GetSubscriptionSaves();
    ISubscriptionSave GetOrCreateSubscriptionSave(string itemKey);
    void SaveData(string? category);
}

/// <summary>Stores the subscriptions in the local save.</summary>
public class DS_DefaultSubscriptionSaveProvider : DataSet, ISubscriptionSaveProvider
{
    public List<SubscriptionItemSave> SubscriptionItemSaves = [];
    SignalingList<ISubscriptionSave, SubscriptionItemSave> _subscriptionSaves = new();

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<ISubscriptionSaveProvider>(context);
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        _subscriptionSaves = [.. SubscriptionItemSaves];
        // Only adding or removing entries needs this copy; a changed property is visible through
        // both lists, since they share the objects. The cast requires that each entry is a
        // SubscriptionItemSave.
        _subscriptionSaves.onChange += saves => SubscriptionItemSaves = [.. saves.Cast<SubscriptionItemSave>()];
    }

    /// <summary>
    /// Returns the live list, so a caller that adds or removes entries changes the stored
    /// subscriptions.
    /// </summary>
    public IList<ISubscriptionSave> GetSubscriptionSaves() => _subscriptionSaves;

    /// <summary>
    /// Creates at most one entry per key. It does not save, so a new entry is kept only once
    /// SaveData is called.
    /// </summary>
    public ISubscriptionSave GetOrCreateSubscriptionSave(string itemKey)
    {
        var save = _subscriptionSaves.FirstOrDefault(known => known.ItemKey == itemKey);
        if (save is null) _subscriptionSaves.Add(save = new SubscriptionItemSave { ItemKey = itemKey });
        return save;
    }
}

public class SubscriptionItemSave : ISubscriptionSave
{
    [Authored] string _itemKey = "";
    [Authored] bool _isSubscriptionActive;
    [Authored] DateTime _subscriptionStart;
    [Authored] DateTime _subscriptionEnd;
    [Authored] DateTime _lastDailyRewardCollection;
    [Authored] DateTime _lastHourlyRewardCollection;
    [Authored] Dictionary<string, int> _collectedNonConsumableRewards = [];

    public string ItemKey { get => _itemKey; set => _itemKey = value; }
    public bool IsSubscriptionActive { get => _isSubscriptionActive; set => _isSubscriptionActive = value; }
    public DateTime SubscriptionStartDate { get => _subscriptionStart; set => _subscriptionStart = value; }
    public DateTime SubscriptionEndDate { get => _subscriptionEnd; set => _subscriptionEnd = value; }
    public DateTime LastDailyRewardCollectionDate { get => _lastDailyRewardCollection; set => _lastDailyRewardCollection = value; }
    public DateTime LastHourlyRewardCollectionDate { get => _lastHourlyRewardCollection; set => _lastHourlyRewardCollection = value; }
    public IDictionary<string, int> CollectedNonConsumableRewards => _collectedNonConsumableRewards;

    /// <summary>
    /// The later of the two dates: daily on 5 March and hourly on 6 March give 6 March. If neither
    /// reward was ever collected, this is the minimum date.
    /// </summary>
    public DateTime LastAnyRewardCollectionDate =>
        _lastDailyRewardCollection > _lastHourlyRewardCollection ? _lastDailyRewardCollection : _lastHourlyRewardCollection;
}
