namespace Norvane;

/// <summary>
/// The save files of one folder. Each file is read once and then kept in memory. Changes are written in the background once per frame, or
/// at once on request. Changes of the same frame are written together or not at all. File names are relative to the folder.
/// </summary>
public sealed class SaveStore(string folder)
{
    /// <summary>The ending of all save files.</summary>
    public const string Extension = ".save";
    const int FramesBetweenAttempts = 60;

    static SaveStore? _local;

    readonly Dictionary<string, SaveFile> _files =
        new(OperatingSystem.IsLinux() ? StringComparer.Ordinal : StringComparer.OrdinalIgnoreCase);
    /// <summary>The same files by the names with which they were requested, because checking a name takes longer than finding it.</summary>
    readonly Dictionary<string, SaveFile> _named = [];
    readonly List<SaveFile> _opened = [];
    readonly List<SaveFile.Change> _onTheirWay = [];
    readonly List<string> _losses = [];
    readonly SaveJournal _journal = new(folder);
    readonly SaveRoster _roster = new(folder);
    readonly string _mainPath = SafeFile.PathIn(folder, SaveRoster.MainFile);
    int _version = 1;
    Task? _writing;
    bool _isBegun, _isAskedForAll;
    /// <summary>
    /// If set, the files already contain the data for the next start, and only entries that pass this filter can still be saved.
    /// </summary>
    Func<SavedEntry, bool>? _staysOpenFor;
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

    /// <summary>The store of the player's own save folder.</summary>
    public static SaveStore Local => _local is not null && _local.Folder == Folders.Persistent ? _local : _local = new(Folders.Persistent);

    public string Folder => folder;

    /// <summary>True after a failed write, until one succeeds. The changes stay in memory, and writing is retried every second.</summary>
    public bool IsFailing { get; private set; }

    /// <summary>Descriptions of saved data that could not be restored in this session.</summary>
    public IReadOnlyList<string> Losses => _losses;

    /// <summary>
    /// True if only some files of another save were found in the folder. They were moved away, because only a complete save can be used.
    /// </summary>
    public bool HasIncompleteCopy => _roster.HasIncompleteCopy;

    /// <summary>
    /// Set if files are lost. Until <see cref="GoBack"/> is called, nothing is written, so that the player can still quit and look for
    /// them.
    /// </summary>
    public SaveReturn? Return { get; private set; }

    /// <summary>The folder with the files that were moved or copied away at the start; null if there were none.</summary>
    public string? FolderOfOthers => _roster.FolderOfOthers;

    /// <summary>
    /// Determines which migrations the save still needs; see <see cref="SaveMigrations"/>. A new game has the current version.
    /// </summary>
    public int Version
    {
        get
        {
            Begin();
            return _version;
        }
    }

    /// <summary>Stores a value. It is available at once, and written to disk after this frame.</summary>
    public void Save<T>(string key, string file, T value)
    {
        var type = value is null ? "" : ValueWriter.Of(value.GetType()).TypeName;
        if (value is ISaveSnapshot large)
        {
            Put(file, new(key, type, large.TakeSnapshot()));
            return;
        }
        // Most values are the same as in the last save.
        var image = SaveImage.Of(value);
        if (At(file).Peek(key)?.Holds(type, image) != true) Put(file, new(key, type, image.Copy()));
    }

    /// <summary>Returns the stored value, or the fallback if there is none or it has the wrong type.</summary>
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

    /// <summary>Returns false if there is no value. Throws if it cannot be read.</summary>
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
            var read = SaveJson.Read(entry.Json, type, out var misfits)
                ?? throw new InvalidDataException($"It holds null, not a {type.Name}.");
            (value, isWhole) = ((T)read, misfits == 0);
            return true;
        }
        finally
        {
            if (!isWhole) At(file).MarkUnreadable(key);
        }
    }

    /// <summary>Reads the file unless it is already in memory. Returns a description of the damage, if any.</summary>
    /// <exception cref="IOException">The file exists, but cannot be read at the moment.</exception>
    public SaveDamage? Open(string file) => At(file).Read();

    public bool Exists(string file) => At(file).Exists;

    public bool Contains(string key, string file) => TryGet(key, file, out _);

    public IReadOnlyList<string> KeysOf(string file) => At(file).Keys;

    public bool TryGet(string key, string file, [NotNullWhen(true)] out SavedEntry? entry) => At(file).TryGet(key, out entry);

    public void Put(string file, SavedEntry entry)
    {
        if (_staysOpenFor?.Invoke(entry) != false) At(file).Put(entry);
    }

    public bool Remove(string key, string file) => _staysOpenFor is null && At(file).Remove(key);

    /// <summary>Call it once per frame. Starts writing the changes without waiting for the result.</summary>
    public void Tick()
    {
        if (_writing is { } writing && !Simulation.HasEnded(writing)) return;
        FinishWriting();
        if (_framesToWait > 0) _framesToWait--;
        else BeginWriting();
    }

    /// <summary>Writes all changes and waits until they are on the disk. Returns false if some could not be written.</summary>
    public bool Flush()
    {
        const int attempts = 3;
        FinishWriting(isLastAttempt: false);
        RenewDeleted();
        for (var attempt = 1; ; attempt++)
        {
            BeginWriting();
            FinishWriting(isLastAttempt: attempt == attempts);
            if (!HasChanges) return true;
            if (attempt == attempts) return false;
            Thread.Sleep(10);
        }
    }

    /// <summary>Returns false only if this file could not be written.</summary>
    public bool Flush(string file)
    {
        var asked = At(file);
        return Flush() || !asked.IsChanged;
    }

    bool HasChanges => _opened.Exists(static file => file.IsChanged);

    /// <summary>Writes all files again with the given version, in one step.</summary>
    public void WriteAs(int version)
    {
        if (Version == version) return;
        _version = version;
        foreach (var file in FilesEndingIn(Extension)) At(file).Read();
        foreach (var file in _opened) file.Renew();
    }

    /// <summary>Files that were deleted during the game are written again if they are in memory.</summary>
    void RenewDeleted()
    {
        foreach (var file in _opened)
        {
            if (!file.IsDeleted) continue;
            Log.Warning($"{file.Path} was deleted, and is written again.");
            file.Renew();
        }
    }

    // Always write all changed files together. If one has failed, it is still marked as changed and is included the next time.
    void BeginWriting()
    {
        if (!HasChanges && !_isAskedForAll || Return is not null) return;
        RenewDeleted();
        try
        {
            // Save everything that has changed, whatever the request was for. Then the files are from the same moment, and a payment is
            // never saved without the purchased item.
            if (this == _local) GlobalEvents.SaveAllGlobalPersistentData();
            _isAskedForAll = false;
            if (!HasChanges) return;
            foreach (var file in _opened)
                if (file.IsChanged) _onTheirWay.Add(file.TakeChange());
            if (_onTheirWay.Exists(change => SaveRoster.Covers(change.Path)) && !_onTheirWay.Exists(IsMain))
                _onTheirWay.Add(At(SaveRoster.MainFile).TakeChange());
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
        Compose();
        if (_onTheirWay is [var only] && !_journal.IsOpen)
        {
            only.Write();
            return;
        }
        _journal.Write(_onTheirWay.Select(change => (change.Path, change.Content)));
        Task.WaitAll(_onTheirWay.ConvertAll(change => Task.Run(change.Write)));
        _journal.Close();
    }

    /// <summary>Serialize the main file last, because it lists the checksums of the others.</summary>
    void Compose()
    {
        var sums = new List<(string, string)>();
        foreach (var change in _onTheirWay)
            if (!IsMain(change) && change.Compose(new(_version)) is var sum && SaveRoster.Covers(change.Path))
                sums.Add((Path.GetRelativePath(folder, change.Path), sum));
        _onTheirWay.Find(IsMain)?.Compose(_roster.HeadAfter(sums, _version));
    }

    bool IsMain(SaveFile.Change change) => change.Path == _mainPath;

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
    /// Replaces the file's content with that of another copy. Returns false if the content is damaged or from a later version.
    /// </summary>
    /// <param name="content">Null clears the file.</param>
    /// <param name="isKept">Selects entries that stay as they are.</param>
    public bool Replace(string file, byte[]? content, Func<SavedEntry, bool>? isKept = null)
    {
        var entries = new OrderedDictionary<string, SavedEntry>();
        if (content is not null)
        {
            if (!SaveFormat.Read(content, entries) || SaveFormat.ReadHead(content) is not { } head || head.Version > Version) return false;
            // The next start runs the migrations that the content still needs.
            _version = Math.Min(_version, head.Version);
        }
        FinishWriting();
        At(file).TakeOver(isKept is null ? entries.Values
            : [.. entries.Values.Where(entry => !isKept(entry)), .. At(file).Snapshot().Where(isKept)]);
        return true;
    }

    /// <summary>
    /// Changes the data for the next start, in one step. The running game must be restarted afterwards: from now on, it can only save the
    /// entries that pass the filter. Returns false if the changes cannot be written; then nothing is changed.
    /// </summary>
    public static bool ChangeForNextStart(Action<SaveStore> change, Func<SavedEntry, bool> staysOpenFor)
    {
        if (!Local.Flush()) return false;
        var next = new SaveStore(Folders.Persistent);
        try
        {
            change(next);
            // If the journal was written, the next start completes it.
            if (!next.Flush() && !next._journal.IsOpen) return false;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The downloaded save cannot be written: {error.Message}");
            return false;
        }
        next._staysOpenFor = staysOpenFor;
        _local = next;
        return true;
    }

    /// <summary>
    /// Returns the content of all save files at one moment, read in the background. Returns null if the game cannot be saved, or a file not
    /// be read.
    /// </summary>
    public async Task<Dictionary<string, byte[]>?> ReadAll()
    {
        _isAskedForAll = true;
        while (_isAskedForAll || HasChanges || _writing is not null)
        {
            if (IsFailing) return null;
            await Wait.Frame;
        }
        // Registered like a write, so that no write starts before reading has ended.
        var names = FilesEndingIn(Extension).ToArray();
        var reading = Task.Run(() => ContentOf(names));
        _writing = reading;
        while (!Simulation.HasEnded(reading)) await Wait.Frame;
        return await reading;
    }

    Dictionary<string, byte[]>? ContentOf(string[] names)
    {
        try
        {
            return names.ToDictionary(name => name, name => SafeFile.Read(SafeFile.PathIn(folder, name)) ?? []);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The saves cannot be read now: {error.Message}");
            return null;
        }
    }

    /// <summary>Returns the names of all files with this extension, including those that are not on the disk yet.</summary>
    public IEnumerable<string> FilesEndingIn(string ending)
    {
        Begin();
        string[] stored = Directory.Exists(folder) ? Directory.GetFiles(folder, "*" + ending) : [];
        return stored.Concat(_opened.Where(file => file.IsChanged && file.Path.EndsWith(ending, StringComparison.Ordinal))
            .Select(file => file.Path))
            .Select(path => Path.GetRelativePath(folder, path)).Distinct().Order().ToArray();
    }

    public static string BackupOf(string file) => file + ".bac";

    /// <summary>
    /// Copies the file's current content to its backup. As with any change, all backups of one frame are written together.
    /// </summary>
    public void BackUp(string file)
    {
        if (!Exists(file)) throw new FileNotFoundException($"There is no {file} to back up.");
        At(BackupOf(file)).BackUp(At(file));
    }

    /// <summary>Prepares the return of lost files to their backups; see <see cref="Return"/>.</summary>
    /// <param name="doubted">Files that also return if their backups fit, although they can be read.</param>
    public void PrepareReturn(params string[] doubted)
    {
        Begin();
        if (doubted.Length > 0) Flush(); // the backups may not be on the disk yet
        string[] lost = [.. _roster.Lost.Union(doubted)];
        if (lost.Length == 0) return;
        var backups = _roster.FindBackups(lost);
        string[] withoutBackup = [.. _roster.Lost.Except(backups.Keys)];
        if (backups.Count + withoutBackup.Length == 0) return;
        foreach (var (file, content) in backups) At(BackupOf(file)).TakeOver(EntriesIn(content));
        var isWholeSave = backups.TryGetValue(SaveRoster.MainFile, out var main);
        if (isWholeSave) _version = SaveFormat.VersionIn(main) ?? _version;
        Return = new(lost, [.. backups.Keys], withoutBackup, isWholeSave,
            backups.Count == 0 ? default : DS_SaveBackup.DateOf(this, BackupOf(isWholeSave ? SaveRoster.MainFile : backups.Keys.First())));
    }

    /// <summary>
    /// Replaces the files by their backups, and keeps copies of them in <see cref="FolderOfOthers"/>. Lost files without a backup start
    /// anew, except for entries that can still be read.
    /// </summary>
    public void GoBack()
    {
        if (Return is not { } back) return;
        FinishWriting();
        _roster.KeepCurrent(back.Files);
        foreach (var file in back.Files)
        {
            At(file).TakeOver(At(BackupOf(file)).Snapshot());
            Log.Info($"{file} goes back to its backup.");
        }
        foreach (var file in _roster.GiveUp(back.WithoutBackup)) Forget(file);
        foreach (var file in back.WithoutBackup) At(file).Read();
        _losses.Clear(); // the player knows about them
        Return = null;
        Flush();
    }

    /// <summary>Call it for a file that was moved out of the folder.</summary>
    void Forget(string file)
    {
        _named.Remove(file);
        if (_files.Remove(SafeFile.PathIn(folder, file), out var forgotten)) _opened.Remove(forgotten);
    }

    SaveFile At(string file)
    {
        Begin();
        if (!_named.TryGetValue(file, out var known)) _named.Add(file, known = AtPath(SafeFile.PathIn(folder, file)));
        return known;
    }

    void Begin()
    {
        if (_isBegun) return;
        _isBegun = true;
        _version = SaveMigrations.CurrentVersion;
        var unfinished = ReadJournal();
        try
        {
            _roster.Settle(unfinished);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The save folder cannot be checked for files of other games: {error.Message}");
        }
        _version = _roster.Version ?? _version;
        foreach (var (name, content) in unfinished)
        {
            At(name).TakeOver(EntriesIn(content));
            Log.Info($"The last save of {name} was cut short and is completed now.");
        }
        PrepareReturn();
    }

    static IEnumerable<SavedEntry> EntriesIn(byte[] content)
    {
        var entries = new OrderedDictionary<string, SavedEntry>();
        SaveFormat.Read(content, entries);
        return entries.Values;
    }

    Dictionary<string, byte[]> ReadJournal()
    {
        try
        {
            var unfinished = _journal.Read();
            if (_roster.Continues(unfinished)) return unfinished;
            _roster.SetApart(SaveJournal.FileName, "another save was copied here after it");
        }
        catch (Exception error)
            when (error is IOException or UnauthorizedAccessException or ArgumentException or InvalidDataException or FormatException)
        {
            Log.Error($"The last save was cut short and cannot be completed: {error.Message}");
            ReportLoss("The last save cannot be completed.");
        }
        return [];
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

/// <summary>A return of save files to their backups.</summary>
/// <param name="Lost">The files that are missing, damaged or from another moment.</param>
/// <param name="Files">All files that return.</param>
/// <param name="WithoutBackup">The lost files that cannot return, and start anew.</param>
/// <param name="IsWholeSave">False if only independent files return, such as statistics.</param>
/// <param name="Date">When the backups were made, in local time.</param>
public sealed record SaveReturn(
    IReadOnlyList<string> Lost, IReadOnlyList<string> Files, IReadOnlyList<string> WithoutBackup, bool IsWholeSave, DateTime Date);
