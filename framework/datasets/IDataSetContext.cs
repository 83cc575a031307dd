namespace Norvane;

public interface IDataSetRemoveRequester
{
    /// <summary>Raised once, when the context's data must go.</summary>
    event Action<IDataSetContext> requestRemoveData;
}

public interface IDataSetActionExecutioner : ICastableInterface
{
    void ExecuteDataSetAction<T>(Action<T>? action) where T : class;
    void ExecuteDataSetAction<T>(int index, Action<T>? action) where T : class;
    void ExecuteDataSetAction<T>(string dataID, Action<T>? action) where T : class;
}

/// <summary>
/// Whose state it is: an actor, or a data asset that stands for an item. Data sets lie in it under their type, under type
/// and key, or in an array of their type.
/// </summary>
public interface IDataSetContext : ICastableInterface, IEngineObjectInterface, IDataSetRemoveRequester
{
    IDataSetContext? UserContext { get; set; }
    /// <summary>The context, its old user context, the new one.</summary>
    event Action<IDataSetContext, IDataSetContext?, IDataSetContext?> onUserContextChanged;
    bool IsDataPrepared { get; }
    /// <summary>Whether this stands in for a blueprint when code asks the blueprint for its data.</summary>
    bool IsDefaultBlueprintInstance { get; }
    /// <summary>False only for a blueprint.</summary>
    bool IsInstance { get; }
    EngineObject? DataSetManifestObject { get; }

    /// <summary>The data set; an error if there is none.</summary>
    T GetDataSet<T>() where T : class;
    T? TryGetDataSet<T>() where T : class;
    bool TryGetDataSet<T>([NotNullWhen(true)] out T? data) where T : class;
    T GetDataSet<T>(int dataIndex) where T : class;
    bool TryGetDataSet<T>(int dataIndex, [NotNullWhen(true)] out T? data) where T : class;
    T GetDataSet<T>(string dataID) where T : class;
    T? TryGetDataSet<T>(string dataID) where T : class;
    bool TryGetDataSet<T>(string dataID, [NotNullWhen(true)] out T? data) where T : class;

    /// <summary>Installs the data set as the context's own.</summary>
    void SetDataSet<T>(T? dataSet) where T : class;
    void SetDataSet<T>(T? dataSet, string key) where T : class;
    /// <summary>Makes the data set reachable here without owning it.</summary>
    void ShareDataSet<T>(T dataSet) where T : class;
    void ShareDataSet<T>(T dataSet, string key) where T : class;
    void UnShareDataSet<T>(T dataSet) where T : class;
    void UnShareDataSet<T>(T dataSet, string key) where T : class;

    event Action<IDataSetContext> onDataReady;
    event Action<IDataSetContext> onBeforePrepareData;
    /// <summary>The moment at which late installers add their data.</summary>
    event Action<IDataSetContext> onAllowAdditionalDataOnInitialize;
    event Action<IDataSetContext> onRequestSaveData;
    string CategoryID { get; set; }
    string PersistenceID { get; set; }
    void PrepareDataIfNot();
    void SaveContextData();
}
