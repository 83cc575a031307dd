namespace Blastrix;

/// <summary>A rig camera of the scene and the key that selects it.</summary>
public struct EnCameraData
{
    public GenericKey GenericKey;
    public RigCamera Camera;
}

/// <summary>The level's cameras, the active one, and the default follow target.</summary>
public class EnCameraDataset : DataSet
{
    /// <summary>The rig shows the camera with the highest priority: the active one has this value, all others 0.</summary>
    public const int ActivePriority = 10;

    public Camera? GamePlayCamera;
    public Camera? GamePlayUICamera;
    public GenericKey InitialCameraKey;
    /// <summary>The camera that is shown when a request ends. Defaults to the first one.</summary>
    public GenericKey? DefaultCameraKey;
    public Transform? DefaultFollowedTransform;
    public EnCameraData[] CameraDatas = [];
    string? _activeCameraKey;

    /// <summary>Arguments: owner, old key, new key.</summary>
    public event Action<IActor?, string?, string?>? onActiveCameraKeyChanged;

    public Dictionary<string, RigCamera> CameraDictionary { get; } = [];

    public string? ActiveCameraKey { get => _activeCameraKey; set => Change(ref _activeCameraKey, value, onActiveCameraKeyChanged); }

    /// <summary>Null if no camera here has the active key.</summary>
    public RigCamera? ActiveCamera => FindCamera(_activeCameraKey);

    public void AddCamera(string key, RigCamera camera, bool alsoSetAsActive)
    {
        CameraDictionary[key] = camera;
        if (alsoSetAsActive) ActiveCameraKey = key;
        else camera.Priority = 0;
    }

    public void RemoveCamera(string key)
    {
        if (!CameraDictionary.ContainsKey(key)) return;
        if (key == _activeCameraKey) ActiveCameraKey = DefaultCameraKey!.ID;
        CameraDictionary.Remove(key);
    }

    public RigCamera? FindCamera(string? key) =>
        key is not null && CameraDictionary.TryGetValue(key, out var camera) && camera.IsAlive() ? camera : null;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        foreach (var data in CameraDatas)
        {
            CameraDictionary[data.GenericKey.ID] = data.Camera;
            data.Camera.Priority = data.GenericKey == InitialCameraKey ? ActivePriority : 0;
        }
        if (!DefaultCameraKey.IsAlive()) DefaultCameraKey = InitialCameraKey;
        ActiveCameraKey = InitialCameraKey.ID;
    }
}

public class EnCameraManifest : MBDataSetManifest
{
    [Authored] DSInstaller<EnCameraDataset> _cameraDataset = new();
    [Authored] DSInstaller<RefVar<RigCamera>> _activeCamera = new();
    [Authored] DSInstaller<RefVar<Transform>> _followedTransform = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _cameraDataset.InstallField(actor);
        _activeCamera.InstallField(actor);
        _followedTransform.InstallField(actor);
    }

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_cameraDataset, _activeCamera, _followedTransform];
}
