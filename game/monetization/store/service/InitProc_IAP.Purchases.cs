namespace Blastrix;

// Buying and restoring. The items of an order and its transaction ID are saved in the same frame, and only then is the order confirmed. If
// the game is killed before the save, the order is delivered and granted again; if it is killed afterwards, the order is only confirmed.
public partial class InitProc_IAP
{
    [Authored] EventField<IAPRequestArgs> _purchaseRequest = new();
    [Authored] EventField<IAPCompleteArgs> _anyPurchaseEvent = new();
    [Authored] EventField<IAPCompleteArgs> _uniquePurchaseEvent = new();
    [Authored] EventField<IAPCompleteArgs> _onRestorePurchases = new();
    [Authored] EventField<ItemKeyProviderCountPackArray> _anyItemObtainedFromIAP = new();
    [Authored] EventField<ItemKeyProviderCountPackArray> _itemsObtainedFromPurchase = new();
    [Authored] EventField<ItemKeyProvider> _purchaseFailed = new();
    [Authored] EventField _restorePurchase = new();
    [Authored] EventField _purchaseRestored = new();
    [Authored] EventField _purchaseRestoreFailed = new();

    /// <summary>The requests without a response so far, by product ID.</summary>
    readonly Dictionary<string, IAPRequestArgs> _openRequests = [];
    /// <summary>The transactions that are being confirmed. The store's response for these is not a new delivery.</summary>
    readonly HashSet<string> _confirmingTransactionIds = [];

    public event Action<IAPRequestArgs>? OnPurchaseStarted;
    public event Action<IAPCompleteArgs>? OnUniquePurchaseCompleted;
    public event Action<IAPCompleteArgs>? OnAnyPurchaseCompleted;
    public event Action<IAPCompleteArgs>? OnPurchaseRestored;
    public event Action<ItemKeyProvider>? PurchaseFailed;

    protected virtual void OnItemPurchaseRequested(EventArgs eventArgs, IAPRequestArgs request)
    {
        LogInfo("IAP buy requested item : " + request.IAPItemKey);
        if (request.IAPItemKey is not { } key || !key.IsDefaultKeeperContainsContext() || !key.TryGetDataSet<DS_IAPItem>(out var item))
        {
            LogError($"\"{request.IAPItemKey?.name}\" cannot be bought: it is not a product.");
            request.OnPurchaseFailed.InvokeSafe();
            return;
        }
        if (!_openRequests.TryAdd(item.ProductID, request))
        {
            LogInfo($"A purchase of {item.ProductID} is already under way.");
            request.OnPurchaseFailed.InvokeSafe();
            return;
        }
        OnPurchaseStarted.InvokeSafe(request);
        PurchaseWithProductID(item.ProductID);
    }

    public void PurchaseWithProductID(string productId)
    {
        var product = _productDictionary.GetValueOrDefault(productId);
        if (!IsConnected || !IsProductsFetched || product is null)
        {
            LogInfo($"Purchasing FAIL. Is Connected : {IsConnected}, Is Products Fetched : {IsProductsFetched}, Is Product Found : {product is not null}");
            OnPurchaseFailed(productId);
        }
        else if (!product.IsAvailable)
        {
            OnPurchaseFailed(productId);
            LogInfo("BuyProductID: FAIL. Not purchasing, product not available for purchase");
        }
        else
        {
            LogInfo($"Purchasing product asychronously: '{productId}'");
            _store.Purchase(product);
        }
    }

    void OnOrderDelivered(Order order)
    {
        // The player already has the items. If the confirmation failed, the order is delivered again at the next start.
        if (order is ConfirmedOrder or FailedOrder && _confirmingTransactionIds.Remove(order.TransactionId)) return;
        switch (order)
        {
            case PendingOrder pending:
                OnPurchasePending(pending);
                break;
            case ConfirmedOrder:
                Process(order);
                break;
            case FailedOrder failed:
                LogInfo("Purchase failed. Fail reason : " + failed.Reason);
                if (order.Cart is [var first, ..]) OnPurchaseFailed(first.Product.Id);
                break;
            case DeferredOrder:
                LogInfo("Purchase deferred.");
                if (order.Cart is [var waiting, ..]) OnPurchaseFailed(waiting.Product.Id);
                break;
        }
    }

    void OnPurchasePending(PendingOrder order)
    {
        if (!Process(order) || !SaveStore.Local.Flush()) return;
        _confirmingTransactionIds.Add(order.TransactionId);
        _store.Confirm(order);
    }

    /// <summary>Grants the order unless that has already been done. Returns false if the store has no record of it.</summary>
    bool Process(Order order)
    {
        if (!_store.Verify(order))
        {
            LogError($"Transaction {order.TransactionId} is refused: the store has no record of it.");
            FailRequestsOf(order);
            return false;
        }
        if (!Saved.ProcessedTransactionIds.Add(order.TransactionId))
        {
            LogInfo($"Transaction {order.TransactionId} already processed, skipping duplicate.");
            FailRequestsOf(order);
            return true;
        }

        LogInfo("Purchase confirmed.");
        Saved.SaveData(null);
        ApplySubscriptions(order);
        var wasRequested = false;
        foreach (var cartItem in order.Cart) wasRequested |= Complete(order, cartItem);
        if (wasRequested) GlobalDataSets.TryGetDataSet<DS_SaveBackup>()?.Backup();
        return true;
    }

    void FailRequestsOf(Order order)
    {
        foreach (var (product, _) in order.Cart)
            if (_openRequests.ContainsKey(product.Id)) OnPurchaseFailed(product.Id);
    }

    /// <summary>Grants an item of the cart and calls the listeners. Returns whether there was a request for it.</summary>
    bool Complete(Order order, CartItem cartItem)
    {
        var productId = cartItem.Product.Id;
        LogInfo($"Processing purchased item: '{productId}'");
        if (!_soldItems.TryGetValue(productId, out var item)) return false;
        LogInfo($"ProcessPurchase: PASS. Product: '{productId}'");

        // Remove the request before calling the listeners, so that a listener can buy the product again.
        _openRequests.Remove(productId, out var request);
        var args = new IAPCompleteArgs
        {
            Order = order,
            Product = cartItem.Product,
            PurchaseCompletedItemKey = item.Key,
            IsSubscription = _subscriptions.ContainsKey(item.Key.Key),
            Receipt = order.Receipt,
            Quantity = Math.Max(cartItem.Quantity, 1),
            Placement = request?.Placement,
        };
        OnPurchaseCompleted(args);

        _anyItemObtainedFromIAP.TryRaise(null, args.GivenItems);
        if (request is not null) _itemsObtainedFromPurchase.TryRaise(null, args.GivenItems);
        _anyPurchaseEvent.TryRaise(null, args);
        OnAnyPurchaseCompleted.InvokeSafe(args);
        if (request is null)
        {
            _onRestorePurchases.TryRaise(null, args);
            OnPurchaseRestored.InvokeSafe(args);
            return false;
        }
        request.OnPurchaseCompleted.InvokeSafe(args);
        _uniquePurchaseEvent.TryRaise(null, args);
        OnUniquePurchaseCompleted.InvokeSafe(args);
        return true;
    }

    /// <summary>Adds the product and its items to the inventory, and saves it.</summary>
    protected virtual void OnPurchaseCompleted(IAPCompleteArgs args)
    {
        LogInfo($"Purchase for {args.PurchaseCompletedItemKey.Key} completed");
        var given = _soldItems[args.Product.Id].Given;
        args.GivenItems = [];
        Give(args.PurchaseCompletedItemKey.Key, args.Quantity);
        GiveAll(given.ConsumableItems, "consumable");
        GiveAll(given.NonConsumableItems, "non consumable");
        Inventory.SaveData(null);

        void GiveAll(ItemKeyProviderCountPackArray packs, string kind)
        {
            foreach (var pack in packs)
            {
                var count = pack.Count;
                // The items of a subscription are added when it is activated.
                if (!args.IsSubscription) Give(pack.ItemKey.Key, ((long)count * args.Quantity).ToInt());
                LogInfo($"Adding {kind} item {pack.ItemKey.Key} with count {count}");
                args.GivenItems.Add(pack);
            }
        }
    }

    protected virtual void OnPurchaseFailed(string productID)
    {
        _openRequests.Remove(productID, out var request);
        request?.OnPurchaseFailed.InvokeSafe();
        if ((request?.IAPItemKey ?? _soldItems.GetValueOrDefault(productID)?.Key) is not { } item) return;
        PurchaseFailed.InvokeSafe(item);
        _purchaseFailed.TryRaise(null, item);
    }

    // The inventory calls its listeners after the count has changed. If one throws, the player must still get the remaining items.
    void Give(string itemKey, int count) => Guard.Run(() => Inventory.AddItem(itemKey, count, saveImmediately: false), this);
    void Take(string itemKey, int count) => Guard.Run(() => Inventory.RemoveItem(itemKey, count, saveImmediately: false), this);

    void Give(IEnumerable<ItemKeyProviderCountPack> packs)
    {
        foreach (var pack in packs) Give(pack.ItemKey.Key, pack.Count);
    }

    protected virtual void OnPurchaseRestoreRequested(EventArgs args) => RestorePurchases();

    /// <summary>Makes the store deliver everything that the player owns. Orders that this save has already received are skipped.</summary>
    public void RestorePurchases()
    {
        if (!IsConnected || !IsProductsFetched)
        {
            LogError($"Restore Purchase FAIL. Is Connected : {IsConnected}, Is Products Fetched : {IsProductsFetched}");
            OnPurchaseRestoreFailed();
            return;
        }
        LogInfo("RestorePurchases started ...");
        _store.RestoreTransactions((succeed, _) =>
        {
            OnPurchaseRestoredCallback(succeed);
            LogInfo($"RestorePurchases continuing: {succeed}. If no further messages, no purchases available to restore.");
        });
    }

    protected virtual void OnPurchaseRestoredCallback(bool succeed)
    {
        if (!succeed) return;
        Saved.PurchaseRestored = true;
        Saved.SaveData(null);
        _purchaseRestored.Raise(null);
    }

    protected virtual void OnPurchaseRestoreFailed() => _purchaseRestoreFailed.Raise(null);
}
