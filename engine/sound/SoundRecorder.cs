using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Records the sound of a headless game, from its creation until it is disposed. Used to measure the mix.</summary>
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

    /// <summary>Left and right samples, interleaved.</summary>
    public ReadOnlySpan<float> Samples => CollectionsMarshal.AsSpan(samples);

    /// <summary>All clips that were played, with their start times in seconds.</summary>
    public IReadOnlyList<(AudioClip Clip, float Seconds)> Started => started;

    /// <summary>The lowest gain of the limiter: 0.5 means a reduction by 6 decibels.</summary>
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
