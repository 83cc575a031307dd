namespace Engine;

/// <summary>Stands in for the player's save folder during a test or a play script. The first write creates it; disposing deletes it.</summary>
sealed class ScratchFolder : IDisposable
{
    public string Path { get; } = System.IO.Path.Combine(System.IO.Path.GetTempPath(), $"blastrix-{Guid.NewGuid():N}");

    public void Dispose()
    {
        if (!Directory.Exists(Path)) return;
        try { Directory.Delete(Path, recursive: true); }
        catch (IOException) { } // a save is still being written in the background
    }
}
