/*
 * Reports openings of the game, level ends, returning players, purchases and ad earnings to the
 * attribution service. Each state does its work from OnEnter, by tracking at once, by registering
 * handlers for later, or both. Token events go through the static Attribution helper, which looks
 * up the service on each call, while subscriptions and ad revenue have calls of their own on the
 * same service. Purchases split into single products, sent as an event with revenue, and
 * subscriptions, sent only with a signature and a purchase token.
 */
using System.Globalization;
using System.Text.Json;

namespace Blastrix;

// The attribution service knows each event by a token, which is set in content. Computers use the Android tokens.

/// <summary>Reports that the game was opened, and each end of a level.</summary>
public class State_AdjustProgressionEventSender : MonoStateComponent
{
    /// <summary>If false, the level comes from the custom event.</summary>
    [Authored] bool _useProgressionData = true;
    [Authored] DSGetter<GameModeDataSet> _gameMode = DSGetter<GameModeDataSet>.SingleGlobal();
    [Authored] DSGetter<IProgressionDataSet> _progressionData = DSGetter<IProgressionDataSet>.SingleGlobal();
    [Authored] EventField _levelEnd = new() { IsOptional = true };
    [Authored] EventField<int> _levelEndCustom = new() { IsOptional = true };
    [Authored] string _androidGameOpen = "", _iosGameOpen = "";
    [Authored] string _androidLevelComplete = "", _iosLevelComplete = "";
    [Authored] string _androidLevelComplete_5 = "", _iosLevelComplete_5 = "";
    [Authored] string _androidLevelComplete_10 = "", _iosLevelComplete_10 = "";

    protected override void OnEnter()
    {
        base.OnEnter();
        // An empty token means that content has set none, so the opening is not reported.
        if (_androidGameOpen.Length > 0) Attribution.Track(_androidGameOpen);
        if (!_useProgressionData)
        {
            // The custom event carries the level itself, so the data sets below are not needed in
            // this mode and are not fetched.
            RegisterToEventField(_levelEndCustom, (_, level) => CustomLevelEnd(level));
            return;
        }
        _gameMode.GetDataSet(Actor);
        _progressionData.GetDataSet(Actor);
        RegisterToEventField(_levelEnd, DefaultLevelEnd);
    }

    /// <summary>
    /// The count is read when the event arrives, so it has to describe the level that ended at that
    /// moment.
    /// </summary>
    void DefaultLevelEnd(EventArgs args) => CustomLevelEnd(_progressionData.Required.CurrentLevelCount);

    void CustomLevelEnd(int level)
    {
        Attribution.Track(_androidLevelComplete);
        // The milestone comes on top of the general event: level 5 sends two events, level 7 only
        // the general one.
        if (level == 10) Attribution.Track(_androidLevelComplete_10);
        else if (level == 5) Attribution.Track(_androidLevelComplete_5);
    }
}

/// <summary>Reports players that return one, three and seven days after the first start.</summary>
public class State_AdjustRetentionEventSender : MonoStateComponent
{
    [Authored, Resolved]
    DSGetter<ICoreApplicationPersistentDataSet> _persistentAppData = DSGetter<ICoreApplicationPersistentDataSet>.SingleGlobal();
    [Authored] string _androidDay1 = "", _androidDay3 = "", _androidDay7 = "";
    [Authored] string _iosDay1 = "", _iosDay3 = "", _iosDay7 = "";

    protected override void OnEnter()
    {
        base.OnEnter();
        // Days counts whole periods of 24 hours, not calendar dates: 30 hours after the first
        // launch gives 1, and 50 hours gives 2, which has no token and sends nothing.
        var token = (Clock.LocalTime - _persistentAppData.Required.FirstTimeLaunchTime).Days switch
        {
            1 => _androidDay1,
            3 => _androidDay3,
            7 => _androidDay7,
            _ => null,
        };
        if (token is not null) Attribution.Track(token);
    }
}

/// <summary>
/// Reports completed and failed purchases, and chooses the form of the report by whether the
/// product is a subscription.
/// </summary>
public class State_AdjustPurchaseEvent : MonoStateComponent
{
    public struct AdjustTokenPack
    {
        public string IAP_Purchase, Purchase_Failed;
    }

    [Authored] EventField<IAPCompleteArgs> _uniquePurchaseComplete = new();
    [Authored] EventField<ItemKeyProvider> _purchaseFailedComplete = new();
    [Authored] AdjustTokenPack _androidTokenPack, _iosTokenPack;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_uniquePurchaseComplete, OnCompleted);
        RegisterToEventField(_purchaseFailedComplete, OnFailed);
    }

    void OnCompleted(EventArgs args, IAPCompleteArgs purchase)
    {
        // Without a product there is no price, currency or identifier to report, so the purchase
        // is skipped.
        if (purchase.Product is null) return;
        if (purchase.IsSubscription) SendSubscription(purchase);
        else SendPurchase(purchase);
    }

    /// <summary>
    /// A failed purchase has no order here, so the product identifier is looked up from the item
    /// and no revenue is attached.
    /// </summary>
    void OnFailed(EventArgs args, ItemKeyProvider item) =>
        Attribution.Track(new AttributionEvent(_androidTokenPack.Purchase_Failed)
        {
            Parameters = [("productID", item.GetDataSet<DS_IAPItem>().ProductID)]
        });

    void SendPurchase(IAPCompleteArgs purchase)
    {
        // The transaction identifier is sent twice, once as a field of the event and once as a
        // parameter beside the product.
        var (product, transaction) = (purchase.Product, purchase.Order.TransactionId);
        Attribution.Track(new AttributionEvent(_androidTokenPack.IAP_Purchase)
        {
            Revenue = (double)product.Price,
            Currency = product.CurrencyCode,
            TransactionId = transaction,
            Parameters = [("productID", product.Id), ("transactionID", transaction)],
        });
    }

    static void SendSubscription(IAPCompleteArgs purchase)
    {
        var (product, signature, token) = (purchase.Product, purchase.AndroidPayload?.Signature, TokenOf(purchase.AndroidPayload));
        // The subscription call needs both values. If either is missing, the problem is logged as
        // an exception and nothing is sent, but the game goes on.
        if (string.IsNullOrEmpty(signature) || string.IsNullOrEmpty(token))
            Log.Exception(new InvalidDataException("Adjust Subscription missing purchaseToken or signature."));
        else
            Attribution.Service.TrackSubscription(
                new(product.Price.ToString("F", CultureInfo.InvariantCulture), product.CurrencyCode, product.Id,
                purchase.Order.TransactionId, signature, token));
    }

    /// <summary>
    /// Gives null when there is no payload, when the key is missing, or when its value is not a
    /// JSON string, so that the caller has one case to check.
    /// </summary>
    static string? TokenOf(IAPAndroidPayload? payload) =>
        payload?.JsonDictionary.GetValueOrDefault("purchaseToken") is JsonElement { ValueKind: JsonValueKind.String } token
            ? token.GetString() : null;
}

/// <summary>Reports what each ad has earned, and optionally that it was watched.</summary>
public class State_MaxAdjustRevenue : MonoStateComponent
{
    public struct AdjustTokenPack
    {
        public string InterstitialWatched, RewardedWatched;
    }

    [Authored] bool _sendWatchEvents;
    [Authored] AdjustTokenPack _androidTokenPack, _iosTokenPack;

    protected override void OnEnter()
    {
        base.OnEnter();
        // The handlers are removed through this same local, so a change of the current network
        // before the exit cannot leave them on the old one.
        var ads = AdNetwork.Current;
        ads.Interstitial.RevenuePaid += OnInterstitial;
        UntilExit(() => ads.Interstitial.RevenuePaid -= OnInterstitial);
        ads.Banner.RevenuePaid += OnPaidCommon;
        UntilExit(() => ads.Banner.RevenuePaid -= OnPaidCommon);
        ads.Rewarded.RevenuePaid += OnRewarded;
        UntilExit(() => ads.Rewarded.RevenuePaid -= OnRewarded);
    }

    void OnInterstitial(string adUnit, AdInfo ad)
    {
        // The revenue is reported for each paid ad; the watch event after it depends on the
        // setting. Banners go straight to the common handler and have no watch event.
        OnPaidCommon(adUnit, ad);
        if (_sendWatchEvents) Attribution.Track(_androidTokenPack.InterstitialWatched);
    }

    void OnRewarded(string adUnit, AdInfo ad)
    {
        OnPaidCommon(adUnit, ad);
        if (_sendWatchEvents) Attribution.Track(_androidTokenPack.RewardedWatched);
    }

    void OnPaidCommon(string adUnit, AdInfo ad)
    {
        Log.Info("NORVANE-Adjust : Adjust MAX revenue event is being send.");
        // The currency is fixed, so the revenue is passed on as US dollars without any conversion.
        Attribution.Service.TrackAdRevenue(new("applovin_max_sdk", ad.Revenue, "USD", ad.NetworkName, ad.AdUnitIdentifier, ad.Placement));
    }
}

/// <summary>
/// Single way to the attribution service for the states above. A bare token is wrapped in an event
/// without revenue or parameters.
/// </summary>
static class Attribution
{
    public static IAttribution Service => GlobalServices.GetService<IAttribution>();
    public static void Track(string token) => Track(new AttributionEvent(token));
    public static void Track(AttributionEvent happening) => Service.Track(happening);
}
