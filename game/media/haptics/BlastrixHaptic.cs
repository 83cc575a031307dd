namespace Blastrix;

/// <summary>What a vibration says to the player.</summary>
public enum BlastrixHapticType { Light = 0, Medium = 1, Heavy = 2, Selection = 3, Success = 4, Warning = 5, Failure = 6 }

/// <summary>The game's way to the vibrator; the player can switch it off.</summary>
public static class BlastrixHaptic
{
    static bool _isEnabled = true;

    static BlastrixHaptic() => Statics.OnReset(() => _isEnabled = true);

    public static bool IsEnabled
    {
        get => _isEnabled;
        set => _isEnabled = BuzzwellsPlayer.IsHapticEnabled = value;
    }

    public static void PlayClick() => Play(AndroidPredefinedEffect.Click);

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
