namespace Blastrix;

/// <summary>Plays the named vibrations of <see cref="Vibrator"/>. The last one is also played by the balls that hit a target.</summary>
public class VibratorDemo : Component
{
    QuibHapticPresets _currentPreset;

    static VibratorDemo() => Statics.OnReset(() => Instance = null);

    public static VibratorDemo? Instance { get; private set; }

    protected override void WhenEnabled() => Instance = this;

    protected override void WhenDisabled()
    {
        if (Instance == this) Instance = null;
    }

    [DebugOperation, DebugGroup("Presets")] public string SelectedPreset => _currentPreset.ToString();
    [DebugOperation] public void PlayVeryLight() => Play(QuibHapticPresets.Impact);
    [DebugOperation] public void PlayLight() => Play(QuibHapticPresets.Light);
    [DebugOperation] public void PlayLight1() => Play(QuibHapticPresets.Light1);
    [DebugOperation] public void PlaySubtle() => Play(QuibHapticPresets.Medium);
    [DebugOperation] public void PlayMedium1() => Play(QuibHapticPresets.Medium1);
    [DebugOperation] public void PlayHard() => Play(QuibHapticPresets.Hard);
    [DebugOperation] public void PlayLowFreq() => Play(QuibHapticPresets.LowFreq);
    [DebugOperation] public void PlayMidFreq() => Play(QuibHapticPresets.MidFreq);
    [DebugOperation] public void PlayHighFreq() => Play(QuibHapticPresets.HighFreq);
    [DebugOperation] public void PlayStrongLowFreq() => Play(QuibHapticPresets.StrongLowFreq);
    [DebugOperation] public void PlayStrongHighFreq() => Play(QuibHapticPresets.StrongHighFreq);
    [DebugOperation] public void PlayLongLight() => Play(QuibHapticPresets.LongLight);
    [DebugOperation] public void PlaySharpPulse() => Play(QuibHapticPresets.Blocked);
    [DebugOperation] public void PlayBuzzer() => Play(QuibHapticPresets.Buzzer);
    [DebugOperation] public void PlayRumble() => Play(QuibHapticPresets.Rumble);

    public void PlayCurrentPreset() => Vibrator.PlayOneShot(_currentPreset);

    void Play(QuibHapticPresets preset)
    {
        _currentPreset = preset;
        PlayCurrentPreset();
    }
}
