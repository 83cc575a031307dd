using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Records what a headless game would sound like, from its creation until it is disposed. For measuring the mix.</summary>
public sealed class SoundRecorder : IDisposable
{
    public const int Rate = SoundMixer.Rate;

    readonly List<float> samples = [];
    double seconds;

    public SoundRecorder() => Sound.Recorder = this;

    /// <summary>Left and right in turn.</summary>
    public ReadOnlySpan<float> Samples => CollectionsMarshal.AsSpan(samples);

    public void Dispose() => Sound.Recorder = null;

    /// <summary>Writes the recording as a WAV file of 32-bit floats.</summary>
    public void Save(string path)
    {
        const short Floats = 3, Channels = 2, FrameBytes = Channels * sizeof(float), Bits = 32;
        var data = MemoryMarshal.AsBytes(Samples);
        using var file = new BinaryWriter(File.Create(path));
        file.Write("RIFF"u8);
        file.Write(36 + data.Length);
        file.Write("WAVEfmt "u8);
        file.Write(16);
        file.Write(Floats);
        file.Write(Channels);
        file.Write(Rate);
        file.Write(Rate * FrameBytes);
        file.Write(FrameBytes);
        file.Write(Bits);
        file.Write("data"u8);
        file.Write(data.Length);
        file.Write(data);
    }

    internal void Take(double frameSeconds)
    {
        var start = samples.Count;
        seconds += frameSeconds;
        CollectionsMarshal.SetCount(samples, 2 * (int)Math.Round(seconds * Rate));
        Sound.Mixer.MakeSoundingClips();
        Sound.Mixer.Mix(CollectionsMarshal.AsSpan(samples)[start..]);
    }
}
