namespace Norvane;

/// <summary>Installs the global <see cref="DS_SaveBackup"/>.</summary>
public class SaveBackup : SODataSetManifest
{
    [Authored] DSInstaller<DS_SaveBackup> _saveFileBackup = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers() => [_saveFileBackup];
}

/// <summary>Implemented by features that can compare their data in a save file with that in its backup.</summary>
public interface SaveHealthChecker
{
    /// <summary>Returns whether the game should use the backup instead of the file.</summary>
    bool IsSaveBackupRequired(string path, string backupPath);
    /// <summary>Returns whether the file is good enough to replace the backup.</summary>
    bool IsSaveFileHealthy(string path, string backupPath);
}

/// <summary>
/// Keeps a dated backup of each save file. The files are backed up together or not at all, so that all backups are from the same moment. If
/// a feature finds that one file is worse than its backup, all files are restored from that moment. If a file is missing, only that one is
/// restored.
/// </summary>
public class DS_SaveBackup : DataSet<DS_SaveBackup>
{
    public const string DateKey = "SaveDate";

    /// <summary>Global events that request a backup.</summary>
    public EventField[] BackupEvents = [];
    /// <summary>The save categories, in the order in which they are processed. Health checkers only check these.</summary>
    public List<string> BackupSaveFiles = [];
    /// <summary>If true, all other save files are included, such as those of the maps.</summary>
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

    /// <summary>Does nothing in a session that has lost data, because the old backups may be the only copy.</summary>
    public void Backup()
    {
        var names = NamesOf(SaveStore.Extension).FindAll(name => Store.Exists(name + SaveStore.Extension));
        if (!names.TrueForAll(IsFitForBackup) || Store.Losses.Count > 0) return;

        GlobalEvents.SaveAllGlobalPersistentData();
        var now = Clock.LocalTime;
        foreach (var name in names)
        {
            Store.Save(DateKey, name + SaveStore.Extension, now);
            Store.BackUp(name + SaveStore.Extension);
        }
    }

    /// <summary>Reads one file per frame, then backs up all of them.</summary>
    public IEnumerator BackupAsync()
    {
        foreach (var name in NamesOf(SaveStore.Extension))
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

    /// <summary>Checks one file per frame.</summary>
    public IEnumerator RestoreBackupsAsync()
    {
        var isDoubted = false;
        foreach (var name in NamesOf(SaveStore.BackupOf(SaveStore.Extension)))
        {
            isDoubted |= IsBackupBetter(name);
            yield return null;
        }
        if (!isDoubted) yield break;
        try { Store.Restore([.. NamesOf(SaveStore.Extension).Select(name => name + SaveStore.Extension)]); }
        catch (Exception error) { Log.Exception(error); }
    }

    /// <summary>Returns the listed categories, then all others that have a file with this extension.</summary>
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
        var file = name + SaveStore.Extension;
        var backup = SaveStore.BackupOf(file);
        try
        {
            Store.Open(file);
            // Checkers would read the defaults that replace damaged values, and the store would then save these.
            if (Store.Losses.Count > 0) return false;
            if (!Store.Exists(backup) || CheckersOf(name).Find(checker => !checker.IsSaveFileHealthy(file, backup)) is not { } doubter)
                return true;
            Log.Exception(
                new InvalidDataException($"BACKUP: Save health checker reported unhealthy save for {name} by {doubter.GetType().Name}"));
        }
        catch (Exception error)
        {
            Log.Error($"BACKUP: Error creating backup for {name} | {error}");
        }
        return false;
    }

    /// <summary>
    /// Restores the file if it is missing, then asks the features. Errors are logged, so that the game starts and the other files are
    /// checked too.
    /// </summary>
    bool IsBackupBetter(string name)
    {
        var file = name + SaveStore.Extension;
        var backup = SaveStore.BackupOf(file);
        try
        {
            RecoverInterruptedWrite(file);
            if (!Store.Exists(backup)) return false;
            // A file that is temporarily locked has no date, but must not be replaced by its backup because of that.
            Store.Open(file);

            // A file with an older date was copied here from another computer, and the player wants to use it.
            if (DateOf(file, $"BACKUP: Error loading save date for {name}") == DateTime.MinValue
                && DateOf(backup, $"BACKUP: Error loading backup date for {name}") > DateTime.MinValue)
            {
                Log.Exception(new InvalidDataException($"BACKUP: Restoring backup for {name} because backup is newer than save."));
                Store.Restore(file);
                return false;
            }
            if (CheckersOf(name).Find(checker => checker.IsSaveBackupRequired(file, backup)) is not { } doubter) return false;
            Log.Exception(
                new InvalidDataException($"BACKUP: Save health checker requested backup restore for {name} by {doubter.GetType().Name}"));
            return true;
        }
        catch (Exception error)
        {
            Log.Exception(error);
            return false;
        }
    }

    /// <summary>Returns the date of the file's last backup; the minimum date if there is none.</summary>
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
                Leftover.OldRestored =>
                    $"[SaveBackup] Recovering interrupted write for '{file}': main file missing, restoring from .tmp.bak",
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
