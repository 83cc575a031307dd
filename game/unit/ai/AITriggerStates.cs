/*
 * Lets a unit's states react to physics triggers and set flags. On entry, a callback is registered
 * with the unit's trigger collector; a collider that passes the filter runs OnPassed and then
 * finishes the state, so a subclass only has to override that hook. The last state does not depend
 * on triggers and writes its flag when it exits.
 */
namespace Blastrix;

/// <summary>Finishes when the unit enters the first trigger that passes the filter.</summary>
public class State_Brix_FinishOnTrigger : MonoStateComponent
{
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataset = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] InteractionFilter _filter = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var collector = _physicsDataset.Required.Trigger2DCollector!;
        collector.Register(OnTrigger);
        UntilExit(() => collector.Unregister(OnTrigger));
    }

    protected virtual void OnPassed() { }

    void OnTrigger(Collider other)
    {
        // The callback stays registered until the state exits, so IsFinished is checked to ignore
        // triggers that arrive after the first match.
        if (IsFinished || !_filter.ApplyFilter(other.TouchedObject(), out _)) return;
        OnPassed();
        FinishIfNot();
    }
}

/// <summary>Also sets a flag before it finishes.</summary>
public class State_Brix_SetBoolOnTrigger : State_Brix_FinishOnTrigger
{
    [Authored, Resolved] DSVarGetter<bool> _boolVariable = new();

    protected override void OnPassed() => _boolVariable.Value = true;
}

/// <summary>Sets a flag on exit.</summary>
[Toolkit]
public class OnExitSetBoolState : MonoStateComponent
{
    [Authored, Resolved] DSVarGetter<bool> _bool = new();
    [Authored] bool _value;

    protected override void OnExit()
    {
        base.OnExit();
        _bool.Value = _value;
    }
}
