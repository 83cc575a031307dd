/*
 * Keeps one panel alive across scenes and plays vibrations through Vibrator. Each named operation
 * goes through Play, which stores the preset, updates the label and plays it; PlayCurrentPreset
 * repeats the stored one, and other code reaches it through Instance. The fade buttons run a
 * routine that changes the opacity of the canvas group and switches its object off once it is
 * invisible.
 */
namespace Blastrix;

/// <summary>
/// A panel that plays the named vibrations of <see cref="Vibrator"/>, or one that is set with sliders. The last named one is also played by
/// the balls that hit a target.
/// </summary>
public class VibratorDemo : Component
{
    const float FadeDuration = 0.5f;

    [Authored] Slider _amplitudeSlider, _frequencySlider, _durationSlider;
    [Authored] CanvasGroup _canvasGroup;
    [Authored] Label _currentPresetText;
    /// <summary>Where the panel covers something, these hide and show it.</summary>
    [Authored] Button? _fadeOutButton, _fadeInButton;
    /// <summary>
    /// Holds the default value of the enum until something is selected, so PlayCurrentPreset works
    /// before that too.
    /// </summary>
    QuibHapticPresets _currentPreset;

    /// <summary>
    /// A static property would otherwise hold on to the old panel after a reset.
    /// </summary>
    static VibratorDemo() => Statics.OnReset(() => Instance = null);

    public static VibratorDemo? Instance { get => field.OrNull(); private set; }

    protected override void WhenCreated()
    {
        // A second panel, for example when its scene is loaded again, removes itself. It returns
        // before it subscribes to the buttons, and the first panel keeps its selection.
        if (Instance is not null)
        {
            Objects.Destroy(sceneObject);
            return;
        }
        Instance = this;
        // Keeps the root, so that everything above and beside the panel in its hierarchy stays
        // with it.
        Scenes.Keep(sceneObject.Root);
        _fadeOutButton?.Clicked += FadeOut;
        _fadeInButton?.Clicked += FadeIn;
    }

    /// <summary>
    /// The names of the operations do not always match the presets: this one plays Impact,
    /// PlaySubtle plays Medium and PlaySharpPulse plays Blocked. The label shows the name of the
    /// preset.
    /// </summary>
    [DebugOperation, DebugGroup("Presets")] public void PlayVeryLight() => Play(QuibHapticPresets.Impact);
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

    /// <summary>
    /// Leaves the selected preset as it is, so a ball that hits afterwards still plays the named
    /// one.
    /// </summary>
    [DebugOperation, DebugGroup("Custom")]
    public void PlayCustomHaptic() => Vibrator.PlayOneShot(_amplitudeSlider.Value, _frequencySlider.Value, _durationSlider.Value);

    void Play(QuibHapticPresets preset)
    {
        SetPreset(preset);
        PlayCurrentPreset();
    }

    /// <summary>Selects a vibration without playing it.</summary>
    public void SetPreset(QuibHapticPresets preset)
    {
        _currentPreset = preset;
        _currentPresetText.Text = $"Selected {preset}";
    }

    public void PlayCurrentPreset() => Vibrator.PlayOneShot(_currentPreset);

    public void FadeOut() => Fade(from: 1, to: 0);

    public void FadeIn()
    {
        // A finished fade-out has switched the object off, so it must be on before its opacity can
        // be seen to rise.
        _canvasGroup.sceneObject.SetActive(true);
        Fade(from: 0, to: 1);
    }

    void Fade(float from, float to)
    {
        // Two fades at once would both write the opacity. The new one starts from its own fixed
        // value, not from where the old one stopped.
        StopAllRoutines();
        StartRoutine(FadeCanvasGroup(from, to));
    }

    IEnumerator FadeCanvasGroup(float from, float to)
    {
        for (var time = 0f; time < FadeDuration; time += Clock.Delta)
        {
            _canvasGroup.Alpha = float.Lerp(from, to, time / FadeDuration);
            yield return null;
        }
        // The loop stops short of the end value, so it is set exactly; at 0 the object is also
        // switched off.
        _canvasGroup.Alpha = to;
        _canvasGroup.sceneObject.SetActive(to != 0);
    }
}
