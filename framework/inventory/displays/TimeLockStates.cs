namespace Norvane;

/// <summary>The base class of the states on the display of a time-locked item.</summary>
public abstract class TimeLockedDisplayState : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _inventoryKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_ItemDisplayUnlockAble> _unlockAbleDataset = new();
    [Authored] DSGetter<TimeLockedItemDataset> _timeLocked = new();

    protected DS_ItemDisplayUnlockAble Display => _unlockAbleDataset.Required;
    protected TimeLockedItemDataset TimeLock => _timeLocked.Required;

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        if (itemKey is null) Log.Error("Item key is null, preventing errors might occur but fix it!", this);
        else _timeLocked.GetDataSet(_inventoryKeeper.Required[itemKey.Key]);
    }
}

/// <summary>Lets the player pay to skip the rest of an item's waiting time.</summary>
[Toolkit]
public class ItemDisplayTimeLockedNormalBuyState : TimeLockedDisplayState
{
    [Authored] EventField<IActor> _itemUnlockedEvent = new();
    [Authored] ItemKeyProvider _currencyKP;

    protected override void OnEnter()
    {
        base.OnEnter();
        UntilExit(TradeButtons.Listen(this, Display.NormalBuyButtons, _ => OnButton()));
    }

    void OnButton()
    {
        if (IsEmpty || TimeLock.IsUnlocked) return;
        var cost = TimeLock.UnlockCost;
        if (DefaultPlayerInventory.GetItemCount(_currencyKP) < cost) return;
        // Both are saved in this frame, and so together.
        DefaultPlayerInventory.RemoveItem(_currencyKP, cost, saveImmediately: true);
        TimeLock.Unlock();
        Display.AnnounceUnlocked(Actor);
        _itemUnlockedEvent.Raise(Actor, Actor);
    }
}

/// <summary>Base class for states that regularly update a text about the item's waiting time, in real time.</summary>
public abstract class TimeLockedTextState(float interval) : TimeLockedDisplayState
{
    [Authored] float _updateIntervalInSecounds = interval;
    Routine? _refreshing;

    protected override void OnExit()
    {
        base.OnExit();
        this.StopRoutineIfNotNull(ref _refreshing);
    }

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        base.Evaluate(itemKey);
        this.StopRoutineIfNotNull(ref _refreshing);
        if (itemKey is not null) _refreshing = StartRoutine(Refresh());
    }

    protected abstract void Show();

    IEnumerator Refresh()
    {
        var wait = Wait.RealSeconds(_updateIntervalInSecounds);
        while (true)
        {
            Show();
            yield return wait;
        }
    }
}

/// <summary>Shows the price for skipping the waiting time.</summary>
[Toolkit]
public class ItemDisplayTimeLockedSetCostTextState() : TimeLockedTextState(10)
{
    protected override void Show() => Display.UnlockCostTexts.Write(TimeLock.UnlockCost.ToString());
}

/// <summary>Shows the remaining waiting time, such as 26:03:04.</summary>
[Toolkit]
public class ItemDisplayTimeLockedSetRemainingTextState() : TimeLockedTextState(1)
{
    protected override void Show() =>
        Display.RemainingTimeTexts.Write((TimeLock.IsUnlocked ? TimeSpan.Zero : TimeLock.RemainingTimeSpan).FormatClock());
}
