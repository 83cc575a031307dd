/*
 * These states change the player's unit while an effect or attack lasts, and undo the change on
 * exit. The one that disables the boss-fight gun also ends itself through a two-second routine, so
 * its release can be reached from the routine and from the exit. The other two remember what they
 * changed, a unit or a list of guns, so that the exit reverts exactly that.
 */
namespace Blastrix;

/// <summary>On an effect: disables the unit's movement and its boss-fight gun for two seconds.</summary>
public class State_DisableBossFightGun : MonoStateComponent, IDelegationObject
{
    static readonly Wait Duration = Wait.Seconds(2);

    [Authored, Resolved] DSGetter<IBlastrixMovementController> _movement = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved] DSGetter<EffectApplierDataset> _effectApplierData = new();
    [Authored] ItemKeyProvider _bossFightItemGunKey;

    DS_Blastrix? _unit;
    Routine? _routine;
    bool _isHolding;

    public int Priority => 0;
    public bool CanDelegate { get; set; }
    public event Action<IDelegationObject>? DelegationEnded;

    protected override void OnEnter()
    {
        base.OnEnter();
        // Release works once per entry, for whichever comes first, the routine or the exit. This
        // flag tells it that there is something to release.
        _isHolding = true;
        _movement.Required.TryRequestTakeControl(Actor);
        _effectApplierData.Required.DurationDelegation.Register(this);
        // Without a unit only the movement is blocked, and Release has no gun to give back.
        _unit = UserOfMain?.TryGetDataSet<DS_Blastrix>();
        _unit?.SelectedBombKey = _unit.DefaultBomb;
        _routine = StartRoutine(ReEnable());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopRoutine(_routine);
        Release();
        DelegationEnded?.Invoke(this);
        _effectApplierData.Required.DurationDelegation.UnRegister(this);
    }

    IEnumerator ReEnable()
    {
        yield return Duration;
        Release();
        FinishIfNot();
        DelegationEnded?.Invoke(this);
    }

    void Release()
    {
        if (!_isHolding) return;
        _isHolding = false;
        _movement.Required.RequestReleaseControl(Actor);
        // The boss-fight gun is selected again only if the effect's final owner still runs and the
        // unit still has that gun. Otherwise the selection is left as it is.
        var attacker = _effectApplierData.Required.EffectFinalOwner;
        Log.Info("Final Owner: " + attacker, this);
        // The fight may have removed its gun in the meantime.
        if (attacker is { IsRunning: true } && _unit is not null && _unit.SelectedBombKeys.Contains(_bossFightItemGunKey))
            _unit.SelectedBombKey = _bossFightItemGunKey;
    }
}

/// <summary>Prevents the unit from firing.</summary>
public class State_DisableBlastrixGunUsage : MonoStateComponent
{
    [Authored] DSGetter<DS_Blastrix> _blastrix = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);

    protected override void OnEnter()
    {
        base.OnEnter();
        // Without the data set nothing is blocked. The lambda keeps the unit found here, so the
        // exit removes the blocker from the same one.
        if (!_blastrix.TryGetDataSet(Actor, out var unit)) return;
        unit.ExplosionBlockers.Add(Actor);
        UntilExit(() => unit.ExplosionBlockers.Remove(Actor));
    }
}

/// <summary>
/// Strengthens the recoil of the unit's guns, so that a shot is also a dodge. It finishes at once, but lasts until the exit.
/// </summary>
public class State_ExtraShotgunForceWhileAttackActive : MonoStateComponent
{
    [Authored] float _extraForce = 1;

    readonly List<DS_BlastrixUsableItemLauncherGun> _strengthened = [];
    DS_BlastrixUsablesController _usableControllers = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        _usableControllers = BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<DS_BlastrixUsablesController>();
        // The event covers guns that are added later, the direct call those already there.
        _usableControllers.ControllerInstances.onChange += Strengthen;
        Strengthen(_usableControllers.ControllerInstances);
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        _usableControllers.ControllerInstances.onChange -= Strengthen;
        // Guns that have left the dictionary are still in the list, so they lose the extra force
        // too.
        foreach (var gun in _strengthened) gun.ReverseForceModification -= _extraForce;
        _strengthened.Clear();
    }

    void Strengthen(SignalingDictionary<ItemKeyProvider, IActor, ItemKeyProvider, IActor> launchers)
    {
        foreach (var launcher in launchers.Values)
        {
            // Each change passes the whole dictionary, so guns already handled are skipped. With
            // an extra force of 1, a gun at 2 goes to 3 and stays there on the next change; the
            // exit returns it to 2.
            if (!launcher.TryGetDataSet<DS_BlastrixUsableItemLauncherGun>(out var gun) || _strengthened.Contains(gun)) continue;
            gun.ReverseForceModification += _extraForce;
            _strengthened.Add(gun);
        }
    }
}
