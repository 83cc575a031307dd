namespace Blastrix;

/// <summary>Offers an actor's challenge to the player.</summary>
public interface IChallengeOfferDisplay
{
    /// <summary>Shows a button over the transform. Calls back when the player has passed the challenge.</summary>
    void ShowButton(Action onChallengePassed, Transform followTransform);
    void HideButton();
}

/// <summary>A challenge that takes place in a panel, which raises an event when it is passed.</summary>
public class ACS_ChallengeOfferWithPanel : ActorMonoService<IChallengeOfferDisplay>, IChallengeOfferDisplay
{
    [Authored] string _dialogue = "";
    [Authored] GenericKey _panelKey;
    [Authored] EventField _panelCompleted = new();
    bool _showRequested;

    public event Action? OnChallengePassed;

    protected override bool BeginOnActorInitialize => true;
    protected override IChallengeOfferDisplay Service => this;

    public override void OnServiceBegin() { }

    public override void OnServiceStop()
    {
        StopWaiting();
        HideButton();
    }

    public void ShowButton(Action onChallengePassed, Transform followTransform)
    {
        OnChallengePassed = onChallengePassed;
        _showRequested = GlobalServices.TryGetService<IChallengeOfferButtonWithPanel>(out var button);
        button?.Show(followTransform, _dialogue, OnClicked);
    }

    public void HideButton()
    {
        if (_showRequested && GlobalServices.TryGetService<IChallengeOfferButtonWithPanel>(out var button)) button.Hide();
        _showRequested = false;
    }

    void OnClicked()
    {
        if (!GlobalServices.TryGetService<IGameStateDependentPanelProvideService>(out var panels)) return;
        HideButton();
        StopWaiting(); // after a panel that was closed without a win
        _panelCompleted.Register(Actor, OnPanelCompleted);
        panels.PreparePanel(_panelKey, null, null, alsoOpen: true);
    }

    void OnPanelCompleted(EventArgs args)
    {
        StopWaiting();
        OnChallengePassed?.Invoke();
    }

    void StopWaiting() => _panelCompleted.Unregister(Actor, OnPanelCompleted);
}

/// <summary>The button over whoever offers a challenge, shared by all of them.</summary>
public interface IChallengeOfferButtonWithPanel
{
    /// <summary>An empty text keeps the previous one.</summary>
    void Show(Transform followTransform, string dialogue, Action onClicked);
    void Hide();
}

public class Button_ChallengeOfferWithPanel : WorldButtonActor<IChallengeOfferButtonWithPanel>, IChallengeOfferButtonWithPanel
{
    [Authored] Label _dialogueText;
    Action? _onClicked;

    public void Show(Transform followTransform, string dialogue, Action onClicked)
    {
        _onClicked = onClicked;
        FollowingButton.Activate(followTransform);
        if (dialogue.Length > 0) _dialogueText.Text = dialogue;
    }

    public void Hide()
    {
        _onClicked = null;
        FollowingButton.Deactivate();
    }

    protected override void OnPressed() => _onClicked?.Invoke();
}
