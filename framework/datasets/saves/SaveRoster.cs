namespace Norvane;

/// <summary>
/// Makes sure that the files of a save belong together. The main file lists the others with their checksums, which shows at the start
/// whether all files are from the same moment of the same game. If a complete save was copied into the folder, it replaces the previous
/// game. An incomplete one does not. Files of another game are moved to the folder <c>other</c>, from which they can be copied back. If the
/// files are from different moments, all of them return to their backups, so that no ore is both in the ground and in the cargo.
/// </summary>
sealed class SaveRoster(string folder)
{
    public const string MainFile = DataSet.DefaultCategoryString + SaveStore.Extension;
    const string Copy = ".copy";

    /// <summary>The checksums by file name, without the main file. An unreadable file has an empty one.</summary>
    Dictionary<string, string> _sums = [];
    IReadOnlyDictionary<string, byte[]> _unfinished = new Dictionary<string, byte[]>();

    /// <summary>The save's version at the start; null for a new game.</summary>
    public int? Version { get; private set; }

    /// <summary>True if only some files of another save were copied here. They are ignored.</summary>
    public bool HasIncompleteCopy { get; private set; }

    /// <summary>True if the files did not belong together, so that the save of the last start has been restored.</summary>
    public bool HasGoneBack { get; private set; }

    /// <summary>Where this start has moved files; null if it has not.</summary>
    public string? FolderOfOthers { get; private set; }

    /// <summary>Files of the save that are missing, including their copies and backups.</summary>
    public List<string> Missing { get; } = [];

    public static bool Covers(string name) => name.EndsWith(SaveStore.Extension) || name.EndsWith(SaveStore.BackupOf(SaveStore.Extension));

    /// <summary>
    /// Returns whether an interrupted write belongs to the files in the folder. If another save has been copied here since then, it does
    /// not.
    /// </summary>
    public bool Continues(IReadOnlyDictionary<string, byte[]> unfinished) =>
        !unfinished.TryGetValue(MainFile, out var main) || SumOf(MainFile) is not { } current
        || SaveFormat.ReadHead(main)?.After is not { } before || current == before || current == SaveFormat.SumIn(main);

    /// <summary>
    /// Moves files that do not belong to the save out of the folder. Call it once, before any file is read. Returns the contents that
    /// replace those of the files: the unfinished ones, or the backups.
    /// </summary>
    /// <param name="unfinished">The intended contents of files whose writing was interrupted.</param>
    public IReadOnlyDictionary<string, byte[]> Settle(IReadOnlyDictionary<string, byte[]> unfinished)
    {
        if (!Directory.Exists(folder)) return unfinished;
        _unfinished = unfinished;
        foreach (var file in (string[])[MainFile, MainFile + Copy])
            if (IsMisplaced(file)) SetApartIncomplete(file);
        var (main, spare) = (HeadOf(MainFile), HeadOf(MainFile + Copy));
        if (spare?.Files is not null && !IsWhole(main) && IsWhole(spare))
        {
            if (main is not null) SetApartIncomplete(MainFile);
            main = spare;
        }
        else if (main is not null && spare?.Files is not null && SumOf(MainFile + Copy) is { } old && old != SumOf(MainFile)
            && old != main.After)
            foreach (var copy in FilesEndingIn(SaveStore.Extension + Copy)) SetApart(copy, "another save was copied over it");

        if (IsMixed(main))
        {
            if (FindBackups() is { } backups)
            {
                HasGoneBack = true;
                SetApartAll("the files of this save are from different moments", SaveStore.Extension + Copy, SaveStore.Extension);
                (main, _unfinished) = (SaveFormat.ReadHead(backups[MainFile]), backups);
            }
            else if (main is null)
            {
                HasIncompleteCopy = true;
                // Backups without the main file would only restore the maps.
                SetApartAll($"{MainFile} is missing", SaveStore.BackupOf(SaveStore.Extension), SaveStore.Extension + Copy,
                    SaveStore.Extension);
            }
            else SetApartMismatched(main);
        }

        Version = main?.Version;
        if (!HasGoneBack && IsWhole(main)) RemoveStrangers(main);
        foreach (var file in FilesEndingIn(SaveStore.Extension).Concat(FilesEndingIn(SaveStore.BackupOf(SaveStore.Extension)))
            .Concat(main?.Files?.Keys ?? []).Distinct())
            if (file != MainFile && (Exists(file) || Exists(file + Copy))) _sums[file] = SumOf(file) ?? SumOf(file + Copy) ?? "";
            else if (file != MainFile && file.EndsWith(SaveStore.Extension) && !Exists(SaveStore.BackupOf(file))) Missing.Add(file);
        var contents = _unfinished;
        _unfinished = new Dictionary<string, byte[]>();
        return contents;
    }

    /// <summary>Updates the checksums and returns the header of the main file.</summary>
    public SaveHead HeadAfter(IEnumerable<(string Name, string Sum)> written, int version)
    {
        foreach (var (name, sum) in written) _sums[name] = sum;
        return new(version, _sums, SumOf(MainFile));
    }

    /// <summary>Returns whether all files of the save exist in the state in which they were saved together.</summary>
    bool IsWhole([NotNullWhen(true)] SaveHead? main) => main switch
    {
        null => false,
        // Version 1 had no list of files. Its main file alone, among the files of another game, is not a complete save.
        { Files: null } => FilesEndingIn(SaveStore.Extension) is var all
            && (all.Count == 1 || all.Exists(file => file != MainFile && !IsStrange(file))),
        _ => main.Files.All(file => !file.Key.EndsWith(SaveStore.Extension) || (SumOf(file.Key) ?? "") == file.Value
            || SumOf(file.Key + Copy) == file.Value),
    };

    /// <summary>
    /// Returns whether a file without a list, which may be a restored backup of the main file, holds the entries of another file instead.
    /// </summary>
    bool IsMisplaced(string file)
    {
        if (_unfinished.ContainsKey(file) || HeadOf(file) is not { Files: null, Version: > 1 }) return false;
        var keys = KeysIn(file).ToHashSet();
        return FilesEndingIn(SaveStore.Extension).Exists(other => other != MainFile && keys.Overlaps(KeysIn(other)));
    }

    IEnumerable<string> KeysIn(string file)
    {
        var entries = new OrderedDictionary<string, SavedEntry>();
        SaveFormat.Read(Read(file) ?? [], entries);
        return entries.Keys.Where(key => key != DS_SaveBackup.DateKey);
    }

    /// <summary>
    /// Returns whether the main file is missing or lists another state of an undamaged file. Damaged files are repaired when they are read.
    /// </summary>
    bool IsMixed(SaveHead? main) => main is null
        ? !Exists(MainFile) && !Exists(MainFile + Copy) && FilesEndingIn(SaveStore.Extension).Count > 0
        : main.Files?.Any(file => file.Key.EndsWith(SaveStore.Extension) && IsMismatched(file.Key, file.Value)) == true;

    bool IsMismatched(string file, string sum)
    {
        if (sum == "" || !Exists(file) && !Exists(file + Copy)) return sum != "";
        var (found, spare) = (SumOf(file), SumOf(file + Copy));
        return found != sum && spare != sum && (found ?? spare) is not null;
    }

    /// <summary>
    /// Returns the contents of all backups that were made together with that of the main file. Returns null if one is damaged.
    /// </summary>
    Dictionary<string, byte[]>? FindBackups()
    {
        var ending = SaveStore.BackupOf(SaveStore.Extension);
        var names = FilesEndingIn(ending).Union(_unfinished.Keys.Where(file => file.EndsWith(ending)))
            .Select(file => file[..^ending.Length] + SaveStore.Extension);
        var backups = names.ToDictionary(name => name,
            name => _unfinished.GetValueOrDefault(SaveStore.BackupOf(name)) ?? Read(SaveStore.BackupOf(name)) ?? []);
        if (!backups.TryGetValue(MainFile, out var main) || backups.Values.Any(content => !SaveFormat.Read(content, []))) return null;
        var date = BackupDateIn(main);
        return backups.Where(backup => BackupDateIn(backup.Value) == date).ToDictionary();
    }

    void SetApartAll(string reason, params string[] endings)
    {
        foreach (var file in endings.SelectMany(FilesEndingIn).Append(SaveJournal.FileName))
            if (File.Exists(PathOf(file))) SetApart(file, reason);
        _unfinished = new Dictionary<string, byte[]>();
    }

    void SetApartMismatched(SaveHead main)
    {
        foreach (var (file, sum) in main.Files!)
            if (file.EndsWith(SaveStore.Extension) && IsMismatched(file, sum))
                foreach (var part in (string[])[file + Copy, file])
                    if (Exists(part)) SetApart(part, "it is from another moment than the rest of the save");
    }

    void RemoveStrangers(SaveHead main)
    {
        foreach (var file in FilesEndingIn(SaveStore.Extension))
        {
            if (file == MainFile || (main.Files?.ContainsKey(file) ?? !IsStrange(file))) continue;
            foreach (var part in (string[])[file, file + Copy, SaveStore.BackupOf(file)])
                if (Exists(part)) SetApart(part, "it belongs to another game");
        }
        foreach (var backup in FilesEndingIn(SaveStore.BackupOf(SaveStore.Extension)))
            if (main.Files is null ? IsStrange(backup) : (SumOf(backup) ?? "") != main.Files.GetValueOrDefault(backup, ""))
                SetApart(backup, "it belongs to another game");
        foreach (var (file, sum) in main.Files ?? new Dictionary<string, string>())
            if (file.EndsWith(SaveStore.Extension) && SumOf(file) is { } found && found != sum && SumOf(file + Copy) == sum)
                SetApartIncomplete(file);
    }

    /// <summary>
    /// Returns whether a file beside a main file of version 1 belongs to another game: it has a later version and another backup date. The
    /// version alone is not enough, because the player may have used an older version of the game for a while.
    /// </summary>
    bool IsStrange(string file) => Read(file) is { } content && SaveFormat.ReadHead(content) is { Version: > 1 }
        && BackupDateIn(content) is { Length: > 0 } date && date != BackupDateIn(Read(MainFile) ?? []);

    static string BackupDateIn(byte[] content)
    {
        var entries = new OrderedDictionary<string, SavedEntry>();
        SaveFormat.Read(content, entries);
        return entries.TryGetValue(DS_SaveBackup.DateKey, out var date) ? System.Text.Encoding.UTF8.GetString(date.Json.Span) : "";
    }

    /// <summary>Returns null for a damaged file.</summary>
    SaveHead? HeadOf(string file)
    {
        var content = _unfinished.GetValueOrDefault(file) ?? Read(file);
        return content is not null && SaveFormat.Read(content, []) ? SaveFormat.ReadHead(content) : null;
    }

    string? SumOf(string file)
    {
        if (_unfinished.TryGetValue(file, out var content)) return SaveFormat.SumIn(content);
        try { return SafeFile.ReadEnd(PathOf(file), SaveFormat.LongestEnd) is { } end ? SaveFormat.SumIn(end) : null; }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { return null; }
    }

    byte[]? Read(string file)
    {
        try { return SafeFile.Read(PathOf(file)); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { return null; }
    }

    void SetApartIncomplete(string file)
    {
        HasIncompleteCopy = true;
        SetApart(file, "it was copied here without the rest of its save");
    }

    /// <summary>A copy gets the name of its file there, so that the folder contains a normal save.</summary>
    public void SetApart(string file, string reason)
    {
        try
        {
            FolderOfOthers ??= Directory.CreateDirectory(SafeFile.FreeName(PathOf("other"))).FullName;
            var apart = Path.Combine(FolderOfOthers, file.EndsWith(Copy) ? file[..^Copy.Length] : file);
            // Copies are moved first, and may be older than their files.
            File.Move(PathOf(file), apart, overwrite: true);
            Log.Warning($"{file} is kept in {FolderOfOthers}: {reason}.");
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"{file} cannot be set apart, although {reason}: {error.Message}");
        }
    }

    List<string> FilesEndingIn(string ending) =>
        [.. Directory.GetFiles(folder, "*" + ending).Select(path => Path.GetFileName(path)).Order(StringComparer.Ordinal)];

    bool Exists(string file) => _unfinished.ContainsKey(file) || File.Exists(PathOf(file));
    string PathOf(string file) => Path.Combine(folder, file);
}
