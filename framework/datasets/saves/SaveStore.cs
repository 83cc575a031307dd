namespace Norvane;

/// <summary>
/// The save files of one folder. Each is read once and then kept in memory; what changes is written once a frame in the
/// background, and at once when somebody asks for it. What has changed together is written together, or not at all. Files
/// are named relative to the folder.
/// </summary>
public sealed class SaveStore(string folder)
{
    static SaveStore? local;

    readonly Dictionary<string, SaveFile> files = new(OperatingSystem.IsLinux() ? StringComparer.Ordinal : StringComparer.OrdinalIgnoreCase);
    readonly List<SaveFile> opened = [];
    readonly List<SaveFile> due = [];
    readonly SaveJournal journal = new(folder);
    Task writing = Task.CompletedTask;
    bool isBegun;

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
        if (!writing.IsCompleted) return;
        due.Clear();
        foreach (var file in opened)
            if (file.IsDue()) due.Add(file);
        if (due.Count > 0) BeginWriting(due);
    }

    /// <summary>Writes all that has changed and returns when it is on the disk. False when some of it is not.</summary>
    public bool Flush()
    {
        const int attempts = 3;
        for (var attempt = 1; ; attempt++)
        {
            FinishWriting();
            BeginWriting(opened);
            FinishWriting(isLastAttempt: attempt == attempts);
            if (!opened.Exists(file => file.IsChanged)) return true;
            if (attempt == attempts) return false;
            Thread.Sleep(10);
        }
    }

    /// <summary>The same, as far as this file is concerned.</summary>
    public bool Flush(string file)
    {
        var asked = At(file);
        return Flush() || !asked.IsChanged;
    }

    void FinishWriting(bool isLastAttempt = true)
    {
        try { writing.Wait(); }
        catch (AggregateException) { } // each file tells of its own
        foreach (var file in opened) file.FinishWriting(isLastAttempt);
    }

    void BeginWriting(IEnumerable<SaveFile> files)
    {
        var changes = new List<(SaveFile File, byte[] Content)>();
        foreach (var file in files)
            if (file.TakeChanges() is { } content) changes.Add((file, content));
        writing = changes.Count switch
        {
            0 => Task.CompletedTask,
            1 => changes[0].File.BeginWriting(changes[0].Content, Task.CompletedTask),
            _ => WriteTogether(changes),
        };
    }

    async Task WriteTogether(List<(SaveFile File, byte[] Content)> changes)
    {
        var noted = Task.Run(() => journal.Write(changes.Select(change => (change.File.Path, change.Content))));
        try { await Task.WhenAll(changes.ConvertAll(change => change.File.BeginWriting(change.Content, noted))).ConfigureAwait(false); }
        finally { journal.Close(); }
    }

    /// <summary>
    /// Somebody else has replaced the file, having flushed it before: its new content counts from now on.
    /// </summary>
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
        if (!isBegun)
        {
            isBegun = true;
            journal.CarryOut();
        }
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
