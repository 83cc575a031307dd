/*
 * Brings the current timed offer into the menu as a notification button, displays its countdown
 * and opens its panel. The request state asks the service for an offer, loads the blueprint and
 * adds the notification. Before the button starts, its actor receives the offer in a variable,
 * which the countdown and the button state read. The button state then hands the same offer on to
 * the panel's variable.
 */
namespace Blastrix;

/// <summary>Shows a button for the current offer. The offer's time starts when the button is shown for the first time.</summary>
public class State_TimedOfferNotificationRequest : MonoStateComponent
{
    const string NotificationKey = "TimedOffer";

    [Authored, Resolved] DSGetter<DS_PointNotifications> _pointNotifications = new();
    /// <summary>Used instead of the offer's own blueprint if set.</summary>
    [Authored] LoadableReferenceHandlerSceneObject _otherBlueprint = new();
    ITimedOfferGlobalService _timedOfferService = null!;
    TimedOfferData? _requestedOffer;
    LoadableReferenceHandlerSceneObject? _requestedBlueprint;

    protected override void OnGetData()
    {
        base.OnGetData();
        _timedOfferService = GlobalServices.GetService<ITimedOfferGlobalService>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        RefreshNotification().Forget(this);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        Remove();
    }

    /// <summary>
    /// Runs once per enter. If no offer is available at that moment, nothing is requested until the
    /// state is entered again.
    /// </summary>
    async Task RefreshNotification()
    {
        if (_timedOfferService.GetCurrentAvailableOffer() is not { } offer) return;
        _requestedOffer = offer;
        var handler = _requestedBlueprint = _otherBlueprint.RuntimeKeyIsValid() ? _otherBlueprint
            : offer.TimedOfferMenuNotificationBlueprint;
        var blueprint = await handler.RequestAsset(this, null);
        // During the await the state may have exited, or the offer may have been removed or
        // replaced, so the result is used only if it still belongs to the current request.
        if (!IsRunning || _requestedOffer != offer || blueprint is null) return;
        // Comes after the checks, so that an offer whose button could not be loaded does not lose
        // any of its time.
        _timedOfferService.MarkOfferShown(offer);
        _pointNotifications.Required.TryAddNotification(new(NotificationKey, blueprint, OnBeforeStartNotification));
        StartRoutine(RemoveAtTheEnd(offer));
    }

    void OnBeforeStartNotification(IActor button) => button.GetVariable<TimedOfferData>().Value = _requestedOffer!;

    /// <summary>
    /// Polls once per second and removes the button when the time is over or the offer has been
    /// bought, whichever comes first.
    /// </summary>
    IEnumerator RemoveAtTheEnd(TimedOfferData offer)
    {
        while (_timedOfferService.GetOfferRemainingTime(offer) > TimeSpan.Zero && !_timedOfferService.IsOfferPurchased(offer))
            yield return Wait.Seconds(1);
        Remove();
    }

    /// <summary>
    /// Called by the routine at the end of the offer and again on exit. Clearing the fields keeps
    /// the second call from releasing the blueprint twice, and makes a load that is still pending
    /// fail its check.
    /// </summary>
    void Remove()
    {
        _pointNotifications.Required.TryRemoveNotification(NotificationKey);
        _requestedBlueprint?.RequestRelease(this, null);
        (_requestedOffer, _requestedBlueprint) = (null, null);
    }
}

/// <summary>Displays the remaining time of the actor's offer.</summary>
public class ACM_TimedOfferNotificationTime : ActorBehaviour
{
    [Authored] Label[] _remainingTimeTexts = [];
    [Authored] float _updateInterval = 1;
    Routine? _timerRoutine;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _timerRoutine = StartRoutine(UpdateTimerRoutine());
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        StopRoutine(_timerRoutine);
        _timerRoutine = null;
    }

    IEnumerator UpdateTimerRoutine()
    {
        var service = GlobalServices.GetService<ITimedOfferGlobalService>();
        while (true)
        {
            // Read again in each round, so a variable that is empty at first or changes later is
            // picked up at the next interval.
            if (Actor.GetVariable<TimedOfferData>().Value is { } offer)
                _remainingTimeTexts.Write(service.GetOfferRemainingTime(offer).FormatDuration());
            yield return Wait.Seconds(_updateInterval);
        }
    }
}

/// <summary>Opens the panel of the actor's offer.</summary>
public class State_TimedOfferButton : MonoStateComponent
{
    [Authored, Resolved] DSVarGetter<Button> _button = new();
    [Authored, Resolved] DSVarGetter<TimedOfferData> _timedOfferData = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _button.Value.Clicked += OnButtonClicked;
        UntilExit(() => _button.Value.Clicked -= OnButtonClicked);
    }

    void OnButtonClicked()
    {
        if (GlobalServices.TryGetService<IGameStateDependentPanelProvideService>(out var panels))
            panels.PreparePanel(_timedOfferData.Value.TimedOfferPanelKey, OnPanelPrepared, null, alsoOpen: true);
    }

    /// <summary>
    /// Panel_TimedOffer reads this variable in OnOpening, so it must be set before the panel opens.
    /// </summary>
    void OnPanelPrepared(IActor panel) => panel.GetVariable<TimedOfferData>().Value = _timedOfferData.Value;
}
