/*
 * Moves an actor through alive, dying, dead and reviving, using the flags and triggers of an
 * ILivingDataSet. The base class fixes the graph and leaves four conditions to its subclasses. In
 * one subclass the conditions also write: they consume triggers and set flags while they are
 * evaluated. The other's conditions only read flags, and it evaluates them when the data reports a
 * change, so it can mirror what the first one writes.
 */
namespace Norvane;

/// <summary>The states of an actor's life: alive, dying, dead and reviving. Subclasses decide when they change.</summary>
public abstract class LivingStateMachine : MoldedStateMachineComponent
{
    [Authored, Resolved] DSGetter<ILivingDataSet> _livingData = new();
    [Authored] StateField _initialState = StateField.Optional();
    [Authored] protected StateField _revive = new();
    [Authored] StateField _alive = new();
    [Authored] protected StateField _dying = new();
    [Authored] StateField _dead = new();

    public ILivingDataSet AgentLivingDataSet => _livingData.Required;

    protected override StateField InitialState => _initialState;

    protected override void OnRequireAddTransitions()
    {
        // The flags pick the first real state, so an actor that enters with IsDead set goes
        // straight to dead without passing through dying. While neither flag holds, these two
        // transitions leave it where it is.
        AddCallbackTransition(_initialState, _alive, () => AgentLivingDataSet.IsAlive);
        AddCallbackTransition(_initialState, _dead, () => AgentLivingDataSet.IsDead);
        AddCallbackTransition(_alive, _dying, ConditionFromAliveToDying);
        AddCallbackTransition(_dying, _dead, ConditionFromDyingToDead);
        AddCallbackTransition(_dead, _revive, ConditionFromDeadToRevive);
        AddCallbackTransition(_revive, _alive, ConditionFromReviveToAlive);
    }

    protected abstract bool ConditionFromAliveToDying();
    protected abstract bool ConditionFromDyingToDead();
    protected abstract bool ConditionFromDeadToRevive();
    protected abstract bool ConditionFromReviveToAlive();
}

/// <summary>
/// Acts on the triggers of an actor's living data, and sets its flags. Dying and reviving last until their states finish.
/// </summary>
public class TarvosLivingFSM : LivingStateMachine
{
    protected override bool ConditionFromAliveToDying()
    {
        var data = AgentLivingDataSet;
        if (!data.ShouldDieTrigger) return false;
        // Clearing the trigger makes one request cause one death. Left set, it would send the
        // actor back into dying as soon as it was alive again.
        data.ShouldDieTrigger = false;
        data.IsDying = true;
        return true;
    }

    protected override bool ConditionFromDyingToDead()
    {
        var data = AgentLivingDataSet;
        // Both flags are set from this one value, to opposites: IsDying until the dying state
        // finishes, then IsDead.
        var isFinished = _dying.State.IsFinished;
        data.IsDying = !isFinished;
        data.IsDead = isFinished;
        return isFinished;
    }

    protected override bool ConditionFromDeadToRevive()
    {
        var data = AgentLivingDataSet;
        if (!data.ShouldReviveTrigger) return false;
        data.ShouldReviveTrigger = false;
        data.IsDead = false;
        data.IsReviving = true;
        return true;
    }

    protected override bool ConditionFromReviveToAlive()
    {
        var isFinished = _revive.State.IsFinished;
        AgentLivingDataSet.IsReviving = !isFinished;
        return isFinished;
    }
}

/// <summary>Follows the flags of living data that another state machine sets, possibly that of another actor.</summary>
public class TarvosLivingStatusFSM : LivingStateMachine
{
    protected override bool ForceManualUpdate => true;

    protected override void OnEnter()
    {
        base.OnEnter();
        // Holding the data set in a local makes the exit unsubscribe from the same object, even if
        // the getter resolves to another by then.
        var data = AgentLivingDataSet;
        data.onLivingDataChanged += OnLivingDataChanged;
        UntilExit(() => data.onLivingDataChanged -= OnLivingDataChanged);
    }

    protected override bool ConditionFromAliveToDying() => AgentLivingDataSet.IsDying;
    protected override bool ConditionFromDyingToDead() => AgentLivingDataSet.IsDead;
    protected override bool ConditionFromDeadToRevive() => AgentLivingDataSet.IsReviving;
    protected override bool ConditionFromReviveToAlive() => AgentLivingDataSet.IsAlive;

    void OnLivingDataChanged(ILivingDataSet data) => Evaluate();
}
