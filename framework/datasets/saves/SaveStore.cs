namespace Norvane;

/// <summary>
/// The save files of one folder. Each is read once and then kept in memory; what changes is written once a frame in the
/// background, and at once when somebody asks for it. What has changed together is written together, or not at all. Files
/// are named relative to the folder.
/// </summary>
public sealed class SaveStore(string folder)
{
    const int FramesBetweenAttempts = 60;

    static SaveStore? _local;

    readonly Dictionary<string, SaveFile> _files = new(OperatingSystem.IsLinux() ? StringComparer.Ordinal : StringComparer.OrdinalIgnoreCase);
    readonly List<SaveFile> _opened = [];
    readonly List<SaveFile.Change> _onTheirWay = [];
    readonly List<string> _losses = [];
    readonly SaveJournal _journal = new(folder);
    Task? _writing;
    bool _isBegun;
    int _framesToWait;

    static SaveStore()
    {
        Loop.Add(Phase.End, () => _local?.Tick());
        App.Persisting += () => _local?.Flush();
        Statics.OnReset(() =>
        {
            _local?.FinishWriting();
            _local = null;
        });
    }

    /// <summary>The store of the player's own folder.</summary>
    public static SaveStore Local => _local is not null && _local.Folder == Folders.Persistent ? _local : _local = new(Folders.Persistent);

    public string Folder => folder;

    /// <summary>True from a write that failed until one succeeds. The changes wait in memory, and writing is tried again every second.</summary>
    public bool IsFailing { get; private set; }

    /// <summary>Describes all that was saved once and could not be restored in this session.</summary>
    public IReadOnlyList<string> Losses => _losses;

    /// <summary>Keeps the value under the key. It is in memory at once and on the disk after this frame.</summary>
    public void Save<T>(string key, string file, T value)
    {
        var type = value?.GetType().ToString() ?? "";
        Put(file, value is ISaveSnapshot large ? new(key, type, large.TakeSnapshot()) : SaveFormat.EntryOf(key, type, value));
    }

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

        var isWhole = false;
        try
        {
            SaveTypes.Declare(typeof(T));
            var type = BinarySerializer.FindType(entry.Type, entry.Type);
            if (!typeof(T).IsAssignableFrom(type)) throw new InvalidDataException($"It holds a {type.Name}, not a {typeof(T).Name}.");
            var read = SaveJson.Read(entry.Json, type, out var misfits) ?? throw new InvalidDataException($"It holds null, not a {type.Name}.");
            (value, isWhole) = ((T)read, misfits == 0);
            return true;
        }
        finally
        {
            if (!isWhole) At(file).MarkUnreadable(key);
        }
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
        if (_writing is { IsCompleted: false }) return;
        FinishWriting();
        if (_framesToWait > 0) _framesToWait--;
        else BeginWriting();
    }

    /// <summary>Writes all that has changed and returns when it is on the disk. False when some of it is not.</summary>
    public bool Flush()
    {
        const int attempts = 3;
        FinishWriting(isLastAttempt: false);
        for (var attempt = 1; ; attempt++)
        {
            BeginWriting();
            FinishWriting(isLastAttempt: attempt == attempts);
            if (!HasChanges) return true;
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

    bool HasChanges => _opened.Exists(static file => file.IsChanged);

    // Always all changed files: one that is behind is still changed, so the others are never written without it.
    void BeginWriting()
    {
        if (!HasChanges) return;
        try
        {
            foreach (var file in _opened)
                if (file.IsChanged) _onTheirWay.Add(file.TakeChange());
            _writing = Task.Run(Write);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            _writing = Task.FromException(error);
        }
    }

    void Write()
    {
        foreach (var change in _onTheirWay) change.SetAsideIfNeeded();
        if (_onTheirWay is [var only] && !_journal.IsOpen)
        {
            only.Write();
            return;
        }
        _journal.Write(_onTheirWay.Select(change => (change.Path, change.Content)));
        Task.WaitAll(_onTheirWay.ConvertAll(change => Task.Run(change.Write)));
        _journal.Close();
    }

    void FinishWriting(bool isLastAttempt = true)
    {
        if (_writing is null) return;
        try
        {
            _writing.Wait();
            if (IsFailing) Log.Info("Saving works again.");
            (IsFailing, _framesToWait) = (false, 0);
        }
        catch (AggregateException error)
        {
            if (isLastAttempt && !IsFailing)
                Log.Error($"The game cannot be saved; what was saved before stays, and it is tried again: {error.Flatten().InnerException!.Message}");
            IsFailing |= isLastAttempt;
            _framesToWait = FramesBetweenAttempts;
        }
        foreach (var change in _onTheirWay) change.Finish();
        _onTheirWay.Clear();
        _writing = null;
    }

    /// <summary>
    /// Somebody else has replaced the file, having flushed it before: its new content counts from now on.
    /// </summary>
    public void Reload(string file)
    {
        FinishWriting();
        if (_files.Remove(SafeFile.PathIn(folder, file), out var known)) _opened.Remove(known);
        var replaced = At(file);
        replaced.Read();
        // An open journal may still hold the old content; writing the file again replaces it.
        if (_journal.IsOpen) replaced.TakeOver(replaced.Snapshot());
    }

    /// <summary>The names of all files with that ending, whether they are on the disk yet or not.</summary>
    public IEnumerable<string> FilesEndingIn(string ending)
    {
        Begin();
        string[] stored = Directory.Exists(folder) ? Directory.GetFiles(folder, "*" + ending, SearchOption.AllDirectories) : [];
        return stored.Concat(_opened.Where(file => file.IsChanged && file.Path.EndsWith(ending, StringComparison.Ordinal)).Select(file => file.Path))
            .Select(path => Path.GetRelativePath(folder, path)).Distinct().Order().ToArray();
    }

    public static string BackupOf(string file) => file + ".bac";

    /// <summary>Keeps the file as it is now as its backup. Like any change, the backups of one frame reach the disk together.</summary>
    public void BackUp(string file)
    {
        if (!Exists(file)) throw new FileNotFoundException($"There is no {file} to back up.");
        At(BackupOf(file)).TakeOver(At(file).Snapshot());
    }

    /// <summary>Puts the backup in the file's place and sets the file aside. False when there is no backup.</summary>
    public bool Restore(string file)
    {
        var target = At(file);
        if (At(BackupOf(file)).IsChanged) Flush();
        if (SafeFile.Read(BackupOf(target.Path)) is not { } backup) return false;

        var restored = new OrderedDictionary<string, SavedEntry>();
        if (!SaveFormat.Read(backup, restored)) throw new InvalidDataException($"The backup of {file} is damaged itself.");
        FinishWriting();
        target.TakeOver(restored.Values, setAside: true);
        ReportLoss($"{file} went back to its backup.");
        Flush();
        return true;
    }

    SaveFile At(string file)
    {
        Begin();
        return AtPath(SafeFile.PathIn(folder, file));
    }

    // The journal is newer than its files, so they start from its contents and are written with the next save.
    void Begin()
    {
        if (_isBegun) return;
        _isBegun = true;
        try
        {
            foreach (var (path, content) in _journal.Read())
            {
                var entries = new OrderedDictionary<string, SavedEntry>();
                SaveFormat.Read(content, entries);
                AtPath(path).TakeOver(entries.Values);
                Log.Info($"The last save of {Path.GetFileName(path)} was cut short and is completed now.");
            }
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or ArgumentException)
        {
            Log.Error($"The last save was cut short and cannot be completed: {error.Message}");
            ReportLoss("The last save cannot be completed.");
        }
    }

    SaveFile AtPath(string path)
    {
        if (_files.TryGetValue(path, out var known)) return known;

        var found = new SaveFile(path, ReportLoss);
        _files.Add(path, found);
        _opened.Add(found);
        return found;
    }

    void ReportLoss(string loss)
    {
        if (!_losses.Contains(loss)) _losses.Add(loss);
    }
}
