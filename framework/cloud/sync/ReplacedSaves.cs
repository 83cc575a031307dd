using System.Globalization;

namespace Norvane;

/// <summary>
/// Copies of the saves that downloads have replaced. Each has a folder of its own, which no start reads. If the player copies one back, the
/// next start asks which save the account keeps.
/// </summary>
public static class ReplacedSaves
{
    public const string FolderName = "replaced";
    const string NameFormat = "yyyy-MM-dd HH.mm";
    const int MaxKept = 10;

    /// <summary>Copies the save files of the folder. Returns the folder of the copy, or null if there are no files.</summary>
    /// <exception cref="IOException">The copy cannot be written, so the save must not be replaced.</exception>
    internal static string? Keep(string folder)
    {
        var files = Directory.GetFiles(folder, "*" + SaveStore.Extension);
        if (files.Length == 0) return null;
        var copy = SafeFile.FreeName(
            Path.Combine(folder, FolderName, Clock.LocalTime.ToString(NameFormat, CultureInfo.InvariantCulture)));
        try
        {
            foreach (var file in files)
                if (SafeFile.Read(file) is { } content) SafeFile.Replace(Path.Combine(copy, Path.GetFileName(file)), content);
            AskNextTime(new(copy));
        }
        catch
        {
            TryDelete(copy);
            throw;
        }
        Log.Info($"The old save is kept in {copy}.");
        return copy;
    }

    /// <summary>Deletes a copy if there are too many.</summary>
    internal static void DropSurplus(string folder)
    {
        var copies = Path.Combine(folder, FolderName);
        if (!Directory.Exists(copies)) return;
        var all = Directory.GetDirectories(copies).Where(other => DateOf(other) is not null).Order(StringComparer.Ordinal).ToArray();
        if (all.Length > MaxKept) TryDelete(LeastWorthKeeping(all));
    }

    /// <summary>
    /// Returns the copy that was made soonest after the previous one, but neither the latest nor the one that was played the longest. So a
    /// faulty server that replaces the save every minute only crowds out its own saves, whatever progress they claim to have.
    /// </summary>
    static string LeastWorthKeeping(string[] copies)
    {
        var longestPlayed = copies.MaxBy(SecondsPlayed);
        return copies.Zip(copies[1..]).SkipLast(1).Where(pair => pair.Second != longestPlayed)
            .MinBy(pair => DateOf(pair.Second) - DateOf(pair.First)).Second;
    }

    /// <summary>Returns null for a folder that the player has named.</summary>
    static DateTime? DateOf(string copy) =>
        DateTime.TryParseExact(string.Concat(Path.GetFileName(copy).Take(NameFormat.Length)), NameFormat, CultureInfo.InvariantCulture,
            default, out var date) ? date : null;

    static double SecondsPlayed(string copy) =>
        GlobalDataSets.TryGetDataSet<ICoreApplicationPersistentDataSet>() is DS_CloudSyncedApplicationPersistent here
            ? new SaveStore(copy).Load<DS_CloudSyncedApplicationPersistent?>(here.SaveKey, here.SavePath + SaveStore.Extension, null)
                ?.ApplicationPlayDuration ?? 0 : 0;

    /// <summary>Otherwise the sync would replace it again for the same reason.</summary>
    static void AskNextTime(SaveStore copy)
    {
        Change<DS_AuthenticationPersistent>(copy, login => login.SignInSaveProcessCompleted = false);
        Change<DS_GameCloudSyncPersistent>(copy, sync => sync.IsSignedInUserAutoDownloadTriggered = false);
        if (!copy.Flush()) throw new IOException($"{copy.Folder} cannot be written.");
    }

    static void Change<T>(SaveStore copy, Action<T> change) where T : DataSet
    {
        var here = GlobalDataSets.GetDataSet<T>();
        var file = here.SavePath + SaveStore.Extension;
        if (copy.Load<T?>(here.SaveKey, file, null) is not { } stored) return;
        change(stored);
        copy.Save(here.SaveKey, file, stored);
    }

    internal static void TryDelete(string copy)
    {
        try { Directory.Delete(copy, recursive: true); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{copy} cannot be deleted: {error.Message}");
        }
    }
}
