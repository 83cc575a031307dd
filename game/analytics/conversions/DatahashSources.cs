using System.Globalization;

namespace Blastrix;

/// <summary>Reports each new level count.</summary>
public class SAB_DatahashLevelCompleteEvent : AmbrelApplicationBehaviour
{
    IProgressionDataSet? _progressionDataSet;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _progressionDataSet = GlobalDataSets.GetDataSet<IProgressionDataSet>();
        _progressionDataSet.onCurrentLevelCountChanged += OnLevelCountChanged;
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        if (_progressionDataSet is not null) _progressionDataSet.onCurrentLevelCountChanged -= OnLevelCountChanged;
    }

    void OnLevelCountChanged(IDataSetContext? context, int old, int count) =>
        DatahashCAPI.TrackLevelComplete(new() { level = count.ToString(CultureInfo.InvariantCulture) });
}

/// <summary>Reports what each shown ad has earned.</summary>
public class SAB_DatahashMaxAdRevenue : AmbrelApplicationBehaviour
{
    IAdFormat[] _formats = [];

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _formats = [AdNetwork.Current.Interstitial, AdNetwork.Current.Rewarded, AdNetwork.Current.Banner];
        foreach (var format in _formats) format.RevenuePaid += OnRevenuePaid;
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        foreach (var format in _formats) format.RevenuePaid -= OnRevenuePaid;
    }

    static void OnRevenuePaid(string adUnit, AdInfo ad) => DatahashCAPI.TrackAdView(new()
    {
        currency = "USD", value = (float)ad.Revenue, description = ad.NetworkName, level = SAB_DatahashPurchaseEvent.Level,
        status = ad.Placement,
        deliveryType = "Advertisement",
    });
}

/// <summary>Reports purchases and failed purchases.</summary>
public class SAB_DatahashPurchaseEvent : AmbrelApplicationBehaviour
{
    [Authored] EventField<IAPCompleteArgs> _uniquePurchaseComplete = new();
    [Authored] EventField<ItemKeyProvider> _purchaseFailedComplete = new();

    internal static string Level =>
        GlobalDataSets.GetDataSet<IProgressionDataSet>().CurrentLevelCount.ToString(CultureInfo.InvariantCulture);

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _uniquePurchaseComplete.Register(null, OnPurchaseCompleted);
        _purchaseFailedComplete.Register(null, OnPurchaseFailed);
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _uniquePurchaseComplete.Unregister(null, OnPurchaseCompleted);
        _purchaseFailedComplete.Unregister(null, OnPurchaseFailed);
    }

    static void OnPurchaseCompleted(EventArgs args, IAPCompleteArgs purchase)
    {
        if (purchase.Product is not { } product) return;
        var price = (float)product.Price;
        DatahashCAPI.TrackPurchase(purchase.Order.TransactionId, price, product.CurrencyCode, new()
        {
            description = purchase.IsSubscription ? "subscription" : "one_time_purchase", level = Level, deliveryType = "In-App Purchase",
            products = [new(product.Id, purchase.PurchaseCompletedItemKey.MinimizedKey, purchase.Quantity, price)],
        });
    }

    static void OnPurchaseFailed(EventArgs args, ItemKeyProvider item) => DatahashCAPI.Track("purchase_failed", new()
    {
        products = [new(item.GetDataSet<DS_IAPItem>().ProductID, item.MinimizedKey, 1, 0)],
    });
}
