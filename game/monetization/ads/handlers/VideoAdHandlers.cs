/*
 * Follows a full-screen ad from display to hiding and prepares the next one. BaseVideoAdHandler
 * connects the callbacks of the Format that a subclass names, keeps IsReady and IsBeingDisplayed
 * up to date, and raises the matching events. After an ad is hidden it can start a delayed load.
 * The rewarded handler adds the reward callback and its count, and the interstitial handler adds
 * the blocking rules and the display counts.
 */
namespace Blastrix;

/// <summary>Base class for the handlers of full-screen formats, which load the next ad after each one.</summary>
public abstract class BaseVideoAdHandler : BaseAdHandler
{
    [Authored, Resolved] DSGetter<IVideoAdHandlingData> _videoAdHandling = new();
    Routine? _delayedLoadRoutine;

    public bool LoadAfterEachHidden => _videoAdHandling.Required.LoadAfterEachHidden;
    public float LoadDelayAfterEachHidden => _videoAdHandling.Required.LoadDelayAfterHidden;
    public EventField<AdEventArgs> FailedToDisplay => _videoAdHandling.Required.FailedToDisplayEvent;
    public EventField<AdEventArgs> Displayed => _videoAdHandling.Required.DisplayedEvent;
    public EventField<AdEventArgs> Hidden => _videoAdHandling.Required.HiddenEvent;
    /// <summary>
    /// Evaluated on each access, so subscribing and unsubscribing match only if it returns the same
    /// object on enter and on exit.
    /// </summary>
    protected abstract IVideoAdFormat Format { get; }

    protected override void RegisterCallbacks()
    {
        Subscribe(Format);
        Format.Hidden += OnHidden;
        Format.Displayed += OnDisplayed;
        Format.DisplayFailed += OnFailedToDisplay;
    }

    protected override void UnregisterCallbacks()
    {
        Unsubscribe(Format);
        Format.Hidden -= OnHidden;
        Format.Displayed -= OnDisplayed;
        Format.DisplayFailed -= OnFailedToDisplay;
    }

    /// <summary>
    /// These overloads are the ones subscribed to the network. They reduce its types to plain
    /// values and call the overloads below, which do the work.
    /// </summary>
    protected virtual void OnDisplayed(string adUnit, AdInfo ad) => OnDisplayed(adUnit, ad.NetworkName);
    protected virtual void OnHidden(string adUnit, AdInfo ad) => OnHidden(adUnit, ad.NetworkName);
    protected virtual void OnFailedToDisplay(string adUnit, AdError error, AdInfo ad) =>
        OnFailedToDisplay(adUnit, (int)error, ad.NetworkName);

    protected virtual void OnDisplayed(string adUnit, string networkName)
    {
        IsBeingDisplayed = true;
        // The displayed ad is used up, so a new one must be loaded before the next request.
        IsReady = false;
        Log.Info($"NORVANE-Ad : On Displayed {AdDebugName} - Ad Unit = {adUnit}");
        Displayed.Raise(Actor, Outcome(adUnit, networkName));
    }

    protected virtual void OnHidden(string adUnit, string networkName)
    {
        IsBeingDisplayed = false;
        Log.Info($"NORVANE-Ad : On Hidden {AdDebugName} - Ad Unit = {adUnit}");
        if (LoadAfterEachHidden)
        {
            Log.Info($"NORVANE-Ad : Loading new {AdDebugName} ad after hidden.");
            // Replaces a load that is still waiting, so two ads hidden in quick succession lead to
            // one delayed load.
            StopRoutine(_delayedLoadRoutine);
            _delayedLoadRoutine = StartRoutine(DelayedLoad());
        }
        Hidden.Raise(Actor, Outcome(adUnit, networkName));
    }

    protected virtual void OnFailedToDisplay(string adUnit, int errorCode, string networkName)
    {
        // The SDK decides whether an ad is still available after the failure. Both flags are
        // updated before the event, so its listeners see the final state.
        IsReady = GetIsReadyFromSDK();
        IsBeingDisplayed = false;
        FailedToDisplay.Raise(Actor, Outcome(adUnit, networkName, errorCode));
        Log.Info($"NORVANE-Ad : On Failed To Display {AdDebugName} - Ad Unit = {adUnit} - Error = {errorCode}");
    }

    protected virtual IEnumerator DelayedLoad()
    {
        // The delay is read when the routine starts. Leaving the state during the wait cancels the
        // load, because OnExit stops all routines.
        yield return Wait.Seconds(LoadDelayAfterEachHidden);
        ExecuteLoad();
    }
}

/// <summary>Handles the ads that the player chooses to watch for a reward.</summary>
public class BaseRewardedVideoAdHandler : BaseVideoAdHandler
{
    [Authored] EventField<AdEventArgs> _receivedReward = new();

    public EventField<AdEventArgs> ReceivedReward => _receivedReward;
    protected override IVideoAdFormat Format => AdNetwork.Current.Rewarded;

    protected override void RegisterCallbacks()
    {
        base.RegisterCallbacks();
        Format.RewardReceived += OnReceiveReward;
    }

    protected override void UnregisterCallbacks()
    {
        base.UnregisterCallbacks();
        Format.RewardReceived -= OnReceiveReward;
    }

    protected virtual void OnReceiveReward(string adUnit, string rewardName, int rewardAmount, string networkName)
    {
        // The count is raised and the save requested before the event, so listeners that read the
        // count find this reward included. Rewards are counted here, not displays: an ad closed
        // without a reward adds nothing.
        var counts = _adsPersistent.Required;
        counts.RewardedReceivedRewardCountInSession++;
        counts.SaveData(null);
        Log.Info($"NORVANE-Ad : On Receive Reward - Ad Unit = {adUnit} Reward = {rewardName} - Amount = {rewardAmount}");
        _receivedReward.Raise(Actor, Outcome(adUnit, networkName));
    }

    void OnReceiveReward(string adUnit, AdReward reward, AdInfo ad) => OnReceiveReward(adUnit, reward.Label, reward.Amount, ad.NetworkName);
}

/// <summary>Handles the ads between two runs. Refuses requests while any blocking flag is set.</summary>
public class InterstitialVideoAdHandler : BaseVideoAdHandler
{
    /// <summary>
    /// The rule flag is tested on its own in addition to IsDisplayAllowed. The banner handler tests
    /// IsDisplayAllowed alone.
    /// </summary>
    public bool ShouldShowInterstitial => BaseAdHandlingData is { IsRuleBlockedDisplay: false, IsDisplayAllowed: true };
    protected override IVideoAdFormat Format => AdNetwork.Current.Interstitial;

    protected override bool CheckShouldShow() => ShouldShowInterstitial;

    protected override void OnDisplayed(string adUnit, string networkName)
    {
        // The base raises Displayed before the counts go up. During that event for the first
        // interstitial of a session, InterstitialCountInSession is therefore still 0.
        base.OnDisplayed(adUnit, networkName);
        SessionAdData.InterstitialCountInSession++;
        var counts = _adsPersistent.Required;
        counts.HasSeenInterstitialAdEver = true;
        counts.InterstitialAdDisplayCount++;
        // Saves the lifetime counts. The session count above belongs to another data set and is
        // not part of this.
        counts.SaveData(null);
    }
}
