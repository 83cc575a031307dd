/*
 * Applies the ownership of the remove-ads item to both ad data sets, once on entering and then on
 * each change of its count until exit. Losing the item lifts the block again.
 */
namespace Blastrix;

/// <summary>Blocks interstitials and the banner while the player owns the remove-ads item. Rewarded ads stay available.</summary>
public class State_RemoveAds : MonoStateComponent
{
    [Authored, Resolved] DSGetter<InventoryData> _playerInventoryData = DSGetter<InventoryData>.SingleGlobal();
    [Authored, Resolved] DSGetter<IVideoAdHandlingData> _interstitial = new();
    [Authored, Resolved] DSGetter<IBaseAdHandlingData> _banner = new();
    [Authored] EventField _adsRemovedEvent = new();
    [Authored] ItemKeyProvider _removeAdsKey;

    protected override void OnEnter()
    {
        base.OnEnter();
        var inventory = _playerInventoryData.Required;
        // Needed because the registration below only covers changes after it.
        SetRemoveAds(inventory.GetItemCount(_removeAdsKey) > 0);
        inventory.RegisterItemChange(_removeAdsKey.Key, OnRemoveAdsItemDataChanged);
        UntilExit(() => inventory.UnregisterItemChange(_removeAdsKey.Key, OnRemoveAdsItemDataChanged));
    }

    void OnRemoveAdsItemDataChanged(string itemKey, int oldCount, int newCount) => SetRemoveAds(newCount > 0);

    void SetRemoveAds(bool hasRemoveAds)
    {
        _interstitial.Required.IsUserBlockedDisplay = hasRemoveAds;
        _banner.Required.IsUserBlockedDisplay = hasRemoveAds;
        if (!hasRemoveAds) return;
        // Raised each time ownership is applied, not only on the first purchase: entering with the
        // item owned raises it, and so does a change from 1 to 2.
        _adsRemovedEvent.Raise(Actor);
        Log.Info("Ads removed!");
    }
}
