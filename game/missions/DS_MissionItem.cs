namespace Blastrix;

/// <summary>The item of a mission: its condition and its reward.</summary>
public class DS_MissionItem : DataSet, IInitializedNorvaneObject<ItemKeyProvider>
{
    /// <summary>The mission's cell in the mission panel.</summary>
    public LoadableReferenceHandlerSceneObject DisplayBlueprint = new();
    [Authored] IMissionStatusProvider? _missionStatusProvider;
    public ItemKeyProviderCountPack? Reward;
    [Authored] ItemKeyProvider? _missionRequestingMap;
    public IMission? Mission;
    /// <summary>True if it leads to the next act of the story. The base shows it while the story has no open section.</summary>
    public bool LeadsOn;
    ItemKeyProvider _itemKeyProvider = null!;

    public bool IsInitialized { get; set; }
    public bool IsCompleted => Mission!.IsCompleted();
    public bool IsMissionAvailable => _missionStatusProvider?.IsMissionAvailable() ?? true;
    public int DisplayPriority => _missionStatusProvider?.DisplayPriority ?? 0;
    /// <summary>The map on which the mission is played, or null if any will do.</summary>
    public ItemKeyProvider? MissionRequestingMap => _missionRequestingMap;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        (Mission as IInitializedNorvaneObject<IDataSetContext?>)?.Initialize(context);
    }

    public void Initialize(ItemKeyProvider initializeParameter)
    {
        _itemKeyProvider = initializeParameter;
        IsInitialized = true;
        (Mission as IInitializedNorvaneObject<string>)?.Initialize(initializeParameter.Key);
        (Mission as IInitializedNorvaneObject<ItemKeyProvider>)?.Initialize(initializeParameter);
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        StopMission();
    }

    public override void SaveData(string? category)
    {
        if (IsPersistent) base.SaveData(category);
        (Mission as IPersistentMissionData)?.SaveData();
    }

    /// <summary>Does nothing for a mission that needs no start. Its condition is checked on demand.</summary>
    public void StartMission()
    {
        if (Mission is IStartableMission { IsStarted: false } mission) mission.Start(_itemKeyProvider.MinimizedKey);
    }

    public void StopMission()
    {
        if (Mission is not IStartableMission { IsStarted: true } mission) return;
        try { mission.Stop(); }
        catch (Exception error) { Log.Exception(new($"Error stopping mission {_itemKeyProvider.MinimizedKey}: {error.Message}", error)); }
    }

    public void TryUnlockMission() => (Mission as IUnlockableMission)?.Unlock();
}

public class SOContext_Mission : ItemKeyProviderDataSetContext
{
    public DSInstaller<DS_MissionItem> Mission = new();

    public override IDataSetInstaller[] GetInstallers()
    {
        PersistenceID = name;
        return [Mission];
    }
}
