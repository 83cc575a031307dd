namespace Blastrix;

/// <summary>The season pass, with the rewards and the required points of its levels.</summary>
public class DS_BattlePassGlobal : DataSet<DS_BattlePassGlobal>
{
    /// <summary>From the first level to the last.</summary>
    public BattlePassReward[] BattlePassRewards = [];
    /// <summary>The points required for a level, by the number of completed levels.</summary>
    public AnimationCurve BattlePassPointToScoreCurve = new();
    /// <summary>The owner of this item also gets the premium rewards.</summary>
    public ItemKeyProvider PremiumBattlePassKey;
    [Authored] bool _isBattlePassEnabled = true;

    public event Action<bool>? onIsBattlePassEnableChanged;

    /// <summary>Whether the base shows the pass. Points are also counted before that.</summary>
    public bool IsBattlePassEnabled
    {
        get => _isBattlePassEnabled;
        set => Change(ref _isBattlePassEnabled, value, onIsBattlePassEnableChanged);
    }
    /// <summary>One for each reward. Available when the service has started.</summary>
    public List<BattlePassRewardClaimInfo> BattlePassRewardClaimInfos { get; private set; } = [];

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        BattlePassRewardClaimInfos = [];
        for (var i = 0; i < BattlePassRewards.Length; i++) BattlePassRewards[i].Level = i + 1;
    }

    public BattlePassRewardClaimInfo AddNewSeasonPassRewardClaimInfo(bool isRegularClaimed, bool isPremiumClaimed)
    {
        var claim = new BattlePassRewardClaimInfo();
        BattlePassRewardClaimInfos.Add(claim);
        (claim.RegularRewardClaimed, claim.PremiumRewardClaimed) = (isRegularClaimed, isPremiumClaimed);
        return claim;
    }

    /// <summary>At least 1, or levels would complete themselves without end.</summary>
    public int GetRequiredPoints(int completedLevels) => Math.Max(BattlePassPointToScoreCurve.Evaluate(completedLevels).RoundToInt(), 1);
}

/// <summary>A level of the pass.</summary>
public class BattlePassReward
{
    public ItemKeyProviderCountPack RegularReward;
    public ItemKeyProviderCountPack PremiumReward;

    /// <summary>Starts at 1.</summary>
    public int Level { get; set; }
}

/// <summary>Whether the rewards of a level have been given.</summary>
public class BattlePassRewardClaimInfo
{
    bool _regularRewardClaimed, _premiumRewardClaimed;

    public event Action<bool>? onRegularRewardClaimedChanged;
    public event Action<bool>? onPremiumRewardClaimedChanged;

    public bool RegularRewardClaimed
    {
        get => _regularRewardClaimed;
        set
        {
            if (_regularRewardClaimed == value) return;
            _regularRewardClaimed = value;
            onRegularRewardClaimedChanged?.Invoke(value);
        }
    }

    public bool PremiumRewardClaimed
    {
        get => _premiumRewardClaimed;
        set
        {
            if (_premiumRewardClaimed == value) return;
            _premiumRewardClaimed = value;
            onPremiumRewardClaimedChanged?.Invoke(value);
        }
    }
}

/// <summary>The saved progress in the season pass.</summary>
public class DS_BattlePassGlobalPersistent : DS_CloudDatabaseSynced<DS_BattlePassGlobalPersistent>
{
    [CloudSyncedVariable] public IntSyncVar TotalBattlePassPoint = new();
    /// <summary>The points towards the next level.</summary>
    [CloudSyncedVariable] public IntSyncVar RemainingBattlePassPoint = new();
    /// <summary>The number of completed levels, which also counts beyond the last reward.</summary>
    [CloudSyncedVariable] public IntSyncVar BattlePassLevel = new();
    // Rewards are given in order, starting with the first level, so a count is sufficient.
    [CloudSyncedVariable] public IntSyncVar RegularRewardedCollectCount = new();
    [CloudSyncedVariable] public IntSyncVar PremiumRewardedCollectCount = new();
    [CloudSyncedVariable] public BoolSyncVar IsBattlePassOpenedShown = new();

    public override string TableName => "DiscoveryAndEvent";
}

public class MNF_BattlePassGlobal : MBDataSetManifest
{
    [Authored] DSInstaller<DS_BattlePassGlobal> _global = new();
    [Authored] DSInstaller<DS_BattlePassGlobalPersistent> _globalPersistent = new();

    public DS_BattlePassGlobal Global => _global.DataSet!;

    public override void OnInstallManifestData(IActor? actor)
    {
        _global.InstallField(actor);
        _globalPersistent.InstallField(actor);
    }
}
