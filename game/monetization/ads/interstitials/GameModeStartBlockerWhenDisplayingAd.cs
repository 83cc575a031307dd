/*
 * Takes part in the asynchronous start of a game mode and finishes its operation at once if no
 * interstitial is playing, or else when the interstitial is hidden. The subscription to the hidden
 * event exists just for that wait.
 */
namespace Blastrix;

/// <summary>Delays the start of a level while an interstitial is shown.</summary>
public class GameModeStartBlockerWhenDisplayingAd : AmbrelApplicationBehaviour
{
    [Authored] AsyncEventField _gameModeStartDelegation = new();

    protected override void OnStart()
    {
        base.OnStart();
        _gameModeStartDelegation.TryRegisterEvent(null, OnStartAsyncEvent, null);
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _gameModeStartDelegation.TryUnregisterEvent(null);
        // Needed if the object is destroyed during the wait. Otherwise it does nothing, as
        // removing an absent handler is harmless.
        AdEventProvider.onInterstitialHidden -= OnInterstitialHidden;
    }

    public void SimulateInterstitialHidden() => OnInterstitialHidden(default);

    void OnStartAsyncEvent(IEventContext? context)
    {
        if (AdStatusProvider.IsInterstitialPlaying) AdEventProvider.onInterstitialHidden += OnInterstitialHidden;
        else _gameModeStartDelegation.FinishOperation();
    }

    void OnInterstitialHidden(AdEventArgs args)
    {
        // Unsubscribes first, so a later interstitial does not finish the operation again.
        AdEventProvider.onInterstitialHidden -= OnInterstitialHidden;
        HDebug.Log("Allows game mode start after interstitial");
        _gameModeStartDelegation.FinishOperation();
    }
}
