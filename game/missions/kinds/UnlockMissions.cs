namespace Blastrix;

/// <summary>Completed when an item is unlocked.</summary>
public class Mission_ItemUnlocked : IMission, ICompleteFirstTimeInforming, IStartableMission
{
    public ItemKeyProvider TargetItemKey;
    /// <summary>Leave it empty to use the item's display name.</summary>
    public DSVarGetter<string>? NameGetter;
    public string Name = "Unlock <item>";
    public string Description = "Unlock <item>";
    ItemLock? _watchedLock;

    /// <summary>Raised with the item's key, not the mission's.</summary>
    public event Action<string>? OnCompletedFirstTime;

    public bool IsStarted { get; private set; }

    DS_LockedItem? LockedItem => TargetItemKey is not null && TargetItemKey.TryGetDataSet<DS_LockedItem>(out var locked) ? locked : null;

    public void Start(string startID)
    {
        if (IsStarted) return;
        IsStarted = true;
        _watchedLock = IsCompleted() ? null : LockedItem?.Lock;
        _watchedLock?.OnCompletedFirstTime += Relay;
    }

    public void Stop()
    {
        IsStarted = false;
        _watchedLock?.OnCompletedFirstTime -= Relay;
        _watchedLock = null;
    }

    public bool IsCompleted() => LockedItem is { IsUnlocked: true };
    public virtual float GetTargetProgress() => LockedItem?.GetLockTargetProgress() ?? 1;
    public string GetName() => Fill(Name);
    public string GetDescription() => Fill(Description);
    public virtual string GetProgressText() => LockedItem?.GetProgressText() ?? "0";

    public virtual float GetCurrentProgress()
    {
        var locked = LockedItem;
        if (TargetItemKey is null)
            Log.Error($"[Mission_ItemUnlocked] TargetItemKey is NULL. Mission Name: {Name}");
        else if (locked is null)
            Log.Error($"[Mission_ItemUnlocked] LockedItem is NULL for TargetItemKey: {TargetItemKey.name}. "
                + "Are you sure it has a DS_LockedItem?");
        else if (locked.Lock is null)
            Log.Error($"[Mission_ItemUnlocked] LockedItem.Lock is NULL for TargetItemKey: {TargetItemKey.name}. "
                + "DS_LockedItem exists, but the Lock object is not assigned.");
        return locked?.GetCurrentProgress() ?? 0;
    }

    void Relay(string key) => OnCompletedFirstTime?.Invoke(key);
    string Fill(string text) => text.Replace("<item>", TargetItemKey?.NameBy(NameGetter));
}

/// <summary>Shows the player's depth record on the map with the wings.</summary>
public class Mission_FindFlyAbility : Mission_ItemUnlocked
{
    const int WingsMetres = 13100;

    [Authored] string _progressText = "";

    public override float GetTargetProgress() => WingsMetres;
    public override float GetCurrentProgress() => MissionStats.MetresIn(DS_StoryFlowGlobal.GlobalSingle.Map_EnergyCell);
    public override string GetProgressText() => this.WithProgress(_progressText);
}

/// <summary>Requires every item of a list to be unlocked. An empty list is never complete.</summary>
public class Mission_UnlockAllRepList
    : IMission, ICompleteFirstTimeInforming, IStartableMission, IInitializedNorvaneObject<ItemRepresentationList>
{
    public ItemRepresentationList? TargetRepresentationList;
    public string Name = "Unlock all items";
    public string Description = "Unlock all items in the list";
    readonly List<ItemLock> _trackedLocks = [];

    /// <summary>Raised once per start, with the key of the item that was unlocked last.</summary>
    public event Action<string>? OnCompletedFirstTime;

    public bool IsStarted { get; private set; }
    public bool IsInitialized { get; set; }

    IEnumerable<DS_LockedItem> Locks => TargetRepresentationList.DistinctItems().Select(item => item.GetDataSet<DS_LockedItem>());

    public void Initialize(ItemRepresentationList initializeParameter)
    {
        TargetRepresentationList = initializeParameter;
        IsInitialized = true;
    }

    public void Start(string startID)
    {
        if (IsStarted) return;
        IsStarted = true;
        _trackedLocks.AddRange(Locks.Where(item => !item.IsUnlocked).Select(item => item.Lock!));
        foreach (var tracked in _trackedLocks) tracked.OnCompletedFirstTime += OnLockCompleted;
    }

    public void Stop()
    {
        UnsubscribeFromLocks();
        IsStarted = false;
    }

    public bool IsCompleted() => Locks.Any() && Locks.All(item => item.IsUnlocked);
    public float GetTargetProgress() => Locks.Count();
    public float GetCurrentProgress() => Locks.Count(item => item.IsUnlocked);
    public string GetName() => Name;
    public string GetDescription() => Description;
    public string GetProgressText() => this.WithProgress("<current>/<target>");

    void OnLockCompleted(string unlockedKey)
    {
        if (!IsCompleted()) return;
        UnsubscribeFromLocks();
        OnCompletedFirstTime?.Invoke(unlockedKey);
    }

    void UnsubscribeFromLocks()
    {
        foreach (var tracked in _trackedLocks) tracked.OnCompletedFirstTime -= OnLockCompleted;
        _trackedLocks.Clear();
    }
}
