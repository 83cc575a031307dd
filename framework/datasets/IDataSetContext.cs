namespace Norvane;

public interface IDataSetRemoveRequester
{
    /// <summary>Raised once, when the context's data sets must be removed.</summary>
    event Action<IDataSetContext> requestRemoveData;
}

public interface IDataSetActionExecutioner : ICastableInterface
{
    void ExecuteDataSetAction<T>(Action<T>? action) where T : class;
    void ExecuteDataSetAction<T>(int index, Action<T>? action) where T : class;
    void ExecuteDataSetAction<T>(string dataID, Action<T>? action) where T : class;
}

/// <summary>
/// An owner of data sets: an actor, or a data asset such as an item. It stores them by type, by type and key, or in an array per type.
/// </summary>
public interface IDataSetContext : ICastableInterface, IEngineObjectInterface, IDataSetRemoveRequester
{
    IDataSetContext? UserContext { get; set; }
    /// <summary>Raised when the user changes, with this context, the old user and the new user.</summary>
    event Action<IDataSetContext, IDataSetContext?, IDataSetContext?> onUserContextChanged;
    bool IsDataPrepared { get; }
    /// <summary>Whether this is the instance that answers data lookups on its blueprint.</summary>
    bool IsDefaultBlueprintInstance { get; }
    /// <summary>False only for a blueprint.</summary>
    bool IsInstance { get; }
    EngineObject? DataSetManifestObject { get; }

    /// <summary>Returns the data set; throws if there is none.</summary>
    T GetDataSet<T>() where T : class;
    T? TryGetDataSet<T>() where T : class;
    bool TryGetDataSet<T>([NotNullWhen(true)] out T? data) where T : class;
    T GetDataSet<T>(int dataIndex) where T : class;
    bool TryGetDataSet<T>(int dataIndex, [NotNullWhen(true)] out T? data) where T : class;
    T GetDataSet<T>(string dataID) where T : class;
    T? TryGetDataSet<T>(string dataID) where T : class;
    bool TryGetDataSet<T>(string dataID, [NotNullWhen(true)] out T? data) where T : class;

    /// <summary>Installs the data set. The context owns it, so it initializes and removes it.</summary>
    void SetDataSet<T>(T? dataSet) where T : class;
    void SetDataSet<T>(T? dataSet, string key) where T : class;
    /// <summary>Makes the data set available in this context without taking ownership.</summary>
    void ShareDataSet<T>(T dataSet) where T : class;
    void ShareDataSet<T>(T dataSet, string key) where T : class;
    void UnShareDataSet<T>(T dataSet) where T : class;
    void UnShareDataSet<T>(T dataSet, string key) where T : class;

    event Action<IDataSetContext> onDataReady;
    event Action<IDataSetContext> onBeforePrepareData;
    /// <summary>Raised during initialization, so that late installers can add their data sets.</summary>
    event Action<IDataSetContext> onAllowAdditionalDataOnInitialize;
    event Action<IDataSetContext> onRequestSaveData;
    string CategoryID { get; set; }
    string PersistenceID { get; set; }
    void PrepareDataIfNot();
    void SaveContextData();
}
