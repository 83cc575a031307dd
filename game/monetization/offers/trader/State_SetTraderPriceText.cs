namespace Blastrix;

/// <summary>Beside the price of the actor's offer, shows what the store asks for the same goods.</summary>
public class State_SetTraderPriceText : State_SetDiscountedPriceText
{
    [Authored, Resolved] DSVarGetter<TimedOfferData> _timedOfferData = new();
    /// <summary>Hidden if the store does not sell the same, or not for more.</summary>
    [Authored] SceneObject _storePrice;
    float _discount;

    protected override float DiscountPercentage => _discount;

    public override void SetTextFor(LocalPriceInfo info)
    {
        var inStore = _timedOfferData.Value.SameInStore.Sum(pack => PriceOf(pack).LocalPrice);
        _discount = inStore > info.LocalPrice ? (float)(1 - info.LocalPrice / inStore) : 0;
        _storePrice.SetActive(_discount > 0);
        base.SetTextFor(info);
    }
}
