namespace Norvane;

/// <summary>
/// A save back-end with its own files, which can be used in addition to the default one. It also cleans up the leftovers of an older
/// version, which moved the previous file aside while writing.
/// </summary>
[Toolkit]
public class VaultlineSaveService : ISaveService
{
    static readonly string _serviceFileExtension = ".sav";

    [Authored] int _priority = 100;

    public int Priority => _priority;
    public string ServiceFileExtension => _serviceFileExtension;
    public List<IPersistentData> RegisteredPersistentData { get; set; } = [];
    public string GetServiceName() => "Vaultline Service";

    static SaveStore Store => SaveStore.Local;

    public void Initialize()
    {
        RegisteredPersistentData = [];
        RecoverInterruptedWrites();
    }

    public void Save<T>(string key, string path, T saveData) => TrySave(key, path, saveData);

    public void TrySave<T>(string key, string path, T saveData)
    {
        var file = path + _serviceFileExtension;
        try
        {
            Open(file);
            Store.Save(key, file, saveData);
        }
        catch (Exception error)
        {
            Log.Error($"[Vaultline] Failed to save key '{key}' to '{file}': {error.Message}\n{error.StackTrace}");
        }
    }

    /// <summary>A value of the wrong type counts as missing. The others in its file are not affected.</summary>
    public bool TryGetSave<T>(string key, string path, [MaybeNullWhen(false)] out T saveData)
    {
        var file = path + _serviceFileExtension;
        try
        {
            Open(file);
            return Store.TryRead(key, file, out saveData);
        }
        catch (Exception error)
        {
            Log.Error($"[Vaultline] Failed to load key '{key}' from '{file}': {error.Message}");
            saveData = default;
            return false;
        }
    }

    public void DeleteKey(string key, string path)
    {
        try { Store.Remove(key, path + _serviceFileExtension); }
        catch (Exception error) { Log.Exception(error); }
    }

    /// <summary>Reads the file once. Entries that are damaged are taken from its backup, if there is one.</summary>
    static void Open(string file)
    {
        if (Store.Open(file) is null) return;
        var backup = SafeFile.PathIn(Store.Folder, file) + ".bak";
        if (SafeFile.Read(backup) is not { } content) return;

        Log.Warning($"[Vaultline] Attempting recovery from backup for '{file}'");
        var entries = new OrderedDictionary<string, SavedEntry>();
        SaveFormat.Read(content, entries);
        foreach (var (key, entry) in entries)
        {
            if (Store.Contains(key, file)) continue;
            Store.Put(file, entry);
            Log.Info($"[Vaultline] Successfully recovered key '{key}' from backup.");
        }
        if (Store.Flush(file)) SafeFile.TryDelete(backup);
    }

    static void RecoverInterruptedWrites()
    {
        try
        {
            if (!Directory.Exists(Store.Folder)) return;
            foreach (var fresh in Directory.GetFiles(Store.Folder, "*.sav.tmp")) Recover(fresh);
        }
        catch (Exception error)
        {
            Log.Error($"[Vaultline] Error during interrupted write recovery: {error.Message}");
            Log.Exception(error);
        }
    }

    static void Recover(string fresh)
    {
        var file = fresh[..^".tmp".Length];
        var backup = file + ".bak";
        if (!File.Exists(file) && File.Exists(backup))
        {
            Log.Warning($"[Vaultline] Recovering: restoring '{backup}' → '{file}'");
            File.Move(backup, file);
            File.Delete(fresh);
        }
        // An incomplete file is useless.
        else if (File.Exists(file) || !SaveFormat.Read(SafeFile.Read(fresh) ?? [], []))
        {
            Log.Warning($"[Vaultline] Cleaning up stale temp file: '{fresh}'");
            File.Delete(fresh);
            File.Delete(backup);
        }
        else
        {
            Log.Warning($"[Vaultline] Recovering: promoting '{fresh}' → '{file}'");
            File.Move(fresh, file);
        }
    }
}
