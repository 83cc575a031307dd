/*
 * Turns one-shot triggers in the enemy's living data into state changes, and writes the lasting
 * flags back while doing so. Conditions registered in OnRequireAddTransitions are thus not pure
 * checks: evaluating one may consume a trigger or set IsDying, IsDead or IsReviving. A condition
 * must therefore not be evaluated just to look at the state.
 */
namespace Blastrix;

/// <summary>Switches an enemy between alive, dying, dead and reviving, according to the flags of its living data.</summary>
public class BRIX_LivingFSM : MoldedStateMachineComponent
{
    [Authored, Resolved] DSGetter<ILivingDataSet> _livingData = new();
    [Authored] StateField _initialState = new();
    [Authored] StateField _alive = new();
    [Authored] StateField _dying = new();
    [Authored] StateField _dead = new();
    [Authored] StateField _revive = StateField.Optional();

    public ILivingDataSet AgentLivingDataSet => _livingData.Required;

    protected override StateField InitialState => _initialState;

    protected override void OnRequireAddTransitions()
    {
        AddCallbackTransition(_initialState, _alive, () => _initialState.State.IsFinished);
        AddCallbackTransition(_initialState, _dead, () => AgentLivingDataSet.IsDead);
        AddCallbackTransition(_alive, _dying, StartsDying);
        AddCallbackTransition(_dying, _dead, HasDied);
        AddCallbackTransition(_dead, _revive, StartsReviving);
        // The assignment keeps IsReviving true while the revive state runs. Once that has
        // finished, the flag turns false and the negated result lets the enemy live.
        AddCallbackTransition(_revive, _alive, () => !(AgentLivingDataSet.IsReviving = !_revive.State.IsFinished));
    }

    bool StartsDying()
    {
        if (!AgentLivingDataSet.ShouldDieTrigger) return false;
        AgentLivingDataSet.ShouldDieTrigger = false;
        return AgentLivingDataSet.IsDying = true;
    }

    /// <summary>
    /// Both flags derive from one value, so IsDying and IsDead swap in the same check.
    /// </summary>
    bool HasDied()
    {
        var isOver = _dying.State.IsFinished;
        AgentLivingDataSet.IsDying = !isOver;
        return AgentLivingDataSet.IsDead = isOver;
    }

    bool StartsReviving()
    {
        if (!AgentLivingDataSet.ShouldReviveTrigger) return false;
        AgentLivingDataSet.ShouldReviveTrigger = false;
        AgentLivingDataSet.IsDead = false;
        return AgentLivingDataSet.IsReviving = true;
    }
}
