/*
 * Holds the haptic and sound settings and reports a change of each through its own event. Every
 * setter hands its backing field by reference to Change, together with the new value and the
 * event's current delegate, so storing and notifying go through one call. Other code can work with
 * the interface instead of the class.
 */
namespace Norvane;

/// <summary>The player's settings. The events only pass the new value.</summary>
public interface ICoreGameSettingsDataSet : IBindableData
{
    event Action<bool> onIsHapticEnabledChanged;
    bool IsHapticEnabled { get; set; }
    event Action<float> onMasterSoundChanged;
    float MasterSound { get; set; }
    event Action<float> onSFXValueChanged;
    float SFXValue { get; set; }
    event Action<float> onMusicValueChanged;
    float MusicValue { get; set; }
}

public class GameSettingsDataSet : DataSet<GameSettingsDataSet>, ICoreGameSettingsDataSet
{
    [Authored] bool _isHapticEnabled = true;
    [Authored] float _masterSound = 1;
    [Authored] float _sfxValue = 1;
    [Authored] float _musicValue = 1;

    public event Action<bool>? onIsHapticEnabledChanged;
    public event Action<float>? onMasterSoundChanged;
    public event Action<float>? onSFXValueChanged;
    public event Action<float>? onMusicValueChanged;

    public bool IsHapticEnabled { get => _isHapticEnabled; set => Change(ref _isHapticEnabled, value, onIsHapticEnabledChanged); }
    public float MasterSound { get => _masterSound; set => Change(ref _masterSound, value, onMasterSoundChanged); }
    public float SFXValue { get => _sfxValue; set => Change(ref _sfxValue, value, onSFXValueChanged); }
    public float MusicValue { get => _musicValue; set => Change(ref _musicValue, value, onMusicValueChanged); }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        // Binds the same object under its interface too, after the base binding, so that a lookup
        // by ICoreGameSettingsDataSet can find it.
        BindField<ICoreGameSettingsDataSet>(context);
    }
}
