using System.Globalization;

namespace Blastrix;

/// <summary>Loads seasons, rankings and pages when they are first needed, and caches them for use without a connection.</summary>
public partial class APS_Leaderboard : ApplicationMonoService<ILeaderboardService>, ILeaderboardService
{
    public static readonly string ScoreMappingFileName = "leaderboard_mapping.json", SeasonInfoFileName = "leaderboardSeasonInfo.json";

    const int LargestSeasonInfo = 1 << 20, LargestFile = 10 << 20, SmallLeague = 100;
    const string GenerationDateNote = "generationDate", SeasonStartNote = "SeasonStartTime";
    static readonly LeaderboardSeasonType[] _types = Enum.GetValues<LeaderboardSeasonType>();
    static readonly TimeSpan _sameSeasonWithin = TimeSpan.FromMinutes(2);

    [Authored] ItemRepresentationList _countries;
    [Authored] PracticeLeague _practiceLeague;
    DS_LeaderboardPersistent _leaderboardPersistent = null!;
    DS_PlayerExpGlobalPersistent _playerExpGlobalPersistent = null!;
    IAuthenticationService _authenticationService = null!;
    IFirebaseStorageService _firebaseStorageService = null!;
    Dictionary<string, string> _countryKeys = [];
    DateTime _scoreSentOn;
    bool _isFillingScoreMap;

    public bool IsServiceReady => _authenticationService.IsSignedIn && _firebaseStorageService.IsReady;
    public bool IsLeaderboardUnlocked => BlastrixFeatureUnlockLevels.IsLeaderboardUnlocked(_playerExpGlobalPersistent.PlayerLevel);
    protected override ILeaderboardService Service => this;

    static IBackend Backend => GlobalServices.GetService<BackendChoice>().Current;
    Dictionary<LeaderboardSeasonType, LeaderboardSeason> LeaderboardSeasonMap => Cache.LeaderboardSeasonCache;

    DS_LeaderboardPersistent Cache
    {
        get
        {
            if (IsServiceReady) _leaderboardPersistent.BelongTo($"{Backend.Name}/{_authenticationService.AuthenticationID}");
            return _leaderboardPersistent;
        }
    }

    public override void OnServiceBegin()
    {
        _leaderboardPersistent = DS_LeaderboardPersistent.GlobalSingle;
        _playerExpGlobalPersistent = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();
        _authenticationService = GlobalServices.GetService<IAuthenticationService>();
        _firebaseStorageService = GlobalServices.GetService<IFirebaseStorageService>();
        if (GlobalServices.TryGetService<BackendChoice>(out var backends))
            backends.Local.Leaderboards.Invite(_practiceLeague.ToPracticeMiners(DS_PlayerDB.GlobalSingle.AvailableAvatarBlastrixItems));
        _countryKeys = _countries.KeyDictionary.Values.ToDictionary(country => country.GetDataSet<DS_CountryItem>().CountryID,
            country => country.MinimizedKey, StringComparer.OrdinalIgnoreCase);
    }

    public override void OnServiceStop() { }

    public static string GetLeaderboardFolderPath(LeaderboardSeasonType seasonType) => "Leaderboard-Exp-" + seasonType;

    public ScoreToPlayerLeaderboardFileMap? GetScoreMapForSeason(LeaderboardSeasonType seasonType) =>
        LeaderboardSeasonMap.GetValueOrDefault(seasonType)?.ScoreToFileMap;

    public async Task<LeaderboardSeason?> FillAndGetLeaderboardSeason(LeaderboardSeasonType seasonType)
    {
        var known = LeaderboardSeasonMap.GetValueOrDefault(seasonType);
        if (known is not null && (seasonType == LeaderboardSeasonType.General || known.SeasonStartDate != default)) return known;
        if (!IsServiceReady || await LoadSeason(seasonType) is not { } loaded) return null;
        loaded.Season.ScoreToFileMap = GetScoreMapForSeason(seasonType);
        Cache.SetSeason(seasonType, loaded.Season, loaded.StartScore);
        return loaded.Season;
    }

    public async Task<bool> FillScoreToFileMap(LeaderboardSeasonType seasonType)
    {
        if (await FillAndGetLeaderboardSeason(seasonType) is { ScoreToFileMap: not null }) return true;
        if (!IsServiceReady) return false;
        while (_isFillingScoreMap) await Wait.Frame;
        if (GetScoreMapForSeason(seasonType) is not null) return true;
        if (await LoadScoreMap(seasonType) is not { } map) return false;
        if (!LeaderboardSeasonMap.TryGetValue(seasonType, out var season)) LeaderboardSeasonMap[seasonType] = season = new();
        season.ScoreToFileMap = map;
        Cache.Save();
        return true;
    }

    public async Task<bool> FillLeaderboardFile(LeaderboardSeasonType seasonType, LeaderboardFile? leaderboardFile)
    {
        if (leaderboardFile is not { } page)
        {
            Log.Error("FillLeaderboardFile: file is null");
            return false;
        }
        while (page.IsFetching) await Wait.Frame;
        if (page.IsFetched) return true;
        if (page.FileName.Length == 0)
        {
            Log.Error("LeaderboardFile: fileName is null or empty");
            return false;
        }
        page.IsFetching = true;
        try
        {
            var bytes = await Download(seasonType, page.FileName, LargestFile) ?? throw new InvalidDataException("file is empty or null");
            page.Users = LeaderboardFormat.ReadPage(page, bytes, code => _countryKeys.GetValueOrDefault(code, ""));
            page.IsFetched = true;
            Cache.Save();
        }
        catch (Exception error) { Report($"LeaderboardFile '{page.FileName}': Failed to load - ", error); }
        page.IsFetching = false;
        return page.IsFetched;
    }

    /// <summary>In a small league, a server adds new players immediately instead of on the next day.</summary>
    public bool MayGrowToday => IsServiceReady && !GlobalServices.GetService<BackendChoice>().IsLocal
        && GetScoreMapForSeason(LeaderboardSeasonType.General) is not { TotalPlayers: >= SmallLeague };

    public async Task<bool> IsLeaderboardOrderExpired(LeaderboardSeasonType seasonType) =>
        !IsServiceReady || GetScoreMapForSeason(seasonType) is not { } map
        || (map.GenerationDate.Date != Clock.UtcTime.Date || MayGrowToday)
        && await ReadNote(seasonType, ScoreMappingFileName, GenerationDateNote) != map.GenerationDate;

    public async Task<bool> IsLeaderboardSeasonExpired(LeaderboardSeasonType seasonType)
    {
        if (!IsServiceReady || !LeaderboardSeasonMap.TryGetValue(seasonType, out var season)) return true;
        if (seasonType == LeaderboardSeasonType.General) return false;
        return await ReadNote(seasonType, SeasonInfoFileName, SeasonStartNote) is not { } start
            || (start - season.SeasonStartDate).Duration() >= _sameSeasonWithin;
    }

    public async Task RefreshCacheIfExpired()
    {
        if (!IsServiceReady) return;
        foreach (var type in _types) await Refresh(type);
    }

    /// <summary>
    /// Always replaces a season together with its ranking, because the scores of the new season do not match the old ranking.
    /// </summary>
    async Task Refresh(LeaderboardSeasonType seasonType)
    {
        (LeaderboardSeason Season, int? StartScore)? loaded = null;
        // A server notes a newcomer's score only when it draws up its next order.
        var isStartUnknown = seasonType != LeaderboardSeasonType.General && !Cache.PlayerScoreAtSeasonStart.ContainsKey(seasonType);
        if ((isStartUnknown || await IsLeaderboardSeasonExpired(seasonType)) && (loaded = await LoadSeason(seasonType)) is null) return;
        if (loaded is null && !await IsLeaderboardOrderExpired(seasonType)) return;
        while (_isFillingScoreMap) await Wait.Frame;
        if (await LoadScoreMap(seasonType) is not { } map) return;

        if (loaded is var (season, startScore))
        {
            var isNext = LeaderboardSeasonMap.TryGetValue(seasonType, out var old) && old.SeasonStartDate != season.SeasonStartDate;
            Cache.SetSeason(seasonType, season, startScore);
            // Participants of the old season have been sent a letter.
            if (isNext && GlobalServices.TryGetService<IMailBoxService>(out var letters)) letters.Refresh();
        }
        if (!LeaderboardSeasonMap.TryGetValue(seasonType, out var current)) return; // the player has changed the account in the meantime
        current.ScoreToFileMap = map;
        Cache.PlayerScoreInLastUpdate.Remove(seasonType);
        Cache.PlayerRankInLastUpdate.Remove(seasonType);
        Cache.Save();
    }

    async Task<(LeaderboardSeason Season, int? StartScore)?> LoadSeason(LeaderboardSeasonType seasonType)
    {
        if (seasonType == LeaderboardSeasonType.General)
            return (new() { SeasonStartDate = DateTime.MinValue, SeasonEndDate = DateTime.MaxValue }, null);
        try
        {
            if (await Download(seasonType, SeasonInfoFileName, LargestSeasonInfo) is not { } file)
            {
                Log.Warning($"LeaderboardSeasonInfo file is empty or null for {seasonType}");
                return null;
            }
            var (start, end) = LeaderboardFormat.ReadSeason(seasonType, file);
            return (new() { SeasonStartDate = start, SeasonEndDate = end }, await ReadStartScore(seasonType));
        }
        catch (Exception error)
        {
            Log.Warning(
                $"Failed to load LeaderboardSeasonInfo for {seasonType}: {error.Message} (This might be expected for General leaderboard)");
            return null;
        }
    }

    async Task<int?> ReadStartScore(LeaderboardSeasonType seasonType)
    {
        if (!GlobalServices.TryGetService<IFirebaseFireStoreService>(out var documents) || !documents.IsReady) return null;
        var response = await documents.GetDocument("Leaderboard");
        // Without this value, the total experience would count as gained in this season.
        if (!response.IsSucceed) throw new InvalidDataException(response.ErrorMessage);
        return SyncVarExtension.TryConvertToLong(response.Data!.GetValueOrDefault("SeasonStartScore-Exp-" + seasonType), out var score)
            ? (int)Math.Clamp(score, int.MinValue, int.MaxValue) : null;
    }

    async Task<ScoreToPlayerLeaderboardFileMap?> LoadScoreMap(LeaderboardSeasonType seasonType)
    {
        _isFillingScoreMap = true;
        try
        {
            if (await Download(seasonType, ScoreMappingFileName, LargestFile) is { } file) return LeaderboardFormat.ReadMap(file);
            // A server has no file until a player has uploaded a profile.
            Log.Warning("Score mapping file is empty or null");
        }
        catch (Exception error) { Report("Failed to parse score mapping JSON: ", error); }
        finally { _isFillingScoreMap = false; }
        return null;
    }

    async Task<byte[]?> Download(LeaderboardSeasonType seasonType, string name, int mostBytes)
    {
        await SendOwnScore();
        return await Backend.Leaderboards.Get($"{GetLeaderboardFolderPath(seasonType)}/{name}", mostBytes) is { Length: > 0 } file
            ? file : null;
    }

    /// <summary>
    /// The local backend creates the leaderboards and ends seasons at the first request of each day, so the player's current score must be
    /// uploaded before.
    /// </summary>
    async Task SendOwnScore()
    {
        var today = Clock.UtcTime.Date;
        if (_scoreSentOn == today || !GlobalServices.GetService<BackendChoice>().IsLocal) return;
        _scoreSentOn = today;
        var profile = GlobalDataSets.GetDataSet<DS_PlayerDBPersistent>();
        await GlobalServices.GetService<IFirebaseFireStoreService>().SetDocument(profile.TableName,
            profile.GetAllDataForInitialPush().Concat(_playerExpGlobalPersistent.GetAllDataForInitialPush())
            .ToDictionary(field => field.Name, field => field.Value));
    }

    /// <summary>Returns null if the value does not exist or the server does not respond.</summary>
    async Task<DateTime?> ReadNote(LeaderboardSeasonType seasonType, string name, string note)
    {
        try
        {
            await SendOwnScore();
            var text = await Backend.Leaderboards.GetNote($"{GetLeaderboardFolderPath(seasonType)}/{name}", note);
            if (long.TryParse(text, CultureInfo.InvariantCulture, out var ticks) && ticks >= 0 && ticks <= DateTime.MaxValue.Ticks)
                return new(ticks);
            Log.Warning($"{note} not found in metadata. Assuming expired");
        }
        catch (Exception error) { Report("Failed to check if leaderboard is expired: ", error); }
        return null;
    }

    /// <summary>A connection problem is not reported as an error.</summary>
    static void Report(string text, Exception error)
    {
        if (error is CloudException) Log.Warning(text + error.Message);
        else Log.Error(text + error.Message);
    }
}
