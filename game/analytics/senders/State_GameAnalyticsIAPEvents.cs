/*
 * Reports a completed store purchase through the shared event sender as four events, for level,
 * play time, day and placement, and then sends the purchase with its price and receipt data to the
 * design analytics service. It keeps no state of its own, so each completed purchase is handled by
 * itself.
 */
namespace Blastrix;

/// <summary>Reports when and where the player buys something in the store, and the purchase itself.</summary>
public class State_GameAnalyticsIAPEvents : MonoStateComponent
{
    [Authored] EventField<IAPCompleteArgs> _iapComplete = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_iapComplete, OnPurchaseComplete);
    }

    void OnPurchaseComplete(EventArgs args, IAPCompleteArgs purchase)
    {
        // Logged before the check below, so skipped purchases leave a trace too.
        Log.Info("GameAnalytics IAP Event Triggered. Product is null: " + (purchase.Product is null));
        // Without a sender the purchase itself is not sent either, since this return comes before
        // both parts.
        if (purchase.Product is not { } product || GAEventSender.Instance is not { } sender) return;

        var item = purchase.PurchaseCompletedItemKey;
        var category = string.Concat(item.GetCategories());
        sender.SendSpecialEvent("IAP", category, "Level", sender.GetLevelRawText("D2"), false);
        sender.SendSpecialEvent("IAP", category, "PlayTime", sender.GetApplicationPlayDurationRawText("D3", 10), true);
        sender.SendSpecialEvent("IAP", category, "Day", sender.GetDayRawText("D2"), true);
        sender.SendSpecialEvent("IAP", category, "Placement",
            string.IsNullOrEmpty(purchase.Placement) ? "Default" : purchase.Placement, true);

        // The amount is in hundredths, so 2.50 is sent as 250. Without an Android payload, the
        // receipt and signature are empty strings.
        GlobalServices.GetService<IDesignAnalytics>().SendPurchase(new(product.CurrencyCode, (int)(product.Price * 100),
            item.GetDataSet<DS_IAPItem>().ItemType.ToString(), product.Id, "my_cart_type",
            purchase.AndroidPayload?.Json ?? "", purchase.AndroidPayload?.Signature ?? ""));
    }
}
