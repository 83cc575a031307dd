/*
 * Connects the panel's controls to the settings service while the state is active. OnEnter relies
 * on the service fetched by OnGetData, shows the stored values and subscribes handlers that are
 * removed on exit. The sound, music and vibration handlers also count changes, and OnClose checks
 * those counts before it resets them, saves and asks for the panel to close.
 */
namespace Blastrix;

/// <summary>
/// Runs the settings panel: applies each change at once and saves when the panel closes. Developers unlock the debug page by toggling
/// sound, music and, if visible, vibration a number of times each, and then pressing the close button.
/// </summary>
public class State_SettingsPanelControl : MonoStateComponent
{
    /// <summary>An even number, so that the switches end up as they were.</summary>
    const int DeveloperUnlockCount = 8;

    [Authored, Resolved] DSGetter<DS_BlastrixSettingsPanel> _settingsPanel = new();
    IBlastrixSettingsService _settingsService = null!;
    int _vibrationToggleCount, _soundToggleCount, _musicToggleCount;

    DS_BlastrixSettingsPanel Panel => _settingsPanel.Required;

    /// <summary>
    /// Counts must match exactly: eight sound and eight music changes unlock, but a ninth of either
    /// does not until the counts are reset. Vibration is left out when its row is hidden, since the
    /// player cannot toggle it then.
    /// </summary>
    bool IsUnlockGesture => _soundToggleCount == DeveloperUnlockCount && _musicToggleCount == DeveloperUnlockCount
        && (_vibrationToggleCount == DeveloperUnlockCount || !Panel.VibrationRow.ActiveSelf);

    protected override void OnGetData()
    {
        base.OnGetData();
        _settingsService = GlobalServices.GetService<IBlastrixSettingsService>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        ResetCounts();
        Bind(Panel.CloseButton, OnClose);
        Bind(Panel.DebugConsoleButton, OnDebugConsole);
        Panel.DebugConsoleButton.sceneObject.SetActive(_settingsService.IsDebuggerValidated);
        Panel.VibrationRow.SetActive(Vibration.Device is not null);

        Bind(Panel.VibrationToggle, _settingsService.IsVibrationEnabled, VibrationValueChanged);
        Bind(Panel.SoundToggle, _settingsService.IsSoundEnabled, SoundValueChanged);
        Bind(Panel.MusicToggle, _settingsService.IsMusicEnabled, MusicValueChanged);
        Bind(Panel.HighQualityToggle, _settingsService.IsHighQuality, isOn => _settingsService.IsHighQuality = isOn);
        // Adaptive quality lives in its own data set, not in the settings service, which is why
        // Save writes it separately.
        var adaptive = DS_AdaptiveQuality.GlobalSingle;
        Bind(Panel.AdaptiveQualityToggle, adaptive.IsEnabled, isOn => adaptive.IsEnabled = isOn);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Also saves when the state ends without the close button, but not while the application
        // quits.
        if (Actor.IsApplicationQuit) return;
        Save();
        DefaultPlayerInventory.SaveData();
    }

    void Bind(Button button, Action onClicked)
    {
        button.Clicked += onClicked;
        // Removes the same delegate instance that was added, which also works for lambdas.
        UntilExit(() => button.Clicked -= onClicked);
    }

    void Bind(Toggle toggle, bool isOn, Action<bool> onChanged)
    {
        // Set before subscribing, so that a change event from this assignment cannot reach the
        // handler. Otherwise a count could start at 1, and eight toggles would end at 9.
        toggle.IsOn = isOn;
        toggle.Changed += onChanged;
        UntilExit(() => toggle.Changed -= onChanged);
    }

    void VibrationValueChanged(bool value)
    {
        _settingsService.IsVibrationEnabled = value;
        _vibrationToggleCount++;
    }

    void SoundValueChanged(bool value)
    {
        _settingsService.IsSoundEnabled = value;
        _soundToggleCount++;
    }

    void MusicValueChanged(bool value)
    {
        _settingsService.IsMusicEnabled = value;
        _musicToggleCount++;
    }

    void OnDebugConsole()
    {
        if (_settingsService.IsDebuggerValidated) DebugPage.Open();
    }

    void OnClose()
    {
        if (IsUnlockGesture)
        {
            _settingsService.IsDebuggerValidated = true;
            DebugPage.Open();
            // OnEnter set the visibility from the old flag, so it has to be updated here.
            Panel.DebugConsoleButton.sceneObject.SetActive(true);
        }
        // Cleared after the check, so that another close needs the whole gesture again.
        ResetCounts();
        Save();
        ToggleableRequestProvider.CloseToggleable(Actor.ActorID);
    }

    void ResetCounts() => _vibrationToggleCount = _soundToggleCount = _musicToggleCount = 0;

    void Save()
    {
        _settingsService.SaveSettings();
        DS_AdaptiveQuality.GlobalSingle.SaveData(null);
    }
}
