namespace Blastrix;

/// <summary>A store that sells the game's products. It responds with events on the main thread, possibly during the call.</summary>
public interface IStoreController
{
    /// <summary>Raised with a message when the connection is lost.</summary>
    event Action<string>? Disconnected;
    /// <summary>
    /// If only some products are missing, this is raised for them before <see cref="ProductsFetched"/> is raised for the others.
    /// </summary>
    event Action<ProductFetchFailure>? ProductsFetchFailed;
    event Action<IReadOnlyList<Product>>? ProductsFetched;
    event Action<IReadOnlyList<ConfirmedOrder>>? PurchasesFetched;
    /// <summary>Raised with the reason.</summary>
    event Action<string>? PurchasesFetchFailed;
    /// <summary>
    /// Raised when an order has been paid, confirmed, restored, deferred or has failed. The same order can be delivered several times.
    /// </summary>
    event Action<Order>? OrderDelivered;

    Task Connect();
    void FetchProducts(IReadOnlyList<ProductDefinition> definitions);
    /// <summary>Delivers all orders that were never confirmed, and then reports what the player owns.</summary>
    void FetchPurchases();
    void Purchase(Product product);
    /// <summary>Confirms that the items have been received, so that the store stops delivering the order.</summary>
    void Confirm(PendingOrder order);
    /// <summary>Delivers everything that the player owns again, and then calls back with the success and a message.</summary>
    void RestoreTransactions(Action<bool, string> onDone);
    /// <summary>Returns whether the store has a record of exactly this order.</summary>
    bool Verify(Order order);
}

public readonly record struct ProductFetchFailure(IReadOnlyList<ProductDefinition> Definitions, string Reason);
