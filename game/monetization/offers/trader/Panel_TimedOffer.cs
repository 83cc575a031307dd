/*
 * Fills itself from the offer variable on opening, so whoever opens the panel must set that
 * variable first. A routine disables the purchase button when the offer's time is over, and a
 * click raises a purchase request with callbacks for both outcomes. The click handler is attached
 * only while a new request may be made.
 */
namespace Blastrix;

/// <summary>Displays and sells the offer in its variable.</summary>
public class Panel_TimedOffer : QAToggleableActor
{
    const string Placement = "TimedOfferPanel";

    [Authored] Button _purchaseButton;
    [Authored] SceneObject _purchasedVisual;
    [Authored] SceneObject _notPurchasedVisual;
    [Authored] EventField<IAPRequestArgs> _iapRequestEvent = new();
    /// <summary>Display the items of the offer.</summary>
    [Authored] GivenItemDisplayData[] _goods = [];
    TimedOfferData _offer = null!;
    ItemKeyProvider _iapKey = null!;
    Routine? _countdown;

    bool HasEnded => GlobalServices.GetService<ITimedOfferGlobalService>().GetOfferRemainingTime(_offer) <= TimeSpan.Zero;

    protected override void OnOpening()
    {
        _offer = this.GetVariable<TimedOfferData>().Value;
        _iapKey = _offer.TimedOfferIAPKey;
        this.GetVariable<ItemKeyProvider>().Value = _iapKey;
        GivenItemDisplayData.Show(_goods, _iapKey, PlayerBombBlastrixUtility.ShownCount);
        UpdatePurchasedVisuals();
        base.OnOpening();
        Listen();
        _countdown = StartRoutine(EndSaleInTime());
    }

    protected override void OnClosing()
    {
        base.OnClosing();
        StopRoutine(_countdown);
        _purchaseButton.Clicked -= OnPurchaseButtonClicked;
    }

    IEnumerator EndSaleInTime()
    {
        // Undoes the disabling from an earlier opening whose offer had ended.
        _purchaseButton.IsInteractable = true;
        while (!HasEnded) yield return Wait.Seconds(0.5f);
        _purchaseButton.IsInteractable = false;
    }

    void Listen()
    {
        // Removing first keeps a single subscription, so one click cannot raise two requests.
        _purchaseButton.Clicked -= OnPurchaseButtonClicked;
        _purchaseButton.Clicked += OnPurchaseButtonClicked;
    }

    void UpdatePurchasedVisuals()
    {
        var isPurchased = _iapKey.GetCountInDefaultInventory() > 0;
        _purchasedVisual.SetActive(isPurchased);
        _notPurchasedVisual.SetActive(!isPurchased);
    }

    void OnPurchaseButtonClicked()
    {
        // Blocks further clicks while the request is pending. Only a failure attaches the handler
        // again; after a completed purchase it stays detached until the next opening.
        _purchaseButton.Clicked -= OnPurchaseButtonClicked;
        _iapRequestEvent.Raise(this, new()
        {
            IAPItemKey = _iapKey,
            Placement = Placement,
            OnPurchaseCompleted = _ => UpdatePurchasedVisuals(),
            OnPurchaseFailed = () =>
            {
                // The failure may arrive after closing, which has already detached the handler.
                if (_toggleableData.IsOpeningOrOpened) Listen();
            },
        });
    }
}
