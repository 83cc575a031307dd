/*
 * Lets a developer buy one configured subscription and collect its reward, with two buttons whose
 * visibility follows the state of the subscription. UpdateStatusText reads that state from the
 * purchase service when the panel is enabled, after a purchase has ended either way, and after
 * collecting.
 */
namespace Blastrix;

/// <summary>A test panel for developers that buys a subscription and collects its rewards.</summary>
[Toolkit]
public class BlastrixSubscriptionTester : Component
{
    [Authored] EventField<IAPRequestArgs> _purchaseRequestedEvent = new();
    [Authored] ItemKeyProvider _testedKey;
    [Authored] Button _purchaseButton;
    [Authored] Button _collectRewardsButton;
    IAPControlService _iapControlService = null!;

    protected override void WhenEnabled()
    {
        _iapControlService = GlobalDataSets.GetDataSet<IAPControlService>();
        UpdateStatusText();
        _purchaseButton.Clicked += OnPurchaseClicked;
        _collectRewardsButton.Clicked += OnCollectRewardsClicked;
    }

    protected override void WhenDisabled()
    {
        _purchaseButton.Clicked -= OnPurchaseClicked;
        _collectRewardsButton.Clicked -= OnCollectRewardsClicked;
    }

    void UpdateStatusText()
    {
        // A purchase can end after this panel has been destroyed, and its callbacks still lead
        // here.
        if (!this.IsAlive()) return;
        _purchaseButton.sceneObject.SetActive(!_iapControlService.IsSubscriptionActive(_testedKey.Key));
        _collectRewardsButton.sceneObject.SetActive(_iapControlService.CanCollectSubscriptionReward(_testedKey.Key));
    }

    void OnPurchaseClicked() => _purchaseRequestedEvent.Raise(null, new()
    {
        IAPItemKey = _testedKey,
        OnPurchaseCompleted = _ => UpdateStatusText(),
        OnPurchaseFailed = UpdateStatusText,
        Placement = "Test",
    });

    void OnCollectRewardsClicked()
    {
        _iapControlService.CollectSubscriptionReward(_testedKey.Key);
        // Nothing here listens to the service, so the buttons must be refreshed by hand after each
        // action.
        UpdateStatusText();
    }
}
