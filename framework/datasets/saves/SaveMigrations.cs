namespace Norvane;

/// <summary>
/// Brings older saves up to date. The migrations are an ordered list in <c>InitializeReferences</c>, and a save's version says how many of
/// them it has had: version 1 none, version 2 the first, and so on. So a new one goes to the end of the list, and none ever leaves it.
/// </summary>
public static class SaveMigrations
{
    static SaveMigrations() => Statics.OnReset(() => CurrentVersion = 1);

    /// <summary>The version that this build writes, and the latest that it can read.</summary>
    public static int CurrentVersion { get; private set; } = 1;

    /// <summary>Call it before anything is loaded.</summary>
    public static void Use(IReadOnlyList<InitializeSaveFileProcess> migrations) => CurrentVersion = migrations.Count + 1;

    /// <summary>Whether the folder holds a save of a later version of the game, which this one would damage. Changes nothing in it.</summary>
    public static bool IsTooNew(string folder)
    {
        try
        {
            return Directory.Exists(folder) && (Directory.GetFiles(folder, "*.save").Any(file => VersionOf(file) > CurrentVersion)
                || new SaveJournal(folder).Read().Values.Any(content => SaveFormat.VersionIn(content) > CurrentVersion));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or ArgumentException or InvalidDataException or FormatException)
        {
            return false; // the store meets the same trouble, and reports it
        }
    }

    static int? VersionOf(string file)
    {
        using var content = File.OpenRead(file);
        var start = new byte[64];
        return SaveFormat.VersionIn(start.AsSpan(0, content.ReadAtLeast(start, start.Length, throwOnEndOfStream: false)));
    }

    /// <summary>Runs what the save has not had yet. One that fails is tried again at the next start, and those behind it wait.</summary>
    public static void Run(IReadOnlyList<InitializeSaveFileProcess> migrations)
    {
        var store = SaveStore.Local;
        var version = store.Version;
        for (; version <= migrations.Count; version++)
        {
            var migration = migrations[version - 1];
            Log.Info($"The save has version {version}: {migration.ProcessName}");
            try
            {
                migration.Process();
            }
            catch (Exception error)
            {
                Log.Exception(error);
                break;
            }
        }
        store.WriteAs(version);
    }

    /// <summary>Returns a global data set as it is stored, or null.</summary>
    public static T? Load<T>(string category) where T : DataSet => SaveStore.Local.Load<T?>(KeyOf<T>(), category + ".save", null);

    public static void Save<T>(string category, T data) where T : DataSet => SaveStore.Local.Save(KeyOf<T>(), category + ".save", data);

    public static void Remove<T>(string category) where T : DataSet => SaveStore.Local.Remove(KeyOf<T>(), category + ".save");

    static string KeyOf<T>() => DataSet.GetSaveKey(DataSetInstallType.Single, typeof(T), persistenceID: null, installKey: null);
}
