namespace Blastrix;

/// <summary>How the store's coin packs grow with the player, and whether the store's tab has news.</summary>
public class DS_BlastrixIAPGlobal : DataSet<DS_BlastrixIAPGlobal>
{
    /// <summary>The basic bomb that the details of a pack list in a row of its own.</summary>
    public ItemKeyProvider SawingDefaultBombItemKey;
    /// <summary>By Power upgrade level, for the new and the old way to count.</summary>
    public AnimationCurve UpgradeLevelCoinMultiplierCurveNew = new(), UpgradeLevelCoinMultiplierCurve = new();
    /// <summary>How many upgrades the old way adds up.</summary>
    public int DynamicCoinUpgradeLevelCount;
    /// <summary>Costs are read at multiples of this level.</summary>
    public int DynamicCoinUpgradeLevelUpdateInterval = 1;
    public DynamicCoinGivenPack[] DynamicCoinGivenPacks = [];
    bool _storeNotificationTriggered;

    public event Action<bool>? onStoreNotificationTriggeredChanged;

    /// <summary>How often the notification has been taken back. The player is invited only until he has come once.</summary>
    public int StoreNotificationTriggerSucceedCount { get; private set; }

    public bool StoreNotificationTriggered
    {
        get => _storeNotificationTriggered;
        set
        {
            if (!value) StoreNotificationTriggerSucceedCount++;
            Change(ref _storeNotificationTriggered, value, onStoreNotificationTriggeredChanged);
        }
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        (_storeNotificationTriggered, StoreNotificationTriggerSucceedCount) = (false, 0);
    }
}

/// <summary>A product whose coins follow the price of the next Power upgrades.</summary>
public class DynamicCoinGivenPack
{
    public ItemKeyProvider PackKey;
    /// <summary>For the old way: the share of the common amount.</summary>
    public float CoinGivenRate = 1;
    /// <summary>For the new way: how many upgrades the pack pays for.</summary>
    public int GivenUpgradeCount = 1;
}

public class SOManifest_BlastrixIAPGlobal : SODataSetManifest
{
    [Authored] DSInstaller<DS_BlastrixIAPGlobal> _iapGlobal = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers() => [_iapGlobal];
}
