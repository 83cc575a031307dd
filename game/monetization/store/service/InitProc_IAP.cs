/*
 * Runs the start of the purchases as a chain of connecting, fetching products and fetching
 * purchases, where the outcome of one step starts the next. OnProcess loads the data, subscribes
 * to the store and lets the chain run in the background. The IsConnected, IsProductsFetched and
 * IsPurchasesFetched flags and _failedProductIds record how far it came. A failed step calls
 * TryNotifyFinished and schedules RetryRoutine, which reads that state to pick the step to repeat.
 * OnProcess may run again: Reset then clears the state and stops the old routines before the item
 * dictionaries are rebuilt.
 */
using static Blastrix.DS_IAPItem;

namespace Blastrix;

/// <summary>
/// The purchase service. This file connects to the store, fetches the products and the player's purchases, and retries failed steps. The
/// other files handle purchases, subscriptions and prices.
/// </summary>
public partial class InitProc_IAP : InitializeProcess, IAPControlService
{
    const string LogPrefix = "#IAP | ";

    [Authored] IStoreController _store;
    [Authored] DSGetter<DS_IAP> _iap = DSGetter<DS_IAP>.SingleGlobal();
    [Authored] DSGetter<DS_IAPPersistent> _iapPersistent = DSGetter<DS_IAPPersistent>.SingleGlobal();
    [Authored] DSGetter<ISubscriptionSaveProvider> _subscriptionSaveProvider = DSGetter<ISubscriptionSaveProvider>.SingleGlobal();
    [Authored] DSGetter<IInventory> _playerInventoryData = DSGetter<IInventory>.SingleGlobal();
    /// <summary>
    /// While false, a due retry waits in RetryRoutine frame by frame, without using up an attempt.
    /// </summary>
    [Authored] bool _isCapableOfInitializationRetry = true;
    [Authored] float _retryIntervalSeconds = 10;
    /// <summary>For all kinds of errors together.</summary>
    [Authored] int _maxRetryAttempts = 5;

    /// <summary>The game's products by ID: non-consumables, consumables, then subscriptions.</summary>
    readonly OrderedDictionary<string, SoldItem> _soldItems = [];
    /// <summary>The store's data about them.</summary>
    readonly Dictionary<string, Product> _productDictionary = [];
    readonly HashSet<string> _failedProductIds = [];
    /// <summary>
    /// _isRetrying is true while a retry waits for its interval, so that several errors lead to one
    /// retry. _isRefetchingFailedProducts tells the product callbacks whether they answer a full
    /// fetch or one of the failed rest.
    /// </summary>
    bool _isRetrying, _isRefetchingFailedProducts;
    /// <summary>
    /// Goes back to 0 in Reset, not after a success: two failed connections leave three of five
    /// attempts for the later steps.
    /// </summary>
    int _retryAttemptCount;
    Routine? _retryRoutine;

    /// <summary>Can be replaced until the process starts.</summary>
    public IStoreController Store { get => _store; set => _store = value; }
    public bool IsCapableOfInitializationRetry { get => _isCapableOfInitializationRetry; set => _isCapableOfInitializationRetry = value; }
    public bool IsInitializationRequested { get; private set; }
    public bool IsInitializationFailed { get; private set; }
    public bool IsConnected { get; private set; }
    /// <summary>
    /// Also true after a fetch that delivered only a part of the products; _failedProductIds holds
    /// the rest.
    /// </summary>
    public bool IsProductsFetched { get; private set; }
    public bool IsPurchasesFetched { get; private set; }

    DS_IAPPersistent Saved => _iapPersistent.Required;
    IInventory Inventory => _playerInventoryData.Required;

    protected override void OnProcess()
    {
        _iap.GetDataSet(DSContext);
        _iapPersistent.GetDataSet(DSContext);
        _subscriptionSaveProvider.GetDataSet(DSContext);
        _playerInventoryData.GetDataSet(DSContext);
        LogInfo("Is subscription save provider is null: " + (_subscriptionSaveProvider.Data is null));
        GlobalDataSets.SetDataSet<IAPControlService>(this);

        // The handlers stay attached when the process runs again. A second Subscribe would make
        // the callbacks run twice, so Reset leaves IsInitializationRequested set.
        if (!IsInitializationRequested) Subscribe();
        Reset();
        InitializeDictionaries();
        _expiryRoutine = StaticUpdater.StartStaticRoutine(ExpiryRoutine());
        IsInitializationRequested = true;
        InitializeEngineGameServices().Forget(this);
    }

    void Subscribe()
    {
        _store.ProductsFetched += OnProductsFetched;
        _store.ProductsFetchFailed += OnProductsFetchedFailed;
        _store.PurchasesFetched += OnPurchasesFetched;
        _store.PurchasesFetchFailed += OnPurchasesFailedToFetch;
        _store.OrderDelivered += OnOrderDelivered;
        _purchaseRequest.Register(null, OnItemPurchaseRequested);
        _restorePurchase.Register(null, OnPurchaseRestoreRequested);
        _getPriceStringEvent.Register(null, GetProductPriceString);
    }

    void Reset()
    {
        // Requests left from an earlier run end as failed. The keys are copied first, so that
        // OnPurchaseFailed can remove entries during the loop.
        foreach (var productId in _openRequests.Keys.ToArray()) OnPurchaseFailed(productId);
        IsInitializationFailed = IsConnected = IsProductsFetched = IsPurchasesFetched = _isRetrying = false;
        _retryAttemptCount = 0;
        _failedProductIds.Clear();
        StaticUpdater.StopStaticRoutine(_retryRoutine);
        StaticUpdater.StopStaticRoutine(_expiryRoutine);
    }

    void InitializeDictionaries()
    {
        _soldItems.Clear();
        _subscriptions.Clear();
        AddItems(_iap.Required.NonConsumableItemsList, IAPItemType.NonConsumable);
        AddItems(_iap.Required.ConsumableItemsList, IAPItemType.Consumable);
        AddItems(_iap.Required.SubcriptionItemsList, IAPItemType.Subscription);
    }

    /// <summary>
    /// Expects a key provider and a data context in each pair. Product IDs must be unique across
    /// the three lists, because Add throws on a duplicate, which would end OnProcess before the
    /// connection starts.
    /// </summary>
    void AddItems(ItemRepresentationList list, IAPItemType type)
    {
        foreach (var pair in list.Pairs)
        {
            var (key, context) = (pair.KeyProvider!, pair.DataContext!);
            var item = new SoldItem(key, context, new(context.GetDataSet<DS_IAPItem>().ProductID, type));
            _soldItems.Add(item.Definition.Id, item);
            LogInfo($"{type} item {item.Definition.Id} added to builder");
            if (type == IAPItemType.Subscription)
                _subscriptions.Add(key.Key, new(item, _subscriptionSaveProvider.Required.GetOrCreateSubscriptionSave(key.Key)));
        }
    }

    async Task InitializeEngineGameServices()
    {
        var isRetry = _retryAttemptCount > 0;
        // Attached just for the duration of Connect. The finally block removes it on success and
        // on error, so retries do not pile up handlers and a later disconnection does not count as
        // a failed start.
        _store.Disconnected += OnInitializeFailed;
        try
        {
            await _store.Connect();
        }
        catch (Exception error)
        {
            Log.Exception(error, this);
            if (isRetry) LogInfo("Retry connection failed.");
            IsInitializationFailed = true;
            // If Disconnected was raised as well, OnInitializeFailed has already scheduled a
            // retry, and _isRetrying makes the second StartRetryRoutine do nothing.
            FinishAndRetry();
            return;
        }
        finally { _store.Disconnected -= OnInitializeFailed; }

        LogInfo(isRetry ? "IAP Retry connected successfully" : "IAP Initialize connected");
        (IsConnected, IsInitializationFailed) = (true, false);
        // Code after an await may continue on another thread, so the fetch is handed to the
        // updater.
        StaticUpdater.StartStaticRoutine(SwitchToMainThreadRoutine(FetchProducts));
    }

    void OnInitializeFailed(string message)
    {
        LogException(_retryAttemptCount > 0 ? "Retry Initialize Failed: " + message
            : "Initialize Failed, InitializationFailureReason:" + message);
        IsInitializationFailed = true;
        FinishAndRetry();
    }

    static IEnumerator SwitchToMainThreadRoutine(Action action)
    {
        yield return null;
        action();
    }

    /// <summary>
    /// An override needs to call this one: the flag that it clears is private, and after a refetch
    /// the callbacks would otherwise take the full fetch for another refetch.
    /// </summary>
    protected virtual void FetchProducts()
    {
        LogInfo("IAP Initialize Fetch Products started");
        _isRefetchingFailedProducts = false;
        _store.FetchProducts([.. _soldItems.Values.Select(item => item.Definition)]);
    }

    void RetryFetchFailedProducts()
    {
        LogInfo("IAP Retry Fetch Failed Products started. Count: " + _failedProductIds.Count);
        _isRefetchingFailedProducts = true;
        // The list is built before the call, so the removal of IDs in OnProductsFetched cannot
        // change the request while it runs.
        _store.FetchProducts(
            [.. _soldItems.Values.Select(item => item.Definition).Where(definition => _failedProductIds.Contains(definition.Id))]);
    }

    void OnProductsFetched(IReadOnlyList<Product> products)
    {
        foreach (var product in products)
        {
            _productDictionary[product.Id] = product;
            _failedProductIds.Remove(product.Id);
        }
        if (_isRefetchingFailedProducts)
        {
            LogInfo($"IAP Retry fetched {products.Count} previously failed products. Remaining failures: {_failedProductIds.Count}");
            if (_failedProductIds.Count == 0) LogInfo("All previously failed products now fetched successfully.");
            if (_failedProductIds.Count > 0 || !IsPurchasesFetched) StartRetryRoutine();
            return;
        }

        IsProductsFetched = true;
        LogInfo("IAP Products fetched. Count: " + products.Count);
        if (_failedProductIds.Count > 0)
            LogInfo($"Some products failed to fetch ({_failedProductIds.Count} remaining). Will retry after continuing normal flow.");
        if (GlobalDataSets.TryGetDataSet<DS_RestorePurchaseGlobal>(out var restore)) restore.RestorePurchaseAvailable = true;
        _store.FetchPurchases();
    }

    void OnProductsFetchedFailed(ProductFetchFailure failure)
    {
        _failedProductIds.UnionWith(failure.Definitions.Select(definition => definition.Id));
        if (_isRefetchingFailedProducts)
        {
            LogInfo("IAP Retry fetch failed products still failing. Count: " + failure.Definitions.Count);
            StartRetryRoutine();
            return;
        }

        LogException("Product Fetch Failed: " + failure.Reason);
        LogInfo("IAP Products fetch failed");
        foreach (var definition in failure.Definitions) Log.Error("Fetch failed product : " + definition.Id);
        // A partial failure schedules nothing here, as the purchase callbacks do that after the
        // normal flow. With 12 sold items, 12 failures lead to a retry now, while 2 failures wait
        // for OnPurchasesFetched or OnPurchasesFailedToFetch.
        if (failure.Definitions.Count == _soldItems.Count) FinishAndRetry();
    }

    void OnPurchasesFetched(IReadOnlyList<ConfirmedOrder> orders)
    {
        LogInfo("Purchases Fetched");
        IsPurchasesFetched = true;
        // Grants and expiry come before the notification, so that whoever waits for the end of the
        // start finds them done.
        if (TakeRestoreOnStart()) CheckForNonConsumableGivens(orders);
        EndExpiredSubscriptions();
        TryNotifyFinished();
        if (_failedProductIds.Count == 0) return;
        LogInfo($"Starting retry for {_failedProductIds.Count} partially failed products.");
        StartRetryRoutine();
    }

    void OnPurchasesFailedToFetch(string reason)
    {
        LogException("Purchases Fetch Failed: " + reason);
        FinishAndRetry();
    }

    /// <summary>Returns whether to grant owned non-consumables now, and saves that the first start is over.</summary>
    bool TakeRestoreOnStart()
    {
        // Later starts end early unless ExtraCheckForNonConsumableOnInit is set. With it, a player
        // whose purchases were restored before is checked again, while for others
        // RestorePurchaseOnStart still has to allow it. Example: a first start with both settings
        // off returns false and clears FirstTimeInitialize, so the second start stops at the first
        // condition.
        var settings = _iap.Required;
        if (!Saved.FirstTimeInitialize && !settings.ExtraCheckForNonConsumableOnInit)
        {
            LogInfo("First time initialize is false. Skipping restore purchases");
            return false;
        }
        // On macOS, purchases are only restored if the player requests it.
        var restores = Saved.PurchaseRestored ? settings.ExtraCheckForNonConsumableOnInit
            : settings.RestorePurchaseOnStart && !OperatingSystem.IsMacOS();
        Saved.FirstTimeInitialize = false;
        Saved.PurchaseRestored |= restores;
        Saved.SaveData(null);
        return restores;
    }

    void CheckForNonConsumableGivens(IReadOnlyList<ConfirmedOrder> orders)
    {
        if (orders.Count == 0) return;
        foreach (var order in orders.Where(_store.Verify))
            foreach (var (product, _) in order.Cart)
            {
                if (_soldItems.GetValueOrDefault(product.Id) is not { Definition.Type: IAPItemType.NonConsumable } item) continue;
                // Otherwise, restoring would grant it a second time.
                Saved.ProcessedTransactionIds.Add(order.TransactionId);
                // The consumables of a bundle come only together with the main item. A player who
                // has the item but lacks one of its non-consumables gets just that one, so
                // repeated checks do not give the consumables again.
                if (Inventory.GetItemCount(item.Key) == 0)
                {
                    Give(item.Key.Key, 1);
                    Give(item.Given.ConsumableItems);
                }
                Give(item.Given.NonConsumableItems.Where(pack => Inventory.GetItemCount(pack.ItemKey) == 0));
            }
        Saved.SaveData(null);
        Inventory.SaveData(null);
    }

    // An error must never block the start of the game.
    void FinishAndRetry()
    {
        TryNotifyFinished();
        StartRetryRoutine();
    }

    void StartRetryRoutine()
    {
        if (_isRetrying) return;
        if (_retryAttemptCount >= _maxRetryAttempts)
        {
            LogInfo($"Max retry attempts reached ({_maxRetryAttempts}). Giving up on IAP initialization.");
            return;
        }
        _isRetrying = true;
        _retryRoutine = StaticUpdater.StartStaticRoutine(RetryRoutine());
    }

    IEnumerator RetryRoutine()
    {
        yield return Wait.Seconds(_retryIntervalSeconds);
        // Cleared before the step runs, because a step that fails at once asks for the next retry,
        // which _isRetrying would refuse.
        _isRetrying = false;
        while (!_isCapableOfInitializationRetry) yield return null;
        LogInfo($"Retry attempt {++_retryAttemptCount}/{_maxRetryAttempts} - Retrying from last failed step...");
        RetryFromLastFailedStep();
    }

    /// <summary>
    /// Checks the flags in the order of the chain, since a later step builds on the earlier ones.
    /// Example: two products and the purchases failed. The first attempt refetches the products,
    /// and OnProductsFetched schedules a second one, which fetches the purchases.
    /// </summary>
    void RetryFromLastFailedStep()
    {
        if (!IsConnected) Retry("connection", () => InitializeEngineGameServices().Forget(this));
        else if (!IsProductsFetched) Retry("product fetch", FetchProducts);
        else if (_failedProductIds.Count > 0)
            Retry($"failed product fetch for {_failedProductIds.Count} products", RetryFetchFailedProducts);
        else if (!IsPurchasesFetched) Retry("purchase fetch", _store.FetchPurchases);
        else LogInfo("All steps already completed. No retry needed.");

        static void Retry(string what, Action step)
        {
            LogInfo($"Retrying {what}...");
            step();
        }
    }

    static void LogInfo(string message) => Log.Info(LogPrefix + message);
    static void LogError(string message) => Log.Error(LogPrefix + message);
    static void LogException(string message) => Log.Exception(new InvalidOperationException(LogPrefix + message));

    /// <summary>An item of the game and its product in the store.</summary>
    sealed record SoldItem(ItemKeyProvider Key, IDataSetContext Context, ProductDefinition Definition)
    {
        /// <summary>
        /// Items without such a data set get a default one, so callers need no null check.
        /// </summary>
        public DS_IAPGivenItems Given => Context.TryGetDataSet<DS_IAPGivenItems>() ?? new();
    }
}
