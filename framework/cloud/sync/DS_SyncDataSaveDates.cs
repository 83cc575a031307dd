namespace Norvane;

/// <summary>When each synced data set last changed, here and in the cloud, in UTC.</summary>
public class DS_SyncDataSaveDates : DataSet
{
    [Authored] Dictionary<string, DateTime> _cloudDatasetUpdateDates = [];
    [Authored] Dictionary<string, DateTime> _localDatasetUpdateDates = [];
    [Authored] Dictionary<string, List<string>> _downloadForcedFields = [];

    public Dictionary<string, DateTime> CloudDatasetUpdateDates => _cloudDatasetUpdateDates;
    public Dictionary<string, DateTime> LocalDatasetUpdateDates => _localDatasetUpdateDates;
    /// <summary>For each table, the fields that the next sync fetches in any case.</summary>
    public Dictionary<string, List<string>> DownloadForcedFields => _downloadForcedFields;
}

/// <summary>Tells which side has the newer values. Dates that differ by 10 seconds or less count as the same.</summary>
public static class SyncDateRules
{
    static readonly TimeSpan _margin = TimeSpan.FromSeconds(10);

    static Dictionary<string, DateTime> CloudDates => GlobalDataSets.GetOrAddDataset<DS_SyncDataSaveDates>().CloudDatasetUpdateDates;

    /// <summary>Whether the first date is so much later that its side counts as newer.</summary>
    public static bool IsNewerThan(this DateTime date, DateTime other) => date - other > _margin;

    /// <summary>Whether the cloud has ever had values of this data set.</summary>
    public static bool IsKnownToCloud(this ICloudDatabaseSynced synced) => CloudDates.GetValueOrDefault(synced.DataSetName) != default;

    public static bool IsNewerInCloud(this ICloudDatabaseSynced synced) => synced.IsKnownToCloud() && synced.CloudUpdatedDate.IsNewerThan(synced.LocalUpdatedDate);

    /// <summary>Whether something has to be uploaded. A change just after an upload, or during it, is not lost within the 10 seconds.</summary>
    public static bool IsNewerHere(this ICloudDatabaseSynced synced) => !synced.IsKnownToCloud() ||
        synced.LocalUpdatedDate.IsNewerThan(synced.CloudUpdatedDate) || !synced.IsNewerInCloud() && synced.GetPushedData().Any();
}
