namespace Norvane;

/// <summary>
/// Whether there is a network connection, and whether the tested addresses respond. Both are true until they are checked.
/// </summary>
public class DS_InternetConnection : DataSet<DS_InternetConnection>
{
    bool _hasInternetConnection = true, _canReachAdServices = true, _tryingToReachAdServices;

    public event Action<bool>? onHasInternetConnectionChanged;
    public event Action<bool>? onCanReachAdServicesChanged;
    public event Action<bool>? onTryingToReachAdServicesChanged;
    /// <summary>Called when all addresses have been tested again.</summary>
    public Action? onAdServiceConnectionTestEnded;

    public bool HasInternetConnection
    {
        get => _hasInternetConnection;
        set => Change(ref _hasInternetConnection, value, onHasInternetConnectionChanged);
    }

    public bool CanReachAdServices
    {
        get => _canReachAdServices;
        set => Change(ref _canReachAdServices, value, onCanReachAdServicesChanged);
    }

    public bool TryingToReachAdServices
    {
        get => _tryingToReachAdServices;
        set => Change(ref _tryingToReachAdServices, value, onTryingToReachAdServicesChanged);
    }
}

public class MNF_InternetConnection : TemplateSingleDataManifest<DS_InternetConnection>;
