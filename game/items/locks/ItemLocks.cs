/*
 * Provides a lock that counts items in the inventory and a chain of base classes for locks that
 * are simply open or closed. PlainItemLock reduces progress to 0 or 1 and leaves the forced
 * opening to Force. FollowingItemLock adds a cancellable task that begins with Start and ends with
 * Stop, in which a lock can wait for another one before it subscribes.
 * ItemLock_AnotherEquipmentUnlocked uses this to mirror the lock of a second item: it reads that
 * item's state, passes on its completion and opens it when forced.
 */
namespace Blastrix;

/// <summary>Opens when the player has enough of an item, by default one of the locked item itself.</summary>
public class ItemLock_InventoryContains : ItemLock, ILoaded
{
    [Authored] bool _checkForSelf = true;
    [Authored] ItemKeyProvider? _expectedItem;
    [Authored] int _expectedCount = 1;
    /// <summary>Finds the name of the expected item for the description.</summary>
    public DSVarGetter<string> ItemNameGetter = new();
    public string MissionLabel = "Have <item_count> <item_name>";
    public string MissionDescription = "Have <item_count> <item_name>";
    IInventory? _inventory;

    public bool IsUnlocked => IsStarted && IsCompleted();

    ItemKeyProvider Expected => _checkForSelf ? _itemKey : _expectedItem!;
    IInventory Inventory => _inventory ??= GlobalDataSets.GetDataSet<IInventory>();
    int Count => Inventory.GetItemCount(Expected.Key);

    /// <summary>
    /// Reads the live count and stores no result, so the lock closes again when the count falls
    /// below the requirement. Unlike IsUnlocked, it does not need a started lock.
    /// </summary>
    public override bool IsCompleted() => Count >= _expectedCount;
    public override float GetTargetProgress() => _expectedCount;
    public override float GetCurrentProgress() => Count;
    public override string GetName() => Fill(MissionLabel);
    public override string GetDescription() => Fill(MissionDescription);
    public override string GetProgressText() => $"{Count}/{_expectedCount}";

    public override void Unlock()
    {
        // Sets the count to exactly the requirement, and only from below, so a larger stock is
        // never reduced.
        if (!IsCompleted()) Inventory.SetItemCount(Expected.Key, _expectedCount, saveImmediately: true);
    }

    public override void Start(string initializeParameter)
    {
        base.Start(initializeParameter);
        // Cleared before the check below, which then fetches the current inventory and registers
        // on that same one.
        _inventory = null;
        if (!IsCompleted()) Inventory.RegisterItemChange(Expected.Key, OnCountChanged);
    }

    public override void Stop()
    {
        base.Stop();
        // The field is null if no inventory was fetched since the last Start; there is then
        // nothing to unregister from.
        _inventory?.UnregisterItemChange(Expected.Key, OnCountChanged);
    }

    void OnCountChanged(string itemKey, int old, int now)
    {
        // With 3 expected, a change from 1 to 2 returns here. A change from 2 to 3 goes on,
        // notifies the subscribers and ends the listening until the next Start.
        if (now < _expectedCount) return;
        OnCompletedInvoke();
        Inventory.UnregisterItemChange(itemKey, OnCountChanged);
    }

    string Fill(string text) => text
        .Replace("<item_name>", ItemNameGetter.Get(Expected.GetDefaultKeeperItemContext())!.Value)
        .Replace("<item_count>", ((long)_expectedCount).FormatNumber());

    // If an item is set, always check that one.
    void ILoaded.WhenLoaded() => _checkForSelf &= !_expectedItem.IsAlive();
}

/// <summary>Base class for locks without partial progress.</summary>
public abstract class PlainItemLock : ItemLock
{
    public bool IsUnlocked => IsStarted && IsCompleted();

    public override float GetTargetProgress() => 1;
    public override float GetCurrentProgress() => IsUnlocked ? 1 : 0;
    public override string GetProgressText() => "Not Completed";

    public override void Unlock()
    {
        // IsUnlocked is also false for a lock that has not started, so Force can run although the
        // condition already holds.
        if (!IsUnlocked) Force();
    }

    protected abstract void Force();
}

/// <summary>
/// Base class for locks that open with another lock. Starting the other lock removes its listeners, so start it first and subscribe
/// afterwards.
/// </summary>
public abstract class FollowingItemLock : PlainItemLock
{
    CancellationTokenSource? _cancellationTokenSource;

    public override void Start(string initializeParameter)
    {
        base.Start(initializeParameter);
        _cancellationTokenSource = _cancellationTokenSource.RefreshToken();
        // Start does not wait for this task, so the lock can count as started before it has
        // subscribed to the other one.
        Follow(_cancellationTokenSource.Token).Forget();
    }

    public override void Stop()
    {
        base.Stop();
        // Ends a Follow that is still waiting, which could otherwise subscribe after the lock has
        // stopped.
        _cancellationTokenSource = _cancellationTokenSource.CancelAndDispose();
    }

    /// <summary>
    /// Runs once per Start. Waits in it should observe the token, and subscriptions made in it have
    /// to be undone in Stop.
    /// </summary>
    protected abstract Task Follow(CancellationToken cancelled);
}

/// <summary>Opens together with another item.</summary>
[Toolkit]
public class ItemLock_AnotherEquipmentUnlocked : FollowingItemLock
{
    [Authored] ItemKeyProvider _otherEquipment;
    public string Label = "Unlock x Equipment";
    public string Description = "Unlock another equipment to unlock this item.";
    DS_LockedItem? _lockedItem;

    DS_LockedItem Other => _lockedItem ??= _otherEquipment.GetDataSet<DS_LockedItem>();

    public override bool IsCompleted() => Other.IsUnlocked;
    public override string GetName() => Label;
    public override string GetDescription() => Description;
    /// <summary>
    /// Opening this item by force therefore opens the other one as well. Without a lock on the
    /// other item nothing needs to be done.
    /// </summary>
    protected override void Force() => Other.Lock?.Unlock();

    public override void Stop()
    {
        base.Stop();
        // Reads the field, so that stopping does not fetch the other item's data just to
        // unsubscribe.
        if (_lockedItem?.Lock is { } other) other.OnCompletedFirstTime -= OnOtherCompleted;
    }

    protected override async Task Follow(CancellationToken cancelled)
    {
        _lockedItem = null;
        // An item without a lock counts as unlocked, so there is no completion to wait for.
        if (Other.Lock is not { } other) return;
        // The other lock's Start clears its event, so a handler added earlier would be lost
        // without notice.
        if (!other.IsStarted) await Wait.Until(() => other.IsStarted).For(cancelled);
        // Checked after the wait, as the other item may be open by then and would raise no first
        // completion for this handler.
        if (!Other.IsUnlocked) other.OnCompletedFirstTime += OnOtherCompleted;
    }

    /// <summary>
    /// Passes the completion on under this item's own key, not the received one, and then detaches
    /// so that it is reported once per subscription.
    /// </summary>
    void OnOtherCompleted(string key)
    {
        OnCompletedInvoke();
        Other.Lock!.OnCompletedFirstTime -= OnOtherCompleted;
    }
}
