namespace Blastrix;

/// <summary>The settings of the Sunken Fair, whether the player is there, and the prizes of the next spin.</summary>
public class DS_SpinEventGlobal : DataSet<DS_SpinEventGlobal>
{
    /// <summary>The coin that lies in the ground of the fair.</summary>
    public ItemKeyProvider SpinEventCurrencyItemKey;
    /// <summary>Pays for one spin.</summary>
    public ItemKeyProvider SpinEventTicketItemKey;
    public ItemKeyProvider SpinMapKey;
    public SpinEventItemTier LowTierItems, MidTierItems, HighTierItems, BombHighPossibilityItems;
    public GivenItemInfoProviderFromItemBoxGivenItems BombGivenItems, PowerUpGivenItems;
    public ItemKeyProvider CoinGiverItemKey_Small, CoinGiverItemKey_Medium, CoinGiverItemKey_Large;
    public ItemKeyProvider RVTicketGiverItemKey;
    public ItemKeyProvider EnergyCellGiverItemKey;
    public ItemKeyProvider DefaultBombGiverItemKey;
    public ItemKeyProvider UpgradeGearGiverItemKey;
    public ItemKeyProvider ChestGiverItemKey;
    /// <summary>The fair is open for the first number of days, then closed for the second, and so on.</summary>
    public int EventDurationInDays = 10, EventPauseInDays = 10;
    /// <summary>The tickets of the first visit. Until they are used up, prizes are mostly bombs.</summary>
    public int InitialFreeSpinCount = 3;
    public int RequiredCoinPerTicket = 15;
    /// <summary>The price of a second blast on the same day, in tickets for clips.</summary>
    public int TNTRequiredRVTicketCount = 10;
    /// <summary>The share of the buried coins that a blast pays out.</summary>
    public float CollectedCoinPercentageOnTNT = 0.5f;
    /// <summary>Who has more tickets than this gets the prizes of the low tier, or of the middle one.</summary>
    public int LowTierTicketCount = 30, MidTierTicketCount = 15;
    SpinEventItemTier _selectedItemTier = null!;
    bool _isPlayerOnSpinMap;

    /// <summary>Arguments: old tier, new tier.</summary>
    public event Action<SpinEventItemTier, SpinEventItemTier>? onSelectedItemTierChanged;
    public event Action<IActor?, bool>? onIsPlayerOnSpinMapChanged;

    public int EventFirstShownPlayerLevel => BlastrixFeatureUnlockLevels.SpinEvent;

    /// <summary>The prizes of the next spin.</summary>
    public SpinEventItemTier SelectedItemTier
    {
        get => _selectedItemTier;
        set
        {
            var old = _selectedItemTier;
            if (ReferenceEquals(old, value)) return;
            _selectedItemTier = value;
            onSelectedItemTierChanged?.Invoke(old, value);
        }
    }

    public bool IsPlayerOnSpinMap
    {
        get => _isPlayerOnSpinMap;
        set
        {
            if (_isPlayerOnSpinMap == value) return;
            _isPlayerOnSpinMap = value;
            onIsPlayerOnSpinMapChanged?.Invoke(Actor, value);
        }
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        SelectedItemTier = MidTierItems;
        BombGivenItems.IncludedItemsHashSet = null;
    }
}

/// <summary>How often each prize comes. The numbers are weights.</summary>
public class SpinEventItemTier
{
    public float ValueMultiplier = 1;
    /// <summary>How often a spin wins nothing, from 0 to 1.</summary>
    public float EmptyChance;
    public int CoinProbability_Small, CoinProbability_Medium, CoinProbability_Large;
    public int RVTicketProbability;
    public int EnergyCellProbability;
    public int DefaultBombProbability;
    public int UpgradeGearProbability;
    /// <summary>Shared by all bombs.</summary>
    public int BombProbability;
    /// <summary>Shared by all boosts.</summary>
    public int PowerUpProbability;
    public int ChestProbability;
}

/// <summary>The player's progress at the fair. All times are local.</summary>
public class DS_SpinEventGlobalPersistent : DS_CloudDatabaseSynced<DS_SpinEventGlobalPersistent>
{
    [CloudSyncedVariable] public IntSyncVar SpinEventTotalSpinCount = new();
    [CloudSyncedVariable] public BoolSyncVar HasSeenSpinEventIntro = new();
    [CloudSyncedVariable] public DateTimeSyncVar SpinEventLastTNTTime = new();
    [CloudSyncedVariable] public IntSyncVar SpinEventTNTCount = new();
    /// <summary>When the fair opened for the first time.</summary>
    [CloudSyncedVariable] public DateTimeSyncVar SpinEventEnabledTime = new();
    /// <summary>Whether the base has announced it.</summary>
    [CloudSyncedVariable] public BoolSyncVar SpinEventShown = new();
    /// <summary>The number of the run with the last blast.</summary>
    public int LastSpinTNTExplodedAttemptCount;

    public override string TableName => "DiscoveryAndEvent";
}

public class MNF_SpinEventGlobal : MBDataSetManifest
{
    [Authored] DSInstaller<DS_SpinEventGlobal> _spinEventGlobal = new();
    [Authored] DSInstaller<DS_SpinEventGlobalPersistent> _spinEventGlobalPersistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _spinEventGlobal.InstallField(actor);
        _spinEventGlobalPersistent.InstallField(actor);
    }
}
