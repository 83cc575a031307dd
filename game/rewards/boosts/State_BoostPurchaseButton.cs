namespace Blastrix;

/// <summary>
/// Buys the actor's product when clicked. Its items are shown as for any other purchase. One-time products then count as owned.
/// </summary>
public class State_BoostPurchaseButton : MonoStateComponent
{
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _product = new();
    [Authored] EventField<IAPRequestArgs> _iapRequest = new();
    [Authored] Button _button;
    /// <summary>Replaces the button when the product is owned. Null if another component handles this.</summary>
    [Authored] SceneObject? _ownedVisual;

    protected override void OnEnter()
    {
        base.OnEnter();
        ShowOwnership();
        _button.Clicked += Buy;
        UntilExit(() => _button.Clicked -= Buy);
    }

    void Buy() => _iapRequest.Raise(Actor, new() { IAPItemKey = _product.Value, Placement = "Boosts", OnPurchaseCompleted = OnBought });

    void OnBought(IAPCompleteArgs purchase)
    {
        if (IsRunning) ShowOwnership();
    }

    void ShowOwnership()
    {
        if (_ownedVisual is null) return;
        var isOwned = _product.Value.GetCountInDefaultInventory() > 0;
        _ownedVisual.SetActive(isOwned);
        _button.sceneObject.SetActive(!isOwned);
    }
}
