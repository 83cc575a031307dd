/*
 * Ties the ore challenge to the win currency, the prize pot and the search for opponents, mostly
 * through handlers that OnBegin registers and OnStop removes. Gains of the win currency raise the
 * user's score, after which the pot is recalculated from the ranking in Global. Collecting the
 * rewards, or a search request, draws opponents and writes the search data to Mine; a routine then
 * waits until the search time is over and raises the event that starts the next challenge. A
 * changed challenge sets the pot back to zero.
 */
namespace Blastrix;

/// <summary>
/// Runs the ore challenge: searches for opponents before each challenge, updates the prize pot, and makes the opponents faster if the user
/// has a large lead.
/// </summary>
public class Actor_CollectChallengeMine : Actor
{
    const float SecondsPerFoundPlayer = 10;

    [Authored] EventField<NewCollectChallengeRequest> _startNewChallenge = new();
    [Authored] EventField _updateChallengeRequest = new();
    [Authored] EventField<CollectChallengeNotification> _challengeChanged = new();
    [Authored] EventField _startSearchingRequest = new();

    static DS_CollectChallengeGlobal Global => DS_CollectChallengeGlobal.GlobalSingle;
    static DS_CollectChallengeGlobalPersistent Saved => DS_CollectChallengeGlobalPersistent.GlobalSingle;
    static DS_CollectChallengeMineGlobal Mine => DS_CollectChallengeMineGlobal.GlobalSingle;
    static DS_CollectChallengeMineGlobalPersistent Pot => DS_CollectChallengeMineGlobalPersistent.GlobalSingle;
    static IPlayerDBService Players => GlobalServices.GetService<IPlayerDBService>();
    static ICollectChallengeBotProvider BotProvider => GlobalServices.GetService<ICollectChallengeBotProvider>();

    protected override void OnBegin()
    {
        base.OnBegin();
        Global.onBotMinMaxScorePerMinuteAdditionEvaluationRequired += UpdateBotBoost;
        Saved.onCurrentChallengeChanged += OnCurrentChallengeChanged;
        Saved.onChallengeRewardsCollectedChanged += OnChallengeRewardsCollectedChanged;
        _updateChallengeRequest.Register(this, OnUpdateChallengeRequest);
        _challengeChanged.Register(this, OnChallengeChanged);
        _startSearchingRequest.Register(this, OnStartSearchingRequest);
        Mine.ChallengeCurrency.RegisterOnChange(OnWinCurrencyChanged);

        // A finished challenge stays in CurrentChallenge until the next one starts, so collected
        // rewards mean that the next start is still due. The default request carries no opponents,
        // so new ones are generated.
        if (Saved.CurrentChallenge is null) return;
        // The game was closed during the search after the last challenge.
        if (Saved.ChallengeRewardsCollected) _startNewChallenge.Raise(this, default);
        else UpdateMoney();
    }

    /// <summary>
    /// Mirrors OnBegin entry by entry, since a handler left on a global data set would still run
    /// for a stopped actor.
    /// </summary>
    protected override void OnStop()
    {
        base.OnStop();
        Global.onBotMinMaxScorePerMinuteAdditionEvaluationRequired -= UpdateBotBoost;
        Saved.onCurrentChallengeChanged -= OnCurrentChallengeChanged;
        Saved.onChallengeRewardsCollectedChanged -= OnChallengeRewardsCollectedChanged;
        _updateChallengeRequest.Unregister(this, OnUpdateChallengeRequest);
        _challengeChanged.Unregister(this, OnChallengeChanged);
        _startSearchingRequest.Unregister(this, OnStartSearchingRequest);
        Mine.ChallengeCurrency.UnregisterOnChange(OnWinCurrencyChanged);
    }

    /// <summary>Makes the opponents faster if the user leads.</summary>
    public void UpdateBotBoost()
    {
        // Cleared first, so that an earlier boost ends once the user no longer leads.
        Global.BotMinMaxScorePerMinuteAddition = default;
        if (Saved.CurrentChallenge is null || Global.ChallengePlayerScores is not { Count: > 1 } scores) return;
        var (leader, score) = scores.GetAt(0);
        if (leader != Players.GetUserPlayer()) return;
        // The lead over second place is cut to a whole number: 412.7 against 300 gives 112. The
        // single argument sets both components, so the minimum score and the highest gain rise
        // equally.
        Global.BotMinMaxScorePerMinuteAddition = new(Mine.BotPowerUpPerScoreDifference.Evaluate((int)(score - scores.GetAt(1).Value)));
    }

    /// <summary>Calculates the prize pot, which depends on the scores of all players and on the user's level.</summary>
    public void UpdateMoney()
    {
        if (Saved.CurrentChallenge is null) return;
        var total = Global.ChallengePlayerScores.Values.Sum().RoundToInt();
        var level = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel;
        // Only the level's part is rounded: an increment of 0.3 at level 4 adds 1.
        var rate = Mine.MoneyPerScoreBase + (Mine.MoneyPerScoreIncrementPerLevel * level).RoundToInt();
        var unit = Mine.MoneyAsShareOfHaul > 0
            ? DS_PlayerExpGlobal.GlobalSingle.PlayerLevelBaseCurrencyCurve.Evaluate(level) * Mine.MoneyAsShareOfHaul : 1;
        // Calculated anew each time instead of added up, so repeated calls do not inflate the pot.
        // The double keeps total times rate from overflowing. With 300 collected, a total of 250,
        // a rate of 4 and a unit of 1, the result is 1300.
        Pot.MoneyStackSinceChallengeStart = (Pot.MoneyCollectedSinceChallengeStart + (long)((double)total * rate * unit)).ToInt();
    }

    void OnUpdateChallengeRequest(EventArgs eventArgs) => UpdateMoney();
    // The panel reads the prize pot as soon as the challenge is complete.
    void OnChallengeChanged(EventArgs eventArgs, CollectChallengeNotification change) => UpdateMoney();

    void OnWinCurrencyChanged(string itemKey, int oldCount, int newCount)
    {
        // Spending the currency does not lower the score: 40 to 55 adds 15, 55 to 20 changes
        // nothing.
        if (newCount <= oldCount || !Saved.IsChallengeRunning) return;
        Saved.CurrentChallengeScore += newCount - oldCount;
        UpdateMoney();
    }

    static void OnCurrentChallengeChanged(CollectChallengeData? old, CollectChallengeData? current) =>
        Pot.MoneyCollectedSinceChallengeStart = Pot.MoneyStackSinceChallengeStart = 0;

    void OnChallengeRewardsCollectedChanged(IActor? actor, bool old, bool isCollected)
    {
        if (isCollected) OnStartSearchingRequest(default);
    }

    /// <summary>Selects the opponents, and starts the challenge when the search has shown them all.</summary>
    void OnStartSearchingRequest(EventArgs eventArgs)
    {
        var bots = BotProvider.GenerateBots(Global.PlayerCount - 1);
        var players = DS_PlayerDB.GlobalSingle.PlayerIDDictionary;
        // The players before the user have been found already.
        var userIndex = Saved.ChallengeStartCount == 0 ? Global.PlayerCount - 3 : Chance.Cosmetic.Next(Global.PlayerCount - 2);
        Mine.SearchOutput = [.. bots.Select(bot => players[bot.ID])];
        // Min keeps the position valid if fewer opponents were generated than requested.
        Mine.SearchOutput.Insert(Math.Min(userIndex, bots.Count), Players.GetUserPlayer());
        Mine.SearchStartTime = Clock.Now;
        // Only the players after the user take time: with five players, index 2 gives 20 seconds
        // and index 0 gives 40.
        Mine.SearchEndTime = Clock.Now + SecondsPerFoundPlayer * (Global.PlayerCount - 1 - userIndex);
        if (Saved.CurrentChallenge is null) ToggleableRequestProvider.OpenToggleable(Mine.SearchingPlayerPanel);
        StartRoutine(SearchPlayerRoutine(bots));
    }

    IEnumerator SearchPlayerRoutine(List<CollectChallengeBotData> bots)
    {
        yield return Wait.Seconds(Mine.SearchEndTime - Clock.Now);
        BotProvider.ValidateBots(bots);
        _startNewChallenge.Raise(this, new(bots));
    }
}
