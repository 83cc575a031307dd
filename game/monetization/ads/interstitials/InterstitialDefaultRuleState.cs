namespace Blastrix;

/// <summary>Blocks interstitials until the player has made enough progress and all waiting times are over.</summary>
public class InterstitialDefaultRuleState : MonoStateComponent
{
    /// <summary>The frames after an ad or a load can be very long, so they are not counted.</summary>
    const int SkippedFrames = 5;

    [Authored, Resolved] DSGetter<IBaseAdHandlingData> _adHandling = new();
    [Authored, Resolved] DSGetter<ISessionAdData> _sessionAdData = DSGetter<ISessionAdData>.SingleGlobal();
    [Authored, Resolved] DSGetter<IAdSettingsData> _adSettingsData = DSGetter<IAdSettingsData>.SingleGlobal();
    [Authored, Resolved] DSGetter<IBaseInterstitialConfigData> _interstitialData = DSGetter<IBaseInterstitialConfigData>.SingleGlobal();
    [Authored, Resolved] DSGetter<GameModeDataSet> _gameModeData = DSGetter<GameModeDataSet>.SingleGlobal();
    [Authored, Resolved] DSGetter<IProgressionDataSet> _progressionData = DSGetter<IProgressionDataSet>.SingleGlobal();
    [Authored] EventField<AdEventArgs> _interstitialCompleted = new();
    [Authored] EventField<AdEventArgs> _rewardedVideoCompleted = new();
    [Authored] GenericKey? _winOutcome;

    public bool AfterLaunchAdFreeDurationFinished => Config.FirstLaunchNoInterElapsed >= Config.FirstLaunchNoInterDuration;
    public bool NoInterTimeFinished => Config.NoInterElapsed >= Config.MinInterstitialInterval;
    public bool AfterRVAdFreeFinished => Config.AfterRVNoInterElapsed >= Config.AfterRVNoInterDuration;
    public bool LevelRequirementMet => _progressionData.Required.CurrentLevelIndex >= Config.InterstitialBeginLevel;
    IBaseInterstitialConfigData Config => _interstitialData.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_sessionAdData.Required.NotSeenAnyInterstitialAdInSession) Config.FirstLaunchNoInterElapsed = Config.FirstLaunchNoInterDuration;
        Config.AfterRVNoInterElapsed = Config.AfterRVNoInterDuration;
        RestartCounting();
        UntilExit(StopAllRoutines);
        RegisterToEventField(_interstitialCompleted, OnInterstitialCompleted);
        RegisterToEventField(_rewardedVideoCompleted, OnRewardedVideoCompleted);
    }

    public void EvaluateRule() => _adHandling.Required.IsRuleBlockedDisplay =
        !(LevelRequirementMet && AfterLaunchAdFreeDurationFinished && NoInterTimeFinished && AfterRVAdFreeFinished
            && DecideShouldShowBasedOnOutcome());

    public bool DecideShouldShowBasedOnOutcome() => _gameModeData.Required.OutcomeKey == _winOutcome
        || _adSettingsData.Required.ShowInterstitialAfterFails;

    void OnInterstitialCompleted(EventArgs args, AdEventArgs ad)
    {
        Config.NoInterElapsed = 0;
        RestartCounting();
    }

    void OnRewardedVideoCompleted(EventArgs args, AdEventArgs ad)
    {
        Config.AfterRVNoInterElapsed = 0;
        RestartCounting();
    }

    void RestartCounting()
    {
        EvaluateRule();
        StopAllRoutines();
        StartRoutine(UpdateRoutine());
    }

    IEnumerator UpdateRoutine()
    {
        for (var i = 0; i < SkippedFrames; i++) yield return null;
        while (true)
        {
            var delta = Clock.RealDelta;
            if (delta > 1) Log.Info("Time delta is too high : " + delta);
            if (!AfterLaunchAdFreeDurationFinished) Config.FirstLaunchNoInterElapsed += delta;
            if (!NoInterTimeFinished) Config.NoInterElapsed += delta;
            if (!AfterRVAdFreeFinished) Config.AfterRVNoInterElapsed += delta;
            EvaluateRule();
            yield return null;
        }
    }
}
