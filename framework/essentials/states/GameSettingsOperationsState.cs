/*
 * Keeps three audio mixer volumes in step with the player's settings while the state runs. The
 * settings object is fetched in OnGetData, which must come before OnEnter. Entry then subscribes
 * to its change events and pushes the current values, and both routes end in SetVolume.
 */
namespace Norvane;

/// <summary>Sets the mixer's volumes to the player's settings.</summary>
public class GameSettingsOperationsState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<ICoreGameSettingsDataSet> _gameSettings = DSGetter<ICoreGameSettingsDataSet>.SingleGlobal();
    [Authored] AudioMixer _audioMixer = AudioMixer.Main;
    [Authored] string _masterVolumeParameter = "MasterVolume";
    [Authored] string _sfxVolumeParameter = "SFXVolume";
    [Authored] string _musicVolumeParameter = "MusicVolume";
    ICoreGameSettingsDataSet _settings = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _settings = _gameSettings.Required;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _settings.onMasterSoundChanged += SetMaster;
        // The callback reads _settings when it runs, so the field must still hold the object
        // subscribed to here.
        UntilExit(() => _settings.onMasterSoundChanged -= SetMaster);
        _settings.onSFXValueChanged += SetEffects;
        UntilExit(() => _settings.onSFXValueChanged -= SetEffects);
        _settings.onMusicValueChanged += SetMusic;
        UntilExit(() => _settings.onMusicValueChanged -= SetMusic);
        // The events only report later changes, so the current values are pushed once; 0.5 becomes
        // -40 decibels.
        SetMaster(_settings.MasterSound);
        SetEffects(_settings.SFXValue);
        SetMusic(_settings.MusicValue);
    }

    void SetMaster(float share) => SetVolume(_masterVolumeParameter, share);
    void SetEffects(float share) => SetVolume(_sfxVolumeParameter, share);
    void SetMusic(float share) => SetVolume(_musicVolumeParameter, share);

    // Maps 0 to -80 decibels (silence) and 1 to 0 decibels.
    void SetVolume(string name, float share) => _audioMixer.SetVolume(name, share.Map(0, 1, -80, 0));
}
