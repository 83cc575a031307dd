namespace Blastrix;

/// <summary>
/// The user's current challenge, and which of its news they have seen. The names of the authored fields are part of the save format.
/// </summary>
public class DS_CollectChallengeGlobalPersistent : DataSet<DS_CollectChallengeGlobalPersistent>
{
    [Authored] CollectChallengeData? _currentChallenge;
    [Authored] bool _challengeRewardsCollected;
    [Authored] bool _challengeCompleteInformed;
    [Authored] bool _challengeStartInformed;
    /// <summary>The condition that determined <see cref="ExpectedSorting"/>; -1 directly after the start.</summary>
    public int ActiveConditionIndex;
    /// <summary>The player IDs in the order that the opponents aim for.</summary>
    public List<string> ExpectedSorting = [];
    public int ChallengeStartCount;

    public event Action<CollectChallengeData?, CollectChallengeData?>? onCurrentChallengeChanged;
    public event Action<float, float>? onCurrentChallengeScoreChanged;
    public event Action<IActor?, bool, bool>? onChallengeRewardsCollectedChanged;
    public event Action<bool>? onChallengeCompleteInformedChanged;
    public event Action<bool>? onChallengeStartInformedChanged;

    /// <summary>Also set after its end, until the next one starts.</summary>
    public CollectChallengeData? CurrentChallenge
    {
        get => _currentChallenge;
        set
        {
            var old = _currentChallenge;
            _currentChallenge = value;
            if (old != value) onCurrentChallengeChanged?.Invoke(old, value);
        }
    }

    /// <summary>0 without a challenge, in which case it cannot be set.</summary>
    public float CurrentChallengeScore
    {
        get => _currentChallenge?.Score ?? 0;
        set
        {
            if (_currentChallenge is not { } challenge) return;
            var old = challenge.Score;
            challenge.Score = value;
            if (!old.IsApproximately(value)) onCurrentChallengeScoreChanged?.Invoke(old, value);
        }
    }

    public bool ChallengeRewardsCollected
    {
        get => _challengeRewardsCollected;
        set
        {
            if (_challengeRewardsCollected == value) return;
            _challengeRewardsCollected = value;
            onChallengeRewardsCollectedChanged?.Invoke(Actor, !value, value);
        }
    }

    /// <summary>Whether the user has seen the result.</summary>
    public bool ChallengeCompleteInformed
    {
        get => _challengeCompleteInformed;
        set => Change(ref _challengeCompleteInformed, value, onChallengeCompleteInformedChanged);
    }

    /// <summary>Whether the user has seen that the challenge has started.</summary>
    public bool ChallengeStartInformed
    {
        get => _challengeStartInformed;
        set => Change(ref _challengeStartInformed, value, onChallengeStartInformedChanged);
    }

    /// <summary>Returns whether there is a challenge in which the user can still score.</summary>
    public bool IsChallengeRunning => _currentChallenge is { IsCompleted: false } challenge && !challenge.IsTimeOver(Clock.LocalTime);

    public void SetNewChallenge(CollectChallengeData? newChallenge)
    {
        var (old, oldScore) = (_currentChallenge, CurrentChallengeScore);
        var (wasCollected, wasCompleteInformed, wasStartInformed) =
            (_challengeRewardsCollected, _challengeCompleteInformed, _challengeStartInformed);
        if (newChallenge is not null) ChallengeStartCount++;
        _currentChallenge = newChallenge;
        _challengeRewardsCollected = _challengeCompleteInformed = _challengeStartInformed = false;

        if (old != newChallenge) onCurrentChallengeChanged?.Invoke(old, newChallenge);
        if (!oldScore.IsApproximately(0)) onCurrentChallengeScoreChanged?.Invoke(oldScore, 0);
        if (wasCollected) onChallengeRewardsCollectedChanged?.Invoke(Actor, true, false);
        if (wasCompleteInformed) onChallengeCompleteInformedChanged?.Invoke(false);
        if (wasStartInformed) onChallengeStartInformedChanged?.Invoke(false);
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        if (_currentChallenge is { Bots.Count: > 0 }) return;
        _currentChallenge = null;
        _challengeRewardsCollected = _challengeCompleteInformed = _challengeStartInformed = false;
        (ExpectedSorting, ActiveConditionIndex) = ([], 0);
    }
}
