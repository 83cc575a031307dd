/*
 * Switches an item's display between its locked and unlocked look. SM_ItemUnlocked picks the state
 * from the item's lock, and checks it again on entry, when the item changes and when the watched
 * lock completes. The two display states then write to the DS_UnlockableItemDisplay that the
 * manifest installs on the actor. State_UnlockItemOnEnter works apart from the display: it opens
 * the lock itself.
 */
namespace Blastrix;

/// <summary>The parts of an item's display that are visible while the item is locked, and afterwards.</summary>
public class DS_UnlockableItemDisplay : DataSet
{
    public SceneObject[] LockVisuals = [];
    public SceneObject[] UnlockVisuals = [];
    public Label[] ItemUnlockLevelText = [];
    public Progressor? UnlockProgressor;
    /// <summary>Visible if the item is unlocked by a player level.</summary>
    public SceneObject? LevelLocked;
    /// <summary>Visible if the item has any other lock.</summary>
    public SceneObject? DiscoverLocked;

    /// <summary>
    /// Touches only the two arrays, so the text, the progress, LevelLocked and DiscoverLocked keep
    /// their last state.
    /// </summary>
    public void Show(bool isUnlocked)
    {
        foreach (var visual in LockVisuals) visual.SetActive(!isUnlocked);
        foreach (var visual in UnlockVisuals) visual.SetActive(isUnlocked);
    }

    /// <summary>Also shows the progress towards unlocking the item.</summary>
    public void ShowLocked(DS_LockedItem item)
    {
        Show(isUnlocked: false);
        ItemUnlockLevelText.Write(item.GetProgressText());
        if (UnlockProgressor.IsAlive()) UnlockProgressor.SetValue(item.Progress, true);
    }
}

public class MNF_UnlockableItemDisplay : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_UnlockableItemDisplay> _unlockableItemDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _unlockableItemDataset.InstallField(actor);
}

/// <summary>Runs one of two states, depending on whether the actor's item is locked.</summary>
public class SM_ItemUnlocked : ItemConditionMachine
{
    [Authored] StateField _lockedState = new();
    [Authored] StateField _unlockedState = new();
    [Authored] DSGetter<DS_LockedItem> _lockedItem = new();
    ItemLock? _watchedLock;

    protected override StateField InitialState => _lockedState;

    /// <summary>
    /// The condition reads whichever lock data WatchLock resolved last.
    /// </summary>
    protected override void OnRequireAddTransitions() => AddBranches(() => _lockedItem.Required.IsUnlocked, _unlockedState, _lockedState);

    protected override void OnEnter()
    {
        // Must come first, as the branch condition needs _lockedItem to be resolved.
        WatchLock();
        base.OnEnter();
        // Moves an item that is already unlocked out of the initial locked state without waiting
        // for an event.
        Evaluate();
    }

    protected override void OnExit()
    {
        base.OnExit();
        _watchedLock?.OnCompletedFirstTime -= OnUnlocked;
    }

    protected override void OnItemChanged()
    {
        WatchLock();
        Evaluate();
    }

    /// <summary>
    /// Drops the previous lock before taking the new one, so that an earlier item cannot trigger
    /// Evaluate and re-entry does not subscribe twice. The item must have a DS_LockedItem, but its
    /// Lock may be null, which leaves nothing to watch.
    /// </summary>
    void WatchLock()
    {
        _watchedLock?.OnCompletedFirstTime -= OnUnlocked;
        _watchedLock = _lockedItem.GetDataSet(Item.GetDefaultKeeperItemContext())!.Lock;
        _watchedLock?.OnCompletedFirstTime += OnUnlocked;
    }

    void OnUnlocked(string key) => Evaluate();
}

public class State_ItemDisplayLocked : ItemKeyOwnerBaseState
{
    [Authored] DSGetter<DS_UnlockableItemDisplay> _unlockDataset = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var display = _unlockDataset.GetDataSet(Actor)!;
        var locked = _itemKeyDataset.Value.GetDataSet<DS_LockedItem>();
        display.ShowLocked(locked);
        // An EquipmentLock_PlayerLevel shows LevelLocked and hides DiscoverLocked; any other lock,
        // or a null one, does the reverse.
        var comesWithLevel = locked.Lock is EquipmentLock_PlayerLevel;
        display.LevelLocked?.SetActive(comesWithLevel);
        display.DiscoverLocked?.SetActive(!comesWithLevel);
    }
}

public class State_ItemDisplayUnlocked : MonoStateComponent
{
    [Authored] DSGetter<DS_UnlockableItemDisplay> _unlockDataset = new();

    protected override void OnEnter()
    {
        _unlockDataset.GetDataSet(Actor)!.Show(isUnlocked: true);
        base.OnEnter();
    }
}

/// <summary>Unlocks an item, whatever its condition.</summary>
[Toolkit]
public class State_UnlockItemOnEnter : MonoStateComponent
{
    [Authored] bool _directReference;
    [Authored] DSVarGetter<ItemKeyProvider> _unlockedItemDataset = new();
    [Authored] ItemKeyProvider? _unlockedItemDirect;

    protected override void OnGetData()
    {
        // Resolves the getter whose Value OnEnter reads; a direct reference needs no lookup.
        if (!_directReference) _unlockedItemDataset.Get(Actor);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        Guard.Run(() => Unlock(_directReference ? _unlockedItemDirect : _unlockedItemDataset.Value), this);
        FinishIfNot();
    }

    /// <summary>
    /// A missing item or one without lock data is only logged, and a null Lock is skipped, so the
    /// state still finishes.
    /// </summary>
    void Unlock(ItemKeyProvider? item)
    {
        if (!item.IsAlive()) Log.Error("UnlockItem: value is null", this);
        else if (!item.TryGetDataSet<DS_LockedItem>(out var locked)) Log.Error("UnlockItem: value is not a locked item", this);
        else locked.Lock?.Unlock();
    }
}
