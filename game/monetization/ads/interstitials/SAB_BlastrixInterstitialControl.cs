namespace Blastrix;

/// <summary>Requests an interstitial while the screen is black on the way home, and waits until it has closed.</summary>
public class SAB_BlastrixInterstitialControl : AmbrelApplicationBehaviour
{
    /// <summary>An ad that has not appeared by then was refused or has failed.</summary>
    const int FramesToAppear = 3;

    [Authored] DSGetter<IBaseAdHandlingData> _adHandlingData = new();
    [Authored] DSGetter<IBaseInterstitialConfigData> _interstitialConfig = DSGetter<IBaseInterstitialConfigData>.SingleGlobal();
    [Authored] AsyncEventField _fullyBlackScreenEvent = new();
    /// <summary>Allows other features to request the same interstitial.</summary>
    [Authored] AsyncEventField _brixInterRequestEvent = new();
    [Authored] EventField<AdRequestArgs> _tryShowInterstitialEvent = new();
    [Authored] ReturnEventField<bool> _canShowInterstitial = new();
    [Authored] GenericKey _adUnitKey;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _adHandlingData.GetDataSet(null);
        _interstitialConfig.GetDataSet(null);
        _fullyBlackScreenEvent.TryRegisterEvent(null, TryShowInter, PreBaseBlackScreenPriorities.Interstitial, "ShowInterstitial");
        _brixInterRequestEvent.TryRegisterEvent(null, TryShowInter, null);
        _canShowInterstitial.Register(null, CanShowInter);
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _fullyBlackScreenEvent.TryUnregisterEvent(null);
        _brixInterRequestEvent.TryUnregisterEvent(null);
        _canShowInterstitial.Unregister(null, CanShowInter);
    }

    public bool CanShowInter(EventArgs args)
    {
        var config = _interstitialConfig.Required;
        return config.NoInterElapsed >= config.MinInterstitialInterval
            && !DS_BlastrixAds.GlobalSingle.IsOneTimeInterstitialBlocked
            && config.AfterRVNoInterElapsed >= config.AfterRVNoInterDuration
            && GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>().ApplicationPlayDuration
                >= BrixStaticContent.ForcedInterstitialPlayTime;
    }

    void TryShowInter(IEventContext? context)
    {
        var canShow = CanShowInter(default);
        DS_BlastrixAds.GlobalSingle.IsOneTimeInterstitialBlocked = false;
        if (canShow) StartRoutine(ShowInterstitial());
        else Finish();
    }

    IEnumerator ShowInterstitial()
    {
        _tryShowInterstitialEvent.Raise(null, new() { OverridingAdUnitID = _adUnitKey.ID, Placement = "level_end" });
        for (var i = 0; i < FramesToAppear; i++) yield return null;
        while (_adHandlingData.Required.IsBeingDisplayed) yield return null;
        Finish();
        _interstitialConfig.Required.NoInterElapsed = 0;
    }

    void Finish()
    {
        _brixInterRequestEvent.FinishOperation();
        _fullyBlackScreenEvent.FinishOperation();
    }
}
