/*
 * Listens to the purchase service while the state is active and queues a display request for each
 * completed purchase that gave items.
 */
namespace Blastrix;

/// <summary>Shows the items of a purchase.</summary>
public class State_IAPCompleteObtainedRequest : MonoStateComponent
{
    const string Header = "YOUR ORDER";

    [Authored] EventField<IAPCompleteArgs> _itemsObtainedFromPurchase = new() { IsOptional = true };
    [Authored] AsyncEventField<ItemObtainShowRequest> _obtainShow = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var purchases = GlobalDataSets.GetDataSet<IAPControlService>();
        purchases.OnAnyPurchaseCompleted += OnIAPCompleted;
        UntilExit(() => purchases.OnAnyPurchaseCompleted -= OnIAPCompleted);
    }

    void OnIAPCompleted(IAPCompleteArgs purchase)
    {
        // A purchase can complete without items, and then there is nothing to show. The list is
        // copied, so later changes to the purchase's list do not affect the queued request.
        if (purchase.GivenItems.Count > 0)
            _obtainShow.Enqueue(new([.. purchase.GivenItems], Actor, purchase.PurchaseCompletedItemKey, Header));
    }
}
