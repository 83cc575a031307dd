/*
 * Writes a fixed 44-byte header and then the samples, relying on BinaryWriter for the
 * little-endian order that the format demands.
 */
namespace Engine;

static class WaveFile
{
    /// <summary>Saves stereo samples as a 16-bit PCM file.</summary>
    public static void Save(string path, ReadOnlySpan<float> stereo)
    {
        const short Pcm = 1, Channels = 2, Bits = 16, FrameBytes = Channels * Bits / 8;
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        using var file = new BinaryWriter(File.Create(path));
        var dataBytes = stereo.Length * Bits / 8;
        file.Write("RIFF"u8);
        // Counts the bytes after this field: 36 of header, then the data.
        file.Write(36 + dataBytes);
        file.Write("WAVEfmt "u8);
        file.Write(16);
        file.Write(Pcm);
        file.Write(Channels);
        file.Write(SoundRecorder.Rate);
        file.Write(SoundRecorder.Rate * FrameBytes);
        file.Write(FrameBytes);
        file.Write(Bits);
        file.Write("data"u8);
        file.Write(dataBytes);
        // Without the clamp, a sample above 1 would exceed the range of a short.
        foreach (var sample in stereo) file.Write((short)Math.Round(Math.Clamp(sample, -1, 1) * short.MaxValue));
    }
}
