namespace Blastrix;

/// <summary>Stores the subscriptions so that they are synced to the player's other computers.</summary>
public class DS_BlastrixIAPSubscriptionSaveProvider : DataSet, ISubscriptionSaveProvider
{
    public List<CloudSyncSubscriptionItemSave> SubscriptionItemSaves = [];
    SignalingList<ISubscriptionSave, CloudSyncSubscriptionItemSave> _subscriptionSaves = [];
    ItemRepresentationList _subscriptionItemList = null!;

    public void Configure(ItemRepresentationList itemList)
    {
        _subscriptionItemList = itemList;
        _subscriptionSaves = [];
        foreach (var save in SubscriptionItemSaves)
        {
            _subscriptionSaves.Add(save);
            save.RepresentedItemKey = itemList.KeyDictionary.GetValueOrDefault(save.ItemKey);
            save.RegisterToGlobal();
        }
        _subscriptionSaves.onChange += OnSubscriptionSavesChanged;
    }

    public IList<ISubscriptionSave> GetSubscriptionSaves() => _subscriptionSaves;

    public ISubscriptionSave GetOrCreateSubscriptionSave(string itemKey)
    {
        if (_subscriptionSaves.FirstOrDefault(known => known.ItemKey == itemKey) is { } known)
        {
            Log.Info("Save found for item key: " + itemKey);
            return known;
        }
        _subscriptionItemList.InitializeDictionaries();
        var save =
            new CloudSyncSubscriptionItemSave { ItemKey = itemKey, RepresentedItemKey = _subscriptionItemList.KeyDictionary[itemKey] };
        _subscriptionSaves.Add(save);
        return save;
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<ISubscriptionSaveProvider>(context);
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        _subscriptionSaves.onChange -= OnSubscriptionSavesChanged;
        foreach (var save in SubscriptionItemSaves) Guard.Run(save.UnRegisterFromGlobal);
    }

    void OnSubscriptionSavesChanged(SignalingList<ISubscriptionSave, CloudSyncSubscriptionItemSave> saves)
    {
        var removed = SubscriptionItemSaves.Where(save => !saves.Contains(save)).ToArray();
        var added = saves.OfType<CloudSyncSubscriptionItemSave>().Except(SubscriptionItemSaves).ToArray();
        foreach (var save in removed)
        {
            save.UnRegisterFromGlobal();
            SubscriptionItemSaves.Remove(save);
        }
        foreach (var save in added)
        {
            SubscriptionItemSaves.Add(save);
            save.RegisterToGlobal();
        }
        if (removed.Length + added.Length > 0) SaveData(null);
    }
}
