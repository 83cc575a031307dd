namespace Norvane;

/// <summary>Whether there is a network, and whether what lies behind it answers. Until somebody looks, all is well.</summary>
public class DS_InternetConnection : DataSet<DS_InternetConnection>
{
    bool _hasInternetConnection = true, _canReachAdServices = true, _tryingToReachAdServices;

    public event Action<bool>? onHasInternetConnectionChanged;
    public event Action<bool>? onCanReachAdServicesChanged;
    public event Action<bool>? onTryingToReachAdServicesChanged;
    /// <summary>All addresses have been tried once more.</summary>
    public Action? onAdServiceConnectionTestEnded;

    public bool HasInternetConnection { get => _hasInternetConnection; set => Change(ref _hasInternetConnection, value, onHasInternetConnectionChanged); }
    public bool CanReachAdServices { get => _canReachAdServices; set => Change(ref _canReachAdServices, value, onCanReachAdServicesChanged); }
    public bool TryingToReachAdServices { get => _tryingToReachAdServices; set => Change(ref _tryingToReachAdServices, value, onTryingToReachAdServicesChanged); }
}

public class MNF_InternetConnection : TemplateSingleDataManifest<DS_InternetConnection>;
