namespace Norvane;

/// <summary>
/// Prevents a second instance of the game from using the same save folder, because the two would overwrite each other's progress. The
/// operating system releases the lock when the process ends.
/// </summary>
public sealed class SaveFolderLock : IDisposable
{
    const int HeldOnWindows = unchecked((int)0x80070020), HeldOnLinux = 11, HeldOnMac = 35;

    readonly FileStream? _file;

    SaveFolderLock(FileStream? file) => _file = file;

    /// <summary>The reason why nothing can be saved in the folder; null if it is writable, even if it could not be locked.</summary>
    public string? Problem { get; private init; }

    /// <summary>Returns null if another instance has locked the folder.</summary>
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
