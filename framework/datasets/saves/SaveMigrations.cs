namespace Norvane;

/// <summary>
/// Migrates older saves. The migrations are an ordered list in <c>InitializeReferences</c>, and a save's version is the number of
/// migrations it has had, plus 1. So add new ones at the end of the list, and never remove one.
/// </summary>
public static class SaveMigrations
{
    static SaveMigrations() => Statics.OnReset(() => CurrentVersion = 1);

    /// <summary>The version that this build writes, and the highest that it can read.</summary>
    public static int CurrentVersion { get; private set; } = 1;

    /// <summary>Call it before anything is loaded.</summary>
    public static void Use(IReadOnlyList<InitializeSaveFileProcess> migrations) => CurrentVersion = migrations.Count + 1;

    /// <summary>
    /// Returns whether the folder contains a save from a later version of the game, which this version would damage. Does not change
    /// anything.
    /// </summary>
    public static bool IsTooNew(string folder)
    {
        try
        {
            return Directory.Exists(folder)
                && (Directory.GetFiles(folder, "*" + SaveStore.Extension).Any(file => VersionOf(file) > CurrentVersion)
                    || new SaveJournal(folder).Read().Values.Any(content => SaveFormat.VersionIn(content) > CurrentVersion));
        }
        catch (Exception error)
            when (error is IOException or UnauthorizedAccessException or ArgumentException or InvalidDataException or FormatException)
        {
            return false; // the store has the same problem, and reports it
        }
    }

    static int? VersionOf(string file)
    {
        using var content = File.OpenRead(file);
        var start = new byte[64];
        return SaveFormat.VersionIn(start.AsSpan(0, content.ReadAtLeast(start, start.Length, throwOnEndOfStream: false)));
    }

    /// <summary>
    /// Runs the migrations that the save still needs. If one fails, it and the following ones are tried again at the next start.
    /// </summary>
    public static void Run(IReadOnlyList<InitializeSaveFileProcess> migrations, Action<InitializeSaveFileProcess>? onStarting = null)
    {
        var store = SaveStore.Local;
        var version = store.Version;
        for (; version <= migrations.Count; version++)
        {
            var migration = migrations[version - 1];
            onStarting?.Invoke(migration);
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

    /// <summary>Returns the stored value of a global data set, or null.</summary>
    public static T? Load<T>(string category) where T : DataSet =>
        SaveStore.Local.Load<T?>(KeyOf<T>(), category + SaveStore.Extension, null);

    public static void Save<T>(string category, T data) where T : DataSet =>
        SaveStore.Local.Save(KeyOf<T>(), category + SaveStore.Extension, data);

    public static void Remove<T>(string category) where T : DataSet => SaveStore.Local.Remove(KeyOf<T>(), category + SaveStore.Extension);

    static string KeyOf<T>() => DataSet.GetSaveKey(DataSetInstallType.Single, typeof(T), persistenceID: null, installKey: null);
}
