namespace Norvane;

/// <summary>
/// The save files of one folder. Each is read once and then kept in memory; what changes is written once a frame in the
/// background, and at once when somebody asks for it. Files are named relative to the folder.
/// </summary>
public sealed class SaveStore(string folder)
{
    static SaveStore? local;

    readonly Dictionary<string, SaveFile> files = new(OperatingSystem.IsLinux() ? StringComparer.Ordinal : StringComparer.OrdinalIgnoreCase);
    readonly List<SaveFile> opened = [];

    static SaveStore()
    {
        Loop.Add(Phase.End, () => local?.Tick());
        App.Persisting += () => local?.Flush();
        Statics.OnReset(() =>
        {
            local?.FinishWriting();
            local = null;
        });
    }

    /// <summary>The store of the player's own folder.</summary>
    public static SaveStore Local => local is not null && local.Folder == Folders.Persistent ? local : local = new(Folders.Persistent);

    public string Folder => folder;

    /// <summary>Keeps the value under the key. It is in memory at once and on the disk after this frame.</summary>
    public void Save<T>(string key, string file, T value) =>
        Put(file, SaveFormat.Entry(key, value?.GetType().ToString() ?? "", SaveJson.Write(value)));

    /// <summary>The value under the key, or the given one when there is none that fits.</summary>
    public T Load<T>(string key, string file, T fallback)
    {
        try
        {
            return TryRead<T>(key, file, out var value) ? value : fallback;
        }
        catch (Exception error)
        {
            Log.Error($"{key} in {file} cannot be read: {error.Message}");
            return fallback;
        }
    }

    /// <summary>The value under the key, if there is one. A value that cannot be read is an exception.</summary>
    public bool TryRead<T>(string key, string file, [MaybeNullWhen(false)] out T value)
    {
        value = default;
        if (!TryGet(key, file, out var entry)) return false;
        if (entry.Type == "")
        {
            value = default!;
            return true;
        }

        SaveTypes.Declare(typeof(T));
        var type = BinarySerializer.FindType(entry.Type, entry.Type);
        if (!typeof(T).IsAssignableFrom(type)) throw new InvalidDataException($"It holds a {type.Name}, not a {typeof(T).Name}.");
        value = (T)SaveJson.Read(entry.Json, type)!;
        return true;
    }

    /// <summary>Reads the file unless it is in memory already. Tells what was wrong with it, if anything was.</summary>
    /// <exception cref="IOException">It is there, but cannot be read now.</exception>
    public SaveDamage? Open(string file) => At(file).Read();

    public bool Exists(string file) => At(file).Exists;

    public bool Contains(string key, string file) => TryGet(key, file, out _);

    public IReadOnlyList<string> KeysOf(string file) => At(file).Keys;

    public bool TryGet(string key, string file, [NotNullWhen(true)] out SavedEntry? entry) => At(file).TryGet(key, out entry);

    public void Put(string file, SavedEntry entry) => At(file).Put(entry);

    public bool Remove(string key, string file) => At(file).Remove(key);

    /// <summary>Once a frame: sends what has changed on its way to the disk, without waiting for it.</summary>
    public void Tick()
    {
        for (var i = 0; i < opened.Count; i++) opened[i].Tick();
    }

    /// <summary>Writes all that has changed and returns when it is on the disk. False when some of it is not.</summary>
    public bool Flush() => Flush([.. opened]);

    public bool Flush(string file) => Flush([At(file)]);

    void FinishWriting()
    {
        foreach (var file in opened) file.FinishWriting();
    }

    static bool Flush(SaveFile[] files)
    {
        const int attempts = 3;
        for (var attempt = 1; ; attempt++)
        {
            foreach (var file in files) file.FinishWriting();
            foreach (var file in files) file.BeginWriting();
            foreach (var file in files) file.FinishWriting(isLastAttempt: attempt == attempts);
            if (Array.TrueForAll(files, file => !file.IsChanged)) return true;
            if (attempt == attempts) return false;
            Thread.Sleep(10);
        }
    }

    /// <summary>Somebody else has replaced the file: its new content counts from now on.</summary>
    public void Reload(string file)
    {
        At(file).FinishWriting();
        Forget(file);
        Open(file);
    }

    public static string BackupOf(string file) => file + ".bac";

    /// <summary>Keeps the file as it is now as its backup.</summary>
    public void BackUp(string file)
    {
        var source = At(file);
        if (!Flush(file)) throw new IOException($"{file} could not be written, so it is not backed up.");
        SafeFile.Replace(BackupOf(source.Path), SafeFile.Read(source.Path) ?? throw new FileNotFoundException($"There is no {file} to back up."));
        Forget(BackupOf(file));
    }

    /// <summary>Puts the backup in the file's place. False when there is none.</summary>
    public bool Restore(string file)
    {
        var target = At(file);
        if (SafeFile.Read(BackupOf(target.Path)) is not { } backup) return false;
        target.TakeOver(backup);
        Flush(file);
        return true;
    }

    SaveFile At(string file)
    {
        var path = SafeFile.PathIn(folder, file);
        if (files.TryGetValue(path, out var known)) return known;

        var found = new SaveFile(path);
        files.Add(path, found);
        opened.Add(found);
        return found;
    }

    void Forget(string file)
    {
        if (files.Remove(SafeFile.PathIn(folder, file), out var known)) opened.Remove(known);
    }
}

/// <summary>A file that was found damaged, and what became of its entries.</summary>
public sealed record SaveDamage(string File, int Spared, int Restored, bool HadBackup);

/// <summary>
/// One save file in memory, and the road between it and the disk. A second copy is kept beside it: the two are never
/// written at the same time, so one of them is always whole.
/// </summary>
sealed class SaveFile(string path)
{
    const int FramesBetweenAttempts = 60;

    OrderedDictionary<string, SavedEntry> entries = [];
    readonly HashSet<string> missed = [];
    bool isRead, isDamaged, hasFailed;
    int version, writtenVersion, versionOnItsWay, framesToWait;
    Task? writing;

    public string Path => path;
    public bool IsChanged => version != writtenVersion;
    public bool Exists => entries.Count > 0 || File.Exists(path) || File.Exists(Copy);
    string Copy => path + ".copy";
    bool IsBackup => path.EndsWith(".bac");


    public IReadOnlyList<string> Keys
    {
        get
        {
            Read();
            return [.. entries.Keys];
        }
    }

    public bool TryGet(string key, [NotNullWhen(true)] out SavedEntry? entry)
    {
        try
        {
            Read();
        }
        catch
        {
            missed.Add(key);
            throw;
        }
        return entries.TryGetValue(key, out entry);
    }

    public void Put(SavedEntry entry)
    {
        if (entries.TryGetValue(entry.Key, out var old) && old.Line.Span.SequenceEqual(entry.Line.Span)) return;
        entries[entry.Key] = entry;
        version++;
    }

    public bool Remove(string key)
    {
        Read();
        if (!entries.Remove(key)) return false;
        version++;
        return true;
    }

    public void TakeOver(byte[] content)
    {
        var restored = new OrderedDictionary<string, SavedEntry>();
        if (!SaveFormat.Read(content, restored)) throw new InvalidDataException($"The backup of {Name} is damaged itself.");
        FinishWriting();
        (entries, isRead) = (restored, true);
        version++;
    }

    string Name => System.IO.Path.GetFileName(path);

    /// <summary>Brings the file into memory, once. Damage is mended here, so nobody above ever meets it.</summary>
    public SaveDamage? Read()
    {
        if (isRead) return null;

        if (!IsBackup) InterruptedWrite.Repair(path, path + ".tmp", path + ".tmp.bak", step => Log.Warning($"A write of {Name} had been cut short: {step}."));
        var stored = new OrderedDictionary<string, SavedEntry>();
        var damage = ReadInto(stored);

        // What was saved before the file could be read stands, unless it began from defaults because of that.
        foreach (var (key, fresh) in entries)
            if (missed.Contains(key) && stored.ContainsKey(key)) Log.Error($"{key} in {Name} could not be read in time; the stored value stays and the newer one is dropped.");
            else stored[key] = fresh;

        (entries, isRead) = (stored, true);
        return damage;
    }

    SaveDamage? ReadInto(OrderedDictionary<string, SavedEntry> stored)
    {
        byte[]? file;
        var copy = IsBackup ? null : ReadSpare(Copy);
        try
        {
            file = SafeFile.Read(path);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            if (copy is null || !SaveFormat.Read(copy, stored)) throw;
            Log.Warning($"{Name} cannot be read, its copy serves instead: {error.Message}");
            return null;
        }

        var isWhole = file is not null && SaveFormat.Read(file, stored);
        if (isWhole || IsBackup)
        {
            if (!IsBackup && !file.AsSpan().SequenceEqual(copy)) version++;
            return null;
        }
        if (file is null && copy is null) return null;

        isDamaged = file is not null;
        version++;
        var spared = stored.Count;
        var backup = copy is not null && SaveFormat.Read(copy, stored) ? null : ReadSpare(SaveStore.BackupOf(path));
        if (backup is not null) SaveFormat.Read(backup, stored);
        Log.Warning($"{Name} was {(isDamaged ? "damaged and is set aside" : "missing")}: {spared} entries spared, {stored.Count - spared} restored.");
        return new(Name, spared, stored.Count - spared, backup is not null);
    }

    // A spare that cannot be opened is no reason to do without the file itself.
    static byte[]? ReadSpare(string path)
    {
        try { return SafeFile.Read(path); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { return null; }
    }

    public void Tick()
    {
        if (writing is { IsCompleted: false }) return;
        FinishWriting();
        if (framesToWait > 0) framesToWait--;
        else BeginWriting();
    }

    public void BeginWriting()
    {
        if (!IsChanged || writing is not null) return;
        versionOnItsWay = version;
        try
        {
            Read();
            versionOnItsWay = version;
            var content = SaveFormat.Compose(entries.Values);
            var setAside = isDamaged;
            writing = Task.Run(() => Write(content, setAside));
        }
        catch (Exception error)
        {
            writing = Task.FromException(error);
        }
    }

    void Write(byte[] content, bool setAside)
    {
        if (setAside && File.Exists(path)) SafeFile.SetAside(path);
        isDamaged = false;
        SafeFile.Replace(path, content);
        if (!IsBackup) SafeFile.Replace(Copy, content, durably: false);
    }

    /// <summary>Waits for a write on its way and takes note of how it ended.</summary>
    public void FinishWriting(bool isLastAttempt = true)
    {
        if (writing is null) return;
        try
        {
            writing.GetAwaiter().GetResult();
            writtenVersion = versionOnItsWay;
            if (hasFailed) Log.Info($"{Name} is written after all.");
            hasFailed = false;
        }
        catch (Exception error)
        {
            framesToWait = FramesBetweenAttempts;
            if (!hasFailed && isLastAttempt) Log.Error($"{Name} cannot be written; what was saved before stays, and it is tried again: {error.Message}");
            hasFailed |= isLastAttempt;
        }
        writing = null;
    }
}
