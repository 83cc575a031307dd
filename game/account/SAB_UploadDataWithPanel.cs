namespace Blastrix;

/// <summary>Uploads when another feature starts its sequenced event, such as the button in the settings.</summary>
public class SAB_UploadDataWithPanel : CloudUploadBehaviour
{
    [Authored] AsyncEventField<CloudDataSyncRequest> _receivedCloudSyncRequest = new();

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _receivedCloudSyncRequest.TryRegisterEvent(null, OnRequested, "UploadDataWithPanel");
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _receivedCloudSyncRequest.TryUnregisterEvent(null);
    }

    // Not checked here: the sync refuses the request if there is no connection, and the sender is notified.
    void OnRequested(IEventContext? context, CloudDataSyncRequest request) => Upload(request);

    protected override void FinishOperation() => _receivedCloudSyncRequest.FinishOperation();
}
