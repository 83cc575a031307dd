namespace Norvane;

/// <summary>
/// One save file or backup in memory, with reading and writing. A second copy is kept beside it. The two are never written at the same
/// time, so one of them is always intact.
/// </summary>
/// <param name="reportLoss">Called with a description if saved data cannot be restored.</param>
sealed class SaveFile(string path, Action<string> reportLoss)
{
    OrderedDictionary<string, SavedEntry> _entries = [];
    /// <summary>
    /// Entries that were requested when the file could not be read. Their new values are based on defaults, so they must not replace the
    /// stored ones.
    /// </summary>
    readonly HashSet<string> _missed = [];
    readonly HashSet<string> _unreadable = [];
    bool _isRead, _mustSetAside, _hasLoss;
    int _version, _writtenVersion;

    public string Path => path;
    public bool IsChanged => _version != _writtenVersion;
    public bool Exists => _entries.Count > 0 || File.Exists(path) || File.Exists(Copy);
    /// <summary>True if another program has deleted the file since it was read or written.</summary>
    public bool IsDeleted => _isRead && !IsChanged && _entries.Count > 0 && !File.Exists(path);
    string Copy => path + SaveRoster.Copy;
    bool IsBackup => path.EndsWith(".bac");
    string Name => System.IO.Path.GetFileName(path);

    public IReadOnlyList<string> Keys
    {
        get
        {
            Read();
            return [.. _entries.Keys];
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
            _missed.Add(key);
            ReportLoss($"{Name} cannot be opened.");
            throw;
        }
        _missed.Remove(key);
        return _entries.TryGetValue(key, out entry);
    }

    /// <summary>Returns the entry if it is in memory.</summary>
    public SavedEntry? Peek(string key) => _entries.GetValueOrDefault(key);

    public void Put(SavedEntry entry)
    {
        if (_entries.TryGetValue(entry.Key, out var old) && old.IsSameAs(entry) || _isRead && _missed.Contains(entry.Key)) return;
        _entries[entry.Key] = entry;
        _mustSetAside |= _unreadable.Remove(entry.Key);
        _version++;
    }

    public bool Remove(string key)
    {
        Read();
        if (!_entries.Remove(key)) return false;
        _mustSetAside |= _unreadable.Remove(key);
        _version++;
        return true;
    }

    /// <summary>
    /// Call it if the entry could not be decoded completely. A copy of the file is made before that entry is overwritten.
    /// </summary>
    public void MarkUnreadable(string key)
    {
        _unreadable.Add(key);
        ReportLoss($"{key} in {Name} cannot be read.");
    }

    void ReportLoss(string loss)
    {
        if (IsBackup) return;
        _hasLoss = true;
        reportLoss(loss);
    }

    /// <summary>Replaces all entries without reading the file.</summary>
    public void TakeOver(IEnumerable<SavedEntry> others)
    {
        _entries = new(others.Select(entry => KeyValuePair.Create(entry.Key, entry)));
        _missed.Clear();
        _unreadable.Clear();
        (_isRead, _hasLoss) = (true, false);
        _version++;
    }

    /// <summary>
    /// Makes this file the backup of the other one. If that one has lost data in this session, a copy of the previous backup is kept,
    /// because it may be the only place where the data still is.
    /// </summary>
    public void BackUp(SaveFile other)
    {
        TakeOver(other.Snapshot());
        _mustSetAside |= other._hasLoss;
        other._hasLoss = false;
    }

    /// <summary>Marks the file as changed, so that it is written again with the same entries. Does nothing if it was never read.</summary>
    public void Renew()
    {
        if (_isRead) _version++;
    }

    /// <exception cref="IOException">The file exists, but cannot be read at the moment.</exception>
    public SavedEntry[] Snapshot()
    {
        Read();
        return [.. _entries.Values];
    }

    /// <summary>Reads the file once. Damage is repaired here, so that callers do not have to deal with it.</summary>
    public SaveDamage? Read()
    {
        if (_isRead) return null;

        InterruptedWrite.Repair(path, path + ".tmp", path + ".tmp.bak",
            step => Log.Warning($"A write of {Name} had been cut short: {step}."));
        var stored = new OrderedDictionary<string, SavedEntry>();
        var damage = ReadInto(stored);

        // Values that were saved before the file could be read are kept.
        _missed.IntersectWith(stored.Keys);
        foreach (var (key, fresh) in _entries)
            if (_missed.Contains(key))
                Log.Error($"{key} in {Name} could not be read in time; the stored value stays and the newer one is dropped.");
            else stored[key] = fresh;

        (_entries, _isRead) = (stored, true);
        return damage;
    }

    SaveDamage? ReadInto(OrderedDictionary<string, SavedEntry> stored)
    {
        byte[]? file;
        var copy = ReadSpare(Copy);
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

        if (file is not null && SaveFormat.Read(file, stored))
        {
            if (!file.AsSpan().SequenceEqual(copy)) _version++;
            return null;
        }
        if (file is null && copy is null) return null;

        _mustSetAside = file is not null;
        _version++;
        var spared = stored.Count;
        if (copy is null || !SaveFormat.Read(copy, stored)) ReportLoss($"Neither {Name} nor its copy is whole.");
        Log.Warning($"{Name} was {(file is null ? "missing" : "damaged and is set aside")}: {spared} entries spared, {stored.Count - spared} restored.");
        return new(Name, spared, stored.Count - spared);
    }

    // If the copy cannot be opened, the file itself can still be used.
    static byte[]? ReadSpare(string path)
    {
        try { return SafeFile.Read(path); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { return null; }
    }

    /// <summary>Returns the current entries, to be written on another thread.</summary>
    /// <exception cref="IOException">The file cannot be read, so writing it would lose its content.</exception>
    public Change TakeChange() => new(this, Snapshot());

    /// <summary>The state of a file that is being written.</summary>
    public sealed class Change(SaveFile file, SavedEntry[] entries)
    {
        readonly int _version = file._version;
        readonly bool _setsAside = file._mustSetAside;
        bool _isSetAside, _isWritten;

        public string Path => file.Path;
        public List<ReadOnlyMemory<byte>> Content { get; private set; } = [];

        /// <summary>Serializes the file. Called on the writing thread. Returns the checksum.</summary>
        public string Compose(SaveHead head)
        {
            Content = SaveFormat.Compose(head, entries);
            return SaveFormat.SumIn(Content[^1].Span)!;
        }

        /// <summary>
        /// Called on the writing thread, before the journal is written, because the next start completes the journal without checks.
        /// </summary>
        public void SetAsideIfNeeded()
        {
            if (_setsAside && File.Exists(Path)) SafeFile.SetAside(Path);
            _isSetAside = _setsAside;
        }

        /// <summary>Called on the writing thread.</summary>
        public void Write()
        {
            SafeFile.Replace(Path, Content);
            SafeFile.Replace(file.Copy, Content, durably: false);
            _isWritten = true;
        }

        /// <summary>Called on the main thread when writing has ended, successfully or not.</summary>
        public void Finish()
        {
            if (_isSetAside) file._mustSetAside = false;
            if (_isWritten) file._writtenVersion = _version;
        }
    }
}

/// <summary>Describes a damaged file and how many of its entries were kept or restored.</summary>
public sealed record SaveDamage(string File, int Spared, int Restored);
