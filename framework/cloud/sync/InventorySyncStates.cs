/*
 * Keeps the item counts of the inventories in step with one cloud table. The upload state listens
 * for count changes, keeps the touched item keys in a persistent list, and copies the current
 * counts into an upload when a fill event asks for them. A key leaves the list once a successful
 * response shows that the count sent is still the current one. The download state first applies
 * counts that a restart has left ready, then asks for the table when the cloud's date is newer or
 * a full download is due. Both need InitializeDictionary before they read InventoryPair.
 */
using System.Globalization;

namespace Norvane;

/// <summary>Records which item counts have changed, and adds them to the next upload.</summary>
public class State_InventoryUploadHandler : State_CloudOperatingBase
{
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _repKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored] EventField<DatabaseDataUploadedResponse> _dataUploadedToCloud = new();
    [Authored] EventField<CloudDatabaseUploadRequestedData> _fillUploadRequiredDataWithInventory = new();
    [Authored] EventField<CloudDatabaseUploadRequestedData> _fillForcedUploadDatasets = new();

    List<string> Changed => GamePersistentSync.UploadRequiredItemKeyList;

    protected override void OnEnter()
    {
        base.OnEnter();
        GameSync.InitializeDictionary();
        foreach (var (item, inventory) in GameSync.InventoryPair)
        {
            inventory.RegisterItemChange(item.Key, OnCountChange);
            // Removes the same handler for the same key on exit, or entering the state again would
            // register it a second time.
            UntilExit(() => inventory.UnregisterItemChange(item.Key, OnCountChange));
        }
        RegisterToEventField(_dataUploadedToCloud, OnDataUploaded);
        RegisterToEventField(_fillUploadRequiredDataWithInventory, FillUploadRequiredDatasets);
        RegisterToEventField(_fillForcedUploadDatasets, FillWithAllSyncInventory);
        FinishIfNot();
    }

    /// <summary>
    /// Only the key is recorded, not the counts: the count is read when an upload is filled, so
    /// several changes in between send just the last value.
    /// </summary>
    void OnCountChange(string itemKey, int oldCount, int newCount)
    {
        DeclareChanged(Changed, itemKey, GameSync.InventoryDataSetUpdateTimeKey);
        GamePersistentSync.LastChange = Clock.UtcTime;
    }

    void FillUploadRequiredDatasets(EventArgs args, CloudDatabaseUploadRequestedData uploaded)
    {
        if (Changed.Count == 0) return;
        if (!uploaded.UpdatedDataSets.Contains(GameSync.InventoryDataSetUpdateTimeKey))
            uploaded.UpdatedDataSets.Add(GameSync.InventoryDataSetUpdateTimeKey);
        var table = uploaded.GetOrCreateTable(GameSync.InventoryTableName);
        // The pattern does not match null, so a key that Find cannot resolve adds no field. It
        // stays listed until a successful response for this table arrives.
        foreach (var key in Changed)
            if (Find(key) is var (item, count)) table.UpdatedFields[item.MinimizedKey] = count;
    }

    /// <summary>
    /// Lists the keys that the inventories hold and then takes the usual path, so these keys stay
    /// due until a response confirms them, even if this upload fails.
    /// </summary>
    void FillWithAllSyncInventory(EventArgs args, CloudDatabaseUploadRequestedData uploaded)
    {
        foreach (var (item, inventory) in GameSync.InventoryPair)
            if (inventory.ContainsKey(item.Key) && !Changed.Contains(item.Key)) Changed.Add(item.Key);
        FillUploadRequiredDatasets(args, uploaded);
    }

    /// <summary>
    /// If 5 was sent and the count is now 7, the key stays listed; if it is still 5, the key goes.
    /// Keys that Find no longer resolves go too. A failed response changes nothing, so the same
    /// keys are sent again.
    /// </summary>
    void OnDataUploaded(EventArgs args, DatabaseDataUploadedResponse response)
    {
        if (!response.IsSucceeded || response.DocumentId != GameSync.InventoryTableName) return;
        // A count that has changed since it was sent is added to the next upload.
        Changed.RemoveAll(
            key => Find(key) is not var (item, count) || response.Data!.GetValueOrDefault(item.MinimizedKey) is int sent && sent == count);
        GamePersistentSync.SaveData(null);
    }

    (ItemKeyProvider Item, int Count)? Find(string key) =>
        _repKeeper.Required.KnownItemKeys.TryGetValue(key, out var item) && GameSync.InventoryPair.TryGetValue(item, out var inventory)
            ? (item, inventory.GetItemCount(key)) : null;
}

/// <summary>Downloads the item counts if those in the cloud are newer, and applies them after the restart.</summary>
public class State_InventoryDownloadHandler : State_CloudOperatingBase
{
    [Authored] EventField<CloudDatabaseDownloadRequestedData> _fillDownloadRequiredDatasets = new();
    [Authored] EventField<CloudDatabaseDownloadRequestedData> _fillFullDownloadedDatasets = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        GameSync.InitializeDictionary();
        // Runs before the handlers are registered, so the local date already matches the applied
        // counts when a download request asks for it.
        if (GameSync.TakeDownloaded(GameSync.InventoryTableName) is { } counts) TakeOver(counts);
        RegisterToEventField(_fillDownloadRequiredDatasets, FillDownloadRequiredDatasets);
        RegisterToEventField(_fillFullDownloadedDatasets, FillWithAllSyncData);
        FinishIfNot();
    }

    void FillDownloadRequiredDatasets(EventArgs args, CloudDatabaseDownloadRequestedData request)
    {
        if (IsNewerInCloud(GameSync.InventoryDataSetUpdateTimeKey)) request.AddTableToDownload(GameSync.InventoryTableName);
    }

    void FillWithAllSyncData(EventArgs args, CloudDatabaseDownloadRequestedData request) =>
        request.AddTableToDownload(GameSync.InventoryTableName);

    void TakeOver(Dictionary<string, object?> counts)
    {
        // Cloud fields are named by MinimizedKey. If two items share one, the first is used;
        // without DistinctBy, ToDictionary would throw.
        var items = GameSync.InventoryPair.DistinctBy(pair => pair.Key.MinimizedKey).ToDictionary(pair => pair.Key.MinimizedKey);
        var changed = new HashSet<IInventory>();
        foreach (var (name, value) in counts)
        {
            // Unknown names and values that are not an int are skipped: 7L becomes "7" and is
            // taken, while null becomes an empty text and 2.5 does not parse.
            if (!items.TryGetValue(name, out var pair)
                || !int.TryParse(Convert.ToString(value, CultureInfo.InvariantCulture), CultureInfo.InvariantCulture, out var count))
                continue;
            pair.Value.SetItemCount(pair.Key.Key, count, saveImmediately: false);
            // Comes after SetItemCount, so that the key does not stay due for upload if setting
            // the count has listed it.
            GamePersistentSync.UploadRequiredItemKeyList.Remove(pair.Key.Key);
            changed.Add(pair.Value);
        }
        // The counts were set without saving, so each touched inventory is written once here,
        // however many of its items arrived.
        foreach (var inventory in changed) inventory.SaveData(null);
        DeclareTakenOver(GameSync.InventoryDataSetUpdateTimeKey);
    }
}
