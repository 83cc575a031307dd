namespace Blastrix;

/// <summary>Opens as soon as the player has enough of an item, by default one of the locked item itself.</summary>
public class ItemLock_InventoryContains : ItemLock, ILoaded
{
    [Authored] bool _checkForSelf = true;
    [Authored] ItemKeyProvider? _expectedItem;
    [Authored] int _expectedCount = 1;
    /// <summary>Where the expected item keeps its name.</summary>
    public DSVarGetter<string> ItemNameGetter = new();
    public string MissionLabel = "Have <item_count> <item_name>";
    public string MissionDescription = "Have <item_count> <item_name>";
    IInventory? _inventory;

    public bool IsUnlocked => IsStarted && IsCompleted();

    ItemKeyProvider Expected => _checkForSelf ? _itemKey : _expectedItem!;
    IInventory Inventory => _inventory ??= GlobalDataSets.GetDataSet<IInventory>();
    int Count => Inventory.GetItemCount(Expected.Key);

    public override bool IsCompleted() => Count >= _expectedCount;
    public override float GetTargetProgress() => _expectedCount;
    public override float GetCurrentProgress() => Count;
    public override string GetName() => Fill(MissionLabel);
    public override string GetDescription() => Fill(MissionDescription);
    public override string GetProgressText() => $"{Count}/{_expectedCount}";

    public override void Unlock()
    {
        if (!IsCompleted()) Inventory.SetItemCount(Expected.Key, _expectedCount, saveImmediately: true);
    }

    public override void Start(string initializeParameter)
    {
        base.Start(initializeParameter);
        _inventory = null;
        if (!IsCompleted()) Inventory.RegisterItemChange(Expected.Key, OnCountChanged);
    }

    public override void Stop()
    {
        base.Stop();
        _inventory?.UnregisterItemChange(Expected.Key, OnCountChanged);
    }

    void OnCountChanged(string itemKey, int old, int now)
    {
        if (now < _expectedCount) return;
        OnCompletedInvoke();
        Inventory.UnregisterItemChange(itemKey, OnCountChanged);
    }

    string Fill(string text) => text
        .Replace("<item_name>", ItemNameGetter.Get(Expected.GetDefaultKeeperItemContext())!.Value)
        .Replace("<item_count>", ((long)_expectedCount).FormatNumber());

    // Whoever names an item means it.
    void ILoaded.WhenLoaded() => _checkForSelf &= !_expectedItem.IsAlive();
}

/// <summary>A lock that is open or not, with nothing in between.</summary>
public abstract class PlainItemLock : ItemLock
{
    public bool IsUnlocked => IsStarted && IsCompleted();

    public override float GetTargetProgress() => 1;
    public override float GetCurrentProgress() => IsUnlocked ? 1 : 0;
    public override string GetProgressText() => "Not Completed";

    public override void Unlock()
    {
        if (!IsUnlocked) Force();
    }

    protected abstract void Force();
}

/// <summary>Opens with a chapter of the story.</summary>
public class ItemLock_MissionSectionUnlocked : PlainItemLock
{
    [Authored] ItemKeyProvider _missionSection = null!;
    /// <summary>Where the chapter keeps its name.</summary>
    public DSVarGetter<string> ItemNameGetter = new();
    public string MissionLabel = "Unlock <section_name> story";
    public string MissionDescription = "Unlock <section_name> story";
    DS_MissionSectionPersistent? _missionSectionPersistent;

    DS_MissionSectionPersistent Section => _missionSectionPersistent ??= _missionSection.GetDataSet<DS_MissionSectionPersistent>();

    public override bool IsCompleted() => Section.IsUnlocked;
    public override string GetName() => Fill(MissionLabel);
    public override string GetDescription() => Fill(MissionDescription);
    protected override void Force() => Section.IsUnlocked = true;

    public override void Start(string initializeParameter)
    {
        base.Start(initializeParameter);
        _missionSectionPersistent = null;
        if (!IsCompleted()) Section.onIsUnlockedChanged += OnSectionChanged;
    }

    public override void Stop()
    {
        base.Stop();
        if (_missionSectionPersistent is { } section) section.onIsUnlockedChanged -= OnSectionChanged;
        _missionSectionPersistent = null;
    }

    void OnSectionChanged(ItemKeyProvider section, bool isUnlocked)
    {
        if (!isUnlocked) return;
        OnCompletedInvoke();
        Section.onIsUnlockedChanged -= OnSectionChanged;
    }

    string Fill(string text) => text.Replace("<section_name>", ItemNameGetter.Get(_missionSection.GetDefaultKeeperItemContext())!.Value);
}

/// <summary>
/// A lock that waits for something else to open. That one drops its listeners when it starts, so this one listens only after
/// that.
/// </summary>
public abstract class FollowingItemLock : PlainItemLock
{
    CancellationTokenSource? _cancellationTokenSource;

    public override void Start(string initializeParameter)
    {
        base.Start(initializeParameter);
        _cancellationTokenSource = _cancellationTokenSource.RefreshToken();
        Follow(_cancellationTokenSource.Token).Forget();
    }

    public override void Stop()
    {
        base.Stop();
        _cancellationTokenSource = _cancellationTokenSource.CancelAndDispose();
    }

    protected abstract Task Follow(CancellationToken cancelled);
}

/// <summary>Opens when a mission is completed.</summary>
public class ItemLock_MissionCompleted : FollowingItemLock
{
    [Authored] ItemKeyProvider _missionSection = null!;
    public string MissionLabel = "Complete x mission";
    public string MissionDescription = "Complete x mission";
    DS_MissionItem? _missionItem;

    DS_MissionItem Mission => _missionItem ??= _missionSection.GetDataSet<DS_MissionItem>();

    public override bool IsCompleted() => Mission.IsCompleted;
    public override string GetName() => MissionLabel;
    public override string GetDescription() => MissionDescription;
    protected override void Force() => Mission.TryUnlockMission();

    public override void Stop()
    {
        base.Stop();
        if (_missionItem?.Mission is ICompleteFirstTimeInforming informing) informing.OnCompletedFirstTime -= OnMissionCompleted;
        _missionItem = null;
    }

    protected override async Task Follow(CancellationToken cancelled)
    {
        _missionItem = null;
        var mission = Mission;
        if (mission.Mission is IStartableMission startable)
            while (!startable.IsStarted) await Wait.Frame.For(cancelled);
        if (mission.IsCompleted) return;
        if (mission.Mission is ICompleteFirstTimeInforming informing)
        {
            informing.OnCompletedFirstTime += OnMissionCompleted;
            return;
        }
        while (!mission.IsCompleted) await Wait.Frame.For(cancelled);
        OnCompletedInvoke();
    }

    void OnMissionCompleted(string key)
    {
        OnCompletedInvoke();
        ((ICompleteFirstTimeInforming)Mission.Mission!).OnCompletedFirstTime -= OnMissionCompleted;
    }
}

/// <summary>Opens together with another item.</summary>
public class ItemLock_AnotherEquipmentUnlocked : FollowingItemLock
{
    [Authored] ItemKeyProvider _otherEquipment = null!;
    public string Label = "Unlock x Equipment";
    public string Description = "Unlock another equipment to unlock this item.";
    DS_LockedItem? _lockedItem;

    DS_LockedItem Other => _lockedItem ??= _otherEquipment.GetDataSet<DS_LockedItem>();

    public override bool IsCompleted() => Other.IsUnlocked;
    public override string GetName() => Label;
    public override string GetDescription() => Description;
    protected override void Force() => Other.Lock?.Unlock();

    public override void Stop()
    {
        base.Stop();
        if (_lockedItem?.Lock is { } other) other.OnCompletedFirstTime -= OnOtherCompleted;
    }

    protected override async Task Follow(CancellationToken cancelled)
    {
        _lockedItem = null;
        if (Other.Lock is not { } other) return;
        while (!other.IsStarted) await Wait.Frame.For(cancelled);
        if (!Other.IsUnlocked) other.OnCompletedFirstTime += OnOtherCompleted;
    }

    void OnOtherCompleted(string key)
    {
        OnCompletedInvoke();
        Other.Lock!.OnCompletedFirstTime -= OnOtherCompleted;
    }
}
