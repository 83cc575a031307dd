/*
 * Sends revenue to the analytics service: store purchases from an event field, and ad earnings
 * from the three ad formats. Both behaviours subscribe in OnApplicationPrepare and unsubscribe in
 * OnValidDestroy. Nothing is stored here, and each incoming event leads to at most one Write.
 */
namespace Blastrix;

/// <summary>Reports each purchase as an event with its price.</summary>
[Toolkit]
public class SAB_FirebaseIAPEventSender : AmbrelApplicationBehaviour
{
    [Authored] EventField<IAPCompleteArgs> _iapPurchaseCompleteEvent = new();

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _iapPurchaseCompleteEvent.Register(null, OnIAPPurchaseComplete);
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _iapPurchaseCompleteEvent.Unregister(null, OnIAPPurchaseComplete);
    }

    void OnIAPPurchaseComplete(EventArgs args, IAPCompleteArgs purchase)
    {
        // A purchase without a product has no price or currency to report, so it is skipped.
        if (purchase.Product is not { } product) return;
        Log.Info("NORVANE - Firebase : Firebase IAP event is being send.");
        var price = (double)product.Price;
        GlobalServices.GetService<IAnalytics>().Write("purchase",
            ("transaction_id", purchase.Order.TransactionId), ("currency", product.CurrencyCode), ("value", price), ("price", price));
    }
}

/// <summary>Reports what each ad has earned.</summary>
public class SAB_FirebaseMAXEventSender : AmbrelApplicationBehaviour
{
    /// <summary>
    /// Subscribing and unsubscribing both go through this list, so a format added here is covered
    /// by both.
    /// </summary>
    static IAdFormat[] Formats => [AdNetwork.Current.Interstitial, AdNetwork.Current.Banner, AdNetwork.Current.Rewarded];

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        foreach (var format in Formats) format.RevenuePaid += InterstitialOnOnAdRevenuePaidEvent;
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        foreach (var format in Formats) format.RevenuePaid -= InterstitialOnOnAdRevenuePaidEvent;
    }

    /// <summary>
    /// Handles all three formats and not just interstitials, as the loop in OnApplicationPrepare
    /// attaches it to each of them.
    /// </summary>
    void InterstitialOnOnAdRevenuePaidEvent(string adUnit, AdInfo ad)
    {
        Log.Info("NORVANE - Firebase : Firebase MAX revenue event is being send.");
        // The revenue is passed on unconverted and labelled as USD.
        GlobalServices.GetService<IAnalytics>().Write("ad_impression", ("value", ad.Revenue), ("currency", "USD"),
            ("ad_unit_name", ad.AdUnitIdentifier), ("ad_source", ad.NetworkName), ("ad_platform", "Applovin"));
    }
}
