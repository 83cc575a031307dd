namespace Norvane;

public interface IFirebaseSaveDeleteService
{
    bool IsReady { get; }
    /// <summary>Returns false if something could not be deleted. What has been deleted cannot be restored.</summary>
    Task<bool> DeleteAllSave();
}

/// <summary>Deletes all data of the player's account in the cloud. The save on this computer is kept.</summary>
public class APS_FirebaseSaveDelete : APS_CloudOperatingBase<IFirebaseSaveDeleteService>, IFirebaseSaveDeleteService
{
    const int MaxAttempts = 3;

    public bool IsReady => Firestore is { IsReady: true } && Storage is { IsReady: true };
    protected override string OperationName => "SAVE DELETE";
    protected override IFirebaseSaveDeleteService Service => this;

    public override void OnServiceBegin() { }
    public override void OnServiceStop() { }

    public async Task<bool> DeleteAllSave() => (await Task.WhenAll(DeleteDocuments(), DeleteSaveFiles())).All(isDeleted => isDeleted);

    public Task<bool> DeleteDocuments()
    {
        var sync = GlobalDataSets.GetDataSet<DS_GameCloudSync>();
        var tables = GlobalDataSets.GetOrAddDataset<ListDataSet<ICloudDatabaseSynced>>().List.Select(synced => synced.TableName)
            .Append(sync.InventoryTableName).Append(sync.VariablesTableName).Append(DS_SyncDataSaveDates.TableName).Distinct().ToArray();
        return Attempt(() => Firestore!.DeleteAllDocuments(tables));
    }

    public Task<bool> DeleteSaveFiles() => Attempt(() => Storage!.DeleteAllFiles());

    async Task<bool> Attempt(Func<Task<bool>> delete)
    {
        if (!IsSigningInOrSignedIn || !IsReady) return false;
        for (var i = 0; i < MaxAttempts; i++)
            if (await delete()) return true;
        return false;
    }
}
