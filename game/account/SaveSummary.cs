namespace Blastrix;

/// <summary>
/// The figures by which a player recognizes a save. They are read from the save files, so this also works for the save of another computer.
/// </summary>
/// <param name="Level">As displayed, starting at 1.</param>
/// <param name="LastPlayed">In local time; the minimum date if unknown.</param>
public sealed record SaveSummary(int Level, int Coins, float DeepestInMetres, int Worlds, double MinutesPlayed, float SecondsDug,
    DateTime LastPlayed)
{
    /// <summary>Saves the game first.</summary>
    public static async Task<SaveSummary?> ReadHere() =>
        await GlobalDataSets.GetOrAddDataset<DS_CloudSaveFiles>().ReadAll() is { } files
            ? await Read(files.Select(file => (file.Key.CloudFilePath, file.Value))) : null;

    /// <summary>Returns null if the account's save cannot be fetched.</summary>
    public static async Task<SaveSummary?> ReadAccount()
    {
        var storage = GlobalServices.GetService<IFirebaseStorageService>();
        if (await storage.GetAllFileNames() is not { } names) return null;
        var files = await storage.DownloadTogether([.. names.Where(IsSaveFile)]);
        return files.TrueForAll(file => file.IsSuccess)
            ? await Read(files.Where(file => file.File is not null).Select(file => (file.DestinationPath!, file.File!))) : null;
    }

    // Check the names, because they come from outside.
    public static bool IsSaveFile(string name) =>
        name.EndsWith(SaveStore.Extension, StringComparison.Ordinal) && name == Path.GetFileName(name) && !name.Contains('\\');

    /// <summary>Returns whether something of the other save would be lost. Coins are not compared, because players spend them.</summary>
    public bool HasLessThan(SaveSummary other) => Level < other.Level || Worlds < other.Worlds || DeepestInMetres < other.DeepestInMetres
        || SecondsDug < other.SecondsDug - SaveComparison.LeastDifference;

    public static async Task<SaveSummary> Read(IEnumerable<(string Name, byte[] Content)> files)
    {
        var folder = Directory.CreateTempSubdirectory("save").FullName;
        try
        {
            foreach (var (name, content) in files) await File.WriteAllBytesAsync(Path.Combine(folder, name), content);
            return Read(new SaveStore(folder));
        }
        finally { Directory.Delete(folder, recursive: true); }
    }

    static SaveSummary Read(SaveStore save)
    {
        var files = save.FilesEndingIn(SaveStore.Extension).ToArray();
        var depths = Find<DS_MapStatPersistent>()?.MapStat.Values.Select(map => map.MaxDepth) ?? [];
        return new(
            (Find<DS_PlayerExpGlobalPersistent>()?.PlayerLevel ?? 0) + 1,
            Find<InventoryData>()?.Dictionary.GetValueOrDefault(DS_BlastrixCurrencyProvider.CoinKey.Key) ?? 0,
            MissionStats.InMetres(depths.DefaultIfEmpty().Max()),
            Math.Max(1, CountWorlds(Find<DS_MapLoadPersistent>())),
            (Find<DS_CloudSyncedApplicationPersistent>()?.ApplicationPlayDuration ?? 0) / 60,
            Find<FloatVar>("TotalReleaseTime")?.Value ?? 0,
            files.Select(file => DS_SaveBackup.DateOf(save, file)).DefaultIfEmpty().Max());

        // The maps of events are also recorded.
        static int CountWorlds(DS_MapLoadPersistent? visited) => visited is null ? 0
            : DS_MapLogic.GlobalSingle.RegularMaps.OwnItems().Concat(DS_MapLogic.GlobalSingle.DLCMaps.OwnItems())
                .Count(visited.EverVisitedMap);

        T? Find<T>(string? name = null) where T : DataSet
        {
            var key = DataSet.GetSaveKey(name is null ? DataSetInstallType.Single : DataSetInstallType.Key, typeof(T),
                persistenceID: null, name);
            return files.FirstOrDefault(file => save.Contains(key, file)) is { } found ? save.Load<T?>(key, found, null) : null;
        }
    }
}
