namespace Engine;

/// <summary>Stands in for the player's save folder during a test or a play script, and is deleted afterwards.</summary>
sealed class ScratchFolder : IDisposable
{
    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("blastrix-");

    public string Path => folder.FullName;

    public void Dispose()
    {
        // A save that is still being written in the background can get in the way; the system tidies up what is left.
        try { folder.Delete(recursive: true); }
        catch (IOException) { }
    }
}
