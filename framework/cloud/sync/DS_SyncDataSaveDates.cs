using System.Runtime.InteropServices;

namespace Norvane;

/// <summary>When each synced data set was last changed, here and in the cloud, in UTC.</summary>
[LocalSave]
public class DS_SyncDataSaveDates : DataSet
{
    /// <summary>The table with the cloud's dates.</summary>
    public const string TableName = "DatasetUpdateTime";

    [Authored] Dictionary<string, DateTime> _cloudDatasetUpdateDates = [];
    [Authored] Dictionary<string, DateTime> _localDatasetUpdateDates = [];
    [Authored] Dictionary<string, List<string>> _downloadForcedFields = [];

    public Dictionary<string, DateTime> CloudDatasetUpdateDates => _cloudDatasetUpdateDates;
    public Dictionary<string, DateTime> LocalDatasetUpdateDates => _localDatasetUpdateDates;
    /// <summary>For each table, the fields that the next sync must download.</summary>
    public Dictionary<string, List<string>> DownloadForcedFields => _downloadForcedFields;
}

/// <summary>The dates of the running game.</summary>
static class SyncDates
{
    public static Dictionary<string, DateTime> Cloud => GlobalDataSets.GetOrAddDataset<DS_SyncDataSaveDates>().CloudDatasetUpdateDates;
    public static Dictionary<string, DateTime> Local => GlobalDataSets.GetOrAddDataset<DS_SyncDataSaveDates>().LocalDatasetUpdateDates;

    /// <summary>Returns the minimum date for an unknown name.</summary>
    public static DateTime Read(Dictionary<string, DateTime> dates, string name) =>
        CollectionsMarshal.GetValueRefOrAddDefault(dates, name, out _);

    /// <summary>
    /// Returns the current time, or the cloud's date if that is later. The clocks of two computers can differ, but a value that has just
    /// been changed here must never seem older.
    /// </summary>
    public static DateTime NowOrLater(string name) =>
        Cloud.GetValueOrDefault(name) is var known && known > Clock.UtcTime ? known : Clock.UtcTime;
}

/// <summary>Decides which side has the newer values. Dates that differ by up to 10 seconds count as equal.</summary>
public static class SyncDateRules
{
    static readonly TimeSpan _margin = TimeSpan.FromSeconds(10);

    /// <summary>Returns whether the first date is late enough to count as newer.</summary>
    public static bool IsNewerThan(this DateTime date, DateTime other) => date - other > _margin;

    /// <summary>Returns whether the cloud has ever had values of this data set.</summary>
    public static bool IsKnownToCloud(this ICloudDatabaseSynced synced) => SyncDates.Cloud.GetValueOrDefault(synced.DataSetName) != default;

    public static bool IsNewerInCloud(this ICloudDatabaseSynced synced) =>
        synced.IsKnownToCloud() && synced.CloudUpdatedDate.IsNewerThan(synced.LocalUpdatedDate);

    /// <summary>
    /// Returns whether the data set has to be uploaded. This includes changes just after or during an upload, in spite of the margin of 10
    /// seconds.
    /// </summary>
    public static bool IsNewerHere(this ICloudDatabaseSynced synced) => !synced.IsKnownToCloud() ||
        synced.LocalUpdatedDate.IsNewerThan(synced.CloudUpdatedDate) || !synced.IsNewerInCloud() && synced.GetPushedData().Any();
}
