/*
 * Two states that react when the consent dialog opens and closes, through the delegates on
 * DS_UserConsent. Both fetch that data set in OnGetData, which must run before OnEnter subscribes
 * to it, and both undo their subscriptions through UntilExit. The first also offers the button
 * that requests the dialog, and restores the banner only if it was shown before. The second keeps
 * no such memory and requests its banner after each closing.
 */
namespace Blastrix;

/// <summary>
/// The button for changing the decision about the player's data, visible where the law requires it. While the dialog is open, no ad is
/// shown beside it.
/// </summary>
public class PrivacySettingsButtonState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_UserConsent> _userConsent = DSGetter<DS_UserConsent>.SingleGlobal();
    [Authored, Resolved] DSVarGetter<bool> _isBannerShown = DSVarGetter<bool>.SingleGlobal();
    [Authored] EventField<AdRequestArgs> _showBanner = new();
    [Authored] EventField<AdRequestArgs> _hideBanner = new();
    [Authored] EventField<AdRequestArgs> _hideCrossPromo = new() { IsOptional = true };
    [Authored] EventField _showConsentFlow = new();
    [Authored] Button _button;
    AdRequestArgs _adRequestArgs = new() { Placement = "ReActivatePrivacySettingsButton" };
    DS_UserConsent _consent = null!;
    bool _wasBannerActive;

    protected override void OnGetData()
    {
        base.OnGetData();
        _consent = _userConsent.Required;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _button.Clicked += OnButtonClicked;
        UntilExit(() => _button.Clicked -= OnButtonClicked);
        // Polled on each update, so the button follows UserConsentRequired when it changes while
        // the state runs.
        RegisterUpdate(UpdateMode.Update, Check);
        _consent.OnUserConsentFlowOpened += OnConsentFlowShown;
        UntilExit(() => _consent.OnUserConsentFlowOpened -= OnConsentFlowShown);
        _consent.OnUserConsentFlowClosed += OnConsentFlowHidden;
        UntilExit(() => _consent.OnUserConsentFlowClosed -= OnConsentFlowHidden);
    }

    protected virtual void OnConsentFlowShown()
    {
        // Must be read before the flag is cleared below; otherwise the banner would not come back
        // after the dialog closes.
        _wasBannerActive = _isBannerShown.Value;
        // This event is optional and is skipped if no key is assigned.
        if (_hideCrossPromo.HasEventKey) _hideCrossPromo.Raise(Actor, _adRequestArgs);
        _hideBanner.Raise(Actor, _adRequestArgs);
        _isBannerShown.Value = false;
    }

    protected virtual void OnConsentFlowHidden()
    {
        // If the banner flag was true on opening, it is set again here and the banner is
        // requested. If it was false, nothing is raised, so closing the dialog does not bring up a
        // banner that was not there.
        if (!_wasBannerActive) return;
        _isBannerShown.Value = true;
        _showBanner.Raise(Actor, _adRequestArgs);
    }

    void Check()
    {
        if (_button.sceneObject.ActiveSelf != _consent.UserConsentRequired) _button.sceneObject.SetActive(_consent.UserConsentRequired);
    }

    /// <summary>
    /// Only sends the request. The dialog opens in its own handler, which then calls back into
    /// OnConsentFlowShown.
    /// </summary>
    void OnButtonClicked() => _showConsentFlow.Raise(Actor);
}

/// <summary>Shows a banner while it runs, except while the dialog about the player's data is open.</summary>
[Toolkit]
public class ZelkGDPRBannerHideShowState : MonoStateComponent
{
    [Authored] EventField<AdRequestArgs> _requestShow = new();
    [Authored] EventField<AdRequestArgs> _requestHide = new();
    [Authored, Resolved] DSGetter<DS_UserConsent> _consent = DSGetter<DS_UserConsent>.SingleGlobal();
    [Authored] AdRequestArgs _args;
    DS_UserConsent _userConsent = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _userConsent = _consent.Required;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _requestShow.Raise(Actor, _args);
        _userConsent.OnUserConsentFlowOpened += OnOpen;
        UntilExit(() => _userConsent.OnUserConsentFlowOpened -= OnOpen);
        _userConsent.OnUserConsentFlowClosed += OnClosed;
        UntilExit(() => _userConsent.OnUserConsentFlowClosed -= OnClosed);
    }

    void OnOpen() => _requestHide.Raise(Actor, _args);
    void OnClosed() => _requestShow.Raise(Actor, _args);
}
