namespace Norvane;

/// <summary>
/// Base class for states that decide what a cloud sync transfers. They finish at once, but keep reacting to events until they exit.
/// </summary>
public abstract class State_CloudOperatingBase : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_SyncDataSaveDates> _cloudLastDataSyncDate = DSGetter<DS_SyncDataSaveDates>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_GameCloudSync> _gameSync = DSGetter<DS_GameCloudSync>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_GameCloudSyncPersistent> _gameSyncPersistent = DSGetter<DS_GameCloudSyncPersistent>.SingleGlobal();

    protected DS_GameCloudSync GameSync => _gameSync.Required;
    protected DS_GameCloudSyncPersistent GamePersistentSync => _gameSyncPersistent.Required;
    protected DS_SyncDataSaveDates SyncDataSaveDates => _cloudLastDataSyncDate.Required;
    protected Dictionary<string, DateTime> CloudLastDataUpdateDate => SyncDataSaveDates.CloudDatasetUpdateDates;
    protected Dictionary<string, DateTime> LocalLastDataUpdateDate => SyncDataSaveDates.LocalDatasetUpdateDates;
    protected Dictionary<string, List<string>> ForcedDownloadFields => SyncDataSaveDates.DownloadForcedFields;

    /// <summary>Adds the name to the list if needed, and updates the date that is stored under the key.</summary>
    protected void DeclareChanged(List<string> changed, string name, string updateTimeKey)
    {
        if (!changed.Contains(name)) changed.Add(name);
        LocalLastDataUpdateDate[updateTimeKey] = SyncDates.NowOrLater(updateTimeKey);
    }

    /// <summary>Call it after applying a download, so that the same values are not downloaded again.</summary>
    protected void DeclareTakenOver(string updateTimeKey)
    {
        if (IsNewerInCloud(updateTimeKey)) LocalLastDataUpdateDate[updateTimeKey] = CloudLastDataUpdateDate[updateTimeKey];
    }

    protected bool IsNewerInCloud(string updateTimeKey) =>
        CloudLastDataUpdateDate.TryGetValue(updateTimeKey, out var date)
        && date.IsNewerThan(LocalLastDataUpdateDate.GetValueOrDefault(updateTimeKey));
}

/// <summary>Whether accounts, documents and files are available at the moment.</summary>
public static class CloudConnection
{
    public static bool IsReady =>
        GlobalServices.TryGetService<IAuthenticationService>(out var login) && (login.IsSignedIn || login.IsSigningIn)
        && GlobalServices.TryGetService<IFirebaseFireStoreService>(out var documents) && documents.IsReady
        && GlobalServices.TryGetService<IFirebaseStorageService>(out var files) && files.IsReady
        && (IsOnThisComputer || Device.IsReachable);

    /// <summary>Then no network is needed, and no other computer writes to this cloud.</summary>
    public static bool IsOnThisComputer => GlobalServices.TryGetService<BackendChoice>(out var backends) && backends.IsLocal;
}
