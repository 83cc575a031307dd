namespace Blastrix;

/// <summary>The saved data of a mission section: whether it is unlocked, and its claimed missions.</summary>
/// <remarks>Errors of listeners are caught, so that a claimed mission always gets its reward.</remarks>
public class DS_MissionSectionPersistent : DS_CloudDatabaseSynced, IMissionsClaimedInfoProvider, IInitializedNorvaneObject<ItemKeyProvider>
{
    [CloudSyncedVariable, Authored] BoolSyncVar _isUnlocked = new();
    /// <summary>Minimized keys, in the order of the claims.</summary>
    [CloudSyncedVariable] public StringListSyncVar ClaimedMissions = new();
    /// <summary>All sections share one cloud document; this is the suffix of the section's fields.</summary>
    public string DataSetNameIdentifier = "";
    ItemKeyProvider _itemKeyProvider = null!;

    /// <summary>Raised with the section and its new state.</summary>
    public event Action<ItemKeyProvider, bool>? onIsUnlockedChanged;
    public event Action<ItemKeyProvider>? OnMissionClaimed;
    /// <summary>Raised with the section and the mission, after <see cref="OnMissionClaimed"/>.</summary>
    public event Action<ItemKeyProvider, ItemKeyProvider>? OnMissionClaimedWithSectionKey;

    public bool IsInitialized { get; set; }
    public override string TableName => "Mission";

    public bool IsUnlocked
    {
        get => _isUnlocked.Value;
        set
        {
            if (_isUnlocked.Value == value) return;
            _isUnlocked.Value = value;
            onIsUnlockedChanged.InvokeSafe(_itemKeyProvider, value);
            if (IsPersistent) SaveData(null);
        }
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IMissionsClaimedInfoProvider>(context);
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        _isUnlocked ??= new();
        ClaimedMissions ??= new();
        (OnMissionClaimed, OnMissionClaimedWithSectionKey) = (null, null);
        base.OnInitializeData(context);
    }

    public void Initialize(ItemKeyProvider initializeParameter)
    {
        _itemKeyProvider = initializeParameter;
        IsInitialized = true;
        ClaimedMissions.IntroduceDatabaseSynced(this);
        ClaimedMissions.onElementAdded -= OnClaimedMissionsElementAdded;
        ClaimedMissions.onElementAdded += OnClaimedMissionsElementAdded;
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        ClaimedMissions.onElementAdded -= OnClaimedMissionsElementAdded;
    }

    public bool IsMissionClaimed(ItemKeyProvider missionKey) => ClaimedMissions.Contains(missionKey.MinimizedKey);

    public void ClaimMission(ItemKeyProvider missionKey)
    {
        if (!IsMissionClaimed(missionKey)) ClaimedMissions.Add(missionKey.MinimizedKey);
    }

    /// <summary>Updates the lists without raising the events for claims.</summary>
    public override void OnVariablesFetched(Dictionary<string, object?> dataBody)
    {
        ClaimedMissions.onElementAdded -= OnClaimedMissionsElementAdded;
        try { base.OnVariablesFetched(dataBody); }
        finally
        {
            if (IsInitialized) ClaimedMissions.onElementAdded += OnClaimedMissionsElementAdded;
        }
    }

    protected override IEnumerable<(string Name, ISyncVar Variable)> GetSyncedVariables() =>
        base.GetSyncedVariables().Select(synced => ($"{synced.Name}_{DataSetNameIdentifier}", synced.Variable));

    void OnClaimedMissionsElementAdded(string minimizedKey)
    {
        if (!GlobalDataSets.TryGetDataSet<InventoryRepresentationKeeper>(out var keeper)) return;
        if (!keeper.KnownItemMinimizedKeys.TryGetValue(minimizedKey, out var mission)) return;
        OnMissionClaimed.InvokeSafe(mission);
        OnMissionClaimedWithSectionKey.InvokeSafe(_itemKeyProvider, mission);
    }
}
