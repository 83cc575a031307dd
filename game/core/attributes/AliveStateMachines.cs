/*
 * Switches an actor between states by its health. The alive state is the initial one, and each
 * health change calls Evaluate to check the transitions again. The extended machine keeps this
 * flow but replaces the transitions with three health ranges.
 */
namespace Blastrix;

/// <summary>Runs one state while the actor has health, and another one when it has none.</summary>
public class IsDamageAbleAliveSM : MoldedStateMachineComponent
{
    [Authored] protected StateField _damageAbleAlive = new();
    [Authored] protected StateField _damageAbleNotAlive = new();
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _attributeDataset = new();

    protected float Health => _attributeDataset.Required.Current;
    protected override StateField InitialState => _damageAbleAlive;
    protected override bool ForceManualUpdate => true;

    protected override void OnRequireAddTransitions()
    {
        AddCallbackTransition(_damageAbleAlive, _damageAbleNotAlive, () => Health <= 0);
        AddCallbackTransition(_damageAbleNotAlive, _damageAbleAlive, () => Health > 0);
    }

    protected override void OnEnter()
    {
        // base.OnEnter can run code that changes Entry. The rest then belongs to an outdated entry
        // and is skipped.
        var entry = Entry;
        base.OnEnter();
        if (entry != Entry) return;
        _attributeDataset.Required.onCurrentChanged += OnHealthChanged;
        UntilExit(() => _attributeDataset.Required.onCurrentChanged -= OnHealthChanged);
        // The machine starts in the alive state, so an actor that enters with health 0 needs this
        // check to leave it.
        Evaluate();
    }

    void OnHealthChanged(IActor? actor, float old, float now) => Evaluate();
}

/// <summary>Adds a third state for when health is low.</summary>
public class IsDamageAbleAliveExtendedSM : IsDamageAbleAliveSM
{
    [Authored] StateField _damageAbleCriticalHp = new();
    [Authored] float _criticalHP = 15;

    protected override void OnRequireAddTransitions()
    {
        // The base method is not called, as these ranges replace its two. With _criticalHP at 15,
        // health 15 is critical, 15.5 is alive and 0 is not alive.
        AddAnyCallbackTransition(_damageAbleNotAlive, () => Health <= 0);
        AddAnyCallbackTransition(_damageAbleCriticalHp, () => Health > 0 && Health <= _criticalHP);
        AddAnyCallbackTransition(_damageAbleAlive, () => Health > _criticalHP);
    }
}
