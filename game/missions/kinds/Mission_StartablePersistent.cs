namespace Blastrix;

/// <summary>Base class for missions that save their own progress. Starting one with another ID creates a new record.</summary>
public abstract class Mission_StartablePersistent<T>
    : IMission, IStartableMission, IPersistentMissionData, IInitializedNorvaneObject<IDataSetContext?>
    where T : PersistentMissionData
{
    IDataSetContext? _context;
    IInventory? _inventory;

    public bool IsInitialized { get; set; }
    public bool IsStarted { get; private set; }
    /// <summary>Null unless the mission is started.</summary>
    public T? PersistentData { get; private set; }

    protected IInventory Inventory => _inventory ??= GlobalDataSets.GetDataSet<IInventory>();
    protected virtual string SaveID => _context?.PersistenceID ?? "Global_" + GetType().Name;
    protected virtual string FilePath => (_context?.CategoryID ?? DataSet.DefaultCategoryString) + SaveStore.Extension;

    public virtual void Initialize(IDataSetContext? ownerContext)
    {
        (IsStarted, IsInitialized) = (false, true);
        (PersistentData, _inventory) = (null, null);
        _context = ownerContext;
    }

    public virtual void Start(string startID)
    {
        if (IsStarted)
        {
            Log.Exception(new InvalidOperationException("Can not start a mission that is already started, stop it first"));
            return;
        }
        var stored = SaveStore.Local.Load<T?>(SaveID, FilePath, null);
        PersistentData = stored?.StartID == startID ? stored : CreatePersistentData();
        PersistentData.StartID = startID;
        IsStarted = true;
        OnStarted();
    }

    public virtual void Stop()
    {
        if (!IsStarted) return;
        SaveData();
        IsStarted = false;
        OnStopped();
        PersistentData = null;
    }

    public virtual void SaveData()
    {
        if (IsStarted) SaveStore.Local.Save(SaveID, FilePath, PersistentData);
    }

    public abstract bool IsCompleted();
    public abstract float GetTargetProgress();
    public abstract float GetCurrentProgress();
    public abstract string? GetName();
    public abstract string? GetDescription();
    public abstract string? GetProgressText();

    protected abstract T CreatePersistentData();
    protected virtual void OnStarted() { }
    protected virtual void OnStopped() { }
}

public class PersistentMissionData
{
    public string StartID = "";
}
