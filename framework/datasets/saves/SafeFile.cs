using System.Runtime.InteropServices;

namespace Norvane;

/// <summary>File operations that saved progress depends on.</summary>
static class SafeFile
{
    const int Patience = 5; // virus scanners and sync clients rarely lock a file for longer than 5 short waits

    /// <summary>Returns the full path of a file in the folder. Refuses a name that leads out of it.</summary>
    public static string PathIn(string folder, string name)
    {
        ArgumentException.ThrowIfNullOrEmpty(name);
        var root = Path.TrimEndingDirectorySeparator(Path.GetFullPath(folder)) + Path.DirectorySeparatorChar;
        var path = Path.GetFullPath(Path.Combine(root, name));
        return path.StartsWith(root, StringComparison.Ordinal) && path.Length > root.Length
            ? path
            : throw new ArgumentException($"\"{name}\" leads out of the save folder.");
    }

    /// <summary>Returns the file's content; null if there is no file. If another program has locked the file, waits for a moment.</summary>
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

    /// <summary>Returns the end of the file with at most that many bytes; null if there is no file.</summary>
    public static byte[]? ReadEnd(string path, int length)
    {
        if (!File.Exists(path)) return null;
        using var file = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete, bufferSize: 0);
        file.Seek(-Math.Min(length, file.Length), SeekOrigin.End);
        var end = new byte[Math.Min(length, file.Length)];
        file.ReadExactly(end);
        return end;
    }

    /// <summary>Replaces the file's content atomically: whatever happens, either the old or the new content is complete.</summary>
    public static void Replace(string path, byte[] content, bool durably = true) => Replace(path, [content], durably);

    /// <summary>For content that consists of several parts.</summary>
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

    /// <summary>Writes a file and makes sure that it is on the disk, not only in the system's cache.</summary>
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

    /// <summary>Copies a damaged file to an unused name beside it.</summary>
    public static string SetAside(string path)
    {
        var aside = FreeName(path + ".damaged");
        File.Copy(path, aside);
        return aside;
    }

    /// <summary>Adds a number if there is already a file or folder with that name.</summary>
    public static string FreeName(string path)
    {
        var free = path;
        for (var i = 2; Path.Exists(free); i++) free = path + i;
        return free;
    }

    /// <summary>Makes sure that renamed files in the folder survive a power failure, on systems that need an extra step for that.</summary>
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

/// <summary>What an interrupted write has left beside a file, and what was done with it.</summary>
enum Leftover { None, OldRestored, StaleRemoved, NewPromoted, OldRemoved }

static class InterruptedWrite
{
    /// <summary>
    /// Cleans up after an interrupted write. The old content that was moved aside is restored. The new content is only used if there is no
    /// other. The callback is called before each step.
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
