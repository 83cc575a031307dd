/*
 * Turns the events of a rewarded ad into a single yes or no for the requester. ShowRewarded
 * answers false at once if no ad can start. Otherwise it stores the callback, subscribes to the
 * failed, hidden and received events, and raises the request event. Each handler ends in Answer,
 * which unsubscribes all three and passes on _rvSucceed. Callback and result are single fields, so
 * one request can be pending at a time.
 */
namespace Blastrix;

/// <summary>Shows a rewarded ad, and calls back once with whether the player has earned the reward.</summary>
public class EnRewardedVideoProvider : PersistentSingleton<EnRewardedVideoProvider>
{
    [Authored] EventField<AdRequestArgs> _tryShowRewarded = new();
    [Authored] EventField<AdEventArgs> _rewardedFailedToDisplay = new();
    [Authored] EventField<AdEventArgs> _rewardedReceived = new();
    [Authored] EventField<AdEventArgs> _rewardedHidden = new();
    [Authored] DSGetter<IVideoAdHandlingData> _rvVideo = new();
    bool _rvSucceed, _isAwaitingAnswer;
    Action<bool>? _onRvEndedAction;

    public bool IsRewardedBeingShown => Video.IsBeingDisplayed;
    public bool IsVideoReady => Video.IsReady;

    IVideoAdHandlingData Video => _rvVideo.Data ?? _rvVideo.GetDataSet(null)!;

    /// <param name="giveIfEditor">Ignored: there are no free rewards.</param>
    public static void TryShowRewarded(string placement, Action<bool>? onAfterRewarded, bool giveIfEditor = false) =>
        instance?.ShowRewarded(placement, onAfterRewarded, false);

    public void ShowRewarded(string placement, Action<bool>? onRvEnded, bool giveIfEditor)
    {
        Log.Info("rewarded wanted " + placement);
        // A second request would replace the pending callback and subscribe the handlers again.
        // _isAwaitingAnswer prevents this whatever Video reports at that moment.
        if (_isAwaitingAnswer || IsRewardedBeingShown || !IsVideoReady)
        {
            Log.Info("rewarded being shown " + IsRewardedBeingShown + " rewarded ready " + IsVideoReady + " placement " + placement
                + " api ready ");
            onRvEnded?.Invoke(false);
            return;
        }
        _onRvEndedAction = onRvEnded;
        _rvSucceed = false;
        _isAwaitingAnswer = true;
        // Subscribed before the request is raised, so that an event sent during Raise is not
        // missed.
        _rewardedFailedToDisplay.Register(null, OnFailedToDisplay);
        _rewardedHidden.Register(null, OnRVDisplayHidden);
        _rewardedReceived.Register(null, OnRVSucceed);
        _tryShowRewarded.Raise(null, new() { Placement = placement });
    }

    void OnFailedToDisplay(EventArgs args, AdEventArgs ad) => Answer("rewarded failed to display ", ad);
    void OnRVDisplayHidden(EventArgs args, AdEventArgs ad) => Answer("rewarded hidden ", ad);

    void OnRVSucceed(EventArgs args, AdEventArgs ad)
    {
        _rvSucceed = true;
        Answer("rewarded succeed ", ad);
    }

    // Only the first of the three events counts; the others are unsubscribed.
    void Answer(string what, AdEventArgs ad)
    {
        _rewardedFailedToDisplay.Unregister(null, OnFailedToDisplay);
        _rewardedHidden.Unregister(null, OnRVDisplayHidden);
        _rewardedReceived.Unregister(null, OnRVSucceed);
        // Reset before the callback runs, so that a new request made from it is not refused as
        // still pending.
        _isAwaitingAnswer = false;
        Log.Info(what + ad.Placement);
        _onRvEndedAction?.Invoke(_rvSucceed);
    }
}
