namespace Blastrix;

/// <summary>
/// Requests an interstitial for each of the listed events. There is also a default placement at the start of a level, which is only used
/// after another source has shown an interstitial.
/// </summary>
public class InterstitialDefaultPlacementsState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<ISessionAdData> _adData = DSGetter<ISessionAdData>.SingleGlobal();
    [Authored] List<EventField> _placements = [];
    [Authored] EventField<AdRequestArgs> _interstitialRequest = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var placement in _placements) RegisterToEventField(placement, OnPlacement);
        GameModeEventProvider.onGameModeGreet += OnGameModeGreet;
        UntilExit(() => GameModeEventProvider.onGameModeGreet -= OnGameModeGreet);
    }

    void OnPlacement(EventArgs args)
    {
        Log.Info("NORVANE-Ads DEFAULT PLACEMENTS : Requesting Interstitial on " + args.EventName);
        _interstitialRequest.Raise(Actor, new() { Placement = args.EventName });
    }

    void OnGameModeGreet()
    {
        if (_adData.Required.NotSeenAnyInterstitialAdInSession) return;
        Log.Info("NORVANE-Ads : Requesting Interstitial on Game Mode Greet");
        _interstitialRequest.Raise(Actor, new() { Placement = "level_start" });
    }
}
