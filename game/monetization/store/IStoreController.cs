namespace Blastrix;

/// <summary>A store that sells the game's products. It answers through its events, at once or later, on the main thread.</summary>
public interface IStoreController
{
    /// <summary>Raised with a message when the connection is lost.</summary>
    event Action<string>? Disconnected;
    /// <summary>If only some products are missing, this is raised for them before <see cref="ProductsFetched"/> is for the rest.</summary>
    event Action<ProductFetchFailure>? ProductsFetchFailed;
    event Action<IReadOnlyList<Product>>? ProductsFetched;
    event Action<IReadOnlyList<ConfirmedOrder>>? PurchasesFetched;
    /// <summary>Raised with the reason.</summary>
    event Action<string>? PurchasesFetchFailed;
    /// <summary>Raised when an order is paid, confirmed, restored, deferred or has failed. An order may be delivered more than once.</summary>
    event Action<Order>? OrderDelivered;

    Task Connect();
    void FetchProducts(IReadOnlyList<ProductDefinition> definitions);
    /// <summary>Delivers the orders that were never confirmed, then reports what the player owns.</summary>
    void FetchPurchases();
    void Purchase(Product product);
    /// <summary>Tells the store that the goods have arrived, so that it stops delivering the order.</summary>
    void Confirm(PendingOrder order);
    /// <summary>Delivers all that the player owns again, then calls back with the success and a message.</summary>
    void RestoreTransactions(Action<bool, string> onDone);
    /// <summary>Returns whether the store has a record of exactly this order.</summary>
    bool Verify(Order order);
}

public readonly record struct ProductFetchFailure(IReadOnlyList<ProductDefinition> Definitions, string Reason);
