namespace Norvane;

/// <summary>
/// Keeps a second copy of the game out of a save folder, where the two would overwrite each other's progress. The operating
/// system releases the lock when the process ends, however it ends.
/// </summary>
public sealed class SaveFolderLock : IDisposable
{
    const int HeldOnWindows = unchecked((int)0x80070020), HeldOnLinux = 11, HeldOnMac = 35;

    readonly FileStream? _file;

    SaveFolderLock(FileStream? file) => _file = file;

    /// <summary>Why nothing can be saved in the folder; null if it can be written, although perhaps not locked.</summary>
    public string? Problem { get; private init; }

    /// <summary>Returns null if another copy holds the folder.</summary>
    public static SaveFolderLock? TryTake(string folder)
    {
        try
        {
            Directory.CreateDirectory(folder);
            return new(new(Path.Combine(folder, "in-use.lock"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None));
        }
        catch (IOException error) when (error.HResult is HeldOnWindows or HeldOnLinux or HeldOnMac)
        {
            return null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The save folder cannot be locked: {error.Message}");
            return new(null) { Problem = CanWrite(folder) ? null : error.Message };
        }
    }

    static bool CanWrite(string folder)
    {
        try
        {
            var test = Path.Combine(folder, "write-test.tmp");
            File.WriteAllText(test, "");
            File.Delete(test);
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    public void Dispose() => _file?.Dispose();
}
