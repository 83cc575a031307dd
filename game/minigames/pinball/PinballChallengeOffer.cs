/*
 * Connects a cave to the one offer button on the screen. ShowButton stores the cave's callback and
 * hands OnClicked to the button. A click raises OnChallengeAccepted, hides the button and starts
 * to wait for _challengeCompleted, which then runs the callback once. The index of the last prize
 * won decides the text, the state of each prize slot and whether the button can be pressed.
 */
namespace Blastrix;

/// <summary>Offers a game of pinball on a cave's behalf.</summary>
public interface IPinballChallengeOfferDisplay
{
    /// <param name="onChallengePassed">Called when the player has left the table.</param>
    /// <param name="completedIndex">The last prize that the player already has, or -1.</param>
    void ShowButton(Action onChallengePassed, IReadOnlyList<ItemKeyProviderCountPack> countPack, int completedIndex,
        Transform followTransform);
    void HideButton();
}

/// <summary>The button on the screen, shared by all caves.</summary>
public interface IPinballChallengeOfferButton
{
    void Show(Transform followTransform, string dialogue, IReadOnlyList<ItemKeyProviderCountPack> countPack, int completedIndex,
        Action onClicked);
    void Hide();
}

public class ACS_PinballChallengeOfferDisplay : ActorMonoService<IPinballChallengeOfferDisplay>, IPinballChallengeOfferDisplay
{
    /// <summary>Replaces the button's own text, unless it is empty.</summary>
    [Authored] string _dialogue = "";
    /// <summary>What the keeper says when there is nothing left to win.</summary>
    [Authored] string _wonAllDialogue = "";
    /// <summary>Raised when the player leaves the table.</summary>
    [Authored] EventField _challengeCompleted = new();
    Action? _onChallengePassed;
    /// <summary>
    /// Whether this display showed the shared button. Without it, a cave that stops could hide the
    /// offer of another one.
    /// </summary>
    bool _showRequested;

    public event Action? OnChallengeAccepted;
    public event Action? OnChallengePassed { add => _onChallengePassed += value; remove => _onChallengePassed -= value; }

    protected override bool BeginOnActorInitialize => true;
    protected override IPinballChallengeOfferDisplay Service => this;

    static IPinballChallengeOfferButton? Button => GlobalDataSets.TryGetDataSet<IPinballChallengeOfferButton>();

    public override void OnServiceBegin() { }

    public override void OnServiceStop()
    {
        StopWaiting();
        HideButton();
    }

    public void ShowButton(Action onChallengePassed, IReadOnlyList<ItemKeyProviderCountPack> countPack, int completedIndex,
        Transform followTransform)
    {
        _onChallengePassed = onChallengePassed;
        if (Button is not { } button) return;
        // With three prizes, an index of -1, 0 or 1 gives the normal text, and 2 the text for a
        // player who has won them all. An empty list counts as won, too.
        button.Show(followTransform, completedIndex < countPack.Count - 1 ? _dialogue : _wonAllDialogue, countPack,
            completedIndex, OnClicked);
        _showRequested = true;
    }

    public void HideButton()
    {
        if (!_showRequested) return;
        _showRequested = false;
        Button?.Hide();
    }

    /// <summary>For a game that was cut short.</summary>
    public void StopWaiting() => _challengeCompleted.Unregister(Actor, OnCompleted);

    void OnClicked()
    {
        OnChallengeAccepted?.Invoke();
        HideButton();
        // Removes a registration left from an earlier click, so that one completed game doesn't
        // run the callback twice.
        StopWaiting();
        _challengeCompleted.Register(Actor, OnCompleted);
    }

    void OnCompleted(EventArgs args)
    {
        // Unregisters before the callback, so the callback can offer the next game without this
        // one still listening.
        StopWaiting();
        _onChallengePassed?.Invoke();
    }
}

public class Button_PinballChallengeOffer : WorldButtonActor<IPinballChallengeOfferButton>, IPinballChallengeOfferButton
{
    class PinballChallengePrize
    {
        public SceneObject Container;
        public Mono_ItemIcon Icon;
        public Label Count;
        public SceneObject[] CollectedActivates = [], AvailableActivates = [];
    }

    [Authored] Label _dialogueText;
    [Authored] SceneObject _completedButton, _playButton;
    [Authored] List<PinballChallengePrize> _prizes = [];
    Action? _onClicked;

    /// <summary>
    /// Fills one slot per prize, by index. The list needs at least as many entries as _prizes, or
    /// the loop runs past its end.
    /// </summary>
    public void Show(Transform followTransform, string dialogue, IReadOnlyList<ItemKeyProviderCountPack> countPack, int completedIndex,
        Action onClicked)
    {
        _onClicked = onClicked;
        FollowingButton.Activate(followTransform);
        if (dialogue != "") _dialogueText.Text = dialogue;
        for (var i = 0; i < _prizes.Count; i++) Show(_prizes[i], countPack[i], isCollected: i <= completedIndex);

        // With three prizes, this is true from index 2. The button then stays visible as
        // completed, but cannot be pressed.
        var isCompleted = completedIndex >= countPack.Count - 1;
        _button.IsInteractable = !isCompleted;
        _completedButton.SetActive(isCompleted);
        _playButton.SetActive(!isCompleted);
    }

    public void Hide()
    {
        // A press that arrives after hiding does nothing.
        _onClicked = null;
        FollowingButton.Deactivate();
    }

    protected override void OnPressed() => _onClicked?.Invoke();

    static void Show(PinballChallengePrize slot, ItemKeyProviderCountPack prize, bool isCollected)
    {
        foreach (var shown in slot.CollectedActivates) shown.SetActive(isCollected);
        foreach (var shown in slot.AvailableActivates) shown.SetActive(!isCollected);
        slot.Count.Text = PinballPrizeVisualElement.FormatCount(prize.Count);
        slot.Icon.Configure(prize.ItemKey, "Default");
    }
}
