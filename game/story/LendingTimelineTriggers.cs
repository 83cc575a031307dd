namespace Blastrix;

/// <summary>Gives the unit a number of a weapon, from the end of the timeline until the state exits.</summary>
public class State_TimelineTriggerWeapon : State_TimelineTriggerControl
{
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _itemKey = new();
    [Authored] int _setCount;
    /// <summary>If true, the weapon is permanently unlocked afterwards.</summary>
    [Authored] bool _alsoUnlock;
    IActor? _triggeredActor;
    IInventory _inventory = null!;
    /// <summary>Null if the unit is not the player's.</summary>
    InventoryData? _savedInventory;
    int _initialCount;

    ItemKeyProvider Weapon => _itemKey.Value;

    protected override void OnExit()
    {
        base.OnExit();
        if (_triggeredActor is null) return;
        _triggeredActor = null;
        _savedInventory?.CountsAfterLoan.Remove(Weapon.Key);
        _inventory.SetItemCount(Weapon.Key, _initialCount, saveImmediately: true);
        // A unit that still has the empty weapon selected could not fire at all.
        if (_initialCount == 0 && BRIXPlayerHelper_Blastrix.BlastrixActor.IsAlive()
            && BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset is { } unit && unit.SelectedBombKey == Weapon)
            unit.SelectedBombKey = unit.DefaultBomb;
        if (!_alsoUnlock) return;
        try { Weapon.GetDataSet<DS_LockedItem>().Lock?.Unlock(); }
        catch (Exception error) { Log.Exception(error, this); }
    }

    protected override void OnTrigger(Collider collider, IActor? actor)
    {
        base.OnTrigger(collider, actor);
        Log.Info($"weapon trigger {actor}");
        _inventory = actor!.GetDataSet<IInventory>();
        _savedInventory = actor == BRIXPlayerHelper_Blastrix.BlastrixActor ? DefaultPlayerInventory.Data : null;
        _initialCount = _inventory.GetItemCount(Weapon.Key);
        _triggeredActor = actor;
    }

    protected override void OnTimelineStopped(TimelineDirector timeline)
    {
        Log.Info($"item key {Weapon} set count {_setCount} triggered actor {_triggeredActor}");
        _savedInventory?.CountsAfterLoan[Weapon.Key] = _initialCount;
        _inventory.SetItemCount(Weapon.Key, _setCount, saveImmediately: false);
        base.OnTimelineStopped(timeline);
    }
}

/// <summary>Selects a gun for a fight, from the end of the timeline until the state exits.</summary>
[Toolkit]
public class State_EnemyFightGunTimelineTrigger : State_TimelineTriggerControl
{
    [Authored] ItemKeyProvider _gunKey;
    ItemKeyProvider? _previousItemKey;
    DS_Blastrix? _configured;
    bool _wasCarried;

    protected override void OnEnter()
    {
        base.OnEnter();
        TimelineTrigger.UnlockAnimation.Stopped += TimelineStopped;
    }

    protected override void OnExit()
    {
        base.OnExit();
        TimelineTrigger.UnlockAnimation.Stopped -= TimelineStopped;
        if (_configured is not { } unit) return;
        if (_previousItemKey is not null) unit.SelectedBombKey = _previousItemKey;
        if (!_wasCarried) unit.SelectedBombKeys.Remove(_gunKey);
        (_configured, _previousItemKey) = (null, null);
    }

    void TimelineStopped(TimelineDirector timeline)
    {
        if (_configured is not null) return;
        var unit = _configured = BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;
        _previousItemKey = unit.SelectedBombKey;
        _wasCarried = unit.SelectedBombKeys.Contains(_gunKey);
        unit.SelectedBombKeys.Add(_gunKey);
        unit.SelectedBombKey = _gunKey;
        FinishIfNot();
    }
}
