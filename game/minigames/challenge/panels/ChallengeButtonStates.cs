/*
 * Runs the challenge button at the base and the strip below it. One state requests the button
 * while challenges are available. A click on it only prepares the panel that fits the saved
 * challenge and the current search, and the panel is opened when the prepare service reports back.
 * The markers on the button react to events, while the strip looks at the same data four times a
 * second and also asks for an update once the time is over.
 */
namespace Blastrix;

/// <summary>The button of the challenge at the base.</summary>
public class Actor_CollectChallengeNotification : CoreActor
{
    /// <summary>Marks a challenge that the player can join, and one whose prize is waiting.</summary>
    [Authored] SceneObject _newChallenge, _completedChallenge;

    public SceneObject NewChallenge => _newChallenge;
    public SceneObject CompletedChallenge => _completedChallenge;
}

/// <summary>Requests the button at the base while challenges are available.</summary>
public class State_CollectChallengePointNotificationRequest() : PointNotificationRequestState("MoneyChallengePointNotification")
{
    protected override void OnEnter()
    {
        base.OnEnter();
        var challenge = DS_CollectChallengeGlobal.GlobalSingle;
        // Applies the current value at once, because the subscription below only brings later
        // changes.
        Request(challenge.ChallengeAvailable);
        challenge.onChallengeAvailableChanged += Request;
        UntilExit(() => challenge.onChallengeAvailableChanged -= Request);
    }
}

/// <summary>Opens the panel that fits the state of the challenge, marks news, and shows the points from the last run.</summary>
public class State_CollectChallengeMinePointNotification : MonoStateComponent
{
    /// <summary>The coins of the sale are counted first.</summary>
    const float TicketDelay = 2.5f;

    [Authored, Resolved] DSGetter<IMineChallengePanelsPrepareService> _mineChallengePanelPrepare = new();
    [Authored, Resolved] DSGetter<ICurveMotionItemSpawner> _curveMotionItemSpawner = DSGetter<ICurveMotionItemSpawner>.SingleGlobal();
    [Authored] EventField _updateChallengeRequest = new();
    [Authored] EventField<CollectChallengeNotification> _challengeChanged = new();
    /// <summary>Where the tickets land.</summary>
    [Authored] Transform _targetTransform;
    [Authored] TweenClipPlayer _ticketAdded;
    [Authored] Label _addedTicketCount;
    [Authored] Button _button;
    [Authored] GenericKey _winChallengePanel;
    [Authored] GenericKey _joinChallengePanel;
    [Authored] GenericKey _searchingChallengePanel;

    static DS_CollectChallengeGlobalPersistent Saved => DS_CollectChallengeGlobalPersistent.GlobalSingle;
    static DS_CollectChallengeMineGlobal Mine => DS_CollectChallengeMineGlobal.GlobalSingle;
    /// <summary>
    /// Collected rewards count as searching too, so a click after the prize was taken leads to the
    /// search panel even if no search time is running.
    /// </summary>
    static bool IsSearching => Saved.ChallengeRewardsCollected || Mine.IsSearching;
    /// <summary>
    /// Also false if there is no challenge at all.
    /// </summary>
    static bool IsCompleted => Saved.CurrentChallenge is { IsCompleted: true };

    protected override void OnEnter()
    {
        base.OnEnter();
        // A challenge that has ended in the meantime is completed now.
        _updateChallengeRequest.Raise(Actor);
        // The request above is raised before this registration, so the direct call below is what
        // shows its outcome.
        RegisterToEventField(_challengeChanged, (_, _) => ShowNotification(false));
        ShowNotification(false);
        // The exit handler captures this object, so it unsubscribes from the same one that was
        // subscribed to.
        var saved = Saved;
        saved.onChallengeCompleteInformedChanged += ShowNotification;
        saved.onChallengeStartInformedChanged += ShowNotification;
        _button.Clicked += OnButtonClicked;
        UntilExit(() =>
        {
            saved.onChallengeCompleteInformedChanged -= ShowNotification;
            saved.onChallengeStartInformedChanged -= ShowNotification;
            _button.Clicked -= OnButtonClicked;
        });
        var panels = _mineChallengePanelPrepare.Required;
        // These handlers are the second half of a click: OnButtonClicked prepares a panel, and
        // they open it.
        panels.onSearchPanelPrepared += OnSearchPanelPrepared;
        panels.onJoinPanelPrepared += OnJoinPanelPrepared;
        panels.onMainPanelPrepared += OnMainPanelPrepared;
        UntilExit(() =>
        {
            panels.onSearchPanelPrepared -= OnSearchPanelPrepared;
            panels.onJoinPanelPrepared -= OnJoinPanelPrepared;
            panels.onMainPanelPrepared -= OnMainPanelPrepared;
        });

        // Hidden until ShowTickets has a number to show, and it stays hidden if there are no new
        // points.
        _ticketAdded.sceneObject.SetActive(false);
        var points = DS_CollectChallengeMineGlobalPersistent.GlobalSingle;
        if (points.UnNotifiedCurrencyCount <= 0) return;
        StartRoutine(ShowTickets(points.UnNotifiedCurrencyCount));
        // The routine received the number as an argument, so the reset doesn't change what it
        // shows. The same points aren't shown again at the next entry, even if an exit cuts the
        // animation short.
        points.UnNotifiedCurrencyCount = 0;
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
    }

    /// <summary>
    /// The argument is ignored; it is there so that the method fits the events of the two informed
    /// flags. The markers need opposite values of IsCompleted, so at most one is visible. Without a
    /// challenge, NewChallenge shows until ChallengeStartInformed is set.
    /// </summary>
    void ShowNotification(bool isInformed)
    {
        // The state only works on this type of actor, as the cast throws for another one.
        var marks = (Actor_CollectChallengeNotification)Actor;
        marks.NewChallenge.SetActive(!IsCompleted && !Saved.ChallengeStartInformed);
        marks.CompletedChallenge.SetActive(IsCompleted && !Saved.ChallengeCompleteInformed);
    }

    IEnumerator ShowTickets(int count)
    {
        // Both ends of the spawn range equal the number of points: 12 points give a stack of 12
        // and a range from 12 to 12. The label below has to wait for the yielded spawn, or it
        // would announce the tickets before they fly.
        yield return _curveMotionItemSpawner.Required.SpawnItem(new()
        {
            OrientatingArgs = new() { OrientateToCurve = true },
            MovementArgs = new()
            {
                SpawnTransform = GlobalDataSets.GetDataSet<DS_ItemFlyTransforms>().DefaultTransform,
                OptionalReachedTransform = _targetTransform,
                InitialDelay = TicketDelay,
                SplineType = CurveMotionSplineType.CurvedSpline,
                ScaleType = CurveMotionScaleType.SmallAtEnd,
            },
            ItemFlowArgs = new()
            {
                GivenItems = [new(Mine.ChallengeCurrency, count)],
                SpawnCountRange = new(count, count),
                SpawnPositionRandomnessForAxises = new(400),
            },
        });
        _addedTicketCount.Text = $"+{count}";
        _ticketAdded.sceneObject.SetActive(true);
        _ticketAdded.Play(() => _ticketAdded.sceneObject.SetActive(false));
    }

    void OnButtonClicked()
    {
        var panels = _mineChallengePanelPrepare.Required;
        // The search has to be checked first. A challenge whose rewards are collected can still be
        // the current one, and would otherwise open the main panel.
        if (IsSearching) panels.PrepareSearchPanel();
        else if (Saved.CurrentChallenge is not null) panels.PrepareMainPanel();
        else panels.PrepareJoinPanel();
    }

    void OnSearchPanelPrepared(IActor panel)
    {
        // The search can end while the panel is being prepared, so the condition is checked again,
        // and a late answer opens nothing.
        if (IsSearching) ToggleableRequestProvider.OpenToggleable(_searchingChallengePanel);
    }

    void OnJoinPanelPrepared(IActor panel) => ToggleableRequestProvider.OpenToggleable(_joinChallengePanel);
    void OnMainPanelPrepared(IActor panel) => ToggleableRequestProvider.OpenToggleable(_winChallengePanel);
}

/// <summary>The strip below the button: shows the state of the challenge or the remaining time.</summary>
public class State_CollectChallengeMinePointNotificationBottom : MonoStateComponent
{
    static readonly Wait _untilNextLook = Wait.Seconds(0.25f);

    [Authored] SceneObject _challengeInProgressDisplay;
    [Authored] SceneObject _searchingPlayerDisplay;
    [Authored] SceneObject _joinNowDisplay;
    [Authored] SceneObject _challengeCompleteDisplay;
    [Authored] Label _challengeInProgressText;
    [Authored] EventField _updateChallengeRequest = new();

    static DS_CollectChallengeGlobalPersistent Saved => DS_CollectChallengeGlobalPersistent.GlobalSingle;

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(Follow());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
    }

    // The display mostly changes with time, for which there are no events.
    IEnumerator Follow()
    {
        // Ends only when OnExit stops the routines. The first look comes before the first wait, so
        // the strip doesn't start with an outdated display.
        while (true)
        {
            EvaluateDisplay();
            yield return _untilNextLook;
        }
    }

    void EvaluateDisplay()
    {
        // The order of the cases matters: a search hides everything else, and a challenge with
        // collected rewards shows as a search, not as complete. The last case is left for a
        // challenge that is over and whose rewards are still waiting.
        if (DS_CollectChallengeMineGlobal.GlobalSingle.IsSearching
            || Saved is { CurrentChallenge: not null, ChallengeRewardsCollected: true }) Show(_searchingPlayerDisplay);
        else if (Saved.CurrentChallenge is not { } challenge) Show(_joinNowDisplay);
        else if (Saved.IsChallengeRunning)
        {
            var left = challenge.GetTimeLeft(Clock.LocalTime);
            // From one hour on, the seconds are dropped: 45 minutes and 7 seconds give "45m 07s",
            // but 65 minutes give "01h 05m".
            _challengeInProgressText.Text =
                left.TotalHours < 1 ? State_CollectChallengePanel_Timer.Format(left) : left.FormatHours("{0:D2}h {1:D2}m");
            Show(_challengeInProgressDisplay);
        }
        else
        {
            // The time is over, but the result isn't settled yet. The request is repeated at each
            // look until IsCompleted is true, and the strip already shows the challenge as
            // complete.
            if (!challenge.IsCompleted) _updateChallengeRequest.Raise(Actor);
            Show(_challengeCompleteDisplay);
        }
    }

    /// <summary>
    /// Leaves just the given display active. It has to be in the list below, so a new display must
    /// be added there, or it would never appear and never be hidden.
    /// </summary>
    void Show(SceneObject display)
    {
        foreach (var other in (SceneObject[])[_challengeInProgressDisplay, _searchingPlayerDisplay, _joinNowDisplay,
            _challengeCompleteDisplay])
            other.SetActive(other == display);
    }
}
