namespace Blastrix;

public delegate void SubscriptionRewardsCollectedDelegate(string itemKey, ItemKeyProviderCountPackArray items);

/// <summary>The purchase service, a global data set. To buy something, raise an <see cref="IAPRequestArgs"/> on RequestPurchase.</summary>
public interface IAPControlService : IBindableData, ICastableInterface, INorvaneObject
{
    event Action<IAPRequestArgs>? OnPurchaseStarted;
    /// <summary>Raised for a purchase that was requested in this session.</summary>
    event Action<IAPCompleteArgs>? OnUniquePurchaseCompleted;
    event Action<IAPCompleteArgs>? OnAnyPurchaseCompleted;
    /// <summary>Raised for an order that nobody is waiting for: a restored, renewed or unfinished one.</summary>
    event Action<IAPCompleteArgs>? OnPurchaseRestored;
    event Action<ItemKeyProvider>? PurchaseFailed;
    event SubscriptionRewardsCollectedDelegate? OnSubscriptionRewardsCollected;

    bool IsSubscriptionActive(string itemKey);
    ISubscriptionSave? GetSubscriptionSave(string itemKey);
    bool CanCollectSubscriptionReward(string itemKey);
    /// <summary>Returns the rewards that are due, hourly ones first.</summary>
    ItemKeyProviderCountPackArray GetSubscriptionRewardItems(string itemKey);
    void CollectSubscriptionReward(string itemKey);
    /// <summary>While false, a retry of the connection that is due waits.</summary>
    bool IsCapableOfInitializationRetry { get; set; }
}

/// <summary>Asks for a purchase. Exactly one of the two callbacks answers it, possibly before the raise returns.</summary>
public class IAPRequestArgs
{
    /// <summary>An item with a <see cref="DS_IAPItem"/>.</summary>
    public ItemKeyProvider IAPItemKey;
    /// <summary>Called once the goods are in the inventory.</summary>
    public Action<IAPCompleteArgs>? OnPurchaseCompleted;
    /// <summary>Called if the purchase fails, is cancelled or is deferred.</summary>
    public Action? OnPurchaseFailed;
    /// <summary>Where in the game the purchase began.</summary>
    public string? Placement;
}

/// <summary>A product's price in the store's currency. The default value means that no price is known.</summary>
public record struct LocalPriceInfo
{
    public decimal LocalPrice;
    public string? LocalCurrencyIsoCode;
    public string? LocalCurrencySymbol;
    /// <summary>The price as the store writes it.</summary>
    public string? LocalCurrencyString;
    public bool IsLocalPriceSet;
}
