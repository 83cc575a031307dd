namespace Norvane;

/// <summary>The base class of states that react when the count of the actor's item changes in an inventory.</summary>
public abstract class ItemCountChangeBaseState : ItemKeyOwnerBaseState
{
    [Authored, Resolved] protected DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();
    string? _followedKey;

    protected override void OnEnter()
    {
        base.OnEnter();
        Follow(_itemKeyDataset.Value);
        UntilExit(() => Follow(null));
    }

    protected override void OnItemKeyChanged(IDataSetContext? context, ItemKeyProvider? oldValue, ItemKeyProvider? newKey)
    {
        base.OnItemKeyChanged(context, oldValue, newKey);
        if (IsRunning) Follow(newKey);
    }

    protected abstract void OnChange(int oldCount, int newCount);

    void Follow(ItemKeyProvider? item)
    {
        if (_followedKey is not null) _inventory.Required.UnregisterItemChange(_followedKey, OnCountChanged);
        _followedKey = item?.Key;
        if (_followedKey is not null) _inventory.Required.RegisterItemChange(_followedKey, OnCountChanged);
    }

    void OnCountChanged(string key, int oldCount, int newCount) => OnChange(oldCount, newCount);
}

/// <summary>Raises an event with the actor whenever the item's count changes.</summary>
[Toolkit]
public class OnItemCountChangeIActorEventState : ItemCountChangeBaseState
{
    [Authored] EventField<IActor> _event = new();

    protected override void OnChange(int oldCount, int newCount) => _event.Raise(Actor, Actor);
}

/// <summary>Sets an animator trigger for each change of the item's count, optionally after a delay.</summary>
[Toolkit]
public class OnItemCountChangeTriggerAnimatorState : ItemCountChangeBaseState
{
    [Authored] Animator _animator;
    [Authored] string _triggerName = "Play";
    [Authored] float _triggerDelay;

    protected override void OnChange(int oldCount, int newCount)
    {
        if (_triggerDelay < float.Epsilon) _animator.SetTrigger(_triggerName);
        else StartRoutine(TriggerLater());
    }

    IEnumerator TriggerLater()
    {
        yield return Wait.Seconds(_triggerDelay);
        _animator.SetTrigger(_triggerName);
    }
}
