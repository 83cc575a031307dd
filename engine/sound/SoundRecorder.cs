using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Records what a headless game would sound like, from its creation until it is disposed. For measuring the mix.</summary>
public sealed class SoundRecorder : IDisposable
{
    public const int Rate = SoundMixer.Rate;

    readonly List<float> samples = [];
    readonly List<(AudioClip Clip, float Seconds)> started = [];
    double seconds;

    public SoundRecorder()
    {
        Sound.Recorder = this;
        Sound.Mixer.LeastGain = 1;
        Sound.Mixer.Started = clip => started.Add((clip, (float)seconds));
    }

    /// <summary>Left and right in turn.</summary>
    public ReadOnlySpan<float> Samples => CollectionsMarshal.AsSpan(samples);

    /// <summary>Every clip that was played, with the second at which it started.</summary>
    public IReadOnlyList<(AudioClip Clip, float Seconds)> Started => started;

    /// <summary>The least that the limiter has left of the mix: 0.5 is a cut of 6 decibels.</summary>
    public float LeastGain => Sound.Mixer.LeastGain;

    public void Dispose() => (Sound.Recorder, Sound.Mixer.Started) = (null, null);

    internal void Take(double frameSeconds)
    {
        var start = samples.Count;
        seconds += frameSeconds;
        CollectionsMarshal.SetCount(samples, 2 * (int)Math.Round(seconds * Rate));
        Sound.Mixer.MakeSoundingClips();
        Sound.Mixer.Mix(CollectionsMarshal.AsSpan(samples)[start..]);
    }
}
