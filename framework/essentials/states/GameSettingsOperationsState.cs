namespace Norvane;

/// <summary>Turns the mixer's volumes as the player sets them.</summary>
public class GameSettingsOperationsState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<ICoreGameSettingsDataSet> _gameSettings = DSGetter<ICoreGameSettingsDataSet>.SingleGlobal();
    [Authored] AudioMixer _audioMixer = AudioMixer.Main;
    [Authored] string _masterVolumeParameter = "MasterVolume";
    [Authored] string _sfxVolumeParameter = "SFXVolume";
    [Authored] string _musicVolumeParameter = "MusicVolume";
    ICoreGameSettingsDataSet settings = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        settings = _gameSettings.Required;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        settings.onMasterSoundChanged += SetMaster;
        UntilExit(() => settings.onMasterSoundChanged -= SetMaster);
        settings.onSFXValueChanged += SetEffects;
        UntilExit(() => settings.onSFXValueChanged -= SetEffects);
        settings.onMusicValueChanged += SetMusic;
        UntilExit(() => settings.onMusicValueChanged -= SetMusic);
        SetMaster(settings.MasterSound);
        SetEffects(settings.SFXValue);
        SetMusic(settings.MusicValue);
    }

    void SetMaster(float share) => SetVolume(_masterVolumeParameter, share);
    void SetEffects(float share) => SetVolume(_sfxVolumeParameter, share);
    void SetMusic(float share) => SetVolume(_musicVolumeParameter, share);

    // From silence at -80 decibels to the sound as it is.
    void SetVolume(string name, float share) => _audioMixer.SetVolume(name, share.Map(0, 1, -80, 0));
}
