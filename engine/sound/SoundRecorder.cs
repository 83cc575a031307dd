using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Records the sound of a headless game, from its creation until it is disposed. Used to measure the mix.</summary>
public sealed class SoundRecorder : IDisposable
{
    public const int Rate = SoundMixer.Rate;

    readonly List<float> _samples = [];
    readonly List<(AudioClip Clip, float Seconds)> _started = [];
    double _seconds;

    public SoundRecorder()
    {
        Sound.Recorder = this;
        Sound.Mixer.LeastGain = 1;
        Sound.Mixer.Started = clip => _started.Add((clip, (float)_seconds));
    }

    /// <summary>Left and right samples, interleaved.</summary>
    public ReadOnlySpan<float> Samples => CollectionsMarshal.AsSpan(_samples);

    /// <summary>All clips that were played, with their start times in seconds.</summary>
    public IReadOnlyList<(AudioClip Clip, float Seconds)> Started => _started;

    /// <summary>The lowest gain of the limiter: 0.5 means a reduction by 6 decibels.</summary>
    public float LeastGain => Sound.Mixer.LeastGain;

    public void Dispose() => (Sound.Recorder, Sound.Mixer.Started) = (null, null);

    internal void Take(double frameSeconds)
    {
        var start = _samples.Count;
        _seconds += frameSeconds;
        CollectionsMarshal.SetCount(_samples, 2 * (int)Math.Round(_seconds * Rate));
        Sound.Mixer.MakeSoundingClips();
        Sound.Mixer.Mix(CollectionsMarshal.AsSpan(_samples)[start..]);
    }
}
