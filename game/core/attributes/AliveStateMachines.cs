namespace Blastrix;

/// <summary>One state while there is health left, another one without.</summary>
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
        var entry = Entry;
        base.OnEnter();
        if (entry != Entry) return;
        _attributeDataset.Required.onCurrentChanged += OnHealthChanged;
        UntilExit(() => _attributeDataset.Required.onCurrentChanged -= OnHealthChanged);
        Evaluate();
    }

    void OnHealthChanged(IActor? actor, float old, float now) => Evaluate();
}

/// <summary>The same with a state of its own for the last bit of health.</summary>
public class IsDamageAbleAliveExtendedSM : IsDamageAbleAliveSM
{
    [Authored] StateField _damageAbleCriticalHp = new();
    [Authored] float _criticalHP = 15;

    protected override void OnRequireAddTransitions()
    {
        AddAnyCallbackTransition(_damageAbleNotAlive, () => Health <= 0);
        AddAnyCallbackTransition(_damageAbleCriticalHp, () => Health > 0 && Health <= _criticalHP);
        AddAnyCallbackTransition(_damageAbleAlive, () => Health > _criticalHP);
    }
}
