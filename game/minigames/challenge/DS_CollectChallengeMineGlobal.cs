namespace Blastrix;

/// <summary>The rules of the ore challenge, which can be set remotely, and the current search for opponents.</summary>
public class DS_CollectChallengeMineGlobal : RemoteReadyDataSet
{
    /// <summary>The item in which the prize pot is paid.</summary>
    public ItemKeyProvider MoneyKey;
    /// <summary>An item of which each piece counts as one point.</summary>
    public ItemKeyProvider ChallengeCurrency;
    /// <summary>Opened when the first search starts.</summary>
    public GenericKey SearchingPlayerPanel;
    /// <summary>The additional score per minute of the opponents, depending on the user's lead.</summary>
    [RemoteConfigVariable("BotPowerUpPerScoreDifference")] public AnimationCurve BotPowerUpPerScoreDifference;
    [RemoteConfigVariable("FirstPlaceReward")] public RemoteReadyItemCountList FirstPlaceReward = [];
    [RemoteConfigVariable("SecondPlaceReward")] public RemoteReadyItemCountList SecondPlaceReward = [];
    [RemoteConfigVariable("ThirdPlaceReward")] public RemoteReadyItemCountList ThirdPlaceReward = [];
    // Shares of the prize pot.
    [RemoteConfigVariable("FirstPlaceMoneyPercentage")] public int FirstPlaceMoneyPercentage = 60;
    [RemoteConfigVariable("SecondPlaceMoneyPercentage")] public int SecondPlaceMoneyPercentage = 30;
    [RemoteConfigVariable("ThirdPlaceMoneyPercentage")] public int ThirdPlaceMoneyPercentage = 10;
    /// <summary>
    /// If set, the money per point is a multiple of this share of an ordinary haul at the user's level, instead of an amount.
    /// </summary>
    public float MoneyAsShareOfHaul;
    /// <summary>What each point of any player adds to the prize pot.</summary>
    [RemoteConfigVariable("MoneyPerTicketBase")] public int MoneyPerScoreBase = 50;
    [RemoteConfigVariable("MoneyPerScoreIncrementPerLevel")] public float MoneyPerScoreIncrementPerLevel = 100;

    /// <summary>The players of the next challenge, in the order in which the search finds them.</summary>
    [RunTime] public List<BlastrixPlayerInformation> SearchOutput = [];
    // In seconds of game time.
    [RunTime] public float SearchStartTime;
    [RunTime] public float SearchEndTime;

    public static DS_CollectChallengeMineGlobal GlobalSingle => GlobalDataSets.GetDataSet<DS_CollectChallengeMineGlobal>();

    public bool IsSearching => SearchEndTime > Clock.Now;

    /// <summary>The items and the share of the prize pot for each place that wins.</summary>
    public (RemoteReadyItemCountList Items, int MoneyPercentage)[] PlaceRewards =>
    [
        (FirstPlaceReward, FirstPlaceMoneyPercentage), (SecondPlaceReward, SecondPlaceMoneyPercentage),
        (ThirdPlaceReward, ThirdPlaceMoneyPercentage),
    ];

    protected override IRemoteDataFetchOperator GetFetchOperator() => new SimpleRemoteConfigFetchOperator("WinnerPot");
}

/// <summary>The names of the fields are part of the save format.</summary>
public class DS_CollectChallengeMineGlobalPersistent : DataSet<DS_CollectChallengeMineGlobalPersistent>
{
    /// <summary>The points from sales that the user has not yet seen at the base.</summary>
    public int UnNotifiedCurrencyCount;
    /// <summary>The initial amount of the prize pot.</summary>
    public int MoneyCollectedSinceChallengeStart;
    /// <summary>The prize pot.</summary>
    public int MoneyStackSinceChallengeStart;
}

public class MNF_CollectChallengeMineGlobal : MBDataSetManifest
{
    [Authored] DSInstaller<DS_CollectChallengeMineGlobal> _collectChallengeMineGlobal = new();
    [Authored] DSInstaller<DS_CollectChallengeMineGlobalPersistent> _collectChallengeMineGlobalPersistent = new();

    public DSInstaller<DS_CollectChallengeMineGlobal> CollectChallengeMineGlobal => _collectChallengeMineGlobal;
    public DSInstaller<DS_CollectChallengeMineGlobalPersistent> CollectChallengeMineGlobalPersistent =>
        _collectChallengeMineGlobalPersistent;

    public override void OnInstallManifestData(IActor? actor)
    {
        _collectChallengeMineGlobal.InstallField(actor);
        _collectChallengeMineGlobalPersistent.InstallField(actor);
    }

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() =>
        [_collectChallengeMineGlobal, _collectChallengeMineGlobalPersistent];
}
