/*
 * Runs the consent dialog from the request to the stored answer. OnInitialize publishes the panel
 * and fetches the data sets; OnBegin then creates the links, hides the container and listens for
 * the show event. A request opens the first page and connects the buttons, and all three ways of
 * answering end in Answer, which stores, saves and closes. Other code follows along through the
 * opened and closed delegates. ConsentToggle works on its own and only mirrors a toggle's value in
 * two objects.
 */
namespace Blastrix;

/// <summary>The dialog that asks players about their data. It exists during the whole session and is hidden after the answer.</summary>
public class UserConsentActor : Actor
{
    [Authored] DSGetter<DS_UserConsent> _userConsent = DSGetter<DS_UserConsent>.SingleGlobal();
    [Authored] DSGetter<DS_UserConsent_Persistent> _userConsentPersistent = DSGetter<DS_UserConsent_Persistent>.SingleGlobal();
    [Authored] EventField _showUserConsent = new();
    [Authored] DS_UserConsentPanel _panel = new();
    readonly List<SceneObject> _activePrivacyLinks = [];
    DS_UserConsent _consent = null!;
    DS_UserConsent_Persistent _answers = null!;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        // Published this early so that the links can be handed over through the shared panel
        // before OnBegin reads them.
        DataSetRegistry<DS_UserConsentPanel>.SetData(null, _panel);
        _consent = _userConsent.GetDataSet(this)!;
        _answers = _userConsentPersistent.GetDataSet(this)!;
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        // The count keeps a repeated begin from adding the same links again.
        if (_activePrivacyLinks.Count == 0 && _panel.PrivacyLinks is { } links)
            foreach (var text in links.GetDictionary().Values) AddPrivacyLink(text);
        _panel.Container.SetActive(false);
        _showUserConsent.Register(this, OnShowRequested);
    }

    protected override void OnStop()
    {
        base.OnStop();
        _showUserConsent.Unregister(this, OnShowRequested);
    }

    void AddPrivacyLink(string text)
    {
        var link = Objects.Clone(_panel.PrivacyLinkBlueprint, _panel.PrivacyLinksContainer);
        link.transform.LocalScale = Vector3.One;
        link.transform.LocalRotation = Quaternion.Identity;
        link.GetComponentInChildren<Label>()!.Text = text;
        _activePrivacyLinks.Add(link);
    }

    void OnShowRequested(EventArgs args)
    {
        // A request while the dialog is open is dropped. Otherwise the handlers would be added
        // twice, and one click would save and close twice.
        if (_panel.Container.ActiveSelf) return;
        // Listeners are told before the container appears, so a banner is asked to hide first.
        _consent.OnUserConsentFlowOpened.InvokeSafe();
        _panel.Container.SetActive(true);
        _panel.InitialPage.SetActive(true);
        _panel.CustomizePage.SetActive(false);
        // Close removes these same four handlers, so each opening starts with none attached.
        _panel.AcceptAllButton.Clicked += AcceptAll;
        _panel.DenyAllButton.Clicked += DenyAll;
        _panel.CustomizeButton.Clicked += Customize;
        _panel.SavePreferencesButton.Clicked += SavePreferences;
    }

    void AcceptAll() => Answer(analytics: true, advertising: true);
    void DenyAll() => Answer(analytics: false, advertising: false);
    void SavePreferences() => Answer(_panel.AnalyticsToggle.IsOn, _panel.AdvertisementsToggle.IsOn);

    // Both toggles start with the last answer, or off if there is none.
    void Customize()
    {
        _panel.InitialPage.SetActive(false);
        _panel.CustomizePage.SetActive(true);
        _panel.AdvertisementsToggle.IsOn = _answers.AdvertisingConsentGranted;
        _panel.AnalyticsToggle.IsOn = _answers.AnalyticsConsentGranted;
    }

    void Answer(bool analytics, bool advertising)
    {
        // Set for a refusal too: DenyAll leaves this true and both consents false, which the
        // start-up reads as answered, so it does not ask again.
        _answers.UserConsentFlowShown = true;
        _answers.AnalyticsConsentGranted = analytics;
        _answers.AdvertisingConsentGranted = advertising;
        _answers.SaveData(null);
        // Comes last, because closing notifies listeners, and they may read the new answers at
        // once.
        Close();
    }

    void Close()
    {
        _panel.Container.SetActive(false);
        _panel.AcceptAllButton.Clicked -= AcceptAll;
        _panel.DenyAllButton.Clicked -= DenyAll;
        _panel.CustomizeButton.Clicked -= Customize;
        _panel.SavePreferencesButton.Clicked -= SavePreferences;
        _consent.OnUserConsentFlowClosed.InvokeSafe();
    }
}

/// <summary>Shows one object while a toggle is on, and another one while it is off.</summary>
public class ConsentToggle : Component
{
    [Authored] SceneObject _toggleON;
    [Authored] SceneObject _toggleOFF;
    Toggle _toggle = null!;

    protected override void WhenCreated() => _toggle = GetComponent<Toggle>()!;

    protected override void WhenEnabled()
    {
        // Changes are not heard while the component is disabled, so the current value is applied
        // first.
        Set(_toggle.IsOn);
        _toggle.Changed += ToggleChanged;
    }

    protected override void WhenDisabled() => _toggle.Changed -= ToggleChanged;

    void ToggleChanged(bool newValue) => Set(newValue);

    void Set(bool isToggleOn)
    {
        _toggleON.SetActive(isToggleOn);
        _toggleOFF.SetActive(!isToggleOn);
    }
}
