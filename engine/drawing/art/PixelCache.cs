using System.Buffers.Binary;
using System.IO.Compression;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// Stores compressed, rasterised pictures on disk, one file per name and size. If the drawing has changed or the file is damaged, it is
/// treated as missing and written again.
/// </summary>
sealed class PixelCache(string folder, Action<string>? report)
{
    // Increase this when rasterising or the file format changes, or old pixels are used.
    const uint Version = 5;

    const int KeyLength = sizeof(ulong);
    const int HeaderLength = KeyLength + sizeof(uint);

    // Flat vector graphics shrink to a twentieth even at the fastest setting.
    const int Quality = 1, Window = 22;

    public delegate void Painter(Span<byte> rgba);

    public void GetOrAdd(string name, byte[] source, int width, int height, Span<byte> rgba, Painter draw)
    {
        var path = Path.Combine(folder, $"{name}.{width}x{height}.pixels");
        var key = (ulong)source.Length << 32 | Checksum.Of(source) ^ Version;

        if (TryRead(path, key, rgba)) return;

        draw(rgba);
        Write(path, key, rgba);
    }

    static bool TryRead(string path, ulong key, Span<byte> rgba)
    {
        if (!File.Exists(path)) return false;
        try
        {
            var file = File.ReadAllBytes(path).AsSpan();
            if (file.Length < HeaderLength || BinaryPrimitives.ReadUInt64LittleEndian(file) != key) return false;

            var packed = file[HeaderLength..];
            if (Checksum.Of(packed) != BinaryPrimitives.ReadUInt32LittleEndian(file[KeyLength..])) return false;

            return BrotliDecoder.TryDecompress(packed, rgba, out var written) && written == rgba.Length;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return false; // the picture is rasterised again, and writing it reports the problem
        }
    }

    void Write(string path, ulong key, ReadOnlySpan<byte> rgba)
    {
        using var room = new PixelBlock((HeaderLength + BrotliEncoder.GetMaxCompressedLength(rgba.Length)) / 4 + 1, 1);
        var buffer = MemoryMarshal.AsBytes(room.Pixels);
        if (!BrotliEncoder.TryCompress(rgba, buffer[HeaderLength..], out var length, Quality, Window)) return;
        BinaryPrimitives.WriteUInt64LittleEndian(buffer, key);
        BinaryPrimitives.WriteUInt32LittleEndian(buffer[KeyLength..], Checksum.Of(buffer.Slice(HeaderLength, length)));

        // Write to a temporary file and then move it, so that no other process reads an incomplete one.
        var unfinished = $"{path}.{Guid.NewGuid():N}";
        try
        {
            Directory.CreateDirectory(folder);
            File.WriteAllBytes(unfinished, buffer[..(HeaderLength + length)]);
            File.Move(unfinished, path, overwrite: true);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            report?.Invoke($"The picture cache can't keep {Path.GetFileName(path)}: {error.Message}");
            if (File.Exists(unfinished)) File.Delete(unfinished);
        }
    }
}
