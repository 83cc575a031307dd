namespace Blastrix;

public delegate void SubscriptionRewardsCollectedDelegate(string itemKey, ItemKeyProviderCountPackArray items);

/// <summary>
/// The purchase service, a global data set. To buy something, raise the event RequestPurchase with <see cref="IAPRequestArgs"/>.
/// </summary>
public interface IAPControlService : IBindableData, ICastableInterface, INorvaneObject
{
    event Action<IAPRequestArgs>? OnPurchaseStarted;
    /// <summary>Raised for a purchase that was requested in this session.</summary>
    event Action<IAPCompleteArgs>? OnUniquePurchaseCompleted;
    event Action<IAPCompleteArgs>? OnAnyPurchaseCompleted;
    /// <summary>Raised for an order without a caller: a restored, renewed or unfinished one.</summary>
    event Action<IAPCompleteArgs>? OnPurchaseRestored;
    event Action<ItemKeyProvider>? PurchaseFailed;
    event SubscriptionRewardsCollectedDelegate? OnSubscriptionRewardsCollected;

    bool IsSubscriptionActive(string itemKey);
    ISubscriptionSave? GetSubscriptionSave(string itemKey);
    bool CanCollectSubscriptionReward(string itemKey);
    /// <summary>Returns the rewards that can be collected now, hourly ones first.</summary>
    ItemKeyProviderCountPackArray GetSubscriptionRewardItems(string itemKey);
    void CollectSubscriptionReward(string itemKey);
    /// <summary>While false, the next attempt to connect is postponed.</summary>
    bool IsCapableOfInitializationRetry { get; set; }
}

/// <summary>A request for a purchase. Exactly one of the two callbacks is called, possibly before the raise returns.</summary>
public class IAPRequestArgs
{
    /// <summary>An item with a <see cref="DS_IAPItem"/>.</summary>
    public ItemKeyProvider IAPItemKey;
    /// <summary>Called when the items are in the inventory.</summary>
    public Action<IAPCompleteArgs>? OnPurchaseCompleted;
    /// <summary>Called if the purchase fails, is cancelled or is deferred.</summary>
    public Action? OnPurchaseFailed;
    /// <summary>The place in the game from which the purchase was started.</summary>
    public string? Placement;
}

/// <summary>A product's price in the store's currency. The default value means that the price is unknown.</summary>
public record struct LocalPriceInfo
{
    public decimal LocalPrice;
    public string? LocalCurrencyIsoCode;
    public string? LocalCurrencySymbol;
    /// <summary>The price as formatted by the store.</summary>
    public string? LocalCurrencyString;
    public bool IsLocalPriceSet;
}
