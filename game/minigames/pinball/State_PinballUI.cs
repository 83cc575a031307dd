namespace Blastrix;

/// <summary>
/// The score panel beside a pinball table. It explains the controls, gives out prizes as soon as their targets are reached, and shows the
/// result when all balls are lost.
/// </summary>
public class State_PinballUI : MonoStateComponent
{
    const float SecondsUntilButtons = 2, SecondsUntilInput = 0.5f, SecondsOfFlipTutorial = 4;
    /// <summary>Before better prizes replace those that have all been won.</summary>
    const float SecondsUntilNextPrizes = 2;
    /// <summary>The score jumps when it grows by at least this much at once.</summary>
    const double GreatGain = 500;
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
    /// <summary>The prizes that were completed last in this game, and have been replaced since.</summary>
    List<DS_PinballGlobal.PinballPrize> _completedPrizes = [];
    /// <summary>The launch tutorials that wait for the flip tutorial to be dismissed.</summary>
    int _showTutRequests;
    /// <summary>Whoever has launched a ball needs no more lessons.</summary>
    bool _hasLaunched;

    DS_PinballGlobal Pinball => _pinballGlobal.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        var pinball = Pinball;
        CreatePrizes();
        UpdateUI(pinball.TotalScore);
        OnBallCountChanged(pinball.CurrentBallCount);
        (_showTutRequests, _hasLaunched, _completedPrizes) = (0, false, []);
        pinball.CanInput = false;
        Show(_tapButton, false);
        Show(_endGameButton, false);
        _flipTutorial.SetActive(true);
        _kickStartTutorial.SetActive(false);
        _endPanel.SetActive(false);

        pinball.onTotalScoreChanged += OnScoreChanged;
        pinball.onBallCountChanged += OnBallCountChanged;
        pinball.onBallLaunched += OnBallLaunched;
        _showKickStartTutorial.Register(null, OnLaunchTutorialRequested);
        _retryButton.Clicked += OnRetry;
        _tapButton.Clicked += OnTapped;
        StartRoutine(ShowButtons());
        StartRoutine(SkipTutorials());
        UntilExit(() =>
        {
            pinball.onTotalScoreChanged -= OnScoreChanged;
            pinball.onBallCountChanged -= OnBallCountChanged;
            pinball.onBallLaunched -= OnBallLaunched;
            _showKickStartTutorial.Unregister(null, OnLaunchTutorialRequested);
            _retryButton.Clicked -= OnRetry;
            _tapButton.Clicked -= OnTapped;
            StopAllRoutines();
            Tweens.Kill(this);
        });
    }

    IEnumerator ShowButtons()
    {
        yield return Wait.RealSeconds(SecondsUntilButtons);
        Show(_tapButton, !Pinball.CanInput);
        Show(_endGameButton, true);
    }

    /// <summary>Whoever already knows the game can launch the first ball at once. The flip tutorial remains for a moment.</summary>
    IEnumerator SkipTutorials()
    {
        while (!Keyboard.IsHeld(Key.Space)) yield return Wait.Frame;
        if (_hasLaunched || Pinball.CurrentBallCount == 0) yield break;
        Show(_tapButton, false);
        Pinball.CanInput = true;
    }

    // Each prize is where the bar will be when the score reaches its target.
    void CreatePrizes()
    {
        foreach (var old in _prizeElements) Objects.Destroy(old.OrNull()?.sceneObject);
        _prizeElements = [];
        var prizes = Pinball.Prizes;
        if (_prizeVisualBlueprint is null || _prizeVisualContainer is null || prizes.Count == 0 || prizes[^1].ScoreTarget <= 0) return;
        _prizeElements = [.. prizes.Select(CreatePrize)];
    }

    PinballPrizeVisualElement CreatePrize(DS_PinballGlobal.PinballPrize prize, int index)
    {
        var rect = (RectTransform)Objects.Clone(_prizeVisualBlueprint!, _prizeVisualContainer!).transform;
        var prizes = Pinball.Prizes;
        rect.AnchorMin = rect.AnchorMin with { X = 0 };
        rect.AnchorMax = rect.AnchorMax with { X = 0 };
        rect.Pivot = rect.Pivot with { X = 0.5f };
        var x = _prizeVisualContainer!.Size.X * (float)(prize.ScoreTarget / prizes[^1].ScoreTarget);
        rect.AnchoredPosition = new(index == prizes.Count - 1 ? x - _lastPrizeSpacing : x, 0);
        var element = rect.GetComponent<PinballPrizeVisualElement>()!;
        element.SetPrize(prize.Prize, prize.ScoreTarget);
        return element;
    }

    void OnScoreChanged(double old, double score)
    {
        var won = Pinball.LastClaimedPrizes.Count;
        if (Pinball.TryClaimPrizes() == Pinball.Prizes.Count - 1) StartRoutine(OfferNextPrizes());
        if (Pinball.LastClaimedPrizes.Count > won) PinballEffects.Play(_prizeSound, Pinball.KickStartPoint.Position);
        UpdateUI(score);
        if (score - old < GreatGain || _scoreText is null) return;
        Tweens.Kill(_scoreText.transform);
        _scoreText.transform.LocalScale = Vector3.One;
        _scoreText.transform.PunchScale(new(0.25f), 0.5f);
    }

    IEnumerator OfferNextPrizes()
    {
        yield return Wait.Seconds(SecondsUntilNextPrizes);
        // After the last ball, the end screen still shows the won ones.
        var won = Pinball.Prizes;
        if (Pinball.CurrentBallCount == 0 || !Pinball.TryOfferNextPrizes()) yield break;
        _completedPrizes = won;
        CreatePrizes();
        OnScoreChanged(Pinball.TotalScore, Pinball.TotalScore);
    }

    void UpdateUI(double score)
    {
        var prizes = Pinball.Prizes;
        var next = prizes.Skip(Pinball.NextPrizeIndex).Concat(Pinball.LaterPrizes.SelectMany(later => later.Prizes)).FirstOrDefault();
        _scoreText?.Text = DS_PinballGlobal.FormatScore(score);
        _progressBar?.Value = Pinball.GetOverallProgress();
        _nextTargetText?.Text = next is null ? "MAX" : DS_PinballGlobal.FormatScore(next.ScoreTarget);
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
        Show(_retryButton, Pinball.NextPrizeIndex < Pinball.Prizes.Count || Pinball.LaterPrizes.Count > 0);
        var filled = ShowEndPrizes();
        _progressBarEndScreen.Value = 0;
        _endPanel.SetActive(true);
        Tweens.To(() => _progressBarEndScreen.Value, value => _progressBarEndScreen.Value = value, filled, 1, this).Eased(Ease.OutCubic).Delayed(0.25f);
    }

    /// <summary>Returns how far the bar is filled.</summary>
    float ShowEndPrizes()
    {
        // What has been won is better news than what comes next, which the score panel shows.
        var prizes = _completedPrizes.Count > 0 && Pinball.NextPrizeIndex == 0 ? _completedPrizes : Pinball.Prizes;
        var filled = 0f;
        var isNext = true;
        for (var i = 0; i < _endPanelPrizeElements.Length; i++)
        {
            var (element, prize) = (_endPanelPrizeElements[i], prizes[i]);
            element.SetPrize(prize.Prize, prize.ScoreTarget);
            Show(element, prize);
            if (prize.Claimed) filled = _endPositions[i];
            else if (isNext)
            {
                isNext = false;
                var (from, start) = i == 0 ? (0, 0) : ((long)prizes[i - 1].ScoreTarget, _endPositions[i - 1]);
                var share = ((long)Pinball.TotalScore - from) / (float)((long)prize.ScoreTarget - from);
                filled = float.Lerp(start, _endPositions[i], share.Clamp01());
            }
        }
        return filled;
    }

    void OnRetry()
    {
        _endPanel.SetActive(false);
        Show(_endGameButton, true);
        Show(_tapButton, _kickStartTutorial.ActiveSelf);
        Pinball.CanInput = true;
        _completedPrizes = [];
        if (Pinball.TryOfferNextPrizes()) CreatePrizes();
        Pinball.RequestRestart();
    }

    void OnTapped()
    {
        Show(_tapButton, false);
        _kickStartTutorial.SetActive(false);
        if (_flipTutorial.ActiveSelf)
        {
            _flipTutorial.SetActive(false);
            ShowLaunchTutorial();
        }
        else if (_showTutRequests > 0)
        {
            _showTutRequests--;
            ShowLaunchTutorial();
        }
        StartRoutine(AllowInput());
    }

    IEnumerator AllowInput()
    {
        yield return Wait.RealSeconds(SecondsUntilInput);
        if (Pinball.CurrentBallCount > 0) Pinball.CanInput = true;
    }

    void OnBallLaunched()
    {
        _hasLaunched = true;
        _kickStartTutorial.SetActive(false);
        Show(_tapButton, false);
        if (_flipTutorial.ActiveSelf) StartRoutine(HideFlipTutorial());
    }

    IEnumerator HideFlipTutorial()
    {
        yield return Wait.Seconds(SecondsOfFlipTutorial);
        _flipTutorial.SetActive(false);
    }

    void OnLaunchTutorialRequested(EventArgs args)
    {
        if (_hasLaunched) return;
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
