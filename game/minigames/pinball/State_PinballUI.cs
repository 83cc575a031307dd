/*
 * Connects the score panel to the pinball data while the state is active: OnEnter fills the panel
 * and subscribes to events, and the function given to UntilExit undoes that. A score change claims
 * prizes before the panel is redrawn, and a ball count of 0 starts End, which shows the result.
 * Input is off on entry and comes on shortly after a tutorial is tapped away; End turns it off
 * again, and OnRetry turns it back on. Both tutorials share one tap button, so its visibility has
 * to follow them.
 */
namespace Blastrix;

/// <summary>
/// The score panel beside a pinball table. It explains the controls, gives out prizes as soon as their targets are reached, and shows the
/// result when all balls are lost.
/// </summary>
public class State_PinballUI : MonoStateComponent
{
    const float SecondsUntilButtons = 2, SecondsUntilInput = 0.5f;
    /// <summary>The positions of the prizes on the end screen's bar.</summary>
    static readonly float[] _endPositions = [0.1f, 0.5f, 1];

    [Authored, Resolved] DSGetter<DS_PinballGlobal> _pinballGlobal = DSGetter<DS_PinballGlobal>.SingleGlobal();
    [Authored] Slider? _progressBar;
    [Authored] Slider _progressBarEndScreen;
    [Authored] Label? _scoreText, _nextTargetText, _ballCountText;
    [Authored] Label _endScoreText;
    [Authored] SceneObject _flipTutorial, _kickStartTutorial;
    /// <summary>Dismisses a tutorial.</summary>
    [Authored] Button _tapButton;
    [Authored] SceneObject _endPanel;
    /// <summary>One of them is on the end screen: the first if the game has won a prize.</summary>
    [Authored] SceneObject? _endWonVisual, _endLostVisual;
    [Authored] Button _retryButton;
    /// <summary>Leaves the table. It raises the event itself.</summary>
    [Authored] Button _endGameButton;
    [Authored] SceneObject? _prizeVisualBlueprint;
    [Authored] RectTransform? _prizeVisualContainer;
    /// <summary>The distance of the last prize from the end of the bar.</summary>
    [Authored] float _lastPrizeSpacing = 20;
    [Authored] EventField _showKickStartTutorial = new();
    [Authored] PinballPrizeVisualElement[] _endPanelPrizeElements = [];
    [Authored] AudioClip? _prizeSound;
    PinballPrizeVisualElement[] _prizeElements = [];
    /// <summary>The launch tutorials that wait for the flip tutorial to be dismissed.</summary>
    int _showTutRequests;
    /// <summary>
    /// Set when a score change claims a prize and cleared on entry and on retry, so that the end
    /// screen judges only the current game.
    /// </summary>
    bool _hasWonPrize;

    DS_PinballGlobal Pinball => _pinballGlobal.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        var pinball = Pinball;
        CreatePrizes();
        UpdateUI(pinball.TotalScore);
        OnBallCountChanged(pinball.CurrentBallCount);
        (_showTutRequests, _hasWonPrize) = (0, false);
        pinball.CanInput = false;
        Show(_tapButton, false);
        Show(_endGameButton, false);
        _flipTutorial.SetActive(true);
        _kickStartTutorial.SetActive(false);
        _endPanel.SetActive(false);

        pinball.onTotalScoreChanged += OnScoreChanged;
        pinball.onBallCountChanged += OnBallCountChanged;
        _showKickStartTutorial.Register(null, OnLaunchTutorialRequested);
        _retryButton.Clicked += OnRetry;
        _tapButton.Clicked += OnTapped;
        StartRoutine(ShowButtons());
        UntilExit(() =>
        {
            pinball.onTotalScoreChanged -= OnScoreChanged;
            pinball.onBallCountChanged -= OnBallCountChanged;
            _showKickStartTutorial.Unregister(null, OnLaunchTutorialRequested);
            _retryButton.Clicked -= OnRetry;
            _tapButton.Clicked -= OnTapped;
            StopAllRoutines();
            // Ends the fill of the end screen's bar, which End starts with this state as its
            // owner.
            Tweens.Kill(this);
        });
    }

    IEnumerator ShowButtons()
    {
        // Until then, neither the first tutorial can be dismissed nor the table left with these
        // buttons.
        yield return Wait.RealSeconds(SecondsUntilButtons);
        Show(_tapButton, true);
        Show(_endGameButton, true);
    }

    // Each prize is where the bar will be when the score reaches its target.
    void CreatePrizes()
    {
        foreach (var old in _prizeElements) Objects.Destroy(old.OrNull()?.sceneObject);
        _prizeElements = [];
        var prizes = Pinball.Prizes;
        // CreatePrize divides by the last target, so it must be above 0. Without markers, UpdateUI
        // loops over an empty array.
        if (_prizeVisualBlueprint is null || _prizeVisualContainer is null || prizes.Count == 0 || prizes[^1].ScoreTarget <= 0) return;
        _prizeElements = [.. prizes.Select(CreatePrize)];
    }

    PinballPrizeVisualElement CreatePrize(DS_PinballGlobal.PinballPrize prize, int index)
    {
        var rect = (RectTransform)Objects.Clone(_prizeVisualBlueprint!, _prizeVisualContainer!).transform;
        var prizes = Pinball.Prizes;
        // With both anchors at the left edge and the pivot in the middle, the x below is the
        // distance of the marker's centre from that edge.
        rect.AnchorMin = rect.AnchorMin with { X = 0 };
        rect.AnchorMax = rect.AnchorMax with { X = 0 };
        rect.Pivot = rect.Pivot with { X = 0.5f };
        // In a container 400 wide with a last target of 1000, a prize at 250 is placed at 100. The
        // last one would be at 400, but the spacing of 20 moves it to 380.
        var x = _prizeVisualContainer!.Size.X * (float)(prize.ScoreTarget / prizes[^1].ScoreTarget);
        rect.AnchoredPosition = new(index == prizes.Count - 1 ? x - _lastPrizeSpacing : x, 0);
        var element = rect.GetComponent<PinballPrizeVisualElement>()!;
        element.SetPrize(prize.Prize, prize.ScoreTarget);
        return element;
    }

    void OnScoreChanged(double old, double score)
    {
        // A prize counts as won if this list is longer after the claim than before it.
        var won = Pinball.LastClaimedPrizes.Count;
        Pinball.TryClaimPrizes();
        if (Pinball.LastClaimedPrizes.Count > won)
        {
            _hasWonPrize = true;
            PinballEffects.Play(_prizeSound, Pinball.KickStartPoint.Position);
        }
        HideLaunchTutorial();
        // Comes after the claim, so that the next target and the markers already reflect the new
        // prizes.
        UpdateUI(score);
    }

    void UpdateUI(double score)
    {
        var prizes = Pinball.Prizes;
        var next = Pinball.NextPrizeIndex;
        _scoreText?.Text = DS_PinballGlobal.FormatScore(score);
        _progressBar?.Value = Pinball.GetOverallProgress();
        // An index equal to the count means that no target is left, and reading a prize there
        // would be out of range.
        _nextTargetText?.Text = next == prizes.Count ? "MAX" : DS_PinballGlobal.FormatScore(prizes[next].ScoreTarget);
        for (var i = 0; i < _prizeElements.Length; i++) Show(_prizeElements[i], prizes[i]);
    }

    static void Show(PinballPrizeVisualElement element, DS_PinballGlobal.PinballPrize prize)
    {
        if (prize.Claimed) element.SetUnlocked();
        else element.SetLocked();
    }

    void OnBallCountChanged(int count)
    {
        _ballCountText?.Text = Math.Max(count, 0).ToString();
        // Only a count of exactly 0 ends the game. A negative one is just shown as 0.
        if (count == 0) StartRoutine(End());
    }

    IEnumerator End()
    {
        Show(_endGameButton, false);
        Show(_tapButton, false);
        Pinball.CanInput = false;
        yield return Wait.Seconds(0.5f);
        _endScoreText.Text = DS_PinballGlobal.FormatScore(Pinball.TotalScore);
        // Unless nothing is left to win.
        Show(_retryButton, Pinball.NextPrizeIndex < Pinball.Prizes.Count);
        _endWonVisual?.SetActive(_hasWonPrize);
        _endLostVisual?.SetActive(!_hasWonPrize);
        var filled = ShowEndPrizes();
        // The bar starts empty, so that the tween fills it up to the computed share.
        _progressBarEndScreen.Value = 0;
        _endPanel.SetActive(true);
        Tweens.To(() => _progressBarEndScreen.Value, value => _progressBarEndScreen.Value = value, filled, 1, this).Eased(Ease.OutCubic)
            .Delayed(0.25f);
    }

    /// <summary>Returns how far the bar is filled.</summary>
    float ShowEndPrizes()
    {
        var prizes = Pinball.Prizes;
        var filled = 0f;
        var isNext = true;
        for (var i = 0; i < _endPanelPrizeElements.Length; i++)
        {
            // The element, its prize and its position on the bar share one index, so there must be
            // at least as many prizes and positions as elements.
            var (element, prize) = (_endPanelPrizeElements[i], prizes[i]);
            element.SetPrize(prize.Prize, prize.ScoreTarget);
            Show(element, prize);
            // Each claimed prize moves the fill to its own position, and the first unclaimed one
            // then adds the part of the way that has been covered.
            if (prize.Claimed) filled = _endPositions[i];
            else if (isNext)
            {
                isNext = false;
                var (from, start) = i == 0 ? (0, 0) : ((long)prizes[i - 1].ScoreTarget, _endPositions[i - 1]);
                // If the targets are 1000 and 3000 and the score is 2000 with the first prize
                // claimed, the share is 0.5. The bar then fills to halfway between 0.1 and 0.5,
                // which is 0.3.
                var share = ((long)Pinball.TotalScore - from) / (float)((long)prize.ScoreTarget - from);
                filled = float.Lerp(start, _endPositions[i], share.Clamp01());
            }
        }
        return filled;
    }

    void OnRetry()
    {
        _hasWonPrize = false;
        _endPanel.SetActive(false);
        Show(_endGameButton, true);
        // End has hidden this button, but a launch tutorial that is still open needs it to be
        // dismissed.
        Show(_tapButton, _kickStartTutorial.ActiveSelf);
        Pinball.CanInput = true;
        Pinball.RequestRestart();
    }

    void OnTapped()
    {
        // Hidden first, because ShowLaunchTutorial shows it again if another tutorial follows.
        Show(_tapButton, false);
        _kickStartTutorial.SetActive(false);
        if (_flipTutorial.ActiveSelf)
        {
            _flipTutorial.SetActive(false);
            ShowLaunchTutorial();
        }
        // A request that waited for the flip tutorial is used up by the same tap that closes it,
        // so the launch tutorial appears once. A second request would bring it back after the next
        // tap.
        if (_showTutRequests > 0)
        {
            _showTutRequests--;
            ShowLaunchTutorial();
        }
        StartRoutine(AllowInput());
    }

    IEnumerator AllowInput()
    {
        yield return Wait.RealSeconds(SecondsUntilInput);
        // The last ball may have been lost during the wait, and then the input must stay off for
        // the end screen.
        if (Pinball.CurrentBallCount > 0) Pinball.CanInput = true;
    }

    // The key that dismissed the flip tutorial may have been held until it launched the ball.
    void HideLaunchTutorial()
    {
        // Without this check, a score change during the flip tutorial would hide the button that
        // dismisses it.
        if (!_kickStartTutorial.ActiveSelf) return;
        _kickStartTutorial.SetActive(false);
        Show(_tapButton, false);
    }

    void OnLaunchTutorialRequested(EventArgs args)
    {
        // Keeps the two tutorials from being open together. OnTapped takes up the counted request.
        if (_flipTutorial.ActiveSelf) _showTutRequests++;
        else ShowLaunchTutorial();
    }

    void ShowLaunchTutorial()
    {
        _kickStartTutorial.SetActive(true);
        Show(_tapButton, true);
    }

    static void Show(Button button, bool isShown) => button.sceneObject.SetActive(isShown);
}
