namespace Norvane;

/// <summary>Installs the global <see cref="DS_SaveBackup"/>.</summary>
public class SaveBackup : SODataSetManifest
{
    [Authored] DSInstaller<DS_SaveBackup> _saveFileBackup = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers() => [_saveFileBackup];
}

/// <summary>A feature that can judge its own data in a save file and in that file's backup.</summary>
public interface SaveHealthChecker
{
    /// <summary>Whether the game should start from the backup instead of the file.</summary>
    bool IsSaveBackupRequired(string path, string backupPath);
    /// <summary>Whether the file is good enough to replace the backup.</summary>
    bool IsSaveFileHealthy(string path, string backupPath);
}

/// <summary>
/// Keeps a dated backup beside each save file. The files are backed up together or not at all, so the backups show one moment of the
/// game, and if a feature finds one file worse than its backup, they all go back to that moment. A file that is lost comes back alone.
/// </summary>
public class DS_SaveBackup : DataSet<DS_SaveBackup>
{
    public const string DateKey = "SaveDate";
    const string Extension = ".save";

    /// <summary>Global events that ask for a backup.</summary>
    public EventField[] BackupEvents = [];
    /// <summary>Save categories, in the order of work. The health checkers judge these.</summary>
    public List<string> BackupSaveFiles = [];
    /// <summary>Includes every other save file as well, such as those of the maps.</summary>
    public bool BackupAllFiles;
    public List<SaveHealthChecker> SaveHealthCheckers = [];

    static SaveStore Store => SaveStore.Local;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        foreach (var request in BackupEvents)
        {
            request.Unregister(null, OnBackupRequested);
            request.Register(null, OnBackupRequested);
        }
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        foreach (var request in BackupEvents) request.Unregister(null, OnBackupRequested);
    }

    void OnBackupRequested(EventArgs args) => Backup();

    /// <summary>Does nothing in a session that has lost something: the old backups may be all that is left of it.</summary>
    public void Backup()
    {
        var names = NamesOf(Extension).FindAll(name => Store.Exists(name + Extension));
        if (!names.TrueForAll(IsFitForBackup) || Store.Losses.Count > 0) return;

        GlobalEvents.SaveAllGlobalPersistentData();
        var now = Clock.LocalTime;
        foreach (var name in names)
        {
            Store.Save(DateKey, name + Extension, now);
            Store.BackUp(name + Extension);
        }
    }

    /// <summary>Reads one file a frame, then backs them all up.</summary>
    public IEnumerator BackupAsync()
    {
        foreach (var name in NamesOf(Extension))
        {
            if (!IsFitForBackup(name)) yield break;
            yield return null;
        }
        Backup();
    }

    public void RestoreBackups()
    {
        for (var steps = RestoreBackupsAsync(); steps.MoveNext();) { }
    }

    /// <summary>Judges one file a frame.</summary>
    public IEnumerator RestoreBackupsAsync()
    {
        var isDoubted = false;
        foreach (var name in NamesOf(SaveStore.BackupOf(Extension)))
        {
            isDoubted |= IsBackupBetter(name);
            yield return null;
        }
        if (!isDoubted) yield break;
        try { Store.Restore([.. NamesOf(Extension).Select(name => name + Extension)]); }
        catch (Exception error) { Log.Exception(error); }
    }

    /// <summary>The listed categories, then the others that have a file with that ending.</summary>
    List<string> NamesOf(string ending)
    {
        try
        {
            if (BackupAllFiles) return [.. BackupSaveFiles.Union(Store.FilesEndingIn(ending).Select(file => file[..^ending.Length]))];
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"BACKUP: The save folder cannot be listed: {error.Message}");
        }
        return [.. BackupSaveFiles];
    }

    List<SaveHealthChecker> CheckersOf(string name) => BackupSaveFiles.Contains(name) ? SaveHealthCheckers : [];

    bool IsFitForBackup(string name)
    {
        var file = name + Extension;
        var backup = SaveStore.BackupOf(file);
        try
        {
            Store.Open(file);
            if (!Store.Exists(backup) || CheckersOf(name).Find(checker => !checker.IsSaveFileHealthy(file, backup)) is not { } doubter) return true;
            Log.Exception(new InvalidDataException($"BACKUP: Save health checker reported unhealthy save for {name} by {doubter.GetType().Name}"));
        }
        catch (Exception error)
        {
            Log.Error($"BACKUP: Error creating backup for {name} | {error}");
        }
        return false;
    }

    /// <summary>Asks the features, after a lost file has been restored. Whatever goes wrong with one file, the game starts, and the others have their turn.</summary>
    bool IsBackupBetter(string name)
    {
        var file = name + Extension;
        var backup = SaveStore.BackupOf(file);
        try
        {
            RecoverInterruptedWrite(file);
            if (!Store.Exists(backup)) return false;
            // A file that is only locked for now has no date, and must not lose to its backup for that.
            Store.Open(file);

            // A file with an earlier date was copied here from another computer, and is what the player wants.
            if (DateOf(file, $"BACKUP: Error loading save date for {name}") == DateTime.MinValue
                && DateOf(backup, $"BACKUP: Error loading backup date for {name}") > DateTime.MinValue)
            {
                Log.Exception(new InvalidDataException($"BACKUP: Restoring backup for {name} because backup is newer than save."));
                Store.Restore(file);
                return false;
            }
            if (CheckersOf(name).Find(checker => checker.IsSaveBackupRequired(file, backup)) is not { } doubter) return false;
            Log.Exception(new InvalidDataException($"BACKUP: Save health checker requested backup restore for {name} by {doubter.GetType().Name}"));
            return true;
        }
        catch (Exception error)
        {
            Log.Exception(error);
            return false;
        }
    }

    /// <summary>When the file was last backed up; the lowest date if never.</summary>
    static DateTime DateOf(string file, string complaint)
    {
        try
        {
            return Store.TryRead<DateTime>(DateKey, file, out var date) ? date : DateTime.MinValue;
        }
        catch (Exception error)
        {
            Log.Error($"{complaint} | {error}");
            return DateTime.MinValue;
        }
    }

    static void RecoverInterruptedWrite(string file)
    {
        try
        {
            var path = SafeFile.PathIn(Store.Folder, file);
            InterruptedWrite.Repair(path, path + ".tmp", path + ".tmp.bak", step => Log.Warning(step switch
            {
                Leftover.OldRestored => $"[SaveBackup] Recovering interrupted write for '{file}': main file missing, restoring from .tmp.bak",
                Leftover.StaleRemoved => $"[SaveBackup] Cleaning up stale temp files for '{file}'",
                _ => $"[SaveBackup] Recovering interrupted write for '{file}': main file missing, promoting .tmp to main",
            }));
        }
        catch (Exception error)
        {
            Log.Error($"[SaveBackup] Error during interrupted write recovery for '{file}': {error.Message}");
            Log.Exception(error);
        }
    }
}
