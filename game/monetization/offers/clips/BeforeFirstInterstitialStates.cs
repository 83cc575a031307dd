namespace Blastrix;

/// <summary>Opens an offer to remove ads just before the first interstitial is shown.</summary>
public class State_BeforeFirstInterstitialTrigger : MonoStateComponent
{
    /// <summary>The purchased items start to be shown within this time.</summary>
    const int FramesUntilShown = 3;

    [Authored, Resolved] DSGetter<IPersistentAdDataSet> _persistentAd = DSGetter<IPersistentAdDataSet>.SingleGlobal();
    [Authored, Resolved] DSGetter<IVideoAdHandlingData> _interstitial = new();
    [Authored] AsyncEventField _preBase = new();
    [Authored] ReturnEventField<bool> _canShowInterstitial = new();
    [Authored] ItemKeyProvider _removeAdsKey;
    [Authored] GenericKey _itemObtainedPanel;
    [Authored] GenericKey _interPanelUsPanelKey;
    /// <summary>Only used to check whether items are being shown.</summary>
    [Authored] AsyncEventField<ItemObtainShowRequest> _obtainShow = new();
    readonly PanelHold _offer, _obtained;

    public State_BeforeFirstInterstitialTrigger() => (_offer, _obtained) = (new(this), new(this));

    /// <summary>
    /// The handler has rules of its own. Without this check, the offer could announce an interstitial that is then refused.
    /// </summary>
    bool IsInterstitialNext => _canShowInterstitial.Raise(Actor) && _interstitial.Required is { IsDisplayAllowed: true, IsReady: true };

    bool IsNeeded => _removeAdsKey.GetCountInDefaultInventory() == 0 && !_persistentAd.Required.HasSeenInterstitialAdEver;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (IsNeeded)
            _preBase.TryRegisterEvent(Actor, OnBeforeInterstitial, PreBaseDelegationPriorities.BeforeFirstInterstitialPanel,
                "BeforeFirstInterstitial");
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        End();
    }

    void OnBeforeInterstitial(IEventContext? context)
    {
        if (!IsNeeded) End();
        else if (IsInterstitialNext)
        {
            // Preloaded, so that purchased items can be shown without a delay.
            _obtained.Prepare(_itemObtainedPanel);
            _offer.Show(_interPanelUsPanelKey, onDone: () => StartRoutine(EndAfterPresentation()));
        }
        else
        {
            Log.Info("Can not show interstitial ad");
            _preBase.FinishOperation();
        }
    }

    IEnumerator EndAfterPresentation()
    {
        for (var frame = 0; frame < FramesUntilShown; frame++) yield return Wait.Frame;
        while (_obtainShow.IsOperating(Actor)) yield return Wait.Frame;
        End();
    }

    void End()
    {
        _offer.Release();
        _obtained.Release();
        _preBase.TryUnregisterEvent(Actor); // this also continues the sequence
    }
}

/// <summary>Runs the panel of that offer.</summary>
public class State_BeforeFirstInterstitial : ItemKeyOwnerBaseState
{
    [Authored] EventField<IAPRequestArgs> _iapRequest = new();
    [Authored] Button _noThanksButton;
    [Authored] Button _purchaseButton;

    protected override void OnEnter()
    {
        base.OnEnter();
        _purchaseButton.IsInteractable = true;
        _noThanksButton.Clicked += Close;
        _purchaseButton.Clicked += PurchaseButton;
        UntilExit(() =>
        {
            _noThanksButton.Clicked -= Close;
            _purchaseButton.Clicked -= PurchaseButton;
        });
    }

    void PurchaseButton()
    {
        _purchaseButton.IsInteractable = false;
        _iapRequest.Raise(null, new()
        {
            IAPItemKey = _itemKeyDataset.Value,
            OnPurchaseCompleted = _ => Close(),
            OnPurchaseFailed = () => _purchaseButton.IsInteractable = true,
        });
    }

    void Close() => ToggleableRequestProvider.CloseToggleable(Actor.ActorID);
}
