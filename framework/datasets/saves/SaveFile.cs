namespace Norvane;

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
        Read();
        FinishWriting();
        entries = restored;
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
        return new(Name, spared, stored.Count - spared);
    }

    // A spare that cannot be opened is no reason to do without the file itself.
    static byte[]? ReadSpare(string path)
    {
        try { return SafeFile.Read(path); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { return null; }
    }

    /// <summary>Once a frame: whether there is something to write now.</summary>
    public bool IsDue()
    {
        FinishWriting();
        if (framesToWait == 0) return IsChanged;
        framesToWait--;
        return false;
    }

    /// <summary>What the file has to hold from now on; nothing if that cannot be told now.</summary>
    public byte[]? TakeChanges()
    {
        if (!IsChanged || writing is not null) return null;
        versionOnItsWay = version;
        try
        {
            Read();
            versionOnItsWay = version;
            return SaveFormat.Compose(entries.Values);
        }
        catch (Exception error)
        {
            writing = Task.FromException(error);
            return null;
        }
    }

    /// <summary>Writes in the background, once what has to come before is done.</summary>
    public Task BeginWriting(byte[] content, Task before)
    {
        var setAside = isDamaged;
        return writing = Task.Run(async () =>
        {
            await before;
            Write(content, setAside);
        });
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

/// <summary>A file that was found damaged, and what became of its entries.</summary>
public sealed record SaveDamage(string File, int Spared, int Restored);
