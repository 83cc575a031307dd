namespace Norvane;

/// <summary>
/// Base class for items that contain their own data, from icon to price, in one asset. Derived classes define the data sets.
/// </summary>
public abstract class ItemKeyProviderDataSetContext
    : ItemKeyProvider, IDataSetContext, IInitializedNorvaneObject<ItemKeyProvider>
{
    [Authored] string _categoryID = DataSet.DefaultCategoryString;
    [Authored] string _persistenceID = "";
    [Authored] bool _minimizeInfo;
    [Authored] bool _autoInstallToSystem = true;
    /// <summary>The lists to which the item is added when content is loaded, so that the lists do not have to contain it.</summary>
    [Authored] List<ItemRepresentationList> _lists = [];
    [Authored] int _listOrder;
    readonly ItemAnnouncement _announcement;
    IDataSetContext? _userContext;
    IDataSetInstaller[] _installers = [];

    protected ItemKeyProviderDataSetContext() => _announcement = new(registry =>
    {
        if (!registry.Contains(Key)) registry.AddItem(this, this, false);
    });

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

    public bool IsDataPrepared { get; private set; }
    public bool IsInitialized { get; set; }
    public bool IsDefaultBlueprintInstance => false;
    public bool IsInstance => true;
    public EngineObject DataSetManifestObject => this;
    public bool AutoInstallToSystem => _autoInstallToSystem;
    internal List<ItemRepresentationList> Lists => _lists;
    internal int ListOrder => _listOrder;
    public override bool MinimizeInfo => _minimizeInfo;
    public virtual string CategoryID { get => _categoryID; set => _categoryID = value; }
    public string PersistenceID { get => _persistenceID; set => _persistenceID = value; }

    /// <summary>Returns the installers of the item's data sets, in the order of installation.</summary>
    public abstract IDataSetInstaller[] GetInstallers();

    protected override void WhenEnabled()
    {
        if (_autoInstallToSystem) _announcement.Make();
    }

    protected override void WhenDisabled()
    {
        if (_autoInstallToSystem) _announcement.Withdraw();
    }

    public void PrepareDataIfNot()
    {
        if (IsDataPrepared) return;
        IsInitialized = false;
        onBeforePrepareData?.Invoke(this);
        _installers = GetInstallers();
        foreach (var installer in _installers) installer.InstallField(this);
        onAllowAdditionalDataOnInitialize?.Invoke(this);
        IsDataPrepared = true;
        onDataReady?.Invoke(this);
    }

    /// <summary>Passes the item and its key to each data set.</summary>
    public void Initialize(ItemKeyProvider item)
    {
        IsInitialized = true;
        foreach (var installer in _installers)
        {
            (installer.InstalledData as IInitializedNorvaneObject<ItemKeyProvider>)?.Initialize(item);
            (installer.InstalledData as IInitializedNorvaneObject<string>)?.Initialize(item.Key);
        }
    }

    /// <summary>Removes all data sets of the item. They can be prepared again.</summary>
    public void RemoveData()
    {
        requestRemoveData?.Invoke(this);
        IsDataPrepared = false;
    }

    public void SaveContextData() => onRequestSaveData?.Invoke(this);

    /// <summary>Returns the installers by install ID. For duplicate IDs, the first one is used.</summary>
    public Dictionary<string, IDataSetInstaller> GetInstallerDictionary() =>
        GetInstallers().DistinctBy(installer => installer.InstallID).ToDictionary(installer => installer.InstallID);
}
