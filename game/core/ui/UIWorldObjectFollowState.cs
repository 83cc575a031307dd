namespace Blastrix;

/// <summary>Keeps a UI object over a world object, using the global canvas and the gameplay camera.</summary>
[Toolkit]
public class UIWorldObjectFollowState() : EnUIWorldObjectFollowState(DSGetter<DS_Canvas>.SingleGlobal())
{
    [Authored, Resolved] DSGetter<EnCameraDataset> _cameraDataset = DSGetter<EnCameraDataset>.SingleGlobal();

    protected override Camera? Camera => _cameraDataset.Required.GamePlayCamera;
}

/// <summary>Only follows while its canvas group is visible.</summary>
[Toolkit]
public class UIWorldFollowIfVisibleState : UIWorldObjectFollowState
{
    [Authored] CanvasGroup _canvasGroup;

    protected override bool ShouldFollow => _canvasGroup.Alpha > 0;
}
