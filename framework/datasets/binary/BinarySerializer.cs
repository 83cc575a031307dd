/*
 * Keeps a map from keys to serialized payloads in each file and replaces the file as a whole.
 * Public methods that change data go through LoadAllData, which throws if the file cannot be
 * opened, while reading ones use LoadWhatIsThere, which then gives an empty map. Loading first
 * repairs an interrupted write, then parses the entries, and falls back to the backup if the file
 * is damaged. Writing goes to .tmp, moves the old file to .bak, and then moves the new one into
 * place.
 */
using System.Text;

namespace Norvane;

/// <summary>
/// Stores named values in binary files in the persistent folder. Every call reads the whole file, and every change rewrites it. The old
/// content is kept beside the file until the new one is complete.
/// </summary>
public static partial class BinarySerializer
{
    const string MAGIC = "DSER", Extension = ".bin";
    const int VERSION = 2;

    public static string SavePath => Folders.Persistent;

    /// <summary>Returns the path of the file with this name. Refuses a name that leads out of the folder.</summary>
    public static string GetFilePath(string fileName) =>
        SafeFile.PathIn(SavePath, fileName.EndsWith(Extension, StringComparison.Ordinal) ? fileName : fileName + Extension);

    public static bool Save<T>(string fileName, string key, T value)
    {
        try
        {
            // Loads the other entries first, since the whole file is rewritten. If loading or
            // serializing throws, nothing has been written for this save and the result is false.
            var map = LoadAllData(fileName);
            map[key] = SerializeToBytes(value);
            SaveAllData(fileName, map);
            return true;
        }
        catch (Exception error)
        {
            Log.Error($"[BinarySerializer] Save failed for key '{key}': {error.Message}");
            Log.Exception(error);
            return false;
        }
    }

    /// <summary>Saves all values, or none if one of them cannot be saved.</summary>
    public static bool SaveMultiple(string fileName, IReadOnlyDictionary<string, object?> values)
    {
        try
        {
            var map = LoadAllData(fileName);
            // Values are serialized into the map in memory, so an exception here leaves the file
            // without any of them.
            foreach (var (key, value) in values) map[key] = SerializeToBytes(value);
            SaveAllData(fileName, map);
            return true;
        }
        catch (Exception error)
        {
            Log.Error($"[BinarySerializer] SaveMultiple failed: {error.Message}");
            return false;
        }
    }

    public static bool TryLoad<T>(string fileName, string key, [MaybeNullWhen(false)] out T value)
    {
        value = default;
        return LoadWhatIsThere(fileName).TryGetValue(key, out var payload) && TryDecode(key, payload, out value);
    }

    public static T Load<T>(string fileName, string key, T defaultValue) => TryLoad<T>(fileName, key, out var value) ? value : defaultValue;

    public static Dictionary<string, object?> LoadAll(string fileName)
    {
        var values = new Dictionary<string, object?>();
        // An entry that cannot be decoded is logged and left out, and the others are still
        // returned.
        foreach (var (key, payload) in LoadWhatIsThere(fileName))
            if (TryDecode<object?>(key, payload, out var value)) values[key] = value;
        return values;
    }

    public static string[] GetKeys(string fileName) => [.. LoadWhatIsThere(fileName).Keys];

    public static bool HasKey(string fileName, string key) => LoadWhatIsThere(fileName).ContainsKey(key);

    public static bool DeleteKey(string fileName, string key)
    {
        var map = LoadAllData(fileName);
        // A missing key returns false without rewriting the file. Exceptions from loading or
        // writing reach the caller.
        if (!map.Remove(key)) return false;
        SaveAllData(fileName, map);
        return true;
    }

    /// <summary>Deletes the file and the leftovers of an interrupted write, which would restore it.</summary>
    public static bool DeleteFile(string fileName)
    {
        var path = GetFilePath(fileName);
        var existed = File.Exists(path);
        // The leftovers go first: if deleting stops halfway, the main file is still there, and no
        // .tmp or .bak is left alone to be taken for an interrupted write.
        File.Delete(path + ".tmp");
        File.Delete(path + ".bak");
        File.Delete(path);
        return existed;
    }

    public static bool FileExists(string fileName) => File.Exists(GetFilePath(fileName));

    /// <summary>
    /// Decodes each payload on its own, so one bad value does not affect the other keys of the
    /// file.
    /// </summary>
    static bool TryDecode<T>(string key, byte[] payload, [MaybeNullWhen(false)] out T value)
    {
        try
        {
            value = DeserializeFromBytes<T>(payload);
            return true;
        }
        catch (Exception error)
        {
            Log.Error($"[BinarySerializer] Failed to deserialize key '{key}': {error.Message}");
            value = default;
            return false;
        }
    }

    /// <summary>Only for reading: treats a file that cannot be opened as empty. Code that writes must not use this.</summary>
    static OrderedDictionary<string, byte[]> LoadWhatIsThere(string fileName)
    {
        var path = GetFilePath(fileName);
        try
        {
            return LoadAllData(fileName);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"[BinarySerializer] Failed to load file '{path}': {error.Message}");
            return [];
        }
    }

    static OrderedDictionary<string, byte[]> LoadAllData(string fileName)
    {
        var path = GetFilePath(fileName);
        RecoverInterruptedWrite(path);
        // No main file normally means an empty map. If a .bak is still there, the repair has
        // failed, and an empty result would let the next save write a file without the old entries
        // and then delete that .bak. Throwing stops the save.
        if (SafeFile.Read(path) is not { } file)
            return File.Exists(path + ".bak") ? throw new IOException("Its old content could not be put back yet.") : [];

        var map = new OrderedDictionary<string, byte[]>();
        try
        {
            if (ReadEntries(file, map, path)) return map;
            Log.Error($"[BinarySerializer] Invalid file format: {path}");
        }
        catch (Exception error) when (error is IOException or InvalidDataException or FormatException or ArgumentException)
        {
            Log.Error($"[BinarySerializer] Failed to load file '{path}': {error.Message}");
        }
        return TryLoadFromBackup(path, map);
    }

    /// <summary>Adds the file's readable entries to the map. Returns false if the file does not have this format.</summary>
    static bool ReadEntries(byte[] file, OrderedDictionary<string, byte[]> map, string? path = null)
    {
        if (!file.AsSpan().StartsWith("DSER"u8)) return false;
        using var reader = new BinaryReader(new MemoryStream(file), Encoding.UTF8);
        reader.BaseStream.Position = MAGIC.Length;

        var version = reader.ReadInt32();
        // A newer version is only warned about, and its entries are read with the same layout. The
        // backup is read without a path, so it gives no warning.
        if (version > VERSION && path is not null)
            Log.Warning($"[BinarySerializer] File version {version} is newer than supported {VERSION}");
        for (var count = reader.ReadInt32(); count > 0; count--)
        {
            var key = reader.ReadString();
            var length = reader.ReadInt32();
            if (length < 0) throw new InvalidDataException($"The entry {key} has a negative length.");
            // Limits the read to the bytes that are left, so that a damaged length cannot ask for
            // a huge buffer: a length of 2,000,000,000 with 40 bytes left reads 40.
            map[key] = reader.ReadBytes((int)Math.Min(length, file.Length - reader.BaseStream.Position));
        }
        return true;
    }

    /// <summary>Repairs a damaged file: keeps a copy of it, and combines its readable entries with those of the backup.</summary>
    static OrderedDictionary<string, byte[]> TryLoadFromBackup(string path, OrderedDictionary<string, byte[]> spared)
    {
        var backup = path + ".bak";
        var map = new OrderedDictionary<string, byte[]>();
        try
        {
            if (File.Exists(backup))
            {
                Log.Warning($"[BinarySerializer] Attempting to recover from backup: '{backup}'");
                // The backup has to be read before WriteContainer runs, since that deletes the
                // .bak file.
                if (ReadEntries(SafeFile.Read(backup)!, map))
                    Log.Info($"[BinarySerializer] Successfully recovered data from backup for '{path}'");
                else Log.Error($"[BinarySerializer] Backup file also has invalid format: {path}");
            }
            // Entries spared from the main file win over the backup's. If the main file gave a and
            // b, and the backup has b and c, the result is a and b from the main file and c from
            // the backup.
            foreach (var (key, payload) in spared) map[key] = payload;

            SafeFile.SetAside(path);
            WriteContainer(path, map);
            return map;
        }
        catch (Exception error)
        {
            Log.Error($"[BinarySerializer] Failed to recover from backup '{backup}': {error.Message}");
            // The repaired file could not be written, but the caller still gets the combined
            // entries. TryAdd keeps the same precedence: the main file's entries stay and the
            // backup only fills gaps.
            foreach (var (key, payload) in map) spared.TryAdd(key, payload);
            return spared;
        }
    }

    static void SaveAllData(string fileName, OrderedDictionary<string, byte[]> map) => WriteContainer(GetFilePath(fileName), map);

    /// <summary>
    /// Until the last move, the old content exists as the main file or as .bak, so a stop at any
    /// step leaves something that RecoverInterruptedWrite can work with. Errors are logged and
    /// thrown on, so that callers know the save failed.
    /// </summary>
    static void WriteContainer(string path, OrderedDictionary<string, byte[]> map)
    {
        var (fresh, backup) = (path + ".tmp", path + ".bak");
        try
        {
            SafeFile.WriteNew(fresh, [Compose(map)]);
            if (!File.Exists(fresh)) throw new IOException("Failed to create temporary file");
            if (File.Exists(path))
            {
                // File.Move throws if its target exists, so an older backup must go first. At this
                // point the main file still holds the old content.
                File.Delete(backup);
                File.Move(path, backup);
            }
            File.Move(fresh, path);
            SafeFile.SyncFolder(path);
            // The backup is dropped only after the new file is in place and its folder has been
            // synced.
            SafeFile.TryDelete(backup);
        }
        catch (Exception error)
        {
            Log.Error($"[BinarySerializer] Failed to save file '{path}': {error.Message}");
            RestoreOld(path, backup);
            SafeFile.TryDelete(fresh);
            throw;
        }
    }

    /// <summary>
    /// Layout: the four magic bytes, version, entry count, then for each entry the key with its
    /// length prefix, the payload length and the payload. One entry "hp" with 3 payload bytes takes
    /// 4 + 4 + 4 + 3 + 4 + 3 = 22 bytes. ReadEntries must read the same order.
    /// </summary>
    static byte[] Compose(OrderedDictionary<string, byte[]> map)
    {
        var buffer = new MemoryStream();
        using var writer = new BinaryWriter(buffer, Encoding.UTF8);
        // Written as characters, because writing a string would put a length prefix before it and
        // ReadEntries expects the file to start with the magic itself.
        writer.Write(MAGIC.ToCharArray());
        writer.Write(VERSION);
        writer.Write(map.Count);
        foreach (var (key, payload) in map)
        {
            writer.Write(key);
            writer.Write(payload.Length);
            writer.Write(payload);
        }
        writer.Flush();
        return buffer.ToArray();
    }

    static void RestoreOld(string path, string backup)
    {
        try
        {
            // Acts only if the failure came after the old file was moved away and before the new
            // one took its place. If a main file exists, it is left alone.
            if (!File.Exists(backup) || File.Exists(path)) return;
            File.Move(backup, path);
            Log.Info("[BinarySerializer] Restored backup file after save failure");
        }
        catch (Exception error)
        {
            Log.Error($"[BinarySerializer] Failed to restore backup: {error.Message}");
        }
    }

    /// <summary>
    /// Runs before each load, so that a main file missing after an interrupted write is put back
    /// before it is looked for. A failure here is only logged; LoadAllData then throws if the main
    /// file is missing while a .bak remains.
    /// </summary>
    static void RecoverInterruptedWrite(string path)
    {
        try
        {
            InterruptedWrite.Repair(path, path + ".tmp", path + ".bak", step => Log.Warning(step switch
            {
                Leftover.OldRestored =>
                    $"[BinarySerializer] Recovering interrupted write for '{path}': main file missing, restoring from .bak",
                Leftover.StaleRemoved => $"[BinarySerializer] Cleaning up stale temp files for '{path}'",
                _ => $"[BinarySerializer] Recovering interrupted write for '{path}': main file missing, promoting .tmp to main",
            }));
        }
        catch (Exception error)
        {
            Log.Error($"[BinarySerializer] Error during interrupted write recovery for '{path}': {error.Message}");
            Log.Exception(error);
        }
    }
}
