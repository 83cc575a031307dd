/*
 * Copies season prizes from a Firestore document into DS_Leaderboard. A fetch is triggered when
 * the game enters the base state and when a season has been loaded, and does nothing unless the
 * player is signed in and some season still lacks its prizes. One request brings the prizes of all
 * seasons, and each season is marked once its own have been stored.
 */
namespace Blastrix;

/// <summary>Loads the prizes of the current seasons for display in the leaderboards.</summary>
public class SAB_LeaderboardFetchRewards : AmbrelApplicationBehaviour
{
    DS_LeaderboardPersistent _leaderboardPersistent = null!;
    DS_Leaderboard _leaderboard = null!;
    bool _isFetching;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _leaderboardPersistent = DS_LeaderboardPersistent.GlobalSingle;
        _leaderboard = DS_Leaderboard.GlobalSingle;
        BrixGameStateProvider.onGameStateChanged += OnGameStateChanged;
        _leaderboardPersistent.onSeasonLoaded += Fetch;
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        BrixGameStateProvider.onGameStateChanged -= OnGameStateChanged;
        _leaderboardPersistent.onSeasonLoaded -= Fetch;
    }

    void OnGameStateChanged(BlastrixGameState oldState, BlastrixGameState gameState)
    {
        if (gameState == BlastrixGameState.Base) Fetch();
    }

    void Fetch()
    {
        // A trigger during a running download is dropped; seasons that arrive meanwhile are picked
        // up by the second look at the list in FetchDue.
        if (!_isFetching) FetchDue().Forget(this);
    }

    async Task FetchDue()
    {
        if (!GlobalServices.TryGetService<IAuthenticationService>(out var login) || !login.IsSignedIn
            || !GlobalServices.TryGetService<IFirebaseFireStoreService>(out var documents) || documents.GetFireStore() is not { } store)
            return;
        if (!SeasonsWithoutRewards.Any()) return;

        // Set before the first await, so that a second trigger already sees it.
        _isFetching = true;
        try
        {
            var rewards = await store.Get("Shared");
            // The query is lazy and reads the flag and the rewards that the loop changes, so
            // ToArray fixes its result first.
            foreach (var (type, season) in SeasonsWithoutRewards.ToArray()) // others may have been loaded in the meantime
            {
                // A season without an entry in the document stays due and is tried again at the
                // next trigger.
                if (rewards.GetValueOrDefault(type.ToString()) is not Dictionary<string, object?> fields) continue;
                _leaderboard.SetReward(Read(type, fields));
                // Marked only after Read has succeeded, so a season with invalid fields remains
                // due.
                season.HasRewardsEverFetched = true;
                Log.Info($"Successfully fetched and parsed leaderboard rewards for {type}");
            }
        }
        catch (Exception error)
        {
            // Nothing is rethrown, so the flag below is always reset and later triggers can try
            // again. Cloud errors are logged as warnings, while others, such as a missing number,
            // are logged as errors.
            var text = $"Error fetching leaderboard rewards from Firestore: {error.Message}";
            if (error is CloudException) Log.Warning(text);
            else Log.Error(text);
        }
        _isFetching = false;
    }

    /// <summary>Rewards are not saved, so they must be loaded again after a restart.</summary>
    IEnumerable<KeyValuePair<LeaderboardSeasonType, LeaderboardSeason>> SeasonsWithoutRewards =>
        _leaderboardPersistent.LeaderboardSeasonCache
            .Where(season => season.Key != LeaderboardSeasonType.General
                && (!season.Value.HasRewardsEverFetched || _leaderboard.RewardOf(season.Key) is null));

    static LeaderboardSeasonReward Read(LeaderboardSeasonType type, Dictionary<string, object?> fields)
    {
        return new()
        {
            SeasonType = type,
            RequiredRankForBigReward = Number("RequiredRankForBigReward"), BigRewardKey = Item("BigRewardKey"),
            BigRewardCount = Number("BigRewardCount"),
            RequiredRankForMidReward = Number("RequiredRankForMidReward"), MidRewardKey = Item("MidRewardKey"),
            MidRewardCount = Number("MidRewardCount"),
            RegularRewardKey = Item("RegularRewardKey"), RegularRewardCount = Number("RegularRewardCount"),
        };

        // Numbers are required: one that is missing or can't be converted ends the whole fetch,
        // but seasons handled before it keep their prizes.
        int Number(string name) => SyncVarExtension.TryConvertToInt(fields.GetValueOrDefault(name), out var number) ? number
            : throw new InvalidDataException($"{type} has no number {name}.");

        // Items are optional: a missing or unknown key gives null, and the rest of the reward is
        // still used.
        ItemKeyProvider? Item(string name) =>
            fields.GetValueOrDefault(name) is string key
                ? InventoryRepresentationKeeper.GlobalSingle.KnownItemMinimizedKeys.GetValueOrDefault(key) : null;
    }
}
