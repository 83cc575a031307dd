/*
 * Reports the steps of interstitial and rewarded ads, from the request to the dismissal. Each
 * override only names its ad kind, step and, where there is one, ad action; Report does all the
 * sending. It produces an ad event for steps with an action and a design event for every step.
 */
namespace Blastrix;

/// <summary>Reports each step of an ad, with the place that requested it and the current run.</summary>
public class GAAdEventSenderState : AdEventState
{
    [Authored] string _adSdkName = "Zelk-Max";

    protected override void OnInterstitialAttempt(EventArgs senderArgs, AdEventArgs ad) =>
        Report(ad, AdKind.Interstitial, "Attempt", AdAction.Request);
    protected override void OnInterstitialClicked(EventArgs senderArgs, AdEventArgs ad) =>
        Report(ad, AdKind.Interstitial, "Clicked", AdAction.Clicked);
    protected override void OnInterstitialDisplayed(EventArgs senderArgs, AdEventArgs ad) =>
        Report(ad, AdKind.Interstitial, "Displayed", AdAction.Show);
    /// <summary>
    /// Has no matching ad action, so the dismissal appears only as a design event. The same holds
    /// for rewarded ads.
    /// </summary>
    protected override void OnInterstitialHidden(EventArgs senderArgs, AdEventArgs ad) => Report(ad, AdKind.Interstitial, "Dismissed");
    protected override void OnInterstitialFailedToDisplay(EventArgs senderArgs, AdEventArgs ad) =>
        Report(ad, AdKind.Interstitial, "FailedToDisplay", AdAction.FailedShow);
    protected override void OnRewardedAttempt(EventArgs senderArgs, AdEventArgs ad) =>
        Report(ad, AdKind.RewardedVideo, "Attempt", AdAction.Request);
    protected override void OnRewardedClicked(EventArgs senderArgs, AdEventArgs ad) =>
        Report(ad, AdKind.RewardedVideo, "Clicked", AdAction.Clicked);
    protected override void OnRewardedDisplayed(EventArgs senderArgs, AdEventArgs ad) =>
        Report(ad, AdKind.RewardedVideo, "Displayed", AdAction.Show);
    protected override void OnRewardedHidden(EventArgs senderArgs, AdEventArgs ad) => Report(ad, AdKind.RewardedVideo, "Dismissed");
    protected override void OnRewardedFailedToDisplay(EventArgs senderArgs, AdEventArgs ad) =>
        Report(ad, AdKind.RewardedVideo, "FailedToDisplay", AdAction.FailedShow);
    protected override void OnRewardedReceivedReward(EventArgs senderArgs, AdEventArgs ad) =>
        Report(ad, AdKind.RewardedVideo, "ReceivedReward", AdAction.RewardReceived);

    /// <summary>
    /// An interstitial displayed at placement "Shop" with level index 4 sends the Show action and
    /// then the design event "AdEvent_Inter:Displayed:Shop:5". A dismissal leaves the action null
    /// and sends only the second.
    /// </summary>
    void Report(AdEventArgs ad, AdKind kind, string step, AdAction? action = null)
    {
        // The log names the action if there is one, otherwise the step.
        Log.Info($"GA - Sending Ad Event - {action?.ToString() ?? step} - {kind} - {_adSdkName} - {ad.Placement}");
        var events = GlobalServices.GetService<IDesignAnalytics>();
        // The placement may be null and is then sent as empty text.
        if (action is { } sent) events.SendAd(sent, kind, _adSdkName, ad.Placement ?? "");
        var group = kind == AdKind.Interstitial ? "AdEvent_Inter" : "AdEvent_RV";
        events.SendDesign($"{group}:{step}:{ad.Placement}:{LevelIndex + 1}");
    }
}
