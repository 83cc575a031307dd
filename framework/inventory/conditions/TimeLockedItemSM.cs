/*
 * Switches between a locked and an unlocked state according to the time lock data of the actor's
 * item. An evaluation is triggered by a change of the item, by the data set's date event, or by a
 * routine that repeats in real time, so the state can change even if no event is raised.
 */
namespace Norvane;

/// <summary>Runs a state depending on whether the item's waiting time is over.</summary>
[Toolkit]
public class TimeLockedItemSM : ItemConditionMachine
{
    [Authored] StateField _lockedState = new();
    [Authored] StateField _unlockedState = new();
    /// <summary>Entered first and exited in the same call.</summary>
    [Authored] StateField _emptyUnUsedState = StateField.Optional();
    [Authored, Resolved] DSGetter<InventoryRepresentationKeeper> _inventoryKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored] DSGetter<TimeLockedItemDataset> _timeLocked = new();
    /// <summary>In real time.</summary>
    [Authored] float _checkIntervalInSeconds = 1;
    Routine? _checkRoutine;

    protected override StateField InitialState => _emptyUnUsedState;

    protected override void OnRequireAddTransitions() => AddBranches(IsLocked, _lockedState, _unlockedState);

    protected override void OnEnter()
    {
        FollowItem();
        base.OnEnter();
        // Entering a child state can already end this machine; a routine started after that would
        // miss the stop in OnExit.
        if (IsRunning) this.StartCleanRoutine(CheckClock(), ref _checkRoutine);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _timeLocked.Data?.onDateTimeChanged -= Evaluate;
        this.StopRoutineIfNotNull(ref _checkRoutine);
    }

    protected override void OnItemChanged()
    {
        if (!HasItem) return;
        FollowItem();
        Evaluate();
    }

    public bool IsUnLocked() => _timeLocked.Required.IsUnlocked;
    public bool IsLocked() => !IsUnLocked();

    void FollowItem()
    {
        // Must precede the lookup, which replaces Data; otherwise the handler would stay on the
        // previous item's data set.
        _timeLocked.Data?.onDateTimeChanged -= Evaluate;
        _timeLocked.GetDataSet(_inventoryKeeper.Required[Item.Key])!.onDateTimeChanged += Evaluate;
    }

    IEnumerator CheckClock()
    {
        var wait = Wait.RealSeconds(_checkIntervalInSeconds);
        while (true)
        {
            yield return wait;
            Evaluate();
        }
    }
}
