using System.Security.Cryptography;
using System.Text;

namespace Norvane;

/// <summary>
/// Lets several files change as one. What all of them will hold is written down here first, so that changes that were cut
/// short are carried out at the next start, or have never begun: what was taken out of the ground in one file is never
/// missing from the cargo in another.
/// </summary>
sealed class SaveJournal(string folder)
{
    readonly string path = Path.Combine(folder, "unfinished.saves");

    public void Write(IEnumerable<(string Path, byte[] Content)> files)
    {
        var content = new MemoryStream();
        using (var writer = new BinaryWriter(content, Encoding.UTF8, leaveOpen: true))
            foreach (var file in files)
            {
                writer.Write(Path.GetRelativePath(folder, file.Path));
                writer.Write(file.Content.Length);
                writer.Write(file.Content);
            }
        content.Write(SHA256.HashData(content.ToArray()));
        SafeFile.WriteNew(path, content.ToArray());
        SafeFile.SyncFolder(path);
    }

    /// <summary>All files are written. Nothing else may be written before this is done, or a start could bring old contents back.</summary>
    public void Close()
    {
        for (var attempt = 0; !SafeFile.TryDelete(path); attempt++)
        {
            if (attempt == 100) throw new IOException($"{path} cannot be deleted.");
            Thread.Sleep(10);
        }
    }

    /// <summary>Ends what the last start has left unfinished.</summary>
    public void CarryOut()
    {
        if (!File.Exists(path)) return;
        try
        {
            var content = SafeFile.Read(path) ?? [];
            var size = content.Length - SHA256.HashSizeInBytes;
            // A journal that is not whole itself stands for changes that have not begun.
            if (size >= 0 && SHA256.HashData(content.AsSpan(0, size)).AsSpan().SequenceEqual(content.AsSpan(size)))
            {
                using var reader = new BinaryReader(new MemoryStream(content, 0, size), Encoding.UTF8);
                while (reader.BaseStream.Position < size)
                {
                    var file = SafeFile.PathIn(folder, reader.ReadString());
                    SafeFile.Replace(file, reader.ReadBytes(reader.ReadInt32()));
                }
                Log.Info("The last save had been cut short and is complete now.");
            }
            Close();
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or ArgumentException)
        {
            Log.Error($"The last save had been cut short and cannot be completed: {error.Message}");
        }
    }
}
