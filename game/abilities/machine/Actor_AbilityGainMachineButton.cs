/*
 * Places one world button at the transform that asked for it last, and keeps that transform and
 * its callback as a pair until the button is hidden or the actor stops.
 */
namespace Blastrix;

/// <summary>The one button that all ability machines share. Only the machine that showed it last can hide it.</summary>
public interface IAbilityGainMachineButtonController
{
    void Show(Transform requestTransform, Action onClicked);
    void Hide(Transform requestTransform);
}

public class Actor_AbilityGainMachineButton : WorldButtonActor<IAbilityGainMachineButtonController>, IAbilityGainMachineButtonController
{
    Transform? _requestTransform;
    Action? _onClicked;

    protected override void OnStop()
    {
        base.OnStop();
        (_requestTransform, _onClicked) = (null, null);
    }

    public void Show(Transform requestTransform, Action onClicked)
    {
        (_requestTransform, _onClicked) = (requestTransform, onClicked);
        FollowingButton.Activate(requestTransform);
    }

    public void Hide(Transform requestTransform)
    {
        // If machine A shows the button and then B does, a late Hide from A fails this test and
        // leaves B's button up.
        if (requestTransform != _requestTransform) return;
        (_requestTransform, _onClicked) = (null, null);
        FollowingButton.Deactivate();
    }

    protected override void OnPressed() => _onClicked?.Invoke();
}
