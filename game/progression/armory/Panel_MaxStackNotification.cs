/*
 * Opens a timed message when a bomb's maximum stack is reported through an event field, and closes
 * it after a delay, a press or a stop. The requesting actor supplies the bomb, which is copied
 * into the panel's own variable, and is kept so that the details button can pass it on. Each way
 * of closing ends in the same toggleable data.
 */
namespace Blastrix;

/// <summary>A short message that the player cannot carry more of a bomb, with a button for the bomb's details.</summary>
public class Panel_MaxStackNotification : QAToggleableActor
{
    /// <summary>Prevents a double click from closing the message that it has just opened.</summary>
    const float MinPanelShownTime = 0.5f;

    [Authored] EventField<IActor> _maxStackNotificationRequest = new();
    [Authored] EventField<IActor> _infoPanelOpenRequest = new();
    [Authored] PointerDownUpBehaviour _closeButton;
    [Authored] Button _upgradeInfoButton;
    [Authored] float _displayDuration = 2;
    readonly RefVar<ItemKeyProvider> _itemKeyProvider = new();
    IActor? _lastActorToTriggerNotification;
    double _panelShownTime;
    Routine? _closing;

    protected override void OnInitialize()
    {
        SetDataSet(_itemKeyProvider);
        base.OnInitialize();
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _maxStackNotificationRequest.Register(this, OnRequested);
        _closeButton.onPointerDown += OnPressed;
        _upgradeInfoButton.Clicked += OnInfoClicked;
    }

    protected override void OnStop()
    {
        _maxStackNotificationRequest.Unregister(this, OnRequested);
        _closeButton.onPointerDown -= OnPressed;
        _upgradeInfoButton.Clicked -= OnInfoClicked;
        Close();
        base.OnStop();
    }

    void OnRequested(EventArgs args, IActor requester)
    {
        // Stops the timer of an earlier request. Otherwise, with a duration of 2 seconds, a
        // request made 1.5 seconds after the first would be closed after half a second.
        Close();
        _lastActorToTriggerNotification = requester;
        // Set before the panel opens, so that it does not open with the previous bomb.
        _itemKeyProvider.Value = requester.GetDataSet<IVar<ItemKeyProvider>>().Value;
        _panelShownTime = Clock.Now;
        _toggleableData.OpenIfNot(default);
        _closing = StartRoutine(CloseLater());
    }

    IEnumerator CloseLater()
    {
        yield return Wait.Seconds(_displayDuration);
        _toggleableData.CloseIfNot(default);
    }

    void OnPressed(PointerEvent? pointer)
    {
        if (Clock.Now - _panelShownTime >= MinPanelShownTime) Close();
    }

    void OnInfoClicked()
    {
        // The details open however short the message has been shown. Only the closing below is
        // subject to the minimum time.
        if (_lastActorToTriggerNotification is { } requester) _infoPanelOpenRequest.Raise(this, requester);
        OnPressed(null);
    }

    void Close()
    {
        StopRoutine(_closing);
        _toggleableData.CloseIfNot(default);
    }
}
