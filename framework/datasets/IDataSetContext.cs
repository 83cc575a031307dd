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
public interface IDataSetContext : IDataSetActionExecutioner, IEngineObjectInterface, IDataSetRemoveRequester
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
    T GetDataSet<T>() where T : class => DataSetRegistry<T>.GetData(this);
    T? TryGetDataSet<T>() where T : class => TryGetDataSet<T>(out var data) ? data : null;
    bool TryGetDataSet<T>([NotNullWhen(true)] out T? data) where T : class => DataSetRegistry<T>.TryGetData(this, out data);
    T GetDataSet<T>(int dataIndex) where T : class => DataSetArrayRegistry<T>.Get(this, dataIndex);
    bool TryGetDataSet<T>(int dataIndex, [NotNullWhen(true)] out T? data) where T : class =>
        DataSetArrayRegistry<T>.TryGet(this, dataIndex, out data);
    T GetDataSet<T>(string dataID) where T : class => DataSetRegistry<T>.GetData(this, dataID);
    T? TryGetDataSet<T>(string dataID) where T : class => TryGetDataSet<T>(dataID, out var data) ? data : null;
    bool TryGetDataSet<T>(string dataID, [NotNullWhen(true)] out T? data) where T : class =>
        DataSetRegistry<T>.TryGetData(this, dataID, out data);

    /// <summary>Installs the data set. The context owns it, so it initializes and removes it.</summary>
    void SetDataSet<T>(T? dataSet) where T : class => DataSetRegistry<T>.SetData(this, dataSet);
    void SetDataSet<T>(T? dataSet, string key) where T : class => DataSetRegistry<T>.SetData(this, dataSet, key);
    /// <summary>Makes the data set available in this context without taking ownership.</summary>
    void ShareDataSet<T>(T dataSet) where T : class => DataSetRegistry<T>.ShareData(this, dataSet);
    void ShareDataSet<T>(T dataSet, string key) where T : class => DataSetRegistry<T>.ShareData(this, dataSet, key);
    void UnShareDataSet<T>(T dataSet) where T : class => DataSetRegistry<T>.UnShareData(this, dataSet);
    void UnShareDataSet<T>(T dataSet, string key) where T : class => DataSetRegistry<T>.UnShareData(this, dataSet, key);

    // Look up the data set first, so that a missing one is reported even without an action.
    void IDataSetActionExecutioner.ExecuteDataSetAction<T>(Action<T>? action) => Execute(GetDataSet<T>(), action);
    void IDataSetActionExecutioner.ExecuteDataSetAction<T>(int index, Action<T>? action) => Execute(GetDataSet<T>(index), action);
    void IDataSetActionExecutioner.ExecuteDataSetAction<T>(string dataID, Action<T>? action) => Execute(GetDataSet<T>(dataID), action);
    private static void Execute<T>(T data, Action<T>? action) => action?.Invoke(data);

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
