using System.Formats.Tar;

namespace Backend;

/// <summary>Several files in one call, as an uncompressed archive.</summary>
public static class FileBundle
{
    public static byte[] Pack(IReadOnlyDictionary<string, byte[]> files)
    {
        using var bundle = new MemoryStream();
        using (var writer = new TarWriter(bundle, leaveOpen: true))
            foreach (var (name, content) in files)
                writer.WriteEntry(new PaxTarEntry(TarEntryType.RegularFile, name) { DataStream = new MemoryStream(content) });
        return bundle.ToArray();
    }

    /// <exception cref="InvalidDataException">This is no such archive.</exception>
    public static Dictionary<string, byte[]> Unpack(byte[] bundle)
    {
        var files = new Dictionary<string, byte[]>();
        using var reader = new TarReader(new MemoryStream(bundle));
        try
        {
            while (reader.GetNextEntry() is { } entry)
            {
                using var content = new MemoryStream();
                entry.DataStream?.CopyTo(content);
                files[entry.Name] = content.ToArray();
            }
        }
        catch (Exception error) when (error is IOException or FormatException)
        {
            throw new InvalidDataException("This is no archive.", error);
        }
        return files;
    }
}
