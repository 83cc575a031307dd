namespace Engine;

/// <summary>
/// A temporary replacement for the player's save folder during a test or play script. It is created on the first write, and deleted on
/// disposal.
/// </summary>
public sealed class ScratchFolder : IDisposable
{
    public string Path { get; } = System.IO.Path.Combine(System.IO.Path.GetTempPath(), $"blastrix-{Guid.NewGuid():N}");

    public void Dispose()
    {
        if (!Directory.Exists(Path)) return;
        try { Directory.Delete(Path, recursive: true); }
        catch (IOException) { } // a save is still being written in the background
    }
}
