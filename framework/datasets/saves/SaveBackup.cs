using System.Text.Json;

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

/// <summary>Implemented by the game to tell the player that files will return to their backups.</summary>
public interface SaveReturnQuestion
{
    /// <summary>Completes when the player agrees. If the game is quit before, nothing has changed.</summary>
    IEnumerator Ask(SaveReturn back);
}

/// <summary>
/// Keeps a dated backup of each save file. The files are backed up together or not at all, so that all backups are from the same moment. If
/// a file is lost, or a feature finds that it is worse than its backup, all files return to that moment. Only an independent file returns
/// alone.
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
    /// <summary>
    /// Categories that return to their backups alone. Ground, possessions and the record of paid rewards must not be among them, because
    /// they have to be from the same moment.
    /// </summary>
    public List<string> IndependentFiles = [];
    public List<SaveHealthChecker> SaveHealthCheckers = [];
    /// <summary>Null in a game without a player.</summary>
    public SaveReturnQuestion? ReturnQuestion;

    static SaveStore Store => SaveStore.Local;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        SaveRoster.IndependentFiles = IndependentFiles;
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

    public void Backup()
    {
        GlobalEvents.SaveAllGlobalPersistentData();
        var names = NamesOf(SaveStore.Extension).FindAll(name => Store.Exists(name + SaveStore.Extension));
        if (!names.TrueForAll(IsFitForBackup)) return;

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

    /// <summary>Checks one file per frame. If files have to return to their backups, asks the player first.</summary>
    public IEnumerator RestoreBackupsAsync()
    {
        var doubted = new List<string>();
        foreach (var name in NamesOf(SaveStore.BackupOf(SaveStore.Extension)))
        {
            if (IsBackupBetter(name)) doubted.Add(name + SaveStore.Extension);
            yield return null;
        }
        if (doubted.Count > 0) Store.PrepareReturn([.. doubted]);
        if (Store.Return is not { } back) yield break;
        if (ReturnQuestion is not null) yield return ReturnQuestion.Ask(back);
        Store.GoBack();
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

    /// <summary>Errors are logged, so that the game starts and the other files are checked too.</summary>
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
            if (HasUnreadableDate(file)) Log.Error($"BACKUP: Error loading save date for {name} | The next backup replaces it.");
            if (HasUnreadableDate(backup)) Log.Error($"BACKUP: Error loading backup date for {name} | The next backup replaces it.");

            // A file with an older date was copied here from another computer, and the player wants to use it.
            if (!Store.Contains(DateKey, file) && DateOf(Store, backup) > DateTime.MinValue)
            {
                Log.Exception(new InvalidDataException($"BACKUP: Restoring backup for {name} because backup is newer than save."));
                return true;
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

    static bool HasUnreadableDate(string file) => Store.Contains(DateKey, file) && DateOf(Store, file) == DateTime.MinValue;

    /// <summary>
    /// Returns when the file was last backed up; the minimum date if that is unknown. An unreadable date is not reported as lost progress.
    /// </summary>
    public static DateTime DateOf(SaveStore store, string file)
    {
        if (!store.TryGet(DateKey, file, out var entry)) return DateTime.MinValue;
        var json = new Utf8JsonReader(entry.Json.Span);
        return json.Read() && json.TokenType == JsonTokenType.String && json.TryGetDateTime(out var date) ? date : DateTime.MinValue;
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
