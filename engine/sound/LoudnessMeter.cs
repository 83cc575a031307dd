using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>The relative loudness of a sound, in decibels as measured by <see cref="LoudnessMeter"/>.</summary>
public enum SoundLevel
{
    None = 0,
    /// <summary>Continuous wind and hums.</summary>
    Ambient = -34,
    /// <summary>All music. It is measured over the whole piece, while the other levels are measured at the loudest moment.</summary>
    Music = -29,
    /// <summary>Motors, and sounds that repeat many times per second.</summary>
    Faint = -30,
    /// <summary>Clicks, pickups and steps, and launchers that hum for seconds.</summary>
    Soft = -24,
    /// <summary>Rewards, notices, throws and shots.</summary>
    Normal = -20,
    /// <summary>Hits, alarms, beams and small explosions.</summary>
    Loud = -17,
    Blast = -14,
    /// <summary>The few biggest explosions.</summary>
    Huge = -11,
}

/// <summary>Measures the perceived loudness of a sound, not its peak.</summary>
public static class LoudnessMeter
{
    /// <summary>
    /// Returns the average level in decibels, where 0 is a full-scale square wave. Bass counts less and treble more, as in human hearing.
    /// </summary>
    /// <param name="samples">The samples of all channels, interleaved.</param>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public static float Of(ReadOnlySpan<float> samples, int channels, int rate)
    {
        var (bassShare, middleShare) = (1 - MathF.Exp(-MathF.Tau * 100 / rate), 1 - MathF.Exp(-MathF.Tau * 2_000 / rate));
        var energy = 0.0;
        for (var channel = 0; channel < channels; channel++)
        {
            float bass = 0, middle = 0;
            for (var i = channel; i < samples.Length; i += channels)
            {
                bass += (samples[i] - bass) * bassShare;
                middle += (samples[i] - middle) * middleShare;
                var heard = samples[i] - bass + 0.6f * (samples[i] - middle);
                energy += heard * heard;
            }
        }
        return 10 * (float)Math.Log10(energy / samples.Length);
    }

    /// <summary>Returns the level of the loudest 0.15 seconds. Shorter sounds count as quieter, as in human hearing.</summary>
    public static float LoudestOf(ReadOnlySpan<float> samples, int channels, int rate)
    {
        var hop = rate / 20 * channels;
        var window = 3 * hop;
        var loudest = float.NegativeInfinity;
        for (var start = 0; start < samples.Length; start += hop)
        {
            var part = samples.Slice(start, Math.Min(window, samples.Length - start));
            loudest = Math.Max(loudest, Of(part, channels, rate) + 10 * MathF.Log10((float)part.Length / window));
        }
        return loudest;
    }

    /// <summary>Returns the factor that brings the samples to a level.</summary>
    internal static float GainFor(SoundLevel level, ReadOnlySpan<float> samples, int channels, int rate) =>
        MathF.Pow(10, ((int)level - (level == SoundLevel.Music ? Of(samples, channels, rate) : LoudestOf(samples, channels, rate))) / 20);
}
