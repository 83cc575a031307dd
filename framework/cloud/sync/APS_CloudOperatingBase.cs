namespace Norvane;

/// <summary>
/// Base class for services that each handle one kind of transfer with the cloud. They register as soon as they are created.
/// </summary>
public abstract class APS_CloudOperatingBase<T> : AwakeMonoService<T> where T : class
{
    [Authored] DSGetter<IAuthenticationService> _loginService = DSGetter<IAuthenticationService>.SingleGlobal();
    [Authored] DSGetter<DS_SyncDataSaveDates> _cloudLastDataSyncDate = DSGetter<DS_SyncDataSaveDates>.SingleGlobal();
    IFirebaseFireStoreService? _firebaseFireStoreService;
    IFirebaseStorageService? _firebaseStorageService;

    /// <summary>Names the service's transfer in the log.</summary>
    protected abstract string OperationName { get; }

    protected IAuthenticationService LoginService => _loginService.Data ?? _loginService.GetDataSet(null)!;
    protected DS_SyncDataSaveDates CloudLastDataSyncDate => _cloudLastDataSyncDate.Data ?? _cloudLastDataSyncDate.GetDataSet(null)!;
    protected Dictionary<string, DateTime> CloudLastDataUpdateDate => CloudLastDataSyncDate.CloudDatasetUpdateDates;
    protected Dictionary<string, DateTime> LocalLastDataUpdateDate => CloudLastDataSyncDate.LocalDatasetUpdateDates;
    protected Dictionary<string, List<string>> DownloadForcedFields => CloudLastDataSyncDate.DownloadForcedFields;

    protected bool IsSigningInOrSignedIn
    {
        get
        {
            if (_loginService.HasData || _loginService.TryGetDataSet(null))
                return _loginService.Required is { IsSignedIn: true } or { IsSigningIn: true };
            Log.Error("Login service dataset is missing.");
            return false;
        }
    }

    /// <summary>Null until the services have started, like <see cref="Storage"/>.</summary>
    protected IFirebaseFireStoreService? Firestore =>
        _firebaseFireStoreService ??= GlobalDataSets.TryGetDataSet<IFirebaseFireStoreService>();
    protected IFirebaseStorageService? Storage => _firebaseStorageService ??= GlobalDataSets.TryGetDataSet<IFirebaseStorageService>();

    public override void OnServiceBegin()
    {
        _cloudLastDataSyncDate.GetDataSet(null);
        _loginService.TryGetDataSet(null);
    }
}
