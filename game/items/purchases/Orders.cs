namespace Blastrix;

/// <summary>Identifies a product in requests to a store.</summary>
public readonly record struct ProductDefinition(string Id, DS_IAPItem.IAPItemType Type);

/// <summary>A product with the store's data.</summary>
public sealed record Product(ProductDefinition Definition, string Title, decimal Price, string CurrencyCode, string PriceText,
    bool IsAvailable = true)
{
    public string Id => Definition.Id;
}

public readonly record struct CartItem(Product Product, int Quantity);

/// <summary>The period that a subscription order has paid for, in UTC.</summary>
public readonly record struct SubscriptionPeriod(string ProductId, DateTime PurchaseDate, DateTime ExpiryDate);

/// <summary>One transaction in the store. The subclass is its status.</summary>
public abstract record Order(IReadOnlyList<CartItem> Cart)
{
    public string TransactionId { get; init; } = "";
    public string Receipt { get; init; } = "";
    public IReadOnlyList<SubscriptionPeriod> Subscriptions { get; init; } = [];
}

/// <summary>Paid. The store delivers it again at every start until the game confirms it.</summary>
public sealed record PendingOrder(IReadOnlyList<CartItem> Cart) : Order(Cart);

public sealed record ConfirmedOrder(IReadOnlyList<CartItem> Cart) : Order(Cart);

/// <summary>Waits for an approval outside the game. It may later become a pending order.</summary>
public sealed record DeferredOrder(IReadOnlyList<CartItem> Cart) : Order(Cart);

public sealed record FailedOrder(IReadOnlyList<CartItem> Cart, OrderFailure Reason) : Order(Cart);

public enum OrderFailure { Cancelled, Declined, StoreBusy, DuplicateTransaction, UnknownOrder }
