namespace Blastrix;

/// <summary>How the store's coin packs grow with the player's level, and the state of the store tab's notification.</summary>
public class DS_BlastrixIAPGlobal : DataSet<DS_BlastrixIAPGlobal>
{
    /// <summary>The default bomb that has its own row in the details of a pack.</summary>
    public ItemKeyProvider SawingDefaultBombItemKey;
    /// <summary>By Power upgrade level, for the new and the old calculation.</summary>
    public AnimationCurve UpgradeLevelCoinMultiplierCurveNew = new(), UpgradeLevelCoinMultiplierCurve = new();
    /// <summary>The number of upgrades that the old calculation adds up.</summary>
    public int DynamicCoinUpgradeLevelCount;
    /// <summary>Costs are only calculated for multiples of this level.</summary>
    public int DynamicCoinUpgradeLevelUpdateInterval = 1;
    public DynamicCoinGivenPack[] DynamicCoinGivenPacks = [];
    bool _storeNotificationTriggered;

    public event Action<bool>? onStoreNotificationTriggeredChanged;

    /// <summary>How often the notification has been removed. It is only shown until the player has visited the store once.</summary>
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

/// <summary>A product whose coins depend on the price of the next Power upgrades.</summary>
public class DynamicCoinGivenPack
{
    public ItemKeyProvider PackKey;
    /// <summary>For the old calculation: the share of the common amount.</summary>
    public float CoinGivenRate = 1;
    /// <summary>For the new calculation: the number of upgrades that the pack pays for.</summary>
    public int GivenUpgradeCount = 1;
}

/// <summary>
/// Installs the prices of coin packs and the game's own records of purchases, in addition to the data of the purchase service.
/// </summary>
public class SOManifest_BlastrixIAPGlobal : SODataSetManifest
{
    [Authored] DSInstaller<DS_BlastrixIAPGlobal> _global = new();
    [Authored] DSInstaller<DS_BlastrixIAPPurchaseData> _globalPersistent = new();
    [Authored] DSInstaller<DS_BlastrixIAPSubscriptionSaveProvider> _subscriptionSaveProvider = new();
    [Authored] ItemRepresentationList _subscriptionItemList;

    public override IEnumerable<IDataSetInstaller> GetInstallers()
    {
        // After a restart in the same process, the asset must not contain data of the previous game.
        _globalPersistent.DataSet = new();
        _subscriptionSaveProvider.DataSet = new();
        _subscriptionItemList.InitializeDictionaries();
        return [_global, _subscriptionSaveProvider, _globalPersistent];
    }

    protected override void OnAfterInstallData(IDataSetContext? context)
    {
        base.OnAfterInstallData(context);
        GlobalDataSets.GetDataSet<DS_BlastrixIAPSubscriptionSaveProvider>().Configure(_subscriptionItemList);
    }
}
