namespace Blastrix;

/// <summary>All runes, their positions in the ground, and the number of slots.</summary>
public class DS_RuneGlobal : DataSet<DS_RuneGlobal>
{
    public ItemRepresentationList RuneList;
    public int DefaultRuneSlotCount = 3;
    public List<RunePlacementData> RunePlacementDataList = [];
    /// <summary>Owning this item adds one slot.</summary>
    public ItemKeyProvider RuneSlotCountExpanderKey;
    public ItemKeyProvider RuneItemBoxKey;

    /// <summary>Not saved: the slot service calculates it at every start.</summary>
    public int RuneSlotCount { get; internal set; }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        RuneSlotCount = DefaultRuneSlotCount;
    }
}

/// <summary>The position of a rune's box in the ground.</summary>
public class RunePlacementData
{
    public ItemKeyProvider? RuneKey;
    public ItemKeyProvider? FoundMap;
    /// <summary>If true, opening the box unlocks the rune at once. Otherwise the player brings a rune box home.</summary>
    public bool IsDirectUnlock;
    public float PlacedDepth;
}

/// <summary>The runes in slots, and found runes that are still in their boxes.</summary>
public class DS_RuneGlobalPersistent : DS_CloudDatabaseSynced
{
    /// <summary>The full item key for each slot; null or empty for a free slot.</summary>
    [CloudSyncedVariable] public StringListSyncVar RuneSlots = new();
    /// <summary>Minimized keys, oldest first. The misspelt name is a field in the cloud: keep it.</summary>
    [CloudSyncedVariable] public StringListSyncVar AvaitingRuneUnlocks = new();

    public override string TableName => "Equipments";

    // Create the lists before the base class collects the synced variables.
    protected override void OnInitializeData(IDataSetContext? context)
    {
        RuneSlots ??= new();
        AvaitingRuneUnlocks ??= new();
        base.OnInitializeData(context);
    }

    public bool IsRuneMarkedToUnlock(ItemKeyProvider runeKey) => IsRuneMarkedToUnlock(runeKey.MinimizedKey);
    public bool IsRuneMarkedToUnlock(string minimizedKey) => AvaitingRuneUnlocks.Contains(minimizedKey);
}

public class MNF_RuneGlobal : MBDataSetManifest
{
    public DSInstaller<DS_RuneGlobal> RuneGlobal = new();
    public DSInstaller<DS_RuneGlobalPersistent> RuneGlobalPersistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        RuneGlobal.InstallField(actor);
        RuneGlobalPersistent.InstallField(actor);
    }

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [RuneGlobal, RuneGlobalPersistent];
}

[Toolkit]
public class SOManifest_RuneGlobal : SODataSetManifest
{
    public DSInstaller<DS_RuneGlobal> RuneGlobal = new();
    public DSInstaller<DS_RuneGlobalPersistent> RuneGlobalPersistent = new();

    // An asset outlives its installation, so start with new data each time.
    public override IEnumerable<IDataSetInstaller> GetInstallers()
    {
        RuneGlobalPersistent.DataSet = new();
        return [RuneGlobal, RuneGlobalPersistent];
    }

    protected override void OnAfterInstallData(IDataSetContext? context)
    {
        base.OnAfterInstallData(context);
        RuneGlobalPersistent.DataSet = GlobalDataSets.GetDataSet<DS_RuneGlobalPersistent>();
    }
}
