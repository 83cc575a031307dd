namespace Norvane;

/// <summary>A download of documents, with its results.</summary>
public class CloudDatabaseDataDownloadRequest
{
    public CloudDatabaseDownloadRequestedData DownloadedRequestedData = new();
    public Action? onDownloadCompleted;
    /// <summary>One response for each table that was read.</summary>
    public List<DatabaseDataReceivedResponse> DownloadedData = [];
    /// <summary>Set if nothing could be read at all.</summary>
    public string? ErrorMessage;

    /// <summary>
    /// Every requested table must have arrived, or older local values would later overwrite the missing ones. For a missing document, an
    /// empty one arrives.
    /// </summary>
    public bool IsSucceeded => string.IsNullOrEmpty(ErrorMessage) && DownloadedData.Count > 0
        && DownloadedRequestedData.DatabaseTablesToDownload.Keys.All(HasArrived);

    bool HasArrived(string table) => DownloadedData.Exists(response => response.DocumentId == table && response.IsSucceed);
}

public class CloudDatabaseDownloadRequestedData
{
    readonly HashSet<string> _wholeTables = [];

    /// <summary>The fields to read from each table; all if there are none.</summary>
    public Dictionary<string, List<string>> DatabaseTablesToDownload = [];

    /// <summary>Adds fields of a table. Without fields, the whole table is requested, even if fields are added later.</summary>
    public void AddTableToDownload(string tableName, params IReadOnlyCollection<string> fieldsToDownload)
    {
        if (!DatabaseTablesToDownload.TryGetValue(tableName, out var fields)) DatabaseTablesToDownload.Add(tableName, fields = []);
        if (fieldsToDownload.Count == 0) _wholeTables.Add(tableName);
        if (_wholeTables.Contains(tableName)) fields.Clear();
        else fields.AddRange(fieldsToDownload);
    }
}

/// <summary>An upload of documents, with its results.</summary>
public class UploadDatabaseDataToCloudRequest
{
    public CloudDatabaseUploadRequestedData UploadedData = new();
    public Action? OnDataUploadCompleted;
    /// <summary>One response for each table that was written.</summary>
    public List<DatabaseDataUploadedResponse> UploadCompletedData = [];

    public bool IsSucceed => UploadCompletedData.Count > 0 && UploadCompletedData.Count == UploadedData.UpdatedTables.Count &&
        UploadCompletedData.TrueForAll(response => response.ErrorMessage is null);
}

public class CloudDatabaseUploadRequestedData
{
    readonly Dictionary<string, CloudUploadedDatabaseTableData> _updatedTablesDict = [];

    /// <summary>In the order in which they were added.</summary>
    public List<CloudUploadedDatabaseTableData> UpdatedTables = [];
    /// <summary>The data sets whose upload time has to be recorded.</summary>
    public List<string> UpdatedDataSets = [];

    public CloudUploadedDatabaseTableData GetOrCreateTable(string tableName)
    {
        if (_updatedTablesDict.TryGetValue(tableName, out var known)) return known;
        var table = new CloudUploadedDatabaseTableData { UpdatedTable = tableName };
        _updatedTablesDict.Add(tableName, table);
        UpdatedTables.Add(table);
        return table;
    }
}

public class CloudUploadedDatabaseTableData
{
    public string UpdatedTable = "";
    public Dictionary<string, object?> UpdatedFields = [];
    /// <summary>The data sets that contain the fields.</summary>
    public List<ICloudDatabaseSynced> UpdatedData = [];
}

/// <summary>An upload of selected data sets only.</summary>
public class CloudDatabaseSpecifiedUploadRequest
{
    /// <summary>If true, sends all values, not only the changed ones.</summary>
    public bool ForceFullUpload;
    public List<ICloudDatabaseSynced> DataToUpload = [];
    public CloudDatabaseUploadRequestedData FilledUploadData = new();
}
