namespace Blastrix;

/// <summary>Base class for missions that the story completes by calling <see cref="Unlock"/>. They stay complete.</summary>
/// <remarks>The progress that subclasses show is only for display.</remarks>
public class Mission_CompletedInfoProvider
    : IMission, ICompleteFirstTimeInforming, IUnlockableMission, IStartableMission, IInitializedNorvaneObject<ItemKeyProvider>
{
    [Authored] protected string _completedProgressText = "Completed";
    [Authored] protected string _notCompletedProgressText = "Not Completed";
    [Authored] string _name = "MissionCompletedInfo";
    [Authored] string _description = "MissionCompletedInfo";
    DS_MissionGlobalPersistent? _missionGlobalPersistent;
    ItemKeyProvider _itemKeyProvider = null!;

    /// <summary>Only raised while the mission is started.</summary>
    public event Action<string>? OnCompletedFirstTime;

    public bool IsInitialized { get; set; }
    public bool IsStarted { get; private set; }

    protected static DS_StoryFlowGlobal StoryFlowGlobal => DS_StoryFlowGlobal.GlobalSingle;
    DS_MissionGlobalPersistent MissionGlobalPersistent =>
        _missionGlobalPersistent ??= GlobalDataSets.GetDataSet<DS_MissionGlobalPersistent>();

    public void Initialize(ItemKeyProvider initializeParameter)
    {
        IsInitialized = true;
        _missionGlobalPersistent = null;
        _itemKeyProvider = initializeParameter;
    }

    public virtual void Start(string startID)
    {
        IsStarted = true;
        MissionGlobalPersistent.OnOnceCompletedMissionsMinimizedKeyAdded += OnOnceCompletedMissionsMinimizedKeyAdded;
    }

    public virtual void Stop()
    {
        IsStarted = false;
        _missionGlobalPersistent?.OnOnceCompletedMissionsMinimizedKeyAdded -= OnOnceCompletedMissionsMinimizedKeyAdded;
    }

    public bool IsCompleted() => MissionGlobalPersistent.OnceCompletedMissionMinimizedKeys.Contains(_itemKeyProvider.MinimizedKey);
    public virtual float GetTargetProgress() => 1;
    public virtual float GetCurrentProgress() => IsCompleted() ? 1 : 0;
    public virtual string GetName() => _name;
    public virtual string GetDescription() => _description;
    public virtual string GetProgressText() => IsCompleted() ? _completedProgressText : _notCompletedProgressText;
    public void Unlock() => MissionGlobalPersistent.AddOnceCompletedMissionMinimizedKey(_itemKeyProvider.MinimizedKey);

    void OnOnceCompletedMissionsMinimizedKeyAdded(string addedKey)
    {
        if (addedKey == _itemKeyProvider.MinimizedKey) OnCompletedFirstTime?.Invoke(_itemKeyProvider.Key);
    }
}

public class Mission_RescueTheRobot : Mission_CompletedInfoProvider
{
    public override float GetTargetProgress() => MissionStats.InMetres(DS_StoryFlowGlobal.RobotRescuedDepth).RoundToInt();
    public override float GetCurrentProgress() => MissionStats.MetresIn(StoryFlowGlobal.Map_RobotRescued);
    public override string GetDescription() => this.WithProgress(base.GetDescription());
    public override string GetProgressText() => this.WithProgress(_notCompletedProgressText);
}

/// <summary>Completed when the sonar is unlocked.</summary>
public class Mission_UnlockTheSonar : Mission_CompletedInfoProvider
{
    DS_LockedItem? _lockedItem;

    public override void Start(string startID)
    {
        base.Start(startID);
        Log.Info("Mission_UnlockTheSonar Start");
        _lockedItem = StoryFlowGlobal.SonarItemKey!.GetDataSet<DS_LockedItem>();
        if (_lockedItem.IsUnlocked) Unlock();
        else _lockedItem.Lock!.OnCompletedFirstTime += OnUnlocked;
    }

    public override void Stop()
    {
        base.Stop();
        _lockedItem?.Lock?.OnCompletedFirstTime -= OnUnlocked;
        _lockedItem = null;
    }

    public override float GetTargetProgress() => MissionStats.InMetres(DS_StoryFlowGlobal.SonarFoundDepth).RoundToInt();
    public override float GetCurrentProgress() => MissionStats.MetresIn(StoryFlowGlobal.Map_RobotRescued);
    public override string GetDescription() => this.WithProgress(base.GetDescription());
    public override string GetProgressText() => this.WithProgress(_notCompletedProgressText);

    void OnUnlocked(string key) => Unlock();
}

public class Mission_FindEnergyCell : Mission_CompletedInfoProvider
{
    const int CellMetres = 7700;

    public override float GetTargetProgress() => CellMetres;
    public override float GetCurrentProgress() => MissionStats.MetresIn(StoryFlowGlobal.Map_EnergyCell);
    public override string GetProgressText() => this.WithProgress(_notCompletedProgressText);
}

/// <summary>Shows the fuel that the player has. It is completed by the launch.</summary>
public class Mission_LaunchRocket : Mission_CompletedInfoProvider
{
    static int RequiredFuelCount => StoryFlowGlobal.RequiredFuelToLaunch!.Count;
    static int CurrentFuelCount => GlobalDataSets.GetDataSet<IInventory>().GetItemCount(StoryFlowGlobal.RequiredFuelToLaunch!.ItemKey.Key);

    public override float GetTargetProgress() => RequiredFuelCount;
    public override float GetCurrentProgress() => CurrentFuelCount;

    public override string GetProgressText() => CurrentFuelCount >= RequiredFuelCount
        ? _completedProgressText
        : _notCompletedProgressText.Replace("<current>", $"{CurrentFuelCount}").Replace("<required>", $"{RequiredFuelCount}");
}

/// <summary>Shows its depth in world units, unlike the other missions.</summary>
public class Mission_ReachCore : Mission_CompletedInfoProvider
{
    public const float CoreDepth = 1000;

    public override float GetTargetProgress() => CoreDepth;
    public override float GetCurrentProgress() => MissionStats.DepthIn(StoryFlowGlobal.PathOfCoreMap);
    public override string GetProgressText() => this.DepthProgress();
}

/// <summary>Completed when a map becomes the active one.</summary>
public class Mission_TravelToMapOnce : Mission_CompletedInfoProvider
{
    /// <summary>Leave it empty to use the map's display name.</summary>
    public DSVarGetter<string>? ItemNameGetter;
    public ItemKeyProvider RequiredMap;
    DS_MapLoad? _mapLoad;

    public override void Start(string startID)
    {
        base.Start(startID);
        _mapLoad = DS_MapLoad.GlobalSingle;
        if (IsCompleted()) return;
        if (_mapLoad.ActiveMap == RequiredMap) Unlock();
        else _mapLoad.onActiveMapChanged += OnMapChanged;
    }

    public override void Stop()
    {
        base.Stop();
        _mapLoad?.onActiveMapChanged -= OnMapChanged;
    }

    public override string GetName() => ReplaceMapName(base.GetName());
    public override string GetDescription() => ReplaceMapName(base.GetDescription());
    public override string GetProgressText() => ReplaceMapName(base.GetProgressText());

    void OnMapChanged(ItemKeyProvider? previous, ItemKeyProvider? current)
    {
        if (current != RequiredMap) return;
        _mapLoad!.onActiveMapChanged -= OnMapChanged;
        Unlock();
    }

    string ReplaceMapName(string text) => text.Replace("<map_name>", RequiredMap.NameBy(ItemNameGetter));
}
