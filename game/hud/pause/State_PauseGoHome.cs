namespace Blastrix;

/// <summary>The pause panel's button for going home. It presses the HUD's own button, so it only works where that one does.</summary>
public class State_PauseGoHome : MonoStateComponent
{
    [Authored] Button _button;
    /// <summary>The tag of the HUD's button.</summary>
    [Authored] string _homeTag = "";
    Button? _home;

    protected override void OnEnter()
    {
        base.OnEnter();
        _home = Objects.FindByTag(_homeTag)?.GetComponent<Button>();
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
