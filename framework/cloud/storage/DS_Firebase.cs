using System.Text.Json.Nodes;

namespace Norvane;

public interface IRemoteDataProvider
{
    JsonNode? GetRemoteData();
}

/// <summary>The status of the backend's start-up, and the remote values.</summary>
public class DS_Firebase : DataSet, IRemoteDataProvider
{
    public int RemoteConfigCacheExpirationHours = 48;
    bool _isFirebaseInitialized, _isRemoteConfigFetchAndReady;
    JsonNode? _remoteData;

    public event Action<bool>? onIsFirebaseInitializedChanged;
    public event Action<bool>? onIsRemoteConfigFetchAndReadyChanged;
    public event Action<JsonNode?>? onRemoteDataChanged;

    public bool IsFirebaseInitializeRequested { get; set; }
    /// <summary>True when documents and files can be used.</summary>
    public bool IsFirebaseInitialized
    {
        get => _isFirebaseInitialized;
        set => Change(ref _isFirebaseInitialized, value, onIsFirebaseInitializedChanged);
    }

    public bool IsRemoteConfigFetchAndReady
    {
        get => _isRemoteConfigFetchAndReady;
        set => Change(ref _isRemoteConfigFetchAndReady, value, onIsRemoteConfigFetchAndReadyChanged);
    }

    public bool MinimumVersionRequirementMet { get; set; } = true;

    public JsonNode? RemoteData
    {
        get => _remoteData;
        set
        {
            if (JsonNode.DeepEquals(_remoteData, value)) return;
            _remoteData = value;
            onRemoteDataChanged?.Invoke(value);
        }
    }

    public JsonNode? GetRemoteData() => RemoteData;

    /// <summary>Adds new remote values to the existing ones, and replaces those with the same name.</summary>
    public void Receive(JsonObject values)
    {
        var all = RemoteData is JsonObject old ? (JsonObject)old.DeepClone() : [];
        foreach (var (name, value) in values) all[name] = value?.DeepClone();
        var isNew = !JsonNode.DeepEquals(all, RemoteData);
        RemoteData = all;
        IsRemoteConfigFetchAndReady = true;
        if (!isNew) return;
        if (GlobalDataSets.TryGetDataSet<ListDataSet<IRemoteConfigTarget>>(out var targets))
            foreach (var target in targets.List.ToArray()) Guard.Run(() => target.NotifyRemoteFetchCompleted(all));
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IRemoteDataProvider>(context);
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        IsFirebaseInitializeRequested = IsFirebaseInitialized = IsRemoteConfigFetchAndReady = false;
        MinimumVersionRequirementMet = true;
        RemoteData = null;
        onIsFirebaseInitializedChanged = onIsRemoteConfigFetchAndReadyChanged = null;
        onRemoteDataChanged = null;
    }
}

public class SOManifest_Firebase : SODataSetManifest
{
    [Authored] DSInstaller<DS_Firebase> _firebase = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers() => [_firebase];
}
