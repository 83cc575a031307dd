namespace Blastrix;

/// <summary>Combines the playing patterns into an envelope, and encodes it in the format of the vibrator.</summary>
static class HapticWaveform
{
    /// <summary>One sample a millisecond.</summary>
    public const int SampleRate = 1000;
    /// <summary>
    /// Amplitudes that differ less than this from the start of a run are added to the run, which keeps the waveform short.
    /// </summary>
    const int RunTolerance = 2;

    /// <summary>Returns what is left to play. Where patterns overlap, the stronger one is used.</summary>
    public static float[] Envelope(HapticInfo[] patterns, float now, bool hasAmplitudeControl)
    {
        var remaining = Math.Max(0, patterns.Max(pattern => pattern.EndTime - now));
        var envelope = new float[(int)MathF.Ceiling(remaining * SampleRate)];
        foreach (var pattern in patterns) Mix(pattern, Math.Max(0, now - pattern.AddedTime), envelope, hasAmplitudeControl);
        return envelope;
    }

    static void Mix(HapticInfo pattern, float offset, float[] envelope, bool hasAmplitudeControl)
    {
        for (var k = 1; k < pattern.T.Count; k++)
        {
            var (from, to) = (pattern.T[k - 1], pattern.T[k]);
            if (to <= offset) continue;
            var end = Math.Min(SampleAt(to - offset), envelope.Length);
            for (var i = SampleAt(Math.Max(from, offset) - offset); i < end; i++)
            {
                var fraction = from == to ? 0 : ((offset + i / (float)SampleRate - from) / (to - from)).Clamp01();
                var value = pattern.Intens[k - 1] + fraction * (pattern.Intens[k] - pattern.Intens[k - 1]);
                if (!hasAmplitudeControl) value = pattern.IsOnAt(value) ? 1 : 0;
                envelope[i] = Math.Max(envelope[i], value);
            }
        }
    }

    static int SampleAt(float seconds) => (int)MathF.Round(seconds * SampleRate);

    /// <summary>Returns runs in milliseconds with amplitudes from 0 to 255, after an empty leading run.</summary>
    public static (long[] Timings, int[] Amplitudes) AmplitudeRuns(float[] envelope)
    {
        List<long> timings = [0];
        List<int> amplitudes = [0];
        foreach (var sample in envelope)
        {
            var amplitude = (int)MathF.Round(sample.Clamp01() * 255);
            if (timings.Count > 1 && Math.Abs(amplitude - amplitudes[^1]) <= RunTolerance)
            {
                timings[^1]++;
                continue;
            }
            timings.Add(1);
            amplitudes.Add(amplitude);
        }
        return ([.. timings], [.. amplitudes]);
    }

    /// <summary>Returns alternating milliseconds off and on, starting with off; empty if it is never on.</summary>
    public static long[] OnOffRuns(float[] envelope)
    {
        List<long> timings = [0];
        foreach (var sample in envelope)
        {
            var isRunOn = timings.Count % 2 == 0;
            if (sample == 1 == isRunOn) timings[^1]++;
            else timings.Add(1);
        }
        return timings.Count > 1 ? [.. timings] : [];
    }
}
