/*
 * Shares one travel button among the pipes by remembering the transform that showed it last.
 * Hiding also drops the listeners, so a pipe has to subscribe again after each Show.
 */
namespace Blastrix;

/// <summary>The one button that all pipes share. Only the pipe that showed it last can hide it.</summary>
public interface IPipeTravelButtonController
{
    event Action OnTravelRequested;

    void Show(Transform requestTransform);
    void Hide(Transform requestTransform);
}

public class Actor_PipeTravelButton : WorldButtonActor<IPipeTravelButtonController>, IPipeTravelButtonController
{
    Transform? _requestTransform;

    public event Action? OnTravelRequested;

    protected override void OnStop()
    {
        base.OnStop();
        (_requestTransform, OnTravelRequested) = (null, null);
    }

    public void Show(Transform requestTransform)
    {
        _requestTransform = requestTransform;
        FollowingButton.Activate(requestTransform);
    }

    public void Hide(Transform requestTransform)
    {
        // If pipe A shows the button and then pipe B does, a late Hide from A must not take it
        // from B.
        if (requestTransform != _requestTransform) return;
        (_requestTransform, OnTravelRequested) = (null, null);
        FollowingButton.Deactivate();
    }

    protected override void OnPressed() => OnTravelRequested?.Invoke();
}
