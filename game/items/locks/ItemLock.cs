/*
 * Defines the contract of a lock and the data set that attaches one to an item. DS_LockedItem
 * drives the lock: its Initialize passes on the item key and starts the lock, its queries are
 * forwarded, and its removal stops the lock. Derived locks supply the condition, progress and
 * texts, and call OnCompletedInvoke when they see the condition met. The event then carries the
 * item's full key to the subscribers.
 */
namespace Blastrix;

/// <summary>
/// A condition for unlocking an item. Starting it removes all its listeners. So check <see cref="DS_LockedItem.IsUnlocked"/> first, and
/// subscribe afterwards.
/// </summary>
public abstract class ItemLock
    : IMission, IUnlockableMission, IStartableMission, ICompleteFirstTimeInforming, IInitializedNorvaneObject<ItemKeyProvider>
{
    protected ItemKeyProvider _itemKey = null!;

    public event Action<string>? OnCompletedFirstTime;

    public virtual bool IsStarted { get; private set; }
    public virtual bool IsInitialized { get; set; }

    public abstract bool IsCompleted();
    public abstract float GetTargetProgress();
    public abstract float GetCurrentProgress();
    public abstract string? GetName();
    public abstract string? GetDescription();
    public abstract string? GetProgressText();
    public abstract void Unlock();

    public virtual void Initialize(ItemKeyProvider initializeParameter)
    {
        _itemKey = initializeParameter;
        IsInitialized = true;
    }

    public virtual void Start(string initializeParameter)
    {
        // Drops the subscribers of an earlier run, so a restart never notifies them.
        OnCompletedFirstTime = null;
        IsStarted = true;
    }

    /// <summary>
    /// Clears only the flag. A derived lock has to remove its own listeners, and the subscribers
    /// stay until the next Start.
    /// </summary>
    public virtual void Stop() => IsStarted = false;

    protected void OnCompletedInvoke() => OnCompletedFirstTime?.Invoke(_itemKey.Key);
}

/// <summary>An item's lock. An item without one is always unlocked.</summary>
public class DS_LockedItem : DataSet, IInitializedNorvaneObject<ItemKeyProvider>
{
    public ItemLock? Lock;

    public bool IsInitialized { get; set; }
    /// <summary>
    /// Asks IsCompleted, so whether the lock must be started first depends on the derived class.
    /// </summary>
    public virtual bool IsUnlocked => Lock?.IsCompleted() ?? true;
    /// <summary>
    /// With 3 of 5 items this is 0.6; without a lock it is 1 / 1.
    /// </summary>
    public float Progress => GetCurrentProgress() / GetLockTargetProgress();

    public float GetLockTargetProgress() => Lock?.GetTargetProgress() ?? 1;
    public float GetCurrentProgress() => Lock?.GetCurrentProgress() ?? 1;
    public string GetLockLabel() => Lock?.GetName() ?? "Ready";
    public string GetLockDescription() => Lock?.GetDescription() ?? "Ready";
    public string GetProgressText() => Lock?.GetProgressText() ?? "1";

    public void Initialize(ItemKeyProvider itemKey)
    {
        IsInitialized = true;
        (Lock as IInitializedNorvaneObject<string>)?.Initialize(itemKey.Key);
        Lock?.Initialize(itemKey);
        // Start comes last because derived locks use the item key in it to check their condition
        // and register listeners.
        Lock?.Start(itemKey.Key);
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        Lock?.Stop();
    }

    public override void SaveData(string? category)
    {
        // The lock's own progress is saved only if it implements the persistence interface.
        base.SaveData(category);
        (Lock as IPersistentMissionData)?.SaveData();
    }
}
