namespace Blastrix;

/// <summary>The layers that the game camera draws, and requests that change its behaviour.</summary>
public class DS_BrixCamera : DataSet
{
    public Camera Camera;
    /// <summary>The layers that are drawn while a panel covers the world.</summary>
    public LayerMask FullScreenPanelRenderingMask;
    public LayerMask InGameRenderingMask;

    /// <summary>Panels and states that cover the world.</summary>
    public SignalingList<INorvaneObject, INorvaneObject> FullScreenRenderingRequesting { get; private set; } = null!;
    /// <summary>While this list has entries, the view may leave the map.</summary>
    public SignalingList<EngineObject, EngineObject> CameraLimitReleaseReqesting { get; private set; } = null!;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        FullScreenRenderingRequesting = new() { IsUnique = true };
        CameraLimitReleaseReqesting = new() { IsUnique = true };
    }
}

public class MNF_BrixCamera : MBDataSetManifest
{
    [Authored] DSInstaller<DS_BrixCamera> _brixCamera = new();

    public override void OnInstallManifestData(IActor? actor) => _brixCamera.InstallField(actor);
    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_brixCamera];
}
