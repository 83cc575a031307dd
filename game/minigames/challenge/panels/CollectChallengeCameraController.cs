namespace Blastrix;

/// <summary>Switches to the camera of the challenge while at least one request is active.</summary>
public class CollectChallengeCameraController : NonPersistentSingleton<CollectChallengeCameraController>
{
    [Authored] EventField<CameraChangeArgs> _cameraChange = new();
    [Authored] EventField _returnDefaultCameraEvent = new();
    [Authored] GenericKey _cameraKey;
    readonly List<string> _requestIDs = [];
    /// <summary>The camera of the base, which is not the default one.</summary>
    string _previousCamera = "";

    protected override void OnInitialize() { }

    protected override void OnValidDestroy()
    {
        if (_requestIDs.Count > 0) _returnDefaultCameraEvent.TryRaise(null);
    }

    /// <summary>Does nothing in a scene without a controller.</summary>
    public static void RequestCamera(string requestID) => Instance?.RequestCameraInstance(requestID);
    public static void RemoveCamera(string requestID) => Instance?.RemoveCameraInstance(requestID);

    public void RequestCameraInstance(string requestID)
    {
        if (_requestIDs.Contains(requestID)) return;
        _requestIDs.Add(requestID);
        if (_requestIDs.Count > 1) return;
        _previousCamera = GlobalDataSets.GetDataSet<EnCameraDataset>().ActiveCameraKey ?? "";
        _cameraChange.Raise(null, new(_cameraKey, 0, 0));
    }

    public void RemoveCameraInstance(string requestID)
    {
        if (_requestIDs.Remove(requestID) && _requestIDs.Count == 0) _cameraChange.Raise(null, new(_previousCamera, 0, 0));
    }
}
