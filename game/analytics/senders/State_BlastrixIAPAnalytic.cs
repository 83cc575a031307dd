/*
 * Reports store purchases with a picture of the player's progress, and purchases made with the
 * game's own currencies. For a store purchase, ConstructPurchaseData builds one record from the
 * purchase, the inventory, the ad counters and the upgrade levels. The handler stores that record
 * first, then sends its fields one by one through Send, and last writes a single "purchase" event
 * with many parameters. The second state is independent of this and sends just the name of the
 * bought item.
 */
using System.Globalization;

namespace Blastrix;

/// <summary>Records each purchase in the store, with the player's progress at that time, and sends one event for each value.</summary>
public class State_BlastrixIAPAnalytic : HandleAnalyticEventsBaseState
{
    /// <summary>
    /// Used when the store gives no transaction ID. The stored record adds a GUID to it, while the
    /// analytics event sends it bare.
    /// </summary>
    const string UnknownTransaction = "unknown_transaction";

    /// <summary>
    /// Both fields are set in OnGetData, which has to run before OnEnter subscribes.
    /// </summary>
    IAPControlService _iapControlService = null!;
    DS_BlastrixIAPPurchaseData _blastrixIAPPurchaseData = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _iapControlService = GlobalServices.GetService<IAPControlService>();
        _blastrixIAPPurchaseData = DS_BlastrixIAPPurchaseData.GlobalSingle;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _iapControlService.OnUniquePurchaseCompleted += OnUniquePurchaseCompleted;
        // Paired with the line above, so that entering the state again does not leave two handlers
        // that each store and send the purchase.
        UntilExit(() => _iapControlService.OnUniquePurchaseCompleted -= OnUniquePurchaseCompleted);
    }

    void OnUniquePurchaseCompleted(IAPCompleteArgs iapComplete)
    {
        // Without a product there is neither a record nor an event. SendToFirebase relies on this
        // check, as it reads the product without testing it.
        if (ConstructPurchaseData(iapComplete) is not { } purchase) return;
        // Stored before the sends, so the record is already added if one of them fails.
        _blastrixIAPPurchaseData.AddPurchaseData(purchase);

        // The categories are joined without a separator, so "A" and "B" become "AB".
        var category = string.Concat(iapComplete.PurchaseCompletedItemKey.GetCategories());
        // The two local functions put the same "IAP" and category prefix before each field, so
        // that a purchase's values end up under one branch.
        void SendField(string name, string value) => Send("IAP", category, name, value);
        void SendNumber(string name, int value) => SendField(name, value.ToString());

        // Padding to a fixed width gives 7 as "007". The values sent through SendNumber below are
        // not padded.
        SendField("SessionCount", purchase.SessionCount.ToString("D3"));
        SendField("PlayerLevel", purchase.PlayerLevel.ToString("D3"));
        SendField("Map", purchase.Map);
        SendField("MaxDepthInMap", purchase.MaxDepthInMap.ToString("D3"));
        SendField("TotalPurchaseCount", purchase.TotalPurchaseCount.ToString("D2"));
        SendField("SubscriptionStatus", purchase.SubscriptionStatus);
        // Sent as "True" or "False" here, but as 1 or 0 in the event written by SendToFirebase.
        SendField("IsFirstPurchase", purchase.IsFirstPurchase.ToString());
        SendNumber("RewardedWatchCount", purchase.RewardedWatchCount);
        SendNumber("InterstitialWatchCount", purchase.InterstitialWatchCount);
        SendNumber("TicketUsageCount", purchase.TicketUsageCount);
        SendNumber("PowerUpgradeLevel", purchase.PowerUpgradeLevel);
        SendNumber("CountUpgradeLevel", purchase.CountUpgradeLevel);
        SendNumber("CargoUpgradeLevel", purchase.CargoUpgradeLevel);
        SendNumber("OwnedCoinCount", purchase.OwnedCoinCount);
        SendNumber("OwnedTicketCount", purchase.OwnedTicketCount);
        SendNumber("CurrentRebaseCountWithoutPowerUpgrade", purchase.CurrentRebaseCountWithoutPowerUpgrade);
        SendNumber("MaxRebaseCountWithoutPowerUpgrade", purchase.MaxRebaseCountWithoutPowerUpgrade);
        SendNumber("CurrentRebaseCountAfterLimitWithoutPowerUpgrade", purchase.CurrentRebaseCountAfterLimitWithoutPowerUpgrade);
        SendNumber("MaxRebaseCountAfterLimitWithoutPowerUpgrade", purchase.MaxRebaseCountAfterLimitWithoutPowerUpgrade);
        SendNumber("MaxOfBombUpgrades", purchase.MaxOfBombUpgrades);
        SendNumber("TotalBombUpgradeLevel", purchase.TotalBombUpgradeLevel);
        SendNumber("AverageBombUpgradeLevel", purchase.AverageBombUpgradeLevel);

        // All values travel in one event here, so they can be related to each other. This list
        // also holds values that are not sent above, such as ProductKey, Placement, PlayTime and
        // Day.
        SendToFirebase(iapComplete,
        [
            ("ProductKey", purchase.ProductKey), ("Placement", purchase.Placement), ("SessionCount", purchase.SessionCount),
            ("PlayTime", purchase.PlayTime), ("Day", purchase.Day), ("PlayerLevel", purchase.PlayerLevel), ("Level", purchase.Level),
            ("Map", purchase.Map), ("TotalPurchaseCount", purchase.TotalPurchaseCount), ("ConsumableCount", purchase.ConsumableCount),
            ("IsFirstPurchase", purchase.IsFirstPurchase ? 1 : 0), ("RewardedWatchCount", purchase.RewardedWatchCount),
            ("InterstitialWatchCount", purchase.InterstitialWatchCount), ("TicketUsageCount", purchase.TicketUsageCount),
            ("PowerUpgradeLevel", purchase.PowerUpgradeLevel),
            ("CurrentRebaseCountWithoutPowerUpgrade", purchase.CurrentRebaseCountWithoutPowerUpgrade),
            ("MaxRebaseCountWithoutPowerUpgrade", purchase.MaxRebaseCountWithoutPowerUpgrade),
            ("CurrentRebaseCountAfterLimitWithoutPowerUpgrade", purchase.CurrentRebaseCountAfterLimitWithoutPowerUpgrade),
            ("MaxRebaseCountAfterLimitWithoutPowerUpgrade", purchase.MaxRebaseCountAfterLimitWithoutPowerUpgrade),
            ("MaxOfBombUpgrades", purchase.MaxOfBombUpgrades), ("AverageBombUpgradeLevel", purchase.AverageBombUpgradeLevel),
        ]);
    }

    /// <summary>Returns null if the purchase has no product of the store.</summary>
    BlastrixPurchaseData? ConstructPurchaseData(IAPCompleteArgs iapComplete)
    {
        if (iapComplete.Product is not { } product) return null;
        // One snapshot serves the counts, the subscription status and the first-purchase flag, so
        // they cannot disagree within a record.
        var profile = PurchaseProfile.Read();
        // Covers consumables and non-consumables but not subscriptions. IsFirstPurchase tests this
        // total for exactly 1, so it depends on the inventory already holding the new item when
        // the event arrives.
        var total = ClassifyCount(profile.Consumables + profile.NonConsumables);
        // May be null, in which case both ad counts are recorded as 0.
        var ads = GlobalDataSets.TryGetDataSet<IPersistentAdDataSet>();
        var map = _mapLoad.Required.ActiveMap;
        // With no active map, or no stats for it, this stays null and MaxDepthInMap is classified
        // from 0. Otherwise the depth is rounded to a whole number first, and a half goes to the
        // even neighbour: 12.5 gives 12.
        var mapStats = map is not null && GlobalDataSets.GetDataSet<DS_MapStatPersistent>().TryGetMapStat(map, out var stats)
            ? stats : null;
        var ticket = DS_BlastrixCurrencyProvider.Ticket_RewardedVideoKey;
        var rebases = DS_PlayerUpgradeLogicPersistent.GlobalSingle;
        // PriceAmount is the price in hundredths, cut to a whole number, so 2.50 becomes 250. The
        // GUID keeps two purchases without a transaction ID from sharing one key. VIP is tested
        // before Elite, so a player with both is recorded as "VIP". The date is written in UTC
        // with the invariant culture, so its format does not depend on the device's language.
        // Upgrade levels are passed as lambdas, because UpgradeLevel must check that the helper is
        // ready before anything reads from it.
        return new()
        {
            TransactionID = TransactionOf(iapComplete) ?? $"{UnknownTransaction}_{Guid.NewGuid():N}", // the records are stored by this ID
            ProductKey = iapComplete.PurchaseCompletedItemKey.MinimizedKey,
            PriceAmount = (int)(product.Price * 100),
            ProductID = product.Id,
            CurrencyCode = product.CurrencyCode,
            PurchaseDateString = Clock.UtcTime.ToString("o", CultureInfo.InvariantCulture),
            Platform = "Android",
            Placement = string.IsNullOrEmpty(iapComplete.Placement) ? "Default" : iapComplete.Placement,
            SessionCount = ClassifiedSessionCount(),
            PlayTime = GetClassifiedPlayTime(),
            Day = ClassifiedDaysSinceOpened(),
            PlayerLevel = GetClassifiedPlayerLevel(),
            Level = GetClassifiedAttemptCount(),
            Map = GetMapText(),
            MaxDepthInMap = ClassifyCount((int)MathF.Round(mapStats?.MaxDepth ?? 0)),
            TotalPurchaseCount = total,
            ConsumableCount = ClassifyCount(profile.Consumables),
            NonConsumableCount = ClassifyCount(profile.NonConsumables),
            SubscriptionStatus = profile.IsVIP ? "VIP" : profile.IsElite ? "Elite" : "None",
            IsFirstPurchase = total == 1,
            RewardedWatchCount = ClassifyCount(ads?.RewardedReceivedRewardCountInSession ?? 0),
            InterstitialWatchCount = ClassifyCount(ads?.InterstitialAdDisplayCount ?? 0),
            TicketUsageCount = ClassifyCount(GlobalDataSets.GetDataSet<DS_PlayerStatsPersistent>().TotalEarnedCurrency
                .GetValueOrDefault(ticket.MinimizedKey)),
            PowerUpgradeLevel = UpgradeLevel(() => BRIXPlayerHelper_Upgrade.GetUpgradeLevel(BlastrixAttributeType.Power)),
            CountUpgradeLevel = UpgradeLevel(() => BRIXPlayerHelper_Upgrade.GetUpgradeLevel(BlastrixAttributeType.CountMultiplier)),
            CargoUpgradeLevel = UpgradeLevel(() => BRIXPlayerHelper_Upgrade.GetUpgradeLevel(BlastrixAttributeType.Cargo)),
            OwnedCoinCount = GetItemCount(DS_BlastrixCurrencyProvider.CoinKey),
            OwnedTicketCount = GetItemCount(ticket),
            CurrentRebaseCountWithoutPowerUpgrade = ClassifyCount(rebases.CurrentRebaseCountWithoutPowerUpgrade.Value),
            MaxRebaseCountWithoutPowerUpgrade = ClassifyCount(rebases.MaxRebaseCountWithoutPowerUpgrade.Value),
            CurrentRebaseCountAfterLimitWithoutPowerUpgrade = ClassifyCount(rebases.CurrentRebaseCountAfterLimitWithoutPowerUpgrade.Value),
            MaxRebaseCountAfterLimitWithoutPowerUpgrade = ClassifyCount(rebases.MaxRebaseCountAfterLimitWithoutPowerUpgrade.Value),
            MaxOfBombUpgrades = UpgradeLevel(() => BRIXPlayerHelper_Upgrade.MaxLevelOfBombUpgrades),
            TotalBombUpgradeLevel = UpgradeLevel(() => BRIXPlayerHelper_Upgrade.TotalLevelOfBombUpgrades),
            AverageBombUpgradeLevel = UpgradeLevel(() => BRIXPlayerHelper_Upgrade.AverageLevelOfUnlockedBombUpgrades),
            ReceiptPayload = iapComplete.ReceiptClass?.Payload ?? "",
            Version = Device.Facts.ApplicationVersion,
        };
    }

    /// <summary>Returns 0 before the first map is loaded, when the levels are not available yet.</summary>
    int UpgradeLevel(Func<int> read) => BRIXPlayerHelper_Upgrade.IsInstanceReady ? ClassifyUpgradeLevel(read()) : 0;

    /// <summary>
    /// Needs a purchase with a product. The additional parameters are appended after the four
    /// standard ones, so their names should not repeat transaction_id, currency, value or price.
    /// </summary>
    static void SendToFirebase(IAPCompleteArgs purchaseCompleteArgs, (string Name, object Value)[] additionalParams)
    {
        Log.Info("Blastrix - Firebase : Firebase IAP event is being send.");
        // Converted to double once, and then sent as both value and price.
        var (product, price) = (purchaseCompleteArgs.Product, (double)purchaseCompleteArgs.Product.Price);
        GlobalServices.GetService<IAnalytics>().Write("purchase",
            [("transaction_id", TransactionOf(purchaseCompleteArgs) ?? UnknownTransaction), ("currency", product.CurrencyCode),
            ("value", price), ("price", price), .. additionalParams]);
    }

    /// <summary>
    /// Treats a missing order, a null ID and an empty ID alike by returning null, so that each
    /// caller can choose its own fallback with ??.
    /// </summary>
    static string? TransactionOf(IAPCompleteArgs purchase) => purchase.Order?.TransactionId is { Length: > 0 } id ? id : null;
}

/// <summary>Reports what the player buys with the game's own currencies.</summary>
public class State_PurchaseAnalytic : HandleAnalyticEventsBaseState
{
    [Authored] EventField<ItemPurchaseArgs> _purchaseEventSignal = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_purchaseEventSignal, OnPurchased);
    }

    void OnPurchased(EventArgs args, ItemPurchaseArgs purchase)
    {
        // Purchases without an item key are skipped. The prefixes are cut, so "Ability_Sonar"
        // would be sent as "Sonar", in line with the names in the upgrade events.
        if (purchase.ItemKeyProvider is { } item) Send("Purchase", item.MinimizedKey.Replace("Attribute_", "").Replace("Ability_", ""));
    }
}
