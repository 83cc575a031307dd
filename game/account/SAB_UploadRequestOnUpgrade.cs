namespace Blastrix;

/// <summary>Requests an upload on the next way home when an item has reached certain levels.</summary>
public class SAB_UploadRequestOnUpgrade : AmbrelApplicationBehaviour
{
    [Authored] ItemKeyProvider _upgradedItemKey;
    [Authored] int _syncRequestLevelInterval;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        DefaultPlayerInventory.Data.RegisterItemChange(_upgradedItemKey.Key, OnItemUpgraded);
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        DefaultPlayerInventory.Data.UnregisterItemChange(_upgradedItemKey.Key, OnItemUpgraded);
    }

    void OnItemUpgraded(string itemKey, int oldCount, int newCount)
    {
        if (newCount >= 1 && _syncRequestLevelInterval != 0 && newCount % _syncRequestLevelInterval == 0)
            DS_GameCloudSyncPersistent.GlobalSingle.RequestUpload("Upgrade_" + _upgradedItemKey.MinimizedKey);
    }
}
