namespace Blastrix;

/// <summary>
/// Updates the leaderboards each time the player comes home: loads new ones and stores the player's rank. After every third run, it also
/// uploads the player's profile.
/// </summary>
public class SAB_LeaderboardRefresh : AmbrelApplicationBehaviour
{
    const int ArrivalsPerUpload = 3;

    [Authored] AsyncEventField _updatePlayerLeaderboardInfo = new();
    [Authored] EventField<CloudDatabaseSpecifiedUploadRequest> _fillUploadSpecifiedData = new();
    DS_PlayerExpGlobalPersistent _playerExpGlobalPersistent = null!;
    int _rebaseStack;
    DateTime _refreshDay;

    /// <summary>Starts one level early, so that there is data when the leaderboard is unlocked.</summary>
    public bool TakeAction => BlastrixFeatureUnlockLevels.IsLeaderboardUnlocked(_playerExpGlobalPersistent.PlayerLevel + 1);

    static bool CanUpload => GlobalServices.TryGetService<IAuthenticationService>(out var login) && login.IsSignedIn
        && GlobalServices.TryGetService<IUploadDatabaseDataService>(out var upload) && upload.IsReady;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _playerExpGlobalPersistent = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();
        BrixGameStateProvider.onGameStateChanged += OnGameStateChanged;
        _updatePlayerLeaderboardInfo.TryRegisterEvent(null, OnUpdatePlayerLeaderboardInfo, "Leaderboard");
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        BrixGameStateProvider.onGameStateChanged -= OnGameStateChanged;
        _updatePlayerLeaderboardInfo.TryUnregisterEvent(null);
    }

    void OnGameStateChanged(BlastrixGameState oldState, BlastrixGameState gameState)
    {
        if (gameState == BlastrixGameState.Base && TakeAction) Refresh().Forget(this);
    }

    async Task Refresh()
    {
        try
        {
            if (GlobalServices.TryGetService<ILeaderboardService>(out var leaderboards) && leaderboards.IsServiceReady)
            {
                // The leaderboards are updated daily, even if the game keeps running after midnight.
                if (_refreshDay != Clock.UtcTime.Date || leaderboards.MayGrowToday) await leaderboards.RefreshCacheIfExpired();
                _refreshDay = Clock.UtcTime.Date;
                await leaderboards.IntroducePlayerTotalScore(_playerExpGlobalPersistent.TotalScore());
            }
        }
        catch (Exception error) { Log.Error($"Failed to refresh leaderboard cache or introduce player total score: {error}"); }
        if (BrixGameStateProvider.GameState == BlastrixGameState.Base && CanUpload && ++_rebaseStack % ArrivalsPerUpload == 0)
            _updatePlayerLeaderboardInfo.TryStartSequencedEvent(null);
    }

    void OnUpdatePlayerLeaderboardInfo(IEventContext? context)
    {
        if (!CanUpload || !TakeAction)
        {
            _updatePlayerLeaderboardInfo.FinishOperation();
            return;
        }
        var chosen = new CloudDatabaseSpecifiedUploadRequest
        {
            DataToUpload = [GlobalDataSets.GetDataSet<DS_PlayerDBPersistent>(), _playerExpGlobalPersistent,
            GlobalDataSets.GetDataSet<DS_CloudSyncedApplicationPersistent>()],
        };
        _fillUploadSpecifiedData.TryRaise(null, chosen);
        if (chosen.FilledUploadData is { UpdatedTables.Count: > 0, UpdatedDataSets.Count: > 0 } changed)
            GlobalServices.GetService<IUploadDatabaseDataService>()
                .UploadData(new() { UploadedData = changed, OnDataUploadCompleted = OnUploaded }).Forget(this);
        else _updatePlayerLeaderboardInfo.FinishOperation();
    }

    void OnUploaded() => _updatePlayerLeaderboardInfo.FinishOperation();
}
