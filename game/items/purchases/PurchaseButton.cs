/*
 * Raises a purchase request for its product on each click while enabled, without callbacks or a
 * placement, so the button itself learns no outcome.
 */
namespace Blastrix;

/// <summary>Starts the purchase of one product on click.</summary>
public class PurchaseButton : Component
{
    [Authored] EventField<IAPRequestArgs> _iapRequest = new();
    [Authored] Button _button;
    [Authored] ItemKeyProvider _product;

    protected override void WhenEnabled() => _button.Clicked += Buy;
    protected override void WhenDisabled() => _button.Clicked -= Buy;

    void Buy() => _iapRequest.Raise(null, new() { IAPItemKey = _product });
}
