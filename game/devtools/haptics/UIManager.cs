/*
 * Passes the values that are set on the page to BuzzwellsPlayer, one operation for each kind of
 * vibration. The operations share their settings: PlayFlat uses Duration, Intensity and Sharpness,
 * while PlaySimpleTap uses only the last two. The pattern comes from an authored file, and the
 * predefined effect takes a choice for iOS and one for Android in the same call.
 */
using Blastrix;

namespace Buzzwells.Samples;

/// <summary>Tries out each way to play a vibration, on the haptics page of the developer options.</summary>
public class UIManager : Component
{
    const float ShortestFlat = 0.1f;

    /// <summary>A pattern, as in <see cref="Buzzwell"/>.</summary>
    [Authored] TextAsset? _buzzwellFile;
    float _flatDuration = 0.3f;

    [DebugOperation, DebugGroup("Pattern")] public string PatternFile => _buzzwellFile?.name ?? "No Buzzwell File Selected";

    [DebugOperation]
    public void PlayBuzzwell()
    {
        if (_buzzwellFile is not null) BuzzwellsPlayer.PlayBuzzwell(_buzzwellFile);
        else Log.Warning("No Buzzwell file selected.");
    }

    [DebugOperation, DebugGroup("Built-in effect")] public AndroidPredefinedEffect PredefinedEffect { get; set; }
    [DebugOperation] public iOSPredefinedEffect UIKitEffect { get; set; }
    [DebugOperation] public void PlayPredefined() => BuzzwellsPlayer.PlayPredefinedHaptic(UIKitEffect, PredefinedEffect);

    /// <summary>
    /// Raises shorter values instead of refusing them: 0.05 becomes 0.1.
    /// </summary>
    [DebugOperation, DebugGroup("Constant vibration")]
    public float Duration { get => _flatDuration; set => _flatDuration = Math.Max(ShortestFlat, value); }
    [DebugOperation] public float Intensity { get; set; } = 0.5f;
    [DebugOperation] public float Sharpness { get; set; } = 0.5f;

    [DebugOperation]
    public void PlayFlat()
    {
        // The setter already keeps Duration above 0, so for ordinary numbers it is a negative
        // Intensity or Sharpness that leads to the warning.
        if (Duration > 0 && Intensity >= 0 && Sharpness >= 0) BuzzwellsPlayer.PlayFlat(Duration, Intensity, Sharpness);
        else Log.Warning("Invalid flat haptic settings.");
    }

    [DebugOperation] public void PlaySimpleTap() => BuzzwellsPlayer.PlaySimpleTap(Intensity, Sharpness);

    /// <summary>Restarts the game in that scene. Its close button leads back.</summary>
    [DebugOperation, DebugGroup("Scene")] public void ThrowBallsAtCrates() => App.Restart("BallThrowing");
}
