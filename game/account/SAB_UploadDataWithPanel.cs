namespace Blastrix;

/// <summary>Uploads when another feature starts the sequenced event for it, such as the button in the settings.</summary>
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

    // The driver refuses the request if the cloud cannot be used, so the sender hears of that too.
    void OnRequested(IEventContext? context, CloudDataSyncRequest request) => Upload(request);

    protected override void FinishOperation() => _receivedCloudSyncRequest.FinishOperation();
}
