using Backend;

namespace Norvane;

/// <summary>
/// Everything that one sync has fetched. Ground, coins and level belong together, and much of the game remembers what it once looked up. So
/// a download never changes the running game: it becomes the save, and the game starts again from there.
/// </summary>
public sealed class CloudDownload
{
    readonly Dictionary<string, Dictionary<string, object?>> _documents = [];
    readonly Dictionary<string, byte[]> _files = [];

    public bool IsEmpty => _documents.Count == 0 && _files.Count == 0;

    public void Add(string tableName, Dictionary<string, object?> fields) => _documents[tableName] = fields;
    public void Add(CloudSaveFile file, byte[] content) => _files[file.CloudFilePath] = content;

    /// <summary>
    /// Makes it the save and restarts the game. From here on, only what belongs to this computer is still saved. Returns false if the files
    /// are damaged, incomplete or of a later version, or if the disk refuses; then nothing has changed.
    /// </summary>
    public bool WriteAndRestart()
    {
        if (!IsWhole()) return false;
        var state = GlobalDataSets.GetDataSet<DS_GameCloudSyncPersistent>();
        var dates = GlobalDataSets.GetDataSet<DS_SyncDataSaveDates>();
        var (lastDownload, localDates) = (state.LastDownload, dates.LocalDatasetUpdateDates.ToDictionary());
        state.LastDownload = new()
        {
            Documents = _documents.ToDictionary(document => document.Key, document => DocumentJson.Write(document.Value)),
            HasFiles = _files.Count > 0,
        };
        if (_files.Count > 0)
        {
            state.UploadRequiredItemKeyList.Clear();
            state.UploadRequiredVariableList.Clear();
            foreach (var (name, date) in dates.CloudDatasetUpdateDates) dates.LocalDatasetUpdateDates[name] = date;
        }

        if (SaveStore.ChangeForNextStart(Write, LocalSaves.Includes))
        {
            Log.Info("#CLOUD | The downloaded save is in place. The game starts again.");
            App.Restart();
            return true;
        }
        state.LastDownload = lastDownload;
        dates.LocalDatasetUpdateDates.Clear();
        foreach (var (name, date) in localDates) dates.LocalDatasetUpdateDates.Add(name, date);
        return false;

        void Write(SaveStore store)
        {
            if (_files.Count > 0) ReplaceFiles(store);
            store.Save(state.SaveKey, state.SavePath + CloudSaveFile.Extension, state);
            store.Save(dates.SaveKey, dates.SavePath + CloudSaveFile.Extension, dates);
        }
    }

    void ReplaceFiles(SaveStore store)
    {
        var now = Clock.LocalTime;
        foreach (var file in store.FilesEndingIn(CloudSaveFile.Extension).Union(_files.Keys).ToArray())
        {
            // Worlds that this save has never seen begin anew.
            store.Replace(file, _files.GetValueOrDefault(file), LocalSaves.Includes);
            // Compared with the backups of the old save, the next start would bring those back.
            store.Save(DS_SaveBackup.DateKey, file, now);
            store.BackUp(file);
        }
    }

    /// <summary>The main file lists the others. If they don't match, an upload was cut off half-way, and the save would be none.</summary>
    bool IsWhole()
    {
        if (_files.Count == 0) return true;
        foreach (var (name, content) in _files)
            if (!SaveFormat.Read(content, []) || !(SaveFormat.ReadHead(content)?.Version <= SaveMigrations.CurrentVersion))
            {
                Log.Warning($"#CLOUD | {name} is damaged, or comes from a later version of the game.");
                return false;
            }
        if (!_files.TryGetValue(SaveRoster.MainFile, out var main)) return false;
        foreach (var (name, sum) in SaveFormat.ReadHead(main)!.Files ?? new Dictionary<string, string>())
            if (name.EndsWith(CloudSaveFile.Extension, StringComparison.Ordinal) && !(_files.TryGetValue(name, out var file) && SaveFormat.SumIn(file) == sum))
            {
                Log.Warning($"#CLOUD | {name} does not belong to the rest of the save. Its upload was probably cut off.");
                return false;
            }
        return true;
    }
}

/// <summary>The documents of the download that this save came with, until everybody has taken them over.</summary>
[Serializable]
public sealed class DownloadedDocuments
{
    /// <summary>For each table, its fields as JSON.</summary>
    public Dictionary<string, string> Documents = [];
    /// <summary>Whether the save files came along. Then only newer documents count.</summary>
    public bool HasFiles;
    /// <summary>The data sets that have taken their values already.</summary>
    public List<string> TakenBy = [];
}
