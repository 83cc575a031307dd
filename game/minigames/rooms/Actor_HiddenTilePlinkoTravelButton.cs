namespace Blastrix;

/// <summary>The button that takes the unit from a plinko cell back to the rail.</summary>
public interface IHiddenTilePlinkoTravelButtonController
{
    event Action? OnTravelRequested;
    void Show(Transform requestTransform);
    /// <summary>Only hides the button if it was last shown for this transform.</summary>
    void Hide(Transform requestTransform);
}

public class Actor_HiddenTilePlinkoTravelButton : WorldButtonActor<IHiddenTilePlinkoTravelButtonController>, IHiddenTilePlinkoTravelButtonController
{
    Transform? _requestTransform;

    public event Action? OnTravelRequested;

    /// <summary>Null on a map whose HUD has no such button.</summary>
    public static IHiddenTilePlinkoTravelButtonController? Find() => GlobalDataSets.TryGetDataSet<IHiddenTilePlinkoTravelButtonController>();

    protected override void OnStop()
    {
        base.OnStop();
        OnTravelRequested = null;
    }

    public void Show(Transform requestTransform) => FollowingButton.Activate(_requestTransform = requestTransform);

    public void Hide(Transform requestTransform)
    {
        if (requestTransform == _requestTransform) FollowingButton.Deactivate();
    }

    protected override void OnPressed() => OnTravelRequested?.Invoke();
}
