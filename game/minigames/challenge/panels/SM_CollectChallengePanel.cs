/*
 * Chooses which of four sub-states the challenge panel shows, and publishes the choice in
 * DS_CollectChallengePanel. The entry first requests an update of the challenge, so that the
 * choice of the initial state rests on current data. After that, a changed challenge, a changed
 * collected flag or a challenge notification leads to a new choice through Choose. If the
 * challenge disappears, the panel closes instead.
 */
namespace Blastrix;

public enum CollectChallengePanelState { None = 0, Succeed = 1, Failed = 2, InProgress = 3, Collected = 4 }

public class DS_CollectChallengePanel : DataSet
{
    [Authored] CollectChallengePanelState _currentState;

    public event Action<CollectChallengePanelState, CollectChallengePanelState>? onCurrentStateChanged;

    public CollectChallengePanelState CurrentState
    {
        get => _currentState;
        set
        {
            var old = _currentState;
            _currentState = value;
            // The field is already set here, so a listener that reads CurrentState gets the new
            // value. Setting the same value again raises nothing.
            if (old != value) onCurrentStateChanged?.Invoke(old, value);
        }
    }
}

public class MNF_CollectChallengePanel : TemplateSingleDataManifest<DS_CollectChallengePanel>;

/// <summary>Shows the ranking while the challenge runs, and then its result.</summary>
public class SM_CollectChallengePanel : BranchMonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_CollectChallengePanel> _collectChallengePanel = new();
    [Authored] EventField _updateChallengeRequest = new();
    [Authored] EventField<CollectChallengeNotification> _challengeNotification = new();
    [Authored] StateField _succeed = new();
    [Authored] StateField _failed = new();
    [Authored] StateField _inProgress = new();
    [Authored] StateField _collected = new();

    protected override IActorState? InitialState => GetCurrentState();

    protected override void OnInitialize(ISOPool? pool)
    {
        // GetCurrentState hands out the states of these fields, so a new face has to be added here
        // as well as there.
        foreach (var face in (StateField[])[_succeed, _failed, _inProgress, _collected]) face.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnEnter()
    {
        // Otherwise, a challenge that has just ended would not have a ranking yet.
        _updateChallengeRequest.Raise(Actor);
        base.OnEnter();
        var challenge = DS_CollectChallengeGlobalPersistent.GlobalSingle;
        challenge.onCurrentChallengeChanged += OnCurrentChallengeChanged;
        challenge.onChallengeRewardsCollectedChanged += OnRewardsCollectedChanged;
        UntilExit(() =>
        {
            challenge.onCurrentChallengeChanged -= OnCurrentChallengeChanged;
            challenge.onChallengeRewardsCollectedChanged -= OnRewardsCollectedChanged;
        });
        RegisterToEventField(_challengeNotification, (_, _) => Choose());
    }

    protected override void OnExit()
    {
        base.OnExit();
        // The next entry therefore reports a change even if it shows the same face as this one.
        _collectChallengePanel.Required.CurrentState = CollectChallengePanelState.None;
    }

    /// <summary>
    /// Not a plain getter: it also sets CurrentState, so its listeners are called before the switch
    /// to the returned state. Returns null if there is no challenge.
    /// </summary>
    public IActorState? GetCurrentState()
    {
        var face = FaceOf(DS_CollectChallengeGlobalPersistent.GlobalSingle);
        _collectChallengePanel.Required.CurrentState = face;
        return face switch
        {
            CollectChallengePanelState.InProgress => _inProgress.State,
            CollectChallengePanelState.Collected => _collected.State,
            CollectChallengePanelState.Succeed => _succeed.State,
            CollectChallengePanelState.Failed => _failed.State,
            _ => null,
        };
    }

    /// <summary>
    /// Derives the face from the saved data alone. A running challenge comes first, and collected
    /// rewards come before the result, so Succeed and Failed only appear while the collected flag
    /// is unset.
    /// </summary>
    static CollectChallengePanelState FaceOf(DS_CollectChallengeGlobalPersistent saved)
    {
        if (saved.CurrentChallenge is not { } challenge) return CollectChallengePanelState.None;
        if (saved.IsChallengeRunning) return CollectChallengePanelState.InProgress;
        if (saved.ChallengeRewardsCollected) return CollectChallengePanelState.Collected;
        // The list is in order of rank, so its first entries are the winners. With three winners,
        // a user in fourth place gets Failed. A list shorter than that is taken whole.
        var winners = challenge.OnChallengeCompletedPlayerSortedIDList.Take(DS_CollectChallengeGlobal.GlobalSingle.WinnerCount);
        return winners.Contains(GlobalServices.GetService<IPlayerDBService>().GetUserPlayer().ID) ? CollectChallengePanelState.Succeed
            : CollectChallengePanelState.Failed;
    }

    void OnCurrentChallengeChanged(CollectChallengeData? old, CollectChallengeData? current)
    {
        // No face belongs to a missing challenge, so there would be no state to switch to.
        if (current is null) ToggleableRequestProvider.CloseToggleable(Actor.ActorID);
        else Choose();
    }

    void OnRewardsCollectedChanged(IActor? actor, bool old, bool isCollected) => Choose();

    /// <summary>
    /// One change can arrive through several of the events, so a state that is already entered is
    /// left alone.
    /// </summary>
    void Choose() => SwitchStateIfNotEntered(GetCurrentState());
}
