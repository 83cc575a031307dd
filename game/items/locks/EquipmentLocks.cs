/*
 * Implements locks that share one persistent way of being open: the item's minimized key in
 * DS_UnlockedEquipments. The simple lock looks only there, while the other two also accept an item
 * count or a player level and write to the list when their listener sees that condition met. A new
 * entry in the list raises an event, which the simple lock turns into its completion event.
 * Initialize has to run before Start, as the listeners and checks use the item key. The data sets
 * are fetched on first use and cached until the next Initialize.
 */
namespace Blastrix;

/// <summary>Opens when the item is added to the player's list of unlocked equipment, and stays open.</summary>
public class EquipmentLock_Simple : ItemLock
{
    public string MissionLabel = "Unlock equipment";
    public string MissionDescription = "Unlock equipment";
    DS_UnlockedEquipments? _unlockedEquipments;

    /// <summary>
    /// The list is not consulted before Start, so a stopped lock reports itself as locked even if
    /// its item is listed.
    /// </summary>
    public virtual bool IsUnlocked => IsStarted && Equipments.IsEquipmentUnlocked(_itemKey);

    DS_UnlockedEquipments Equipments => _unlockedEquipments ??= GlobalDataSets.GetDataSet<DS_UnlockedEquipments>();

    public override void Initialize(ItemKeyProvider initializeParameter)
    {
        base.Initialize(initializeParameter);
        _unlockedEquipments = null;
    }

    public override void Start(string initializeParameter)
    {
        if (IsStarted) Stop(); // or it would subscribe twice
        base.Start(initializeParameter);
        Equipments.OnNewEquipmentUnlocked += OnNewEquipmentUnlocked;
        Equipments.OnEquipmentsChanged += OnEquipmentsChanged;
    }

    public override void Stop()
    {
        base.Stop();
        // Uses the field and not the property, so that stopping a lock that never fetched its data
        // does not fetch it now.
        _unlockedEquipments?.OnNewEquipmentUnlocked -= OnNewEquipmentUnlocked;
        _unlockedEquipments?.OnEquipmentsChanged -= OnEquipmentsChanged;
    }

    public override bool IsCompleted() => IsUnlocked;
    public override float GetTargetProgress() => 1;
    public override float GetCurrentProgress() => IsUnlocked ? 1 : 0;
    public override string GetName() => Fill(MissionLabel);
    public override string GetDescription() => Fill(MissionDescription);
    public override string GetProgressText() => "1";
    /// <summary>
    /// Completion is not raised here directly: adding the key raises OnNewEquipmentUnlocked, which
    /// comes back to this lock's handler. An already listed key raises nothing.
    /// </summary>
    public override void Unlock() => Equipments.AddUnlockedEquipment(_itemKey);

    /// <summary>Replaces the placeholders of a label or description.</summary>
    protected virtual string Fill(string text) => text;

    void OnNewEquipmentUnlocked(string minimizedKey)
    {
        if (minimizedKey == _itemKey.MinimizedKey) OnCompletedInvoke();
    }

    /// <summary>
    /// Reacts only to a key that the replacement brings in. If the list goes from A to A and B, the
    /// lock of B completes, while the lock of A stays silent.
    /// </summary>
    void OnEquipmentsChanged(List<string> old, List<string> now)
    {
        if (now.Contains(_itemKey.MinimizedKey) && !old.Contains(_itemKey.MinimizedKey)) OnCompletedInvoke();
    }
}

/// <summary>Also opens when the player owns enough of an item, by default one of the locked item itself.</summary>
public class EquipmentLock_InventoryContains : EquipmentLock_Simple
{
    [Authored] bool _checkForSelf = true;
    [Authored] ItemKeyProvider? _expectedItem;
    [Authored] int _expectedCount = 1;
    /// <summary>Finds the name of the counted item for the description.</summary>
    public DSVarGetter<string> ItemNameGetter = new();
    IInventory? _inventory;

    /// <summary>
    /// Either condition is enough: with 5 expected, a count of 2 is still open once the item is
    /// listed.
    /// </summary>
    public override bool IsUnlocked => IsStarted && (Count >= _expectedCount || base.IsUnlocked);
    public string ExpectedKey => Expected.Key;

    ItemKeyProvider Expected => _checkForSelf ? _itemKey : _expectedItem!;
    IInventory Inventory => _inventory ??= GlobalDataSets.GetDataSet<IInventory>();
    int Count => Inventory.GetItemCount(ExpectedKey);

    public override void Initialize(ItemKeyProvider initializeParameter)
    {
        base.Initialize(initializeParameter);
        _inventory = null;
    }

    public override void Start(string initializeParameter)
    {
        base.Start(initializeParameter);
        // This check has to follow base.Start, because IsCompleted leads to IsUnlocked, which is
        // false until the lock has started.
        if (!IsCompleted()) Inventory.RegisterItemChange(ExpectedKey, OnCountChanged);
    }

    /// <summary>
    /// The base Start calls this override when the lock is already running, so a restart drops the
    /// inventory listener too.
    /// </summary>
    public override void Stop()
    {
        base.Stop();
        _inventory?.UnregisterItemChange(ExpectedKey, OnCountChanged);
    }

    public override float GetTargetProgress() => _expectedCount;
    /// <summary>
    /// Not capped at the target: 7 items of 5 give a progress of 1.4 in DS_LockedItem.
    /// </summary>
    public override float GetCurrentProgress() => Count;
    public override string GetProgressText() => $"{Count}/{_expectedCount}";

    public override void Unlock()
    {
        base.Unlock();
        // Only raises the count: 1 of 3 becomes 3, but 8 stays 8.
        if (Count < _expectedCount) Inventory.SetItemCount(ExpectedKey, _expectedCount, saveImmediately: true);
    }

    protected override string Fill(string text) => text
        .Replace("<item_name>", ItemNameGetter.Get(Expected.GetDefaultKeeperItemContext())!.Value)
        .Replace("<item_count>", ((long)_expectedCount).FormatNumber());

    void OnCountChanged(string itemKey, int old, int now)
    {
        if (now < _expectedCount) return;
        // Calls the base version because the count is already sufficient. It lists the item, which
        // keeps the lock open when the items are spent later.
        base.Unlock();
        Inventory.UnregisterItemChange(itemKey, OnCountChanged);
    }
}

/// <summary>Also opens at a player level, whose panel presents the item.</summary>
public class EquipmentLock_PlayerLevel : EquipmentLock_Simple
{
    /// <summary>Starts at 0; the displayed level is one higher.</summary>
    public int RequiredPlayerLevel;
    DS_PlayerExpGlobal? _expGlobal;
    DS_PlayerExpGlobalPersistent? _expGlobalPersistent;

    public override bool IsUnlocked => IsStarted && (CurrentLevel >= RequiredPlayerLevel || base.IsUnlocked);
    public int CurrentLevel => Progress.PlayerLevel;

    DS_PlayerExpGlobalPersistent Progress => _expGlobalPersistent ??= GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();

    /// <summary>
    /// Drops the cached data sets, so the next use fetches the current ones.
    /// </summary>
    public override void Initialize(ItemKeyProvider initializeParameter)
    {
        base.Initialize(initializeParameter);
        (_expGlobal, _expGlobalPersistent) = (null, null);
    }

    public override void Start(string initializeParameter)
    {
        base.Start(initializeParameter);
        _expGlobal = DS_PlayerExpGlobal.GlobalSingle;
        // Files the item under its level; Stop has to withdraw it with the same level and key.
        _expGlobal.RegisterUnlockedItem(RequiredPlayerLevel, _itemKey);
        Progress.OnPlayerLevelChanged += OnPlayerLevelChanged;
    }

    public override void Stop()
    {
        base.Stop();
        _expGlobalPersistent?.OnPlayerLevelChanged -= OnPlayerLevelChanged;
        _expGlobal?.UnregisterUnlockedItem(RequiredPlayerLevel, _itemKey);
    }

    /// <summary>
    /// Both progress values are shifted by one to match the displayed levels. For required level 4
    /// and current level 2 this gives 3 of 5, and a required level of 0 still has a target of 1.
    /// </summary>
    public override float GetTargetProgress() => RequiredPlayerLevel + 1;
    public override float GetCurrentProgress() => CurrentLevel + 1;
    public override string GetProgressText() => $"LVL {RequiredPlayerLevel + 1}";

    protected override string Fill(string text) => text.Replace("<level>", $"{RequiredPlayerLevel + 1}");

    void OnPlayerLevelChanged(int old, int now)
    {
        // Compares with at least, so a jump over several levels also unlocks. Later level-ups call
        // Unlock again, but find the item listed and raise nothing.
        if (now >= RequiredPlayerLevel) Unlock();
    }
}
