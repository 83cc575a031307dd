/*
 * Turns a save category into a file name by adding the extension, and passes reads, writes and
 * deletions to the shared SaveStore. Exceptions are caught and logged here, so callers of the
 * service see at most a false result. Initialize comes first, because it repairs what interrupted
 * writes have left before values are read. TrySave also looks for damage and lets other registered
 * objects save again, while TryGetSave falls back to the backup. The extension methods at the end
 * go straight to the store, without this error handling.
 */
namespace Norvane;

/// <summary>The default save back-end: one text file for each save category, in the player's folder.</summary>
public class KeyFileSaveService : ISaveService
{
    static readonly string _serviceFileExtension = SaveStore.Extension;

    [Authored] int _priority = 100;

    public int Priority => _priority;
    public string ServiceFileExtension => _serviceFileExtension;
    public List<IPersistentData> RegisteredPersistentData { get; private set; } = [];
    public string GetServiceName() => "Key File Save Service";

    static SaveStore Store => SaveStore.Local;

    public void Initialize()
    {
        // Data registered before this call is dropped from the list, so objects have to register
        // afterwards.
        RegisteredPersistentData = [];
        RecoverAllInterruptedWrites();
    }

    /// <summary>
    /// Unlike TrySave, this does not open the file first, so damage found on the way does not make
    /// other objects save again.
    /// </summary>
    public void Save<T>(string key, string path, T saveData)
    {
        try { Store.Save(key, path + _serviceFileExtension, saveData); }
        catch (Exception error) { Log.Exception(error); }
    }

    /// <summary>
    /// Passes the value to the store, which writes it at the end of the frame and retries as long as the disk refuses. If a value cannot be
    /// serialized, the stored one is kept.
    /// </summary>
    public void TrySave<T>(string key, string path, T saveData)
    {
        HDebug.Log($"KeyFileSaveService: Attempting to save data. Key: {key} Path: {path} original path: {path}");
        try
        {
            // The file is opened before the new value is stored, because opening reports whether
            // it was damaged. Null means that no damage was reported or that the file cannot be
            // opened now; the value is passed to the store in both cases.
            var damage = OpenIfPossible(path + _serviceFileExtension);
            Store.Save(key, path + _serviceFileExtension, saveData);
            HDebug.Log($"KeyFileSaveService: Data saved successfully. Key: {key}");
            if (damage is not null) AskOthersToSave(key, path);
        }
        catch (Exception error)
        {
            Log.Exception(error);
            Log.Error($"KeyFileSaveService: Failed to save data, the stored value stays. Key: {key} Path: {path}");
        }
    }

    /// <summary>
    /// Only I/O and access errors count as temporary. Any other exception reaches the catch block
    /// in TrySave, and the value is then not stored.
    /// </summary>
    static SaveDamage? OpenIfPossible(string file)
    {
        try
        {
            return Store.Open(file);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"KeyFileSaveService: {file} cannot be opened now, its new values wait in memory: {error.Message}");
            return null;
        }
    }

    // The objects in memory are newer than any copy of what the damaged file contained.
    void AskOthersToSave(string key, string path)
    {
        // Loops over a copy, because a callback may register or unregister data, and changing the
        // list during the loop would throw. The key that was just saved is skipped, as its new
        // value is already in the store. SavePath is compared with the category, without the
        // extension.
        foreach (var data in RegisteredPersistentData.ToArray())
            if (data.SavePath == path && data.SaveKey != key) data.OnCorruptedSaveFileDetected(key, path, this);
    }

    public bool TryGetSave<T>(string key, string path, [MaybeNullWhen(false)] out T saveData)
    {
        var file = path + _serviceFileExtension;
        try
        {
            // A plain false, for a key that has no value, is returned as it is. Only an exception
            // leads to the backup, so a missing key does not bring back an old value.
            return Store.TryRead(key, file, out saveData);
        }
        catch (Exception error)
        {
            Log.Exception(error);
            Log.Warning($"KeyFileSaveService: Primary load failed for key '{key}' at '{file}'. Attempting to restore from .bac backup...");
            return TryGetBackup(key, file, out saveData);
        }
    }

    // Only read this value from the backup, because the others in the file are newer.
    static bool TryGetBackup<T>(string key, string file, [MaybeNullWhen(false)] out T saveData)
    {
        // Set before the try block, because the out parameter needs a value on the paths that
        // return false early or after an exception.
        saveData = default;
        try
        {
            var backup = SaveStore.BackupOf(file);
            if (!Store.Exists(backup))
            {
                Log.Warning($"KeyFileSaveService: No .bac backup found for '{file}'.");
                return false;
            }
            if (!Store.TryRead(key, backup, out saveData)) return false;
            // The next backup is a copy of the file, so the value must be there too.
            if (Store.TryGet(key, backup, out var entry)) Store.Put(file, entry);
            Log.Info($"KeyFileSaveService: Successfully loaded key '{key}' from restored backup.");
            return true;
        }
        catch (Exception error)
        {
            Log.Error($"KeyFileSaveService: Backup restore also failed for '{file}': {error.Message}");
            Log.Exception(error);
            return false;
        }
    }

    /// <summary>
    /// Deleting a key that does not exist is no error; it only changes the log message.
    /// </summary>
    public void DeleteKey(string key, string path)
    {
        try
        {
            Log.Info(Store.Remove(key, path + _serviceFileExtension)
                ? $"KeyFileSaveService: Deleted key: {key}"
                : $"KeyFileSaveService: Attempted to delete key that does not exist: {key}");
        }
        catch (Exception error)
        {
            Log.Exception(error);
        }
    }

    static void RecoverAllInterruptedWrites()
    {
        try
        {
            if (!Directory.Exists(Store.Folder)) return;
            Store.Flush(); // a write in progress has such files too
            // The order matters. This pass settles each .tmp together with its .tmp.bak, so the
            // next pass normally meets only a .tmp.bak that has no .tmp beside it.
            foreach (var fresh in Directory.GetFiles(Store.Folder, "*.save.tmp")) RecoverInterruptedWrite(fresh);
            foreach (var old in Directory.GetFiles(Store.Folder, "*.save.tmp.bak")) RecoverOrphan(old);
        }
        catch (Exception error)
        {
            Log.Error($"[KeyFileSaveService] Error during interrupted write recovery: {error.Message}");
            Log.Exception(error);
        }
    }

    static void RecoverInterruptedWrite(string fresh)
    {
        // For example, "a.save.tmp" gives "a.save", and the old content is looked for in
        // "a.save.tmp.bak".
        var file = fresh[..^".tmp".Length];
        try
        {
            // Repair calls back before it acts, so the log names the step even if the step then
            // fails. An error is caught for this file alone, and the loop goes on with the next
            // one.
            InterruptedWrite.Repair(file, fresh, fresh + ".bak", step => Log.Warning(step switch
            {
                Leftover.OldRestored => $"[KeyFileSaveService] Recovering interrupted write: restoring .tmp.bak → '{file}'",
                Leftover.StaleRemoved => $"[KeyFileSaveService] Cleaning up stale temp file: '{fresh}'",
                _ => $"[KeyFileSaveService] Recovering interrupted write: promoting .tmp → '{file}'",
            }));
        }
        catch (Exception error)
        {
            Log.Error($"[KeyFileSaveService] Error recovering temp file '{fresh}': {error.Message}");
        }
    }

    static void RecoverOrphan(string old)
    {
        // For example, "a.save.tmp.bak" gives "a.save".
        var file = old[..^".tmp.bak".Length];
        try
        {
            // If the main file exists, the old content is not needed and is deleted. If it is
            // missing, the old content takes its place, unless a .tmp is still there because its
            // repair failed; then both are left for a later start.
            if (File.Exists(file))
            {
                Log.Warning($"[KeyFileSaveService] Cleaning up orphaned .tmp.bak: '{old}'");
                File.Delete(old);
            }
            else if (!File.Exists(file + ".tmp"))
            {
                Log.Warning($"[KeyFileSaveService] Recovering orphaned .tmp.bak → '{file}'");
                File.Move(old, file);
            }
        }
        catch (Exception error)
        {
            Log.Error($"[KeyFileSaveService] Error recovering .tmp.bak file '{old}': {error.Message}");
        }
    }
}

/// <summary>Stores small values in save files of their own.</summary>
public static class KKeyFileSaveExtensions
{
    /// <summary>Returns the stored value. If there is none, creates and stores a new one.</summary>
    public static T Load<T>(this T loaded, string key, string path, Func<T> defaultGenerator)
    {
        // If reading throws, the exception goes to the caller before the generator runs, so a
        // stored value that cannot be read is not overwritten with a default. The path is used as
        // given; no extension is added.
        if (SaveStore.Local.TryRead<T>(key, path, out var stored)) return stored;
        var made = defaultGenerator();
        SaveStore.Local.Save(key, path, made);
        return made;
    }

    public static void Save<T>(this T saved, string key, string path) => SaveStore.Local.Save(key, path, saved);
}
