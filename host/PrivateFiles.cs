namespace Blastrix.Server;

/// <summary>Creates files and folders that only the server's user can read, for players' data and the key.</summary>
internal static class PrivateFiles
{
    private const UnixFileMode _file = UnixFileMode.UserRead | UnixFileMode.UserWrite;

    public static void CreateFolder(string folder)
    {
        if (OperatingSystem.IsWindows()) Directory.CreateDirectory(folder);
        else Directory.CreateDirectory(folder, _file | UnixFileMode.UserExecute);
    }

    /// <summary>Creates an empty file. Does nothing if it exists.</summary>
    public static void Create(string file)
    {
        var options = new FileStreamOptions { Mode = FileMode.OpenOrCreate, Access = FileAccess.Write, Share = FileShare.ReadWrite };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = _file;
        new FileStream(file, options).Dispose();
    }
}
