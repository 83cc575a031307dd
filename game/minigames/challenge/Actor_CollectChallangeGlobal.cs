/*
 * Keeps the user's challenge going from start to result. Start requests, update requests and score
 * changes all lead to UpdateChallenge, which validates the opponents, moves their scores on, ranks
 * everybody and then checks the time. The order matters, since each step reads what the one before
 * has left in the challenge or in the shared global data. The availability providers can end all
 * this by clearing the current challenge.
 */
namespace Blastrix;

/// <summary>Starts the user's challenges, updates the opponents and the ranking, and completes a challenge when its time is over.</summary>
public class Actor_CollectChallangeGlobal : Actor
{
    [Authored] EventField<NewCollectChallengeRequest> _requestStartChallenge = new();
    [Authored] EventField<CollectChallengeNotification> _challengeNotification = new();
    [Authored] EventField _requestUpdateChallenge = new();

    public static DS_CollectChallengeGlobal ChallengeGlobal => DS_CollectChallengeGlobal.GlobalSingle;
    public static DS_CollectChallengeGlobalPersistent ChallengeGlobalPersistent => DS_CollectChallengeGlobalPersistent.GlobalSingle;
    public static BlastrixPlayerInformation PlayerInfo => GlobalServices.GetService<IPlayerDBService>().GetUserPlayer();
    public static string PlayerID => PlayerInfo.ID;
    static ICollectChallengeBotProvider BotProvider => GlobalServices.GetService<ICollectChallengeBotProvider>();

    public List<string> ExpectedSorting => ChallengeGlobalPersistent.ExpectedSorting;

    protected override void OnBegin()
    {
        base.OnBegin();
        var isAvailable = ChallengeGlobal.ChallengeAvailable;
        foreach (var provider in ChallengeGlobal.CollectChallangeAvailablityProviders)
        {
            provider.BeginIfNot();
            // Each provider has a veto, and so has the stored value: a single false makes the
            // challenge unavailable. The provider is begun before it is asked.
            isAvailable &= provider.IsChallengeAvailable;
            provider.onChallengeAvailableChanged += OnChallengeAvailableChanged;
        }
        ChallengeGlobal.ChallengeAvailable = isAvailable;
        OnChallengeAvailableChanged(isAvailable);

        ChallengeGlobalPersistent.onCurrentChallengeScoreChanged += OnScoreChanged;
        _requestUpdateChallenge.Register(this, OnUpdateRequested);
        _requestStartChallenge.Register(this, OnStartRequested);
        // Catches up on the time that has passed since the last update, and may complete the
        // challenge right away.
        UpdateChallenge(Clock.LocalTime, ChallengeGlobalPersistent.CurrentChallenge);
    }

    protected override void OnStop()
    {
        base.OnStop();
        ChallengeGlobalPersistent.onCurrentChallengeScoreChanged -= OnScoreChanged;
        _requestUpdateChallenge.Unregister(this, OnUpdateRequested);
        _requestStartChallenge.Unregister(this, OnStartRequested);
        foreach (var provider in ChallengeGlobal.CollectChallangeAvailablityProviders)
        {
            provider.StopIfNot();
            provider.onChallengeAvailableChanged -= OnChallengeAvailableChanged;
        }
    }

    /// <summary>Brings the opponents and the ranking up to date. After the end, this completes the challenge.</summary>
    public void UpdateChallenge(DateTime currentTime, CollectChallengeData? challengeData)
    {
        if (challengeData is not { } challenge) return;
        // If the computer's clock was set back, the challenge would last until that date.
        if (currentTime < challenge.StartTime && !challenge.IsCompleted) challenge.ShiftDate(0, (float)challenge.GetDuration().TotalHours);
        // Comes before the ranking, which leaves out opponents with unknown IDs. It also runs for
        // a completed challenge, whose ranking is still rebuilt below, while its scores no longer
        // change.
        ValidateBots(challenge);
        if (!challenge.IsCompleted)
        {
            UpdateExpectedSorting(challenge);
            // Raised before the opponents are updated, so that listeners have run by the time
            // their scores are calculated.
            ChallengeGlobal.onBotMinMaxScorePerMinuteAdditionEvaluationRequired?.Invoke();
            CollectChallengeBots.Update(challenge, ChallengeGlobal, ExpectedSorting, PlayerID, currentTime, Chance.Cosmetic);
        }
        Rank(challenge);
        TryComplete(currentTime, challenge);
    }

    void OnUpdateRequested(EventArgs args) => UpdateChallenge(Clock.LocalTime, ChallengeGlobalPersistent.CurrentChallenge);
    void OnScoreChanged(float old, float score) => UpdateChallenge(Clock.LocalTime, ChallengeGlobalPersistent.CurrentChallenge);
    void OnStartRequested(EventArgs args, NewCollectChallengeRequest request) => StartNewChallenge(request);

    // A challenge that becomes available is only offered after the next start of the game.
    static void OnChallengeAvailableChanged(bool isAvailable)
    {
        if (!isAvailable) ChallengeGlobalPersistent.CurrentChallenge = null;
    }

    void StartNewChallenge(NewCollectChallengeRequest request)
    {
        var (saved, now) = (ChallengeGlobalPersistent, Clock.LocalTime);
        // The counter rises after it is read: without a key, a count of 3 gives "Global3", and the
        // next challenge gets "Global4".
        var instanceID = (saved.Key ?? "Global") + ChallengeGlobal.GeneratedChallengeCount++;
        // An empty list counts as none. One opponent fewer than PlayerCount is generated, because
        // the user is a player too.
        var bots = request.PredefinedBots is { Count: > 0 } predefined ? predefined
            : BotProvider.GenerateBots(ChallengeGlobal.PlayerCount - 1);
        var challenge = new CollectChallengeData(now, now.AddHours(ChallengeGlobal.ChallengeDurationInHours), bots, instanceID);
        // Must be reset before UpdateChallenge, or a condition with the same or a lower index than
        // in the previous challenge would not determine a new place.
        saved.ActiveConditionIndex = -1;
        // Listeners to the new challenge read the ranking.
        UpdateChallenge(now, challenge);
        saved.SetNewChallenge(challenge);
        _challengeNotification.TryRaise(this, new(IsStarted: true));
    }

    void ValidateBots(CollectChallengeData challenge)
    {
        // Listens only during the validation. If an opponent gets another ID, the stored final
        // order is changed along with it, so that it does not keep the old one.
        foreach (var bot in challenge.Bots) bot.onIDChanged += OnBotIDChanged;
        BotProvider.ValidateBots(challenge.Bots);
        foreach (var bot in challenge.Bots) bot.onIDChanged -= OnBotIDChanged;

        void OnBotIDChanged(CollectChallengeBotData bot, string oldID, string newID)
        {
            var order = challenge.OnChallengeCompletedPlayerSortedIDList;
            for (var i = 0; i < order.Count; i++)
                if (order[i] == oldID) order[i] = newID;
        }
    }

    /// <summary>Determines the user's place once for each condition. The conditions are met one after another.</summary>
    void UpdateExpectedSorting(CollectChallengeData challenge)
    {
        var (saved, conditions) = (ChallengeGlobalPersistent, ChallengeGlobal.ChallengeConditions);
        // The last condition that is met counts, even if earlier ones are not. If none is met, the
        // index is -1, which is never above the active one, so the order stays as it is.
        var index = conditions.FindLastIndex(condition => condition.IsConditionMet(challenge));
        if (index <= saved.ActiveConditionIndex) return;
        saved.ActiveConditionIndex = index;
        saved.ExpectedSorting = [.. challenge.Bots.Select(bot => bot.ID)];
        // The place counts from 0: with four opponents, 1 puts the user second and 4 puts the user
        // last. The limit keeps Insert within the list if there are fewer opponents than
        // PlayerCount suggests.
        saved.ExpectedSorting.Insert(Math.Min(conditions[index].GetRandomPlace(ChallengeGlobal.PlayerCount), challenge.Bots.Count),
            PlayerID);
    }

    static void Rank(CollectChallengeData challenge)
    {
        var players = DS_PlayerDB.GlobalSingle.PlayerIDDictionary;
        var scores = new Dictionary<BlastrixPlayerInformation, float> { [PlayerInfo] = challenge.Score };
        foreach (var bot in challenge.Bots)
            if (players.TryGetValue(bot.ID, out var player)) scores[player] = bot.BotScore;
        // The sorting is stable: with equal scores, the user is first.
        ChallengeGlobal.ChallengePlayerScores = new(scores.OrderByDescending(entry => entry.Value));
    }

    void TryComplete(DateTime currentTime, CollectChallengeData challenge)
    {
        // A completed challenge returns here, so its final order is not appended a second time.
        if (!challenge.IsTimeOver(currentTime) || challenge.IsCompleted) return;
        var order = challenge.OnChallengeCompletedPlayerSortedIDList;
        order.AddRange(ChallengeGlobal.ChallengePlayerScores.Keys.Select(player => player.ID));
        // The index counts from 0, so with a WinnerCount of 3 the indexes 0 to 2 win. Rank always
        // enters the user, so the user is found in the order.
        var isWon = order.IndexOf(PlayerID) < ChallengeGlobal.WinnerCount;
        _challengeNotification.TryRaise(this, new(IsWon: isWon, IsLost: !isWon));
    }
}
