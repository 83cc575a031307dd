namespace Norvane;

/// <summary>Turns the mixer's volumes as the player sets them.</summary>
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
        UntilExit(() => _settings.onMasterSoundChanged -= SetMaster);
        _settings.onSFXValueChanged += SetEffects;
        UntilExit(() => _settings.onSFXValueChanged -= SetEffects);
        _settings.onMusicValueChanged += SetMusic;
        UntilExit(() => _settings.onMusicValueChanged -= SetMusic);
        SetMaster(_settings.MasterSound);
        SetEffects(_settings.SFXValue);
        SetMusic(_settings.MusicValue);
    }

    void SetMaster(float share) => SetVolume(_masterVolumeParameter, share);
    void SetEffects(float share) => SetVolume(_sfxVolumeParameter, share);
    void SetMusic(float share) => SetVolume(_musicVolumeParameter, share);

    // From silence at -80 decibels to the sound as it is.
    void SetVolume(string name, float share) => _audioMixer.SetVolume(name, share.Map(0, 1, -80, 0));
}
