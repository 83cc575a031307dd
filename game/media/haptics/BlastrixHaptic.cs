/*
 * Maps the purpose of a vibration to a predefined effect and plays it through BuzzwellsPlayer if
 * the switch is on.
 */
namespace Blastrix;

/// <summary>The purpose of a vibration.</summary>
public enum BlastrixHapticType { Light = 0, Medium = 1, Heavy = 2, Selection = 3, Success = 4, Warning = 5, Failure = 6 }

/// <summary>Plays the game's vibrations, unless the player has switched them off.</summary>
public static class BlastrixHaptic
{
    static bool _isEnabled = true;

    static BlastrixHaptic() => Statics.OnReset(() => _isEnabled = true);

    public static bool IsEnabled
    {
        get => _isEnabled;
        // The chained assignment writes the value to the player's flag as well as to this one.
        set => _isEnabled = BuzzwellsPlayer.IsHapticEnabled = value;
    }

    public static void PlayClick() => Play(AndroidPredefinedEffect.Click);

    /// <summary>
    /// Medium, Selection and Warning have no case of their own and play Click, as does a value
    /// outside the enum. Only the Android effect depends on the type; the iOS one is ImpactLight
    /// throughout.
    /// </summary>
    public static void PlayPreset(BlastrixHapticType type) => Play(type switch
    {
        BlastrixHapticType.Light => AndroidPredefinedEffect.Tick,
        BlastrixHapticType.Heavy or BlastrixHapticType.Success => AndroidPredefinedEffect.HeavyClick,
        BlastrixHapticType.Failure => AndroidPredefinedEffect.DoubleClick,
        _ => AndroidPredefinedEffect.Click,
    });

    static void Play(AndroidPredefinedEffect effect)
    {
        if (_isEnabled) BuzzwellsPlayer.PlayPredefinedHaptic(iOSPredefinedEffect.ImpactLight, effect);
    }
}
