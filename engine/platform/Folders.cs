namespace Engine;

/// <summary>Where the game keeps what must last. Tests put their own folder here.</summary>
public static class Folders
{
    static Folders()
    {
        Statics.OnReset(() => Persistent = Default());
        Persistent = Default();
    }

    public static string Persistent { get; set; }

    static string Default() => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create), "Blastrix");
}
