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
    ItemKeyProvider _iapKey = null!;

    protected override void OnOpening()
    {
        _iapKey = this.GetVariable<TimedOfferData>().Value.TimedOfferIAPKey;
        this.GetVariable<ItemKeyProvider>().Value = _iapKey;
        GivenItemDisplayData.Show(_goods, _iapKey);
        UpdatePurchasedVisuals();
        base.OnOpening();
        Listen();
    }

    protected override void OnClosing()
    {
        base.OnClosing();
        _purchaseButton.Clicked -= OnPurchaseButtonClicked;
    }

    void Listen()
    {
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
        _purchaseButton.Clicked -= OnPurchaseButtonClicked;
        _iapRequestEvent.Raise(this, new()
        {
            IAPItemKey = _iapKey,
            Placement = Placement,
            OnPurchaseCompleted = _ => UpdatePurchasedVisuals(),
            OnPurchaseFailed = () =>
            {
                if (_toggleableData.IsOpeningOrOpened) Listen();
            },
        });
    }
}
