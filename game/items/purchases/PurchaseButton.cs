namespace Blastrix;

/// <summary>A button that asks the store for one product.</summary>
public class PurchaseButton : Component
{
    [Authored] EventField<IAPRequestArgs> _iapRequest = new();
    [Authored] Button _button;
    [Authored] ItemKeyProvider _product;

    protected override void WhenEnabled() => _button.Clicked += Buy;
    protected override void WhenDisabled() => _button.Clicked -= Buy;

    void Buy() => _iapRequest.Raise(null, new() { IAPItemKey = _product });
}
