using System.Globalization;

namespace Norvane;

/// <summary>
/// Copies of the saves that downloads have replaced. Each has a folder of its own, which no start reads. If the player copies one back, the
/// next start asks which save the account keeps.
/// </summary>
public static class ReplacedSaves
{
    public const string FolderName = "replaced";
    const int MaxKept = 10;

    /// <summary>Copies the save files of the folder, and deletes the oldest copy if there are too many.</summary>
    /// <exception cref="IOException">The copy cannot be written, so the save must not be replaced.</exception>
    internal static void Keep(string folder)
    {
        var files = Directory.GetFiles(folder, "*" + SaveStore.Extension);
        if (files.Length == 0) return;
        var copies = Path.Combine(folder, FolderName);
        var copy = SafeFile.FreeName(Path.Combine(copies, Clock.LocalTime.ToString("yyyy-MM-dd HH.mm", CultureInfo.InvariantCulture)));
        foreach (var file in files)
            if (SafeFile.Read(file) is { } content) SafeFile.Replace(Path.Combine(copy, Path.GetFileName(file)), content);
        AskNextTime(new(copy));
        Log.Info($"The old save is kept in {copy}.");
        foreach (var old in Directory.GetDirectories(copies).Order(StringComparer.Ordinal).SkipLast(MaxKept)) TryDelete(old);
    }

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

    static void TryDelete(string copy)
    {
        try { Directory.Delete(copy, recursive: true); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{copy} cannot be deleted: {error.Message}");
        }
    }
}
