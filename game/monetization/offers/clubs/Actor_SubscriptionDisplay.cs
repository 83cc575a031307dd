/*
 * Shows in the store whether the player belongs to a club, and leads non-members to its tab.
 * OnBegin subscribes to the button and to completed purchases only if the subscription is
 * inactive. StopOffering removes both handlers, either when a purchase has made the player a
 * member or when the actor stops.
 */
namespace Blastrix;

/// <summary>A club's entry in the store. It opens the club's tab until the player is a member.</summary>
public class Actor_SubscriptionDisplay : CoreActor
{
    [Authored] GenericKey _subscriptionsPanelKey;
    [Authored] Button _button;
    [Authored] SceneObject _subscriptionNotActive;
    IAPControlService? _iapService;
    ItemKeyProvider _subscriptionKeyProvider = null!;

    bool IsActive => _iapService!.IsSubscriptionActive(_subscriptionKeyProvider.Key);

    protected override void OnBegin()
    {
        base.OnBegin();
        _subscriptionKeyProvider = this.GetVariable<ItemKeyProvider>().Value;
        _iapService = GlobalDataSets.GetDataSet<IAPControlService>();
        _subscriptionNotActive.SetActive(!IsActive);
        if (IsActive) return;
        _iapService.OnAnyPurchaseCompleted += OnAnyPurchaseCompleted;
        _button.Clicked += OnButtonClicked;
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopOffering();
    }

    void StopOffering()
    {
        // Can run twice, or without any subscription for a member; removing a handler that is not
        // there does nothing.
        _button.Clicked -= OnButtonClicked;
        _iapService?.OnAnyPurchaseCompleted -= OnAnyPurchaseCompleted;
    }

    void OnAnyPurchaseCompleted(IAPCompleteArgs purchase)
    {
        // The event reports purchases of other products too, so the membership is checked instead
        // of the arguments.
        _subscriptionNotActive.SetActive(!IsActive);
        if (IsActive) StopOffering();
    }

    void OnButtonClicked() =>
        GlobalServices.GetService<IGameStateDependentPanelProvideService>()
            .PreparePanel(_subscriptionsPanelKey, OnPanelPrepared, null, alsoOpen: true);

    void OnPanelPrepared(IActor panel) => panel.GetDataSet<DS_PanelSubscriptions>().ActiveTabKey = _subscriptionKeyProvider;
}
