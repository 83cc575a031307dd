namespace Blastrix;

/// <summary>The products that the game sells. Each product may only be in one list.</summary>
public class DS_IAP : DataSet
{
    public ItemRepresentationList ConsumableItemsList;
    public ItemRepresentationList NonConsumableItemsList;
    public ItemRepresentationList SubcriptionItemsList;
    /// <summary>Whether a new save gets the non-consumables that the player already owns.</summary>
    public bool RestorePurchaseOnStart = true;
    /// <summary>Whether this is checked again at each start.</summary>
    public bool ExtraCheckForNonConsumableOnInit;
}

public class DS_IAPPersistent : DataSet
{
    public bool FirstTimeInitialize = true;
    public bool PurchaseRestored;
    /// <summary>By product ID, for use while the store is not available.</summary>
    public Dictionary<string, LocalPriceInfo> LatestFetchedPrices = [];
    /// <summary>The orders whose items this save has received. Saved together with the inventory.</summary>
    public HashSet<string> ProcessedTransactionIds = [];
    /// <summary>The orders of subscriptions that this save has paid for.</summary>
    public List<LedgerEntry> Subscriptions = [];
}

[Toolkit]
public class MNF_IAP : MBDataSetManifest
{
    [Authored] DSInstaller<DS_IAP> _iap = new();
    [Authored] DSInstaller<DS_IAPPersistent> _iapPersistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _iap.InstallField(actor);
        _iapPersistent.InstallField(actor);
    }
}

/// <summary>Installs all data of the purchase service.</summary>
public class SOManifest_IAP : SODataSetManifest
{
    [Authored] DSInstaller<DS_IAP> _iap = new();
    [Authored] DSInstaller<DS_IAPPersistent> _iapPersistent = new();
    [Authored] DSInstaller<DS_RestorePurchaseGlobal> _restorePurchase = new();
    /// <summary>Set if another manifest installs the <see cref="ISubscriptionSaveProvider"/>.</summary>
    [Authored] bool _hasCustomSubscriptionSaveProvider;
    [Authored] DSInstaller<DS_DefaultSubscriptionSaveProvider> _defaultSubscriptionSaveProvider = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers()
    {
        _iapPersistent.DataSet = new();
        _defaultSubscriptionSaveProvider.DataSet = new();
        return _hasCustomSubscriptionSaveProvider
            ? [_iap, _iapPersistent, _restorePurchase]
            : [_iap, _iapPersistent, _restorePurchase, _defaultSubscriptionSaveProvider];
    }

    protected override void OnAfterInstallData(IDataSetContext? context)
    {
        base.OnAfterInstallData(context);
        _iapPersistent.DataSet = GlobalDataSets.GetDataSet<DS_IAPPersistent>();
    }
}
