/*
 * Lets restore buttons and the restore state work together without knowing each other, through one
 * global data set. A click travels from RestorePurchaseButton through the data set's event to
 * State_RestorePurchase, which raises the request event. In the other direction, the availability
 * flag in the data set shows or hides the buttons. The popup is independent of both and reacts
 * only to its own event.
 */
namespace Blastrix;

/// <summary>Connects the buttons for restoring purchases with the state that does it.</summary>
public class DS_RestorePurchaseGlobal : DataSet<DS_RestorePurchaseGlobal>
{
    bool _restorePurchaseAvailable;

    public event Action<bool>? onRestorePurchaseAvailibilityChanged;
    public event Action? OnRestorePurchaseButtonClicked;

    public bool RestorePurchaseAvailable
    {
        get => _restorePurchaseAvailable;
        set => Change(ref _restorePurchaseAvailable, value, onRestorePurchaseAvailibilityChanged);
    }

    /// <summary>
    /// Does nothing while no state is subscribed, so a click before State_RestorePurchase has
    /// entered is lost.
    /// </summary>
    public void NotifyButtonClicked() => OnRestorePurchaseButtonClicked?.Invoke();
}

[Toolkit]
public class MNF_RestorePurchase : Component
{
    [Authored] DSInstaller<DS_RestorePurchaseGlobal> _restorePurchaseGlobal = new();

    protected override void WhenCreated() => _restorePurchaseGlobal.InstallField(null);
}

/// <summary>
/// Forwards clicks on a restore button to the purchase service. Must enter before the service starts, which shows the buttons.
/// </summary>
public class State_RestorePurchase : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_IAPPersistent> _iapPersistent = DSGetter<DS_IAPPersistent>.SingleGlobal();
    [Authored] EventField _requestRestorePurchaseEvent = new();

    public bool PurchaseRestored => _iapPersistent.Required.PurchaseRestored;

    protected override void OnEnter()
    {
        base.OnEnter();
        var restore = DS_RestorePurchaseGlobal.GlobalSingle;
        // Hides the buttons until restoring is reported as available, even if the flag was left
        // true earlier. Entering after the flag was set would therefore hide them again.
        restore.RestorePurchaseAvailable = false;
        restore.OnRestorePurchaseButtonClicked += RequestRestore;
        UntilExit(() => restore.OnRestorePurchaseButtonClicked -= RequestRestore);
    }

    void RequestRestore() => _requestRestorePurchaseEvent.Raise(Actor);
}

/// <summary>A button that is visible while purchases can be restored.</summary>
public class RestorePurchaseButton : Component
{
    [Authored] Button _button;
    [Authored] SceneObject _container;
    DS_RestorePurchaseGlobal _restorePurchaseGlobal = null!;

    protected override void WhenEnabled()
    {
        // Kept in a field so that WhenDisabled unsubscribes from the same instance.
        _restorePurchaseGlobal = DS_RestorePurchaseGlobal.GlobalSingle;
        _button.Clicked += _restorePurchaseGlobal.NotifyButtonClicked;
        // The event only tells of changes, so the current value is applied by hand when the button
        // is enabled.
        _container.SetActive(_restorePurchaseGlobal.RestorePurchaseAvailable);
        _restorePurchaseGlobal.onRestorePurchaseAvailibilityChanged += _container.SetActive;
    }

    protected override void WhenDisabled()
    {
        _container.SetActive(false);
        _button.Clicked -= _restorePurchaseGlobal.NotifyButtonClicked;
        _restorePurchaseGlobal.onRestorePurchaseAvailibilityChanged -= _container.SetActive;
    }
}

/// <summary>Shows an object when purchases have been restored.</summary>
public class PurchaseRestoredPopUp : Component
{
    [Authored] EventField _onPurchaseRestored = new();
    [Authored] SceneObject _container;

    protected override void WhenEnabled() => _onPurchaseRestored.Register(null, Show);
    protected override void WhenDisabled() => _onPurchaseRestored.Unregister(null, Show);

    /// <summary>
    /// Only shows the object; nothing in this class hides it again.
    /// </summary>
    void Show(EventArgs args) => _container.SetActive(true);
}
