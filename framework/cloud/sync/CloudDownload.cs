using Backend;

namespace Norvane;

/// <summary>
/// All data that a sync has downloaded. Ground, coins and level belong together, and much of the game caches what it has read. So a
/// download never changes the running game: it replaces the save, and the game restarts with it. The old save is kept in a folder.
/// </summary>
public sealed class CloudDownload
{
    readonly Dictionary<string, Dictionary<string, object?>> _documents = [];
    readonly Dictionary<string, List<string>> _forcedFields = [];
    readonly Dictionary<string, byte[]> _files = [];

    /// <summary>The reason why <see cref="WriteAndRestart"/> has returned false.</summary>
    public DownloadRefusal Refusal { get; private set; }
    public bool IsEmpty => _documents.Count == 0 && _files.Count == 0;

    /// <param name="forcedFields">See <see cref="DownloadedDocuments.ForcedFields"/>; null if there are none.</param>
    public void Add(string tableName, Dictionary<string, object?> fields, List<string>? forcedFields = null)
    {
        _documents[tableName] = fields;
        if (forcedFields is not null) _forcedFields[tableName] = forcedFields;
    }

    public void Add(CloudSaveFile file, byte[] content) => _files[file.CloudFilePath] = content;

    /// <summary>The save files by name. Only valid if <see cref="Check"/> finds no refusal.</summary>
    public IReadOnlyDictionary<string, byte[]> Files => _files;

    /// <summary>
    /// Replaces the save and restarts the game. From then on, only data that belongs to this computer can still be saved. Returns false if
    /// there is a <see cref="Refusal"/>; then nothing has changed.
    /// </summary>
    public bool WriteAndRestart()
    {
        Refusal = Check();
        if (Refusal != DownloadRefusal.None) return false;
        var state = DS_GameCloudSyncPersistent.GlobalSingle;
        var dates = GlobalDataSets.GetDataSet<DS_SyncDataSaveDates>();
        var before = (state.LastDownload, state.UploadRequiredItemKeyList, state.UploadRequiredVariableList, state.LastChange,
            LocalDates: dates.LocalDatasetUpdateDates.ToArray());
        state.LastDownload = new()
        {
            Documents = _documents.ToDictionary(document => document.Key, document => DocumentJson.Write(document.Value)),
            ForcedFields = _forcedFields,
            HasFiles = _files.Count > 0,
        };
        if (_files.Count > 0)
        {
            (state.UploadRequiredItemKeyList, state.UploadRequiredVariableList, state.LastChange) = ([], [], default);
            foreach (var (name, date) in dates.CloudDatasetUpdateDates) dates.LocalDatasetUpdateDates[name] = date;
        }

        string? replaced = null;
        if (SaveStore.ChangeForNextStart(Write, LocalSaves.Includes))
        {
            ReplacedSaves.DropSurplus(Folders.Persistent);
            Log.Info("#CLOUD | The downloaded save is in place. The game starts again.");
            App.Restart();
            return true;
        }
        Refusal = DownloadRefusal.Disk;
        if (replaced is not null) ReplacedSaves.TryDelete(replaced);
        (state.LastDownload, state.UploadRequiredItemKeyList, state.UploadRequiredVariableList, state.LastChange, _) = before;
        dates.LocalDatasetUpdateDates.Clear();
        foreach (var (name, date) in before.LocalDates) dates.LocalDatasetUpdateDates.Add(name, date);
        return false;

        void Write(SaveStore store)
        {
            replaced = ReplacedSaves.Keep(store.Folder);
            if (_files.Count > 0) ReplaceFiles(store);
            store.Save(state.SaveKey, state.SavePath + SaveStore.Extension, state);
            store.Save(dates.SaveKey, dates.SavePath + SaveStore.Extension, dates);
        }
    }

    void ReplaceFiles(SaveStore store)
    {
        var now = Clock.LocalTime;
        // Clear the files of worlds that the downloaded save does not have.
        var files = store.FilesEndingIn(SaveStore.Extension).Union(_files.Keys).ToArray();
        foreach (var file in files) store.Replace(file, _files.GetValueOrDefault(file), LocalSaves.Includes);
        KeepQuality(store);
        foreach (var file in files)
        {
            // Otherwise the next start would compare the files with the backups of the old save, and might restore those.
            store.Save(DS_SaveBackup.DateKey, file, now);
            store.BackUp(file);
        }
    }

    /// <summary>The quality setting belongs to this computer, but is saved in a data set that is synced.</summary>
    static void KeepQuality(SaveStore store)
    {
        if (GlobalDataSets.TryGetDataSet<ICoreApplicationPersistentDataSet>() is not DS_CloudSyncedApplicationPersistent here) return;
        var file = here.SavePath + SaveStore.Extension;
        if (store.Load<DS_CloudSyncedApplicationPersistent?>(here.SaveKey, file, null) is not { } downloaded) return;
        downloaded.TakeOverLocalValues(here);
        store.Save(here.SaveKey, file, downloaded);
    }

    /// <summary>
    /// Returns the reason why the save files cannot be used, if any. Removes files that the main file doesn't list: they are left over from
    /// another save.
    /// </summary>
    public DownloadRefusal Check()
    {
        if (_files.Count == 0) return DownloadRefusal.None;
        if (_files.Values.Any(content => SaveFormat.VersionIn(content) > SaveMigrations.CurrentVersion))
            return DownloadRefusal.LaterVersion;
        if (!_files.TryGetValue(SaveRoster.MainFile, out var main) || !SaveFormat.Read(main, [])
            || SaveFormat.ReadHead(main)?.Files is not { } others) return DownloadRefusal.CutOff;
        foreach (var file in _files.Keys)
            if (file != SaveRoster.MainFile && !others.ContainsKey(file)) _files.Remove(file);
        return others.All(other => !other.Key.EndsWith(SaveStore.Extension, StringComparison.Ordinal)
            || _files.TryGetValue(other.Key, out var content) && SaveFormat.SumIn(content) == other.Value && SaveFormat.Read(content, []))
            ? DownloadRefusal.None : DownloadRefusal.CutOff;
    }
}

public enum DownloadRefusal
{
    None,
    /// <summary>The files do not belong together: an upload was interrupted, and its computer still has to repeat it.</summary>
    CutOff,
    /// <summary>The save comes from a later version of the game.</summary>
    LaterVersion,
    /// <summary>The save cannot be written here.</summary>
    Disk,
}

/// <summary>The documents that were downloaded with a save, for the first start afterwards.</summary>
[Serializable]
public sealed class DownloadedDocuments
{
    /// <summary>The fields of each table as JSON.</summary>
    public Dictionary<string, string> Documents = [];
    /// <summary>For each table, the fields that replace even newer values here. An empty list means all fields.</summary>
    public Dictionary<string, List<string>> ForcedFields = [];
    /// <summary>True if the save files were downloaded too. Then only newer documents are used.</summary>
    public bool HasFiles;
    /// <summary>The data sets that have already read their values.</summary>
    public List<string> TakenBy = [];
}
