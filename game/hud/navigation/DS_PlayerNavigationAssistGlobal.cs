namespace Blastrix;

public enum NavigationAssistType { IndicatorArrowOnPlayer = 0, HorizontalIndicatorArrowOnScreen = 1 }

/// <summary>Requests arrows to a target. Keep the object: it is needed to withdraw the request.</summary>
public class PlayerNavigationAssistRequest(NavigationAssistType[] assistTypes, Transform? target, Component? source)
{
    public NavigationAssistType[] AssistTypes = assistTypes;
    public Transform? Target = target;
    public Component? Source = source;

    public PlayerNavigationAssistRequest(Transform? target, params NavigationAssistType[] assistTypes) : this(assistTypes, target, null) { }
}

/// <summary>All targets of arrows, and all requesters that have disabled the arrows.</summary>
public class DS_PlayerNavigationAssistGlobal : DataSet<DS_PlayerNavigationAssistGlobal>
{
    /// <summary>Targets closer to the unit than this have no arrow.</summary>
    public float MinDistance;

    public event Action<PlayerNavigationAssistRequest>? onNavigationAssistAdded;
    public event Action<PlayerNavigationAssistRequest>? onNavigationAssistRemoved;
    public event Action<bool>? onNavigationDisabledChanged;

    public List<PlayerNavigationAssistRequest> NavigationAssists { get; } = [];
    public List<Component> NavigationDisableRequesters { get; } = [];
    public bool IsNavigationDisabled => NavigationDisableRequesters.Count > 0;

    public void AddNavigationAssist(PlayerNavigationAssistRequest request)
    {
        NavigationAssists.Add(request);
        onNavigationAssistAdded?.Invoke(request);
    }

    public void RemoveNavigationAssist(PlayerNavigationAssistRequest request)
    {
        if (NavigationAssists.Remove(request)) onNavigationAssistRemoved?.Invoke(request);
    }

    public void AddNavigationDisableRequester(Component requester)
    {
        if (NavigationDisableRequesters.Contains(requester)) return;
        NavigationDisableRequesters.Add(requester);
        if (NavigationDisableRequesters.Count == 1) onNavigationDisabledChanged?.Invoke(true);
    }

    public void RemoveNavigationDisableRequester(Component requester)
    {
        if (NavigationDisableRequesters.Remove(requester) && !IsNavigationDisabled) onNavigationDisabledChanged?.Invoke(false);
    }
}

public class MNF_PlayerNavigationAssistGlobal : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_PlayerNavigationAssistGlobal> _global = new();

    public override void OnInstallManifestData(IActor? actor) => _global.InstallField(actor);

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_global];
}
