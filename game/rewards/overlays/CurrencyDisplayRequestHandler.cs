namespace Blastrix;

/// <summary>
/// Shows a counter for the requested currency. It is hidden some time after the last request, or as soon as the HUD shows its own counter
/// again.
/// </summary>
public class CurrencyDisplayRequestHandler : Component
{
    [Authored] ItemKeyProvider[] _handledCurrencies = [];
    [Authored] Actor _displayActor;
    [Authored] TweenClipPlayer _showAnimator, _hideAnimator;
    [Authored] EventField<ItemKeyProvider> _showRequest = new(), _hideRequest = new();
    [Authored] float _autoCloseDelay = 5;
    bool _isShowing;
    Routine? _delayedCloseRoutine;

    public ItemKeyProvider? ShowingItemKey
    {
        get => _displayActor.IsInitialized ? _displayActor.GetDataSet<IVar<ItemKeyProvider>>().Value : null;
        private set => _displayActor.GetDataSet<IVar<ItemKeyProvider>>().Value = value!;
    }

    protected override void WhenEnabled()
    {
        _showRequest.Register(null, OnShowRequest);
        _hideRequest.Register(null, OnHideRequest);
    }

    protected override void WhenDisabled()
    {
        _showRequest.Unregister(null, OnShowRequest);
        _hideRequest.Unregister(null, OnHideRequest);
    }

    void OnShowRequest(EventArgs args, ItemKeyProvider currency)
    {
        if (!_handledCurrencies.Contains(currency)) return;
        if (!_isShowing)
        {
            _hideAnimator.Stop();
            _showAnimator.Play();
            _isShowing = true;
        }
        _displayActor.InitializeIfNot();
        _displayActor.StopIfNot();
        ShowingItemKey = currency;
        _displayActor.sceneObject.SetActive(true);
        _displayActor.BeginIfNot();
        this.StartCleanRoutine(Close(_autoCloseDelay), ref _delayedCloseRoutine);
    }

    void OnHideRequest(EventArgs args, ItemKeyProvider currency)
    {
        if (_isShowing && ShowingItemKey == currency) this.StartCleanRoutine(Close(0), ref _delayedCloseRoutine);
    }

    // The HUD's counter is registered again when it returns, and is then the latest one.
    bool IsCountedElsewhere() =>
        GlobalDataSets.TryGetDataSet<DS_ItemFlyTransforms>() is { } targets && ShowingItemKey is { } currency
        && targets.FlyTargetsAsItemDisplays.TryGetValue(currency.Key, out var counters)
        && counters is [.., var latest] && latest != (object)_displayActor;

    IEnumerator Close(float delay)
    {
        for (; delay > 0 && !IsCountedElsewhere(); delay -= Clock.Delta) yield return Wait.Frame;
        _showAnimator.Stop();
        _hideAnimator.Play();
        _isShowing = false;
        while (_hideAnimator.IsPlaying) yield return Wait.Frame;
        _displayActor.StopIfNot();
        _displayActor.sceneObject.SetActive(false);
        ShowingItemKey = null;
    }
}
