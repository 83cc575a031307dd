using System.Runtime.InteropServices;

namespace Norvane;

/// <summary>The few steps with files on which saved progress depends.</summary>
static class SafeFile
{
    const int Patience = 5; // a virus scanner or a sync client rarely holds a file for longer than 5 short waits

    /// <summary>The full path of a name in the folder; a name that leads out of it is refused.</summary>
    public static string PathIn(string folder, string name)
    {
        ArgumentException.ThrowIfNullOrEmpty(name);
        var root = Path.TrimEndingDirectorySeparator(Path.GetFullPath(folder)) + Path.DirectorySeparatorChar;
        var path = Path.GetFullPath(Path.Combine(root, name));
        return path.StartsWith(root, StringComparison.Ordinal) && path.Length > root.Length
            ? path
            : throw new ArgumentException($"\"{name}\" leads out of the save folder.");
    }

    /// <summary>The file's bytes, null when there is none. A file that others hold for a moment is waited for.</summary>
    public static byte[]? Read(string path)
    {
        for (var attempt = 1; ; attempt++)
            try
            {
                return File.ReadAllBytes(path);
            }
            catch (Exception error) when (error is FileNotFoundException or DirectoryNotFoundException)
            {
                return null;
            }
            catch (Exception error) when (attempt < Patience && error is IOException or UnauthorizedAccessException)
            {
                Thread.Sleep(10);
            }
    }

    /// <summary>Returns at most that many of the file's last bytes; null if there is no file.</summary>
    public static byte[]? ReadEnd(string path, int length)
    {
        if (!File.Exists(path)) return null;
        using var file = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete, bufferSize: 0);
        file.Seek(-Math.Min(length, file.Length), SeekOrigin.End);
        var end = new byte[Math.Min(length, file.Length)];
        file.ReadExactly(end);
        return end;
    }

    /// <summary>Gives the file a new content at one stroke: whatever happens, the old or the new one is there, whole.</summary>
    public static void Replace(string path, byte[] content, bool durably = true) => Replace(path, [content], durably);

    /// <summary>The same, with a content that consists of several parts.</summary>
    public static void Replace(string path, IReadOnlyList<ReadOnlyMemory<byte>> parts, bool durably = true)
    {
        var fresh = path + ".tmp";
        try
        {
            WriteNew(fresh, parts, durably);
            File.Move(fresh, path, overwrite: true);
        }
        catch
        {
            TryDelete(fresh);
            throw;
        }
        if (durably) SyncFolder(path);
    }

    /// <summary>Writes a file that is on the disk, not only in the system's memory, when this returns.</summary>
    public static void WriteNew(string path, IReadOnlyList<ReadOnlyMemory<byte>> parts, bool durably = true)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        using var file = new FileStream(path, FileMode.Create, FileAccess.Write, FileShare.None, bufferSize: 0);
        RandomAccess.Write(file.SafeFileHandle, parts, fileOffset: 0);
        if (durably) file.Flush(flushToDisk: true);
    }

    public static bool TryDelete(string path)
    {
        try
        {
            File.Delete(path);
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    /// <summary>A copy of a damaged file beside it, under a name that is still free.</summary>
    public static string SetAside(string path)
    {
        var aside = FreeName(path + ".damaged");
        File.Copy(path, aside);
        return aside;
    }

    /// <summary>Appends a number if there is a file or folder of that name.</summary>
    public static string FreeName(string path)
    {
        var free = path;
        for (var i = 2; Path.Exists(free); i++) free = path + i;
        return free;
    }

    /// <summary>Makes moves in the file's folder outlast a power cut, where that needs a step of its own.</summary>
    public static void SyncFolder(string path)
    {
        if (OperatingSystem.IsWindows()) return;
        var folder = open(Path.GetDirectoryName(path)!, 0);
        if (folder < 0) return;
        fsync(folder);
        close(folder);
    }

    [DllImport("libc")] static extern int open([MarshalAs(UnmanagedType.LPUTF8Str)] string path, int flags);
    [DllImport("libc")] static extern int fsync(int file);
    [DllImport("libc")] static extern int close(int file);
}

/// <summary>What a write that was cut short has left beside a file, and what becomes of it.</summary>
enum Leftover { None, OldRestored, StaleRemoved, NewPromoted, OldRemoved }

static class InterruptedWrite
{
    /// <summary>
    /// Brings a file back into its one normal state. The last whole content wins: the old one moved out of the way comes
    /// back, and a new one takes the place only when there is no other. The step is announced before it is taken.
    /// </summary>
    public static void Repair(string file, string fresh, string old, Action<Leftover> announce)
    {
        var (hasFile, hasFresh, hasOld) = (File.Exists(file), File.Exists(fresh), File.Exists(old));
        if (!hasFresh && !hasOld) return;

        if (hasOld && !hasFile)
        {
            announce(Leftover.OldRestored);
            File.Move(old, file);
            if (hasFresh) File.Delete(fresh);
        }
        else if (hasFile && hasFresh)
        {
            announce(Leftover.StaleRemoved);
            File.Delete(fresh);
            if (hasOld) File.Delete(old);
        }
        else if (hasFresh)
        {
            announce(Leftover.NewPromoted);
            File.Move(fresh, file);
        }
    }
}
