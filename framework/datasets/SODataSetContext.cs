namespace Norvane;

/// <summary>A data asset that owns data sets without being an actor. They live as long as the asset is loaded.</summary>
public abstract class SODataSetContext : DataAsset, IDataSetContext
{
    [Authored] string _categoryID = DataSet.DefaultCategoryString;
    [Authored] string _persistenceID = "";
    IDataSetContext? _userContext;
    bool _isDataPrepared;

    public event Action<IDataSetContext, IDataSetContext?, IDataSetContext?>? onUserContextChanged;
    public event Action<IDataSetContext>? requestRemoveData;
    public event Action<IDataSetContext>? onDataReady;
    public event Action<IDataSetContext>? onBeforePrepareData;
    public event Action<IDataSetContext>? onAllowAdditionalDataOnInitialize;
    public event Action<IDataSetContext>? onRequestSaveData;

    public IDataSetContext? UserContext
    {
        get => _userContext;
        set
        {
            if (ReferenceEquals(_userContext, value)) return;
            var old = _userContext;
            _userContext = value;
            onUserContextChanged?.Invoke(this, old, value);
        }
    }

    public bool IsDataPrepared => _isDataPrepared;
    public bool IsDefaultBlueprintInstance => false;
    public bool IsInstance => true;
    public EngineObject DataSetManifestObject => this;
    public virtual string CategoryID { get => _categoryID; set => _categoryID = value; }
    public string PersistenceID { get => _persistenceID; set => _persistenceID = value; }

    /// <summary>The installers of this context, in the order of installation.</summary>
    protected abstract IEnumerable<IDataSetInstaller> GetInstallers();

    public void PrepareDataIfNot()
    {
        if (_isDataPrepared) return;
        onBeforePrepareData?.Invoke(this);
        foreach (var installer in GetInstallers()) installer.InstallField(this);
        onAllowAdditionalDataOnInitialize?.Invoke(this);
        _isDataPrepared = true;
        onDataReady?.Invoke(this);
    }

    public void SaveContextData() => onRequestSaveData?.Invoke(this);

    /// <summary>Removes all data sets of this context. They can be prepared again later.</summary>
    public void RemoveData()
    {
        requestRemoveData?.Invoke(this);
        _isDataPrepared = false;
    }

    /// <summary>Returns the installers by install ID; for duplicate IDs the first one wins.</summary>
    public Dictionary<string, IDataSetInstaller> GetInstallerDictionary() =>
        GetInstallers().DistinctBy(installer => installer.InstallID).ToDictionary(installer => installer.InstallID);
}
