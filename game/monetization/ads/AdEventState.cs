/*
 * Connects ad events to methods of states. On entering, AdEventState registers one empty,
 * overridable handler for each of its event fields, so a subclass reacts by overriding the handler
 * and can read the current level through LevelIndex. AdEventTrackingState stands apart from that
 * base: it registers two handlers of its own, which raise the counters in SessionAdDataSet when a
 * rewarded video is displayed and when its reward is received. Neither class loads or shows an ad.
 */
namespace Blastrix;

/// <summary>Base class for states that report ad events. Override the methods for the events that you need.</summary>
public class AdEventState : MonoStateComponent
{
    [Authored] EventField<AdEventArgs> _interstitialAttempt = new();
    [Authored] EventField<AdEventArgs> _interstitialClicked = new();
    [Authored] EventField<AdEventArgs> _interstitialDisplayed = new();
    [Authored] EventField<AdEventArgs> _interstitialHidden = new();
    [Authored] EventField<AdEventArgs> _interstitialFailedToDisplay = new();
    [Authored] EventField<AdEventArgs> _rewardedAttempt = new();
    [Authored] EventField<AdEventArgs> _rewardedClicked = new();
    [Authored] EventField<AdEventArgs> _rewardedDisplayed = new();
    [Authored] EventField<AdEventArgs> _rewardedHidden = new();
    [Authored] EventField<AdEventArgs> _rewardedFailedToDisplay = new();
    [Authored] EventField<AdEventArgs> _rewardedReceivedReward = new();
    [Authored, Resolved] DSGetter<IProgressionDataSet> _progressionData = DSGetter<IProgressionDataSet>.SingleGlobal();

    /// <summary>
    /// Read from the progression data at each access, so a handler gets the level that is current
    /// when it asks, not the one at OnEnter.
    /// </summary>
    protected int LevelIndex => _progressionData.Required.CurrentLevelIndex;

    /// <summary>
    /// An override must call base.OnEnter, or none of the handlers below is registered.
    /// </summary>
    protected override void OnEnter()
    {
        base.OnEnter();
        // The pairs are matched by hand: a new event needs a field, a virtual method and a line
        // here, and without the line its override is not called.
        RegisterToEventField(_rewardedAttempt, OnRewardedAttempt);
        RegisterToEventField(_rewardedClicked, OnRewardedClicked);
        RegisterToEventField(_rewardedDisplayed, OnRewardedDisplayed);
        RegisterToEventField(_rewardedReceivedReward, OnRewardedReceivedReward);
        RegisterToEventField(_rewardedFailedToDisplay, OnRewardedFailedToDisplay);
        RegisterToEventField(_rewardedHidden, OnRewardedHidden);
        RegisterToEventField(_interstitialAttempt, OnInterstitialAttempt);
        RegisterToEventField(_interstitialClicked, OnInterstitialClicked);
        RegisterToEventField(_interstitialDisplayed, OnInterstitialDisplayed);
        RegisterToEventField(_interstitialHidden, OnInterstitialHidden);
        RegisterToEventField(_interstitialFailedToDisplay, OnInterstitialFailedToDisplay);
    }

    /// <summary>
    /// The bodies are empty, so an override need not call the base method.
    /// </summary>
    protected virtual void OnInterstitialAttempt(EventArgs senderArgs, AdEventArgs eventArgs) { }
    protected virtual void OnInterstitialClicked(EventArgs senderArgs, AdEventArgs eventArgs) { }
    protected virtual void OnInterstitialDisplayed(EventArgs senderArgs, AdEventArgs eventArgs) { }
    protected virtual void OnInterstitialHidden(EventArgs senderArgs, AdEventArgs eventArgs) { }
    protected virtual void OnInterstitialFailedToDisplay(EventArgs senderArgs, AdEventArgs eventArgs) { }
    protected virtual void OnRewardedAttempt(EventArgs senderArgs, AdEventArgs eventArgs) { }
    protected virtual void OnRewardedClicked(EventArgs senderArgs, AdEventArgs eventArgs) { }
    protected virtual void OnRewardedDisplayed(EventArgs senderArgs, AdEventArgs eventArgs) { }
    protected virtual void OnRewardedHidden(EventArgs senderArgs, AdEventArgs eventArgs) { }
    protected virtual void OnRewardedFailedToDisplay(EventArgs senderArgs, AdEventArgs eventArgs) { }
    /// <summary>
    /// The place to react to an earned reward. A hidden event does not prove that one is due:
    /// RewardedClipState raises it also when the clip is closed early, and after a full clip it
    /// raises the reward first and the hidden event second.
    /// </summary>
    protected virtual void OnRewardedReceivedReward(EventArgs senderArgs, AdEventArgs eventArgs) { }
}

/// <summary>Counts the rewarded ads of this session.</summary>
public class AdEventTrackingState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<SessionAdDataSet> _sessionData = DSGetter<SessionAdDataSet>.SingleGlobal();
    [Authored] EventField<AdEventArgs> _rewardedDisplayed = new();
    [Authored] EventField<AdEventArgs> _rewardedRewardReceived = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_rewardedDisplayed, OnRVDisplayed);
        RegisterToEventField(_rewardedRewardReceived, OnRVRewardReceived);
    }

    /// <summary>
    /// Counted apart from the rewards, so the two may differ: three videos shown, of which one was
    /// closed early, give 3 here and 2 below.
    /// </summary>
    void OnRVDisplayed(EventArgs args, AdEventArgs ad) => _sessionData.Required.RewardedDisplayCountInSession++;
    void OnRVRewardReceived(EventArgs args, AdEventArgs ad) => _sessionData.Required.RewardedReceivedRewardCountInSession++;
}
