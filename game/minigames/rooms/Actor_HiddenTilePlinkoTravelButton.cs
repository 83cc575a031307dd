namespace Blastrix;

/// <summary>The buttons over a unit in a plinko cell: back to the rail, or out of the room.</summary>
public interface IHiddenTilePlinkoTravelButtonController
{
    event Action? OnTravelRequested;
    event Action? OnLeaveRequested;
    void Show(Transform requestTransform);
    /// <summary>Only hides the button if it was last shown for this transform.</summary>
    void Hide(Transform requestTransform);
}

public class Actor_HiddenTilePlinkoTravelButton
    : WorldButtonActor<IHiddenTilePlinkoTravelButtonController>, IHiddenTilePlinkoTravelButtonController
{
    [Authored] Button _leaveButton;
    Transform? _requestTransform;

    public event Action? OnTravelRequested;
    public event Action? OnLeaveRequested;

    /// <summary>Null on a map whose HUD has no such button.</summary>
    public static IHiddenTilePlinkoTravelButtonController? Find() =>
        GlobalDataSets.TryGetDataSet<IHiddenTilePlinkoTravelButtonController>();

    protected override void OnBegin()
    {
        base.OnBegin();
        _leaveButton.Clicked += OnLeavePressed;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _leaveButton.Clicked -= OnLeavePressed;
        OnTravelRequested = OnLeaveRequested = null;
    }

    public void Show(Transform requestTransform) => FollowingButton.Activate(_requestTransform = requestTransform);

    public void Hide(Transform requestTransform)
    {
        if (requestTransform == _requestTransform) FollowingButton.Deactivate();
    }

    protected override void OnPressed() => OnTravelRequested?.Invoke();

    void OnLeavePressed()
    {
        if (FollowingButton.IsActive) OnLeaveRequested?.Invoke();
    }
}
