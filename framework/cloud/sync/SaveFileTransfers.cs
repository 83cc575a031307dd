/*
 * Carries the data of save file transfers. A caller fills the requested list of a request and may
 * set the callback; the service sorts the files into the result collections and then invokes it.
 * The response classes describe one file each and are what the services raise as events along the
 * way.
 */
namespace Norvane;

/// <summary>A download of save files, with its results.</summary>
public class CloudSaveFileDownloadRequest
{
    /// <summary>
    /// Set before the download starts; its order decides which response belongs to which file.
    /// </summary>
    public List<CloudSaveFile> DownloadRequestedFiles = [];
    public Dictionary<CloudSaveFile, byte[]> DownloadedData = [];
    /// <summary>Files that do not exist in the cloud. This is not an error.</summary>
    public List<CloudSaveFile> MissingCloudSaveFiles = [];
    public List<CloudSaveFile> DownloadFailedFiles = [];
    public Action? onDownloadCompleted;
}

/// <summary>An upload of save files, with its results.</summary>
public class CloudSaveFileUploadRequest
{
    /// <summary>
    /// The upload edits this list: files without contents are removed, and the other save files are
    /// added when the main file is among them.
    /// </summary>
    public List<CloudSaveFile> UploadRequestedFiles = [];
    public Dictionary<CloudSaveFile, byte[]> UploadedData = [];
    public List<CloudSaveFile> UploadFailedFiles = [];
    public Action? onUploadCompleted;
}

public class CloudSaveFileDownloadedResponse(CloudSaveFile? file, byte[]? data, string? errorMessage)
{
    public CloudSaveFileDownloadedResponse(CloudSaveFile? file, byte[]? data) : this(file, data, null) { }
    /// <summary>
    /// A plain null as second argument fits both short constructors and does not compile, so it
    /// needs a type.
    /// </summary>
    public CloudSaveFileDownloadedResponse(CloudSaveFile? file, string? errorMessage) : this(file, null, errorMessage) { }

    public CloudSaveFile? DownloadedRequestedFile => file;
    public byte[]? File => data;
    public string? ErrorMessage => errorMessage;
    /// <summary>
    /// Only the message counts: null data without a message is still a success.
    /// </summary>
    public bool IsSucceed => string.IsNullOrEmpty(errorMessage);
}

public class CloudSaveFileUploadedResponse(CloudSaveFile? file, byte[]? data, string? errorMessage)
{
    public CloudSaveFileUploadedResponse(CloudSaveFile? file, byte[]? data) : this(file, data, null) { }
    public CloudSaveFileUploadedResponse(CloudSaveFile? file, string? errorMessage) : this(file, null, errorMessage) { }

    /// <summary>The uploaded file.</summary>
    public CloudSaveFile? DownloadedRequestedFile => file;
    public byte[]? File => data;
    public string? ErrorMessage => errorMessage;
    public bool IsSucceed => string.IsNullOrEmpty(errorMessage);
}
