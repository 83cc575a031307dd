/*
 * Fills the cards of the remove-ads panel and lets the player buy only the one for the current
 * level. OnEnter sets up each card, remembers the current one in _current, and has ShowLevel place
 * the player on the progress bar. Buy then requests the product of _current and closes the panel
 * once the purchase completes.
 */
namespace Blastrix;

/// <summary>Sells the remove-ads item at the price for the player's level.</summary>
public class State_RemoveAdsPanel : MonoStateComponent
{
    const float PassedAlpha = 0.42f;

    [Authored, Resolved] DSGetter<DS_RemoveAdsPanel> _panel = new();
    [Authored] RemoveAdsProducts _products;
    [Authored] Label _levelText;
    [Authored] EventField<IAPRequestArgs> _iapRequest = new();
    [Authored] ReturnEventField<string, LocalPriceInfo> _getPriceText = new();
    LevelRemoveAdsOffer _current = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        var (cards, current) = (_panel.Required.Offers, RemoveAdsProducts.CurrentIndex);
        foreach (var (i, card) in cards.Index())
        {
            // Cards, products and offer levels share one index, so there must be a product for
            // each card.
            card.RemoveAdsKey = _products.Products[i];
            card.PriceText.Text = _getPriceText.Raise(Actor, card.RemoveAdsKey.GetDataSet<DS_IAPItem>().ProductID).LocalCurrencyString
                ?? "";
            // With current = 1, card 0 has faded arrows, card 1 is selected and can be bought, and
            // later cards have a padlock.
            card.Selection.SetActive(i == current);
            card.Padlock.SetActive(i > current);
            card.Arrows.GetComponent<Image>()!.Alpha = i < current ? PassedAlpha : 1;
            card.BuyButton.IsInteractable = i == current;
            card.BuyButton.Key = i == current ? Key.Enter : Key.None;
        }
        _current = cards[current];
        ShowLevel(cards, current);
        _current.BuyButton.Clicked += Buy;
        UntilExit(() => _current.BuyButton.Clicked -= Buy);
    }

    void ShowLevel(LevelRemoveAdsOffer[] cards, int current)
    {
        var (level, from) = (RemoveAdsProducts.ShownLevel, cards[current]);
        // Interpolates between two cards: from level 10 at 0.25 to level 20 at 0.5, level 14 gives
        // 0.25 * 4 / 10 = 0.1, so a share of 0.35. The float factor comes first, which avoids an
        // integer division. The last card has no next one, so the bar stays at its target.
        var way = current + 1 < cards.Length && cards[current + 1] is var next
            ? (next.ProgressTarget - from.ProgressTarget) * (level - from.Level) / (next.Level - from.Level)
            : 0;
        var (share, stick) = (from.ProgressTarget + way, _panel.Required.ProgressorStick);
        _panel.Required.Progressor.SetValue(share, animated: true);
        (stick.AnchorMin, stick.AnchorMax) = (stick.AnchorMin with { X = share }, stick.AnchorMax with { X = share });
        _levelText.Text = level.ToString();
    }

    void Buy()
    {
        // Prevents a second request while this one runs; only a failure enables the button again.
        _current.BuyButton.IsInteractable = false;
        _iapRequest.Raise(Actor, new()
        {
            IAPItemKey = _current.RemoveAdsKey,
            OnPurchaseCompleted = _ => ToggleableRequestProvider.CloseToggleable(Actor.ActorID),
            OnPurchaseFailed = () => _current.BuyButton.IsInteractable = true,
        });
    }
}
