using System.Runtime.InteropServices;

namespace Norvane;

/// <summary>When each synced data set last changed, here and in the cloud, in UTC.</summary>
[LocalSave]
public class DS_SyncDataSaveDates : DataSet
{
    /// <summary>The table that holds the cloud's dates.</summary>
    public const string TableName = "DatasetUpdateTime";

    [Authored] Dictionary<string, DateTime> _cloudDatasetUpdateDates = [];
    [Authored] Dictionary<string, DateTime> _localDatasetUpdateDates = [];
    [Authored] Dictionary<string, List<string>> _downloadForcedFields = [];

    public Dictionary<string, DateTime> CloudDatasetUpdateDates => _cloudDatasetUpdateDates;
    public Dictionary<string, DateTime> LocalDatasetUpdateDates => _localDatasetUpdateDates;
    /// <summary>For each table, the fields that the next sync fetches in any case.</summary>
    public Dictionary<string, List<string>> DownloadForcedFields => _downloadForcedFields;
}

/// <summary>The dates of the running game.</summary>
static class SyncDates
{
    public static Dictionary<string, DateTime> Cloud => GlobalDataSets.GetOrAddDataset<DS_SyncDataSaveDates>().CloudDatasetUpdateDates;
    public static Dictionary<string, DateTime> Local => GlobalDataSets.GetOrAddDataset<DS_SyncDataSaveDates>().LocalDatasetUpdateDates;

    /// <summary>A name that was never dated gets the lowest date.</summary>
    public static DateTime Read(Dictionary<string, DateTime> dates, string name) => CollectionsMarshal.GetValueRefOrAddDefault(dates, name, out _);

    /// <summary>Now, unless the cloud has a later date: the clocks of two computers differ, and what has just changed here is never the older side.</summary>
    public static DateTime NowOrLater(string name) => Cloud.GetValueOrDefault(name) is var known && known > Clock.UtcTime ? known : Clock.UtcTime;
}

/// <summary>Tells which side has the newer values. Dates that differ by 10 seconds or less count as the same.</summary>
public static class SyncDateRules
{
    static readonly TimeSpan _margin = TimeSpan.FromSeconds(10);

    /// <summary>Whether the first date is so much later that its side counts as newer.</summary>
    public static bool IsNewerThan(this DateTime date, DateTime other) => date - other > _margin;

    /// <summary>Whether the cloud has ever had values of this data set.</summary>
    public static bool IsKnownToCloud(this ICloudDatabaseSynced synced) => SyncDates.Cloud.GetValueOrDefault(synced.DataSetName) != default;

    public static bool IsNewerInCloud(this ICloudDatabaseSynced synced) => synced.IsKnownToCloud() && synced.CloudUpdatedDate.IsNewerThan(synced.LocalUpdatedDate);

    /// <summary>Whether something has to be uploaded. A change just after an upload, or during it, is not lost within the 10 seconds.</summary>
    public static bool IsNewerHere(this ICloudDatabaseSynced synced) => !synced.IsKnownToCloud() ||
        synced.LocalUpdatedDate.IsNewerThan(synced.CloudUpdatedDate) || !synced.IsNewerInCloud() && synced.GetPushedData().Any();
}
