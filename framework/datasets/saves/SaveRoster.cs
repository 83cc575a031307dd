namespace Norvane;

/// <summary>
/// Makes sure that the files of a save belong together. The main file lists the others with their checksums, which shows at the start
/// whether each file, or its copy, is as it was last saved. If a file is lost, the whole game returns to its backup, so that no ore is both
/// in the ground and in the cargo. Only an independent file returns alone, and one without a backup starts anew. If a complete save was
/// copied into the folder, it replaces the previous game. An incomplete one does not. Files of another game are moved to the folder
/// <c>other</c>, from which they can be copied back.
/// </summary>
sealed class SaveRoster(string folder)
{
    public const string MainFile = DataSet.DefaultCategoryString + SaveStore.Extension;
    internal const string Copy = ".copy";

    static readonly string _backup = SaveStore.BackupOf(SaveStore.Extension);

    /// <summary>The checksums by file name, without the main file. An unreadable file has an empty one.</summary>
    Dictionary<string, string> _sums = [];
    /// <summary>The checksums in the main file at the start.</summary>
    IReadOnlyDictionary<string, string>? _listed;
    /// <summary>Only used at the start.</summary>
    readonly Dictionary<string, string?> _knownSums = [];
    readonly HashSet<string> _locked = [];
    IReadOnlyDictionary<string, byte[]> _unfinished = new Dictionary<string, byte[]>();

    static SaveRoster() => Statics.OnReset(() => IndependentFiles = []);

    /// <summary>Files that need not be from the same moment as the rest, such as statistics.</summary>
    public static IReadOnlyCollection<string> IndependentFiles { get; set; } = [];

    /// <summary>The save's version at the start; null for a new game.</summary>
    public int? Version { get; private set; }

    /// <summary>True if only some files of another save were copied here. They are ignored.</summary>
    public bool HasIncompleteCopy { get; private set; }

    /// <summary>The folder to which files were moved or copied in this session; null if there were none.</summary>
    public string? FolderOfOthers { get; private set; }

    /// <summary>Files of the save that are missing, damaged or from another moment, and so are their copies.</summary>
    public IReadOnlyList<string> Lost { get; private set; } = [];

    public static bool Covers(string name) => name.EndsWith(SaveStore.Extension) || name.EndsWith(_backup);

    /// <summary>
    /// Returns whether an interrupted write belongs to the files in the folder. If another save has been copied here since then, it does
    /// not.
    /// </summary>
    public bool Continues(IReadOnlyDictionary<string, byte[]> unfinished) =>
        !unfinished.TryGetValue(MainFile, out var main) || SumOfMain() is not { } current
        || SaveFormat.ReadHead(main)?.After is not { } before || current == before || current == SaveFormat.SumIn(main);

    /// <summary>
    /// Finds lost files, and moves files that do not belong to the save out of the folder. Call it once, before any file is read.
    /// </summary>
    /// <param name="unfinished">The intended contents of files whose writing was interrupted.</param>
    public void Settle(IReadOnlyDictionary<string, byte[]> unfinished)
    {
        _unfinished = unfinished;
        if (!Directory.Exists(folder)) return;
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

        (_listed, Version) = (main?.Files, main?.Version);
        Lost = [.. FindLost(main)];
        if (IsWhole(main)) RemoveStrangers(main);

        foreach (var file in FilesEndingIn(SaveStore.Extension).Concat(FilesEndingIn(_backup)).Concat(main?.Files?.Keys ?? []).Distinct())
            if (file != MainFile && (Exists(file) || Exists(file + Copy))) _sums[file] = SumOf(file) ?? SumOf(file + Copy) ?? "";
    }

    /// <summary>Updates the checksums and returns the header of the main file.</summary>
    public SaveHead HeadAfter(IEnumerable<(string Name, string Sum)> written, int version)
    {
        foreach (var (name, sum) in written) _sums[name] = sum;
        return new(version, _sums, SumOfMain());
    }

    /// <summary>
    /// Returns the backups, by the names of their files, that have to replace the save if these files are lost. A lost file is not among
    /// them if it has no backup from the same moment as the main file's.
    /// </summary>
    public IReadOnlyDictionary<string, byte[]> FindBackups(IReadOnlyCollection<string> lost)
    {
        var found = FilesWithBackups().ToDictionary(file => file, BackupsOf);
        // The latest moment is not always right: another game's backup may have been copied here, but it has no other files.
        var filesByMoment = found.Values.SelectMany(contents => contents.Select(BackupDateIn).Distinct())
            .CountBy(date => date).ToDictionary();
        var backups = found.Where(file => file.Value.Length > 0).ToDictionary(file => file.Key,
            file => file.Value.MaxBy(content => (filesByMoment[BackupDateIn(content)], BackupDateIn(content)))!);
        var moment = backups.TryGetValue(MainFile, out var main) ? BackupDateIn(main) : null;
        if (moment is null && lost.Contains(MainFile)) return new Dictionary<string, byte[]>();

        foreach (var (name, content) in backups)
            if (BackupDateIn(content) != moment && !IsIndependent(name)) backups.Remove(name);
        var isWholeSave = lost.Any(file => !IsIndependent(file) && backups.ContainsKey(file));
        return isWholeSave ? backups : backups.Where(file => lost.Contains(file.Key)).ToDictionary();
    }

    IEnumerable<string> FilesWithBackups() =>
        FilesEndingIn(_backup).Concat(FilesEndingIn(_backup + Copy).Select(copy => copy[..^Copy.Length]))
            .Concat(_unfinished.Keys.Where(file => file.EndsWith(_backup))).Distinct()
            .Select(backup => backup[..^_backup.Length] + SaveStore.Extension);

    /// <summary>Copies files that are about to return to their backups, so that the player can still go on with them.</summary>
    public void KeepCurrent(IEnumerable<string> files)
    {
        foreach (var file in files)
        {
            byte[]?[] found = [_unfinished.GetValueOrDefault(file), Read(file), Read(file + Copy)];
            var current = Array.Find(found, content => content is not null && SaveFormat.SumIn(content) == _listed?.GetValueOrDefault(file))
                ?? Array.Find(found, content => content is not null && SaveFormat.IsWhole(content))
                ?? Array.Find(found, content => content is not null);
            if (current is null) continue;
            try { SafeFile.Replace(Path.Combine(FindFolderOfOthers(), file), current); }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                Log.Error($"{file} cannot be kept, although it returns to its backup: {error.Message}");
            }
        }
        _unfinished = new Dictionary<string, byte[]>();
    }

    static bool IsIndependent(string file) => IndependentFiles.Contains(Path.GetFileNameWithoutExtension(file));

    /// <summary>Returns whether all files that must belong together exist in the state in which they were saved together.</summary>
    bool IsWhole([NotNullWhen(true)] SaveHead? main) => main switch
    {
        null => false,
        // Version 1 had no list of files. Its main file alone, among the files of another game, is not a complete save.
        { Files: null } => FilesEndingIn(SaveStore.Extension) is var all
            && (all.Count == 1 || all.Exists(file => file != MainFile && !IsStrange(file))),
        _ => FindLost(main).All(IsIndependent),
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

    IEnumerable<string> FindLost(SaveHead? main)
    {
        if (main is not null)
            return main.Files?.Where(file => file.Key.EndsWith(SaveStore.Extension) && file.Value != "" && SumOf(file.Key) != file.Value
                && SumOf(file.Key + Copy) != file.Value && !IsLocked(file.Key)).Select(file => file.Key) ?? [];
        var hasOthers = FilesEndingIn(SaveStore.Extension).Concat(FilesEndingIn(_backup)).Concat(FilesEndingIn(_backup + Copy))
            .Any(file => file != MainFile);
        return hasOthers && !IsLocked(MainFile) ? [MainFile] : [];
    }

    /// <summary>Another program may have opened the file for a moment, so it is not lost.</summary>
    bool IsLocked(string file) => _locked.Contains(file) || _locked.Contains(file + Copy);

    byte[][] BackupsOf(string file)
    {
        var backup = SaveStore.BackupOf(file);
        byte[]?[] found = [_unfinished.GetValueOrDefault(backup), Read(backup), Read(backup + Copy)];
        return [.. found.OfType<byte[]>().Where(content => SaveFormat.IsWhole(content))];
    }

    /// <summary>
    /// Moves what is left of lost files without a backup out of the folder, and returns the names of the moved files. A damaged one stays,
    /// because some of its entries may still be readable.
    /// </summary>
    public IReadOnlyList<string> GiveUp(IReadOnlyCollection<string> lost)
    {
        var (files, reason) = lost.Contains(MainFile)
            ? (WithoutMainFile(), $"{MainFile} is lost")
            : (lost.SelectMany(file => (string[])[file + Copy, file]).Where(file => SumOf(file) is not null),
                "it is from another moment than the rest of the save");
        string[] moved = [.. files];
        foreach (var file in moved) SetApart(file, reason);
        return moved;
    }

    /// <summary>If nothing in the main file can be read, no other file can be used. Backups would only restore the maps.</summary>
    IEnumerable<string> WithoutMainFile() => KeysIn(MainFile).Concat(KeysIn(MainFile + Copy)).Any() ? []
        : ((string[])[_backup + Copy, _backup, SaveStore.Extension + Copy, SaveStore.Extension, SaveJournal.FileName])
            .SelectMany(FilesEndingIn);

    void RemoveStrangers(SaveHead main)
    {
        foreach (var file in FilesEndingIn(SaveStore.Extension))
        {
            if (file == MainFile || (main.Files?.ContainsKey(file) ?? !IsStrange(file))) continue;
            foreach (var part in (string[])[file, file + Copy, SaveStore.BackupOf(file), SaveStore.BackupOf(file) + Copy])
                if (Exists(part)) SetApart(part, "it belongs to another game");
        }
        // If only one of the two is strange, its last write was interrupted, and the next one mends it.
        foreach (var copy in FilesEndingIn(_backup + Copy))
            if (IsStrangeBackup(copy) && IsStrangeBackup(copy[..^Copy.Length])) SetApart(copy, "it belongs to another game");
        foreach (var backup in FilesEndingIn(_backup))
            if (IsStrangeBackup(backup)) SetApart(backup, "it belongs to another game");
        foreach (var (file, sum) in main.Files ?? new Dictionary<string, string>())
            if (file.EndsWith(SaveStore.Extension) && SumOf(file) is { } found && found != sum && SumOf(file + Copy) == sum)
                SetApartIncomplete(file);

        bool IsStrangeBackup(string file) => main.Files is null ? IsStrange(file)
            : (SumOf(file) ?? "") != main.Files.GetValueOrDefault(file.EndsWith(Copy) ? file[..^Copy.Length] : file, "");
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
    SaveHead? HeadOf(string file) =>
        (_unfinished.GetValueOrDefault(file) ?? Read(file)) is { } content && SaveFormat.IsWhole(content) ? SaveFormat.ReadHead(content)
            : null;

    /// <summary>Returns the checksum of an undamaged file; null for any other.</summary>
    string? SumOf(string file)
    {
        if (_knownSums.TryGetValue(file, out var sum)) return sum;
        var content = _unfinished.GetValueOrDefault(file) ?? Read(file);
        return _knownSums[file] = content is not null && SaveFormat.IsWhole(content) ? SaveFormat.SumIn(content) : null;
    }

    /// <summary>Returns the checksum at the end of the main file, without reading the rest.</summary>
    string? SumOfMain()
    {
        try { return SafeFile.ReadEnd(PathOf(MainFile), SaveFormat.LongestEnd) is { } end ? SaveFormat.SumIn(end) : null; }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { return null; }
    }

    byte[]? Read(string file)
    {
        try { return SafeFile.Read(PathOf(file)); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            _locked.Add(file);
            return null;
        }
    }

    void SetApartIncomplete(string file)
    {
        HasIncompleteCopy = true;
        SetApart(file, "it was copied here without the rest of its save");
    }

    /// <summary>A copy gets the name of its file there, so that the folder contains a normal save.</summary>
    public void SetApart(string file, string reason)
    {
        _knownSums.Remove(file);
        _sums.Remove(file);
        try
        {
            var apart = Path.Combine(FindFolderOfOthers(), file.EndsWith(Copy) ? file[..^Copy.Length] : file);
            // Copies are moved first, and may be older than their files.
            File.Move(PathOf(file), apart, overwrite: true);
            Log.Warning($"{file} is kept in {FolderOfOthers}: {reason}.");
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"{file} cannot be set apart, although {reason}: {error.Message}");
        }
    }

    string FindFolderOfOthers() => FolderOfOthers ??= Directory.CreateDirectory(SafeFile.FreeName(PathOf("other"))).FullName;

    List<string> FilesEndingIn(string ending) =>
        [.. Directory.GetFiles(folder, "*" + ending).Select(path => Path.GetFileName(path)).Order(StringComparer.Ordinal)];

    bool Exists(string file) => _unfinished.ContainsKey(file) || File.Exists(PathOf(file));
    string PathOf(string file) => Path.Combine(folder, file);
}
