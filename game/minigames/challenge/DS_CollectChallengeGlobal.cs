using System.Text.Json.Nodes;

namespace Blastrix;

/// <summary>The rules of the challenge, some of which can be set remotely, and the current ranking.</summary>
public class DS_CollectChallengeGlobal : RemoteReadyDataSet
{
    /// <summary>Three places win, and the panels have five rows.</summary>
    const int MinPlayers = 3, MaxPlayers = 5;

    [RemoteConfigVariable("ChallengeDurationInHours")] public float ChallengeDurationInHours = 12;
    /// <summary>The number of places that win.</summary>
    public int WinnerCount = 3;
    /// <summary>Includes the user.</summary>
    [RemoteConfigVariable("PlayerCount")] public int PlayerCount = 5;
    [Authored] bool _challengeAvailable = true;
    public List<CollectChallangeAvailablityProvider> CollectChallangeAvailablityProviders = [];
    /// <summary>The basic probability that an opponent's score changes during an update.</summary>
    [RemoteConfigVariable("BotUpdateChance")] public float BotUpdateChance = 0.15f;
    /// <summary>Per minute: the minimum score at full power, and the highest gain.</summary>
    [Authored, RemoteConfigVariable("_botMinMaxScorePerMinute")] JSONReadyVector2 _botMinMaxScorePerMinute = new(1, 30);
    /// <summary>The range of the difference between two neighbours in the ranking, as a share of the user's score.</summary>
    [RemoteConfigVariable("BotScoreDifferencePercantagePerPlace")]
    public JSONReadyVector2 BotScoreDifferencePercantagePerPlace = new(0.1f, 0.2f);
    /// <summary>The last one that is met determines how well the user should do. Can be set remotely.</summary>
    public List<ChallengeCondition> ChallengeConditions = [];
    /// <summary>The name of the object with the remote values.</summary>
    [Authored] string _remoteConfigKey = "";

    /// <summary>The score of each player, sorted by rank.</summary>
    [RunTime] public OrderedDictionary<BlastrixPlayerInformation, float> ChallengePlayerScores = [];
    /// <summary>The number of challenges since the game was started.</summary>
    [RunTime] public int GeneratedChallengeCount;
    /// <summary>Invoked before the opponents' scores are updated, to set <see cref="BotMinMaxScorePerMinuteAddition"/>.</summary>
    [RunTime] public Action? onBotMinMaxScorePerMinuteAdditionEvaluationRequired;
    [RunTime] public Vector2 BotMinMaxScorePerMinuteAddition;

    public event Action<bool>? onChallengeAvailableChanged;

    public static DS_CollectChallengeGlobal GlobalSingle => GlobalDataSets.GetDataSet<DS_CollectChallengeGlobal>();

    public bool ChallengeAvailable
    {
        get => _challengeAvailable;
        set => Change(ref _challengeAvailable, value, onChallengeAvailableChanged);
    }

    public Vector2 BotMinMaxScorePerMinute => _botMinMaxScorePerMinute + BotMinMaxScorePerMinuteAddition;

    protected override IRemoteDataFetchOperator GetFetchOperator() => new SimpleRemoteConfigFetchOperator(_remoteConfigKey);

    public override void NotifyRemoteFetchCompleted(JsonNode remoteData)
    {
        base.NotifyRemoteFetchCompleted(remoteData);
        PlayerCount = Math.Clamp(PlayerCount, MinPlayers, MaxPlayers);
    }

    protected override void OnBeforeRemoteFetchCompleted(JsonNode remoteData)
    {
        if (FindConverters() is { } provider && remoteData is JsonObject root && root[_remoteConfigKey] is JsonObject values)
            ReadUniqueConditions(values, "ChallengeConditions", ChallengeConditions, provider.GetConverters());
    }

    /// <summary>Replaces the list by that in the JSON object, if it has one. Conditions of unknown classes are skipped.</summary>
    public static void ReadUniqueConditions(
        JsonObject node, string key, List<ChallengeCondition> list, IEnumerable<IRemoteReadyClassConverter<ChallengeCondition>> converters)
    {
        if (node[key] is not JsonArray conditions) return;
        list.Clear();
        var known = converters.ToArray();
        foreach (var condition in conditions)
        {
            var type = (condition as JsonObject)?["$type"]?.ToString() ?? "";
            if (Array.Find(known, converter => converter.CanConvert(type)) is { } converter) list.Add(converter.Convert(condition));
        }
    }

    ICollectChallengeJSONConvertProvider? FindConverters() => InstallType switch
    {
        DataSetInstallType.Single => GlobalDataSets.TryGetDataSet<ICollectChallengeJSONConvertProvider>(),
        DataSetInstallType.Key => DataSetRegistry<ICollectChallengeJSONConvertProvider>.TryGetGlobalData(Key!),
        _ => null,
    };
}

public class MNF_CollectChallengeGlobal : MBDataSetManifest
{
    [Authored] DSInstaller<DS_CollectChallengeGlobal> _collectChallengeGlobal = new();
    [Authored] DSInstaller<DS_CollectChallengeGlobalPersistent> _collectChallengeGlobalPersistent = new();

    public DSInstaller<DS_CollectChallengeGlobal> CollectChallengeGlobal => _collectChallengeGlobal;
    public DSInstaller<DS_CollectChallengeGlobalPersistent> CollectChallengeGlobalPersistent => _collectChallengeGlobalPersistent;

    public override void OnInstallManifestData(IActor? actor)
    {
        _collectChallengeGlobal.InstallField(actor);
        _collectChallengeGlobalPersistent.DataSet = new();
        _collectChallengeGlobalPersistent.InstallField(actor);
    }

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() =>
        [_collectChallengeGlobal, _collectChallengeGlobalPersistent];
}
