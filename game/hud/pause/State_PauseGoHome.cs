namespace Blastrix;

/// <summary>The pause panel's button for going home. It presses the HUD's own button, so it only works where that one does.</summary>
public class State_PauseGoHome : MonoStateComponent
{
    [Authored] Button _button;
    [Authored] GenericKey _hud;
    Button? _home;

    protected override void OnEnter()
    {
        base.OnEnter();
        _home = GlobalServices.GetService<IToggleableProvideService>().GetToggleableIfPrepared(_hud.ID, out var hud)
            ? hud.GetDataSet<DS_InGamePanel>().RebaseButtonActor.OrNull()?.GetComponent<Button>()
            : null;
        _button.IsInteractable = _home is { IsActiveAndEnabled: true, CanInteract: true };
        _button.Clicked += GoHome;
        UntilExit(() => _button.Clicked -= GoHome);
    }

    void GoHome()
    {
        ToggleableRequestProvider.CloseToggleable(Actor.ActorID);
        _home?.Click();
    }
}
