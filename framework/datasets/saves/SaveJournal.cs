using System.Security.Cryptography;
using System.Text;

namespace Norvane;

/// <summary>
/// Makes changes to several files atomic. Their new contents are written to the journal first, which is kept until all files are written. A
/// save that was interrupted is then either completed at the next start or ignored as a whole. So ore that was removed from the ground in
/// one file is never missing from the cargo in another.
/// </summary>
sealed class SaveJournal(string folder)
{
    public const string FileName = "unfinished.saves";

    readonly string _path = Path.Combine(folder, FileName);

    /// <summary>
    /// True if the journal may be on the disk. Until it is closed, every write must go through it, or the next start would restore old
    /// contents.
    /// </summary>
    public bool IsOpen { get; private set; }

    /// <summary>
    /// Replaces the journal. The files must include everything that the previous journal contained and that has not been written yet.
    /// </summary>
    public void Write(IEnumerable<(string Path, List<ReadOnlyMemory<byte>> Content)> files)
    {
        List<ReadOnlyMemory<byte>> parts = [];
        foreach (var file in files)
        {
            var head = new MemoryStream();
            using (var writer = new BinaryWriter(head, Encoding.UTF8))
            {
                writer.Write(Path.GetRelativePath(folder, file.Path));
                writer.Write(file.Content.Sum(static part => part.Length));
            }
            parts.Add(head.ToArray());
            parts.AddRange(file.Content);
        }
        var sum = new Checksum();
        foreach (var part in parts) sum.Add(part.Span);
        parts.Add(BitConverter.GetBytes(sum.Value));
        SafeFile.Replace(_path, parts);
        IsOpen = true;
    }

    /// <summary>Deletes the journal when all of its files are written. If it cannot be deleted, it stays open.</summary>
    public void Close()
    {
        if (!SafeFile.TryDelete(_path)) return;
        SafeFile.SyncFolder(_path);
        IsOpen = false;
    }

    /// <summary>Returns the files that the last session did not finish writing, with their intended contents.</summary>
    /// <exception cref="IOException">There is a journal, but it cannot be read at the moment.</exception>
    public Dictionary<string, byte[]> Read()
    {
        var files = new Dictionary<string, byte[]>();
        IsOpen = File.Exists(_path);
        if (!IsOpen || SafeFile.Read(_path) is not { } content) return files;

        // If the journal is incomplete, none of its changes have been started.
        if (WholeSize(content) is not { } size) return files;

        using var reader = new BinaryReader(new MemoryStream(content, 0, size), Encoding.UTF8);
        while (reader.BaseStream.Position < size)
        {
            var (name, length) = (reader.ReadString(), reader.ReadInt32());
            // The checksum does not protect against manipulation, so never allocate more than the file's own length.
            if (length < 0 || length > size - reader.BaseStream.Position)
                throw new InvalidDataException($"{Path.GetFileName(_path)} gives {name} a wrong length.");
            SafeFile.PathIn(folder, name);
            files.Add(name, reader.ReadBytes(length));
        }
        return files;
    }

    /// <summary>The length without the checksum; null if it does not match.</summary>
    static int? WholeSize(ReadOnlySpan<byte> content)
    {
        if (content.Length < sizeof(uint)) return null;
        var size = content.Length - sizeof(uint);
        return BitConverter.ToUInt32(content[size..]) == Checksum.Of(content[..size]) ? size : WholeSizeBefore(content);
    }

    /// <summary>For a journal written by an earlier version.</summary>
    static int? WholeSizeBefore(ReadOnlySpan<byte> content)
    {
        var size = content.Length - SHA256.HashSizeInBytes;
        return size >= 0 && SHA256.HashData(content[..size]).AsSpan().SequenceEqual(content[size..]) ? size : null;
    }
}
