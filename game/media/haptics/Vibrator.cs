namespace Blastrix;

public enum QuibHapticPresets
{
    Impact = 0, Light = 1, Light1 = 2, Medium = 3, Medium1 = 4, Hard = 5, LowFreq = 6, MidFreq = 7, HighFreq = 8, StrongLowFreq = 9,
    StrongHighFreq = 10, LongLight = 11, Blocked = 12, Buzzer = 13, Rumble = 14,
}

/// <summary>Plays named constant vibrations through <see cref="BuzzwellsPlayer"/>, with the frequency as sharpness.</summary>
public static class Vibrator
{
    /// <summary>Amplitude and frequency range from 0 to 1; the duration is in seconds.</summary>
    public readonly record struct ConstantData(float Amplitude, float Frequency, float Duration);

    static readonly ConstantData[] _constantPresets =
    [
        new(0.1f, 0.1f, 0.05f),     // Impact
        new(0.01f, 0.01f, 0.03f),   // Light
        new(0.05f, 0.05f, 0.05f),   // Light1
        new(0.3f, 0.1f, 0.1f),      // Medium
        new(0.3f, 0.5f, 0.1f),      // Medium1
        new(0.3f, 1, 0.1f),         // Hard
        new(0.8f, 0.2f, 0.2f),      // LowFreq
        new(0.8f, 0.8f, 0.2f),      // MidFreq
        new(0.2f, 0.2f, 0.8f),      // HighFreq
        new(1, 0.3f, 0.05f),        // StrongLowFreq
        new(0.6f, 0.8f, 0.3f),      // StrongHighFreq
        new(0.4f, 0.9f, 0.6f),      // LongLight
        new(0.15f, 0.1f, 0.05f),    // Blocked
        new(0.065f, 0.03f, 0.05f),  // Buzzer
        new(0.12f, 0.07f, 0.05f),   // Rumble
    ];

    public static void PlayOneShot(QuibHapticPresets preset)
    {
        var (amplitude, frequency, duration) = _constantPresets[(int)preset];
        PlayOneShot(amplitude, frequency, duration);
    }

    public static void PlayOneShot(float amplitude, float frequency, float duration) =>
        BuzzwellsPlayer.PlayFlat(duration, amplitude, frequency);

    /// <summary>Plays a short tap in addition to what is already playing.</summary>
    public static void PlayEmphasis(float amplitude, float frequency) => BuzzwellsPlayer.PlaySimpleTap(amplitude, frequency);
}
