/*
 * Holds the haptic flag and three volumes in sync variables and tells listeners about new values.
 * Its events carry only the new value, so the setters do not use the inherited Change, whose
 * events also carry a context and the old value. TakeOver writes past the setters and raises no
 * events.
 */
namespace Norvane;

/// <summary>The player's settings, synced between computers.</summary>
public class DS_CloudSyncedGameSettings : DS_CloudSyncedCore, ICoreGameSettingsDataSet
{
    [Authored, CloudSyncedVariable] BoolSyncVar _isHapticEnabled = new();
    [Authored, CloudSyncedVariable] FloatSyncVar _masterSound = new();
    [Authored, CloudSyncedVariable] FloatSyncVar _sfxValue = new();
    [Authored, CloudSyncedVariable] FloatSyncVar _musicValue = new();

    public event Action<bool>? onIsHapticEnabledChanged;
    public event Action<float>? onMasterSoundChanged;
    public event Action<float>? onSFXValueChanged;
    public event Action<float>? onMusicValueChanged;

    public bool IsHapticEnabled
    {
        get => _isHapticEnabled.Value;
        set
        {
            // Compared before the write; afterwards the two would always be equal and the event
            // would never be raised.
            var isChanged = value != IsHapticEnabled;
            _isHapticEnabled.Value = value;
            if (isChanged) onIsHapticEnabledChanged?.Invoke(value);
        }
    }

    public float MasterSound { get => _masterSound.Value; set => Change(_masterSound, value, onMasterSoundChanged); }
    public float SFXValue { get => _sfxValue.Value; set => Change(_sfxValue, value, onSFXValueChanged); }
    public float MusicValue { get => _musicValue.Value; set => Change(_musicValue, value, onMusicValueChanged); }

    /// <summary>
    /// Chosen over the inherited overloads because the event takes a single argument.
    /// </summary>
    static void Change(FloatSyncVar volume, float value, Action<float>? changed)
    {
        var isChanged = !value.IsApproximately(volume.Value);
        // Stored even if the difference is too small for an event, so the variable holds exactly
        // what was set last.
        volume.Value = value;
        if (isChanged) changed?.Invoke(value);
    }

    /// <summary>Copies the values of a save from before they were synced. This does not count as a change.</summary>
    public void TakeOver(ICoreGameSettingsDataSet old) =>
        (_isHapticEnabled.BoxedValue, _masterSound.BoxedValue, _sfxValue.BoxedValue, _musicValue.BoxedValue) =
            (old.IsHapticEnabled, old.MasterSound, old.SFXValue, old.MusicValue);

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<ICoreGameSettingsDataSet>(context);
    }
}
