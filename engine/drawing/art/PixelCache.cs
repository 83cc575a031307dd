using System.Buffers.Binary;
using System.Numerics;
using System.Runtime.InteropServices;
using System.Security.Cryptography;

namespace Engine;

/// <summary>
/// Keeps drawn pictures on disk, one file for each name and size. A file that was made from another drawing,
/// or that is damaged, counts as missing and is written anew.
/// </summary>
sealed class PixelCache(string folder, Action<string>? report)
{
    // Count up when pictures are drawn differently, or old pixels stay.
    const int Version = 1;

    const int KeyLength = 32;
    const int HeaderLength = KeyLength + 4;

    public PixelImage GetOrAdd(string name, byte[] source, int width, int height, Func<PixelImage> draw)
    {
        var path = Path.Combine(folder, $"{name}.{width}x{height}.pixels");
        var key = SHA256.HashData(source);
        key[0] ^= Version;

        if (TryRead(path, key, width * height * 4) is { } rgba) return new PixelImage(width, height, rgba);

        var image = draw();
        Write(path, key, image.Rgba);
        return image;
    }

    static byte[]? TryRead(string path, byte[] key, int length)
    {
        if (!File.Exists(path)) return null;
        try
        {
            using var file = File.OpenHandle(path);
            if (RandomAccess.GetLength(file) != HeaderLength + length) return null;

            Span<byte> header = stackalloc byte[HeaderLength];
            if (RandomAccess.Read(file, header, 0) != HeaderLength || !header[..KeyLength].SequenceEqual(key)) return null;

            var rgba = GC.AllocateUninitializedArray<byte>(length);
            if (RandomAccess.Read(file, rgba, HeaderLength) != length) return null;
            return Checksum(rgba) == BinaryPrimitives.ReadUInt32LittleEndian(header[KeyLength..]) ? rgba : null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return null; // drawn again, and the write that follows tells what is wrong
        }
    }

    void Write(string path, byte[] key, byte[] rgba)
    {
        // Written beside its place and then moved, so that nobody ever reads half a file.
        var unfinished = $"{path}.{Guid.NewGuid():N}";
        try
        {
            Directory.CreateDirectory(folder);
            using (var file = File.Create(unfinished))
            {
                Span<byte> checksum = stackalloc byte[4];
                BinaryPrimitives.WriteUInt32LittleEndian(checksum, Checksum(rgba));
                file.Write(key);
                file.Write(checksum);
                file.Write(rgba);
            }
            File.Move(unfinished, path, overwrite: true);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            report?.Invoke($"The picture cache can't keep {Path.GetFileName(path)}: {error.Message}");
            if (File.Exists(unfinished)) File.Delete(unfinished);
        }
    }

    static uint Checksum(byte[] rgba)
    {
        var sum = 0u;
        var words = MemoryMarshal.Cast<byte, ulong>(rgba);
        foreach (var word in words) sum = BitOperations.Crc32C(sum, word);
        foreach (var rest in rgba.AsSpan(words.Length * 8)) sum = BitOperations.Crc32C(sum, rest);
        return sum;
    }
}
