using Engine;

namespace Listen;

/// <summary>
/// Measures loudness and peaks in decibels according to the broadcasting recommendation EBU R128. All samples are interleaved stereo at the
/// mixer's rate.
/// </summary>
static class Loudness
{
    public const float Silence = -70;

    /// <summary>Above this, converters and compressed recordings can clip.</summary>
    public const float HighestPeak = -1;

    /// <summary>If a loop dips further than this away from its seam, it is meant to pulse.</summary>
    const float DeepestPulse = 12;
    const int Rate = SoundRecorder.Rate, Hop = Rate / 10, HopsInBlock = 4;

    /// <summary>Returns the loudness of each 0.4 seconds, at intervals of 0.1 seconds.</summary>
    public static float[] Moments(float[] stereo) => Levels(stereo, Hop, HopsInBlock);

    /// <summary>Returns the total loudness: the average without silent and quiet parts.</summary>
    public static float Of(float[] moments)
    {
        var aboveSilence = Average(moments, Silence);
        return Average(moments, aboveSilence - 10);
    }

    static float Average(float[] moments, float threshold)
    {
        var (energy, count) = (0.0, 0);
        foreach (var moment in moments)
        {
            if (moment <= threshold) continue;
            energy += Math.Pow(10, moment / 10);
            count++;
        }
        return count == 0 ? Silence : 10 * (float)Math.Log10(energy / count);
    }

    /// <summary>
    /// Returns how far the loudness of a loop falls below its average for 30 ms, and whether this only happens at its seam.
    /// </summary>
    /// <param name="rounds">The loop, played more than once.</param>
    public static (float Dip, bool IsAtSeam) DeepestDip(float[] rounds, float loopSeconds)
    {
        const int PerSecond = 100;
        var levels = Levels(rounds, Rate / PerSecond, 3)[(PerSecond / 10)..]; // skip the start, until the filters have settled
        var loop = loopSeconds * PerSecond;
        var (atSeam, elsewhere) = (float.MaxValue, float.MaxValue);
        for (var i = 0; i < levels.Length; i++)
        {
            var place = (i + PerSecond / 10) % loop / loop;
            if (place is < 0.25f or > 0.75f) atSeam = Math.Min(atSeam, levels[i]);
            else elsewhere = Math.Min(elsewhere, levels[i]);
        }
        var average = Average(levels, float.NegativeInfinity);
        return (average - Math.Min(atSeam, elsewhere), atSeam < elsewhere - 3 && elsewhere > average - DeepestPulse);
    }

    /// <summary>Returns the level of each section of this many hops.</summary>
    static float[] Levels(float[] stereo, int hop, int hops)
    {
        var heard = AsHeard(stereo);
        var energies = new double[heard.Length / 2 / hop];
        for (var i = 0; i < energies.Length; i++)
            foreach (var sample in heard.AsSpan(2 * i * hop, 2 * hop))
                energies[i] += sample * sample;

        var levels = new float[Math.Max(0, energies.Length - hops + 1)];
        for (var i = 0; i < levels.Length; i++)
        {
            var energy = 0.0;
            for (var j = 0; j < hops; j++) energy += energies[i + j];
            levels[i] = -0.691f + 10 * (float)Math.Log10(energy / (hop * hops) + 1e-12);
        }
        return levels;
    }

    /// <summary>Filters the sound as human hearing does: the treble is raised, and deep bass hardly counts.</summary>
    static float[] AsHeard(float[] stereo)
    {
        var treble = new Filter(1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585);
        var bass = new Filter(1, -2, 1, -1.99004745483398, 0.99007225036621);
        return bass.Run(treble.Run(stereo));
    }

    /// <summary>Filters the sound as a laptop's loudspeaker does: below 250 Hz, it decreases by 24 dB per octave.</summary>
    public static float[] OnSmallSpeaker(float[] stereo) =>
        Filter.HighPass(250, 0.541).Run(Filter.HighPass(250, 1.307).Run(stereo));

    /// <summary>Returns the highest peak of the interpolated curve, which can be between two samples.</summary>
    public static float TruePeak(float[] stereo)
    {
        const int Reach = 8, Parts = 4;
        var peak = 0f;
        for (var part = 0; part < Parts; part++)
        {
            var weights = new float[2 * Reach];
            for (var i = 0; i < weights.Length; i++)
            {
                var x = i - Reach + 1 - (float)part / Parts;
                weights[i] =
                    (x == 0 ? 1 : MathF.Sin(MathF.PI * x) / (MathF.PI * x)) * (0.5f + 0.5f * MathF.Cos(MathF.PI * x / (Reach + 1)));
            }
            for (var at = 0; at + 2 * weights.Length <= stereo.Length; at++)
            {
                var sum = 0f;
                for (var i = 0; i < weights.Length; i++) sum += weights[i] * stereo[at + 2 * i];
                peak = Math.Max(peak, Math.Abs(sum));
            }
        }
        return Decibels(peak);
    }

    public static float Decibels(float gain) => 20 * MathF.Log10(Math.Max(gain, 1e-6f));

    /// <summary>A second-order filter for both channels.</summary>
    readonly record struct Filter(double B0, double B1, double B2, double A1, double A2)
    {
        public static Filter HighPass(double hertz, double resonance)
        {
            var (sine, cosine) = Math.SinCos(Math.Tau * hertz / Rate);
            var width = sine / (2 * resonance);
            var scale = 1 / (1 + width);
            return new((1 + cosine) / 2 * scale, -(1 + cosine) * scale, (1 + cosine) / 2 * scale, -2 * cosine * scale, (1 - width) * scale);
        }

        public float[] Run(float[] stereo)
        {
            var result = new float[stereo.Length];
            for (var ear = 0; ear < 2; ear++)
            {
                double first = 0, second = 0;
                for (var i = ear; i < stereo.Length; i += 2)
                {
                    var input = stereo[i];
                    var output = B0 * input + first;
                    first = B1 * input - A1 * output + second;
                    second = B2 * input - A2 * output;
                    result[i] = (float)output;
                }
            }
            return result;
        }
    }
}
