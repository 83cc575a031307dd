namespace Norvane;

/// <summary>
/// Reads and writes the player's cloud documents, one per table. Failures are reported in the response, which is returned and also passed
/// to the callback.
/// </summary>
public interface IFirebaseFireStoreService : IBindableData
{
    bool IsReady { get; }
    /// <summary>Direct access to the documents, for queries that the service does not offer; null until the backend is open.</summary>
    IDocuments? GetFireStore();
    /// <summary>Merges the fields into the document, which is created if needed.</summary>
    Task<DatabaseDataUploadedResponse> SetDocument(string collection, Dictionary<string, object?> data,
        Action<DatabaseDataUploadedResponse>? documentUploadedResponse = null);
    /// <summary>Replaces the fields of an existing document.</summary>
    Task<DatabaseDataUploadedResponse> UpdateDocument(string collection, Dictionary<string, object?> data,
        Action<DatabaseDataUploadedResponse>? documentUploadedResponse = null);
    void DeleteDocument(string collection);
    Task<bool> DeleteAllDocuments(IReadOnlyCollection<string> documentList, Action<bool>? onDeleteCompleted = null);
    /// <summary>For a missing document, the response is an empty one.</summary>
    /// <param name="specifiedFields">The fields to return; all if there are none.</param>
    Task<DatabaseDataReceivedResponse> GetDocument(string collection, Action<DatabaseDataReceivedResponse>? onDocumentReceived = null,
        IReadOnlyCollection<string>? specifiedFields = null);
}

/// <param name="DocumentId">The table.</param>
public readonly record struct DatabaseDataUploadedResponse(string DocumentId, Dictionary<string, object?>? Data, string? ErrorMessage)
{
    public DatabaseDataUploadedResponse(string documentId, Dictionary<string, object?> data) : this(documentId, data, null) { }
    public DatabaseDataUploadedResponse(string documentId, string errorMessage) : this(documentId, null, errorMessage) { }

    public bool IsSucceeded => string.IsNullOrEmpty(ErrorMessage);
    /// <summary>True if another computer has changed the document first, so that repeating the call is useless.</summary>
    public bool IsConflict { get; init; }
}

/// <param name="DocumentId">The table.</param>
public readonly record struct DatabaseDataReceivedResponse(string DocumentId, Dictionary<string, object?>? Data, string? ErrorMessage)
{
    public DatabaseDataReceivedResponse(string documentId, Dictionary<string, object?> data) : this(documentId, data, null) { }
    public DatabaseDataReceivedResponse(string documentId, string errorMessage) : this(documentId, null, errorMessage) { }

    public bool IsSucceed => string.IsNullOrEmpty(ErrorMessage);
}

public class FirebaseFireStoreService : BackendServiceProcess<IFirebaseFireStoreService>, IFirebaseFireStoreService
{
    public IDocuments? GetFireStore() => IsReady ? Backend.Documents : null;

    public Task<DatabaseDataUploadedResponse> SetDocument(string collection, Dictionary<string, object?> data,
        Action<DatabaseDataUploadedResponse>? documentUploadedResponse = null) =>
        Write("adding", collection, data, Backend.Documents.Set, documentUploadedResponse);

    public Task<DatabaseDataUploadedResponse> UpdateDocument(string collection, Dictionary<string, object?> data,
        Action<DatabaseDataUploadedResponse>? documentUploadedResponse = null) =>
        Write("updating", collection, data, Backend.Documents.Update, documentUploadedResponse);

    static async Task<DatabaseDataUploadedResponse> Write(string verb, string collection, Dictionary<string, object?> data,
        Func<string, Dictionary<string, object?>, Task> write, Action<DatabaseDataUploadedResponse>? callback)
    {
        DatabaseDataUploadedResponse response;
        if (string.IsNullOrEmpty(PlayerId)) response = new(collection, "AuthenticationID is null");
        else
            try
            {
                await write(collection, data);
                response = new(collection, data);
            }
            catch (Exception error)
            {
                CloudException.Report($"#CLOUD | Error {verb} document: {collection}", error);
                response = new(collection, error.Message) { IsConflict = error is CloudException { Failure: CloudFailure.Conflict } };
            }
        callback?.Invoke(response);
        return response;
    }

    public async Task<DatabaseDataReceivedResponse> GetDocument(string collection,
        Action<DatabaseDataReceivedResponse>? onDocumentReceived = null, IReadOnlyCollection<string>? specifiedFields = null)
    {
        DatabaseDataReceivedResponse response;
        try
        {
            var fields = await Backend.Documents.Get(collection);
            if (specifiedFields is { Count: > 0 })
                foreach (var name in fields.Keys.Except(specifiedFields).ToArray()) fields.Remove(name);
            response = new(collection, fields);
        }
        catch (Exception error)
        {
            CloudException.Report("#CLOUD | Error getting document: " + collection, error);
            response = new(collection, error.Message);
        }
        onDocumentReceived?.Invoke(response);
        return response;
    }

    public void DeleteDocument(string collection) => TryDelete(collection).Forget(this);

    public async Task<bool> DeleteAllDocuments(IReadOnlyCollection<string> documentList, Action<bool>? onDeleteCompleted = null)
    {
        var isDeleted = (await Task.WhenAll(documentList.Select(TryDelete))).All(done => done);
        onDeleteCompleted?.Invoke(isDeleted);
        return isDeleted;
    }

    static async Task<bool> TryDelete(string collection)
    {
        try
        {
            await Backend.Documents.Delete(collection);
            return true;
        }
        catch (Exception error)
        {
            CloudException.Report("#CLOUD | Error deleting document: " + collection, error);
            return false;
        }
    }
}
