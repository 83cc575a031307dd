/*
 * Reads from the persistent ad data and the inventory whether the button is wanted when the state
 * is entered, and then listens to the item count, so that a purchase takes the button away while
 * the state is still active.
 */
namespace Blastrix;

/// <summary>
/// Shows the button for removing ads from the first interstitial until the purchase. Every third run it is highlighted.
/// </summary>
public class State_ControlRemoveAdsIcon : MonoStateComponent
{
    const int OfferInterval = 3;

    [Authored, Resolved] DSGetter<IPersistentAdDataSet> _adsPersistent = DSGetter<IPersistentAdDataSet>.SingleGlobal();
    [Authored] SceneObject _removeAdsButtonParent;
    [Authored] SceneObject _removeAdsButton;
    [Authored] SceneObject _removeAdsButton_OfferFX;

    static IInventory Inventory => GlobalDataSets.GetDataSet<IInventory>();
    bool IsWanted => _adsPersistent.Required.HasSeenInterstitialAdEver
        && Inventory.GetItemCount(DS_BlastrixCurrencyProvider.RemoveAdsKeyKey) == 0;

    protected override void OnEnter()
    {
        base.OnEnter();
        _removeAdsButtonParent.SetActive(IsWanted);
        _removeAdsButton.SetActive(IsWanted);
        // Kept in locals so that the exit unregisters from the same inventory and key that were
        // registered here.
        var (inventory, key) = (Inventory, DS_BlastrixCurrencyProvider.RemoveAdsKeyKey.Key);
        inventory.RegisterItemChange(key, OnCountChanged);
        UntilExit(() => inventory.UnregisterItemChange(key, OnCountChanged));

        // Level indexes 0, 3 and 6 get the highlight, 1 and 2 do not.
        var isOffered = GlobalDataSets.GetDataSet<IProgressionDataSet>().CurrentLevelIndex % OfferInterval == 0;
        _removeAdsButton_OfferFX.SetActive(isOffered);
        _removeAdsButton.GetComponent<Animator>()?.enabled = isOffered;
    }

    void OnCountChanged(string itemKey, int old, int now) => _removeAdsButton.SetActive(IsWanted);
}
