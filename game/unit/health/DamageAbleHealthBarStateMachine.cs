/*
 * Sorts changes of the health attribute into gains and losses and hands them, as an
 * AttributeChange, to the matching controller and then to the one for both. The state machine
 * checks its controllers out on entry and in again on exit. HealthBarChangedResponseState is a
 * response at the receiving end, which turns the change into a movement of the bar's two fills.
 */
namespace Blastrix;

/// <summary>Notifies the responses for gains, for losses and for both of each change in health.</summary>
public class DamageAbleHealthBarStateMachine : AttributeHandleOwnerState, IInitializedSubState
{
    [Authored]
    CustomEventResponseStateController<AttributeChange>? _attributeIncreasedState, _attributeDecreasedState, _attributeChangedState;
    /// <summary>Smaller losses are ignored, unless they are fatal.</summary>
    [Authored] float _minHealthDecrease;
    /// <summary>
    /// Health after the latest change, including changes that were not notified.
    /// </summary>
    float _lastChange;

    public bool IsInitialized { get; private set; }
    protected override bool RegisterModificationApplied => false;
    protected override bool RegisterValueChange => true;

    /// <summary>
    /// OfType drops null entries, so controllers that were not assigned are skipped.
    /// </summary>
    IEnumerable<CustomEventResponseStateController> Controllers =>
        new[] { _attributeIncreasedState, _attributeDecreasedState, _attributeChangedState }.OfType<CustomEventResponseStateController>();

    public void Initialize(ISOPool? pool)
    {
        foreach (var controller in Controllers) controller.Initialize(pool);
        IsInitialized = true;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var controller in Controllers)
        {
            controller.CheckoutEnter(Actor);
            UntilExit(controller.CheckoutExit);
        }
        _lastChange = _attribute.Required.Current;
    }

    protected override void OnAttributeChanged(IActor? actor, float oldValue, float newValue)
    {
        // With a minimum of 5, a loss from 100 to 97 is ignored and one from 97 to 90 counts.
        // Small losses in a row do not add up, because the reference value moves with each change.
        // A loss from 2 to 0 counts, being fatal.
        var isLoss = newValue < oldValue && (newValue <= 0 || _lastChange - newValue >= _minHealthDecrease);
        _lastChange = newValue;
        // Gains pass whatever their size; ignored losses and unchanged values end here.
        if (!isLoss && newValue <= oldValue) return;
        var change = new AttributeChange(oldValue, newValue, _attribute.Required.CurrentMin, _attribute.Required.CurrentMax);
        (isLoss ? _attributeDecreasedState : _attributeIncreasedState)?.NotifyStates(change);
        _attributeChangedState?.NotifyStates(change);
    }
}

/// <summary>Responses that are only notified by a <see cref="DamageAbleHealthBarStateMachine"/>, not by the actor's damage event.</summary>
public class HealthChangeEventResponseStateController : CustomEventResponseStateController<AttributeChange>;

/// <summary>Moves the two fills of a health bar.</summary>
public class HealthBarChangedResponseState : MonoStateComponent, IEventResponseState<AttributeChange>
{
    [Authored, Resolved] DSGetter<DS_HealthBar> _dataSet = new();
    [Authored] float _delay = 0.5f;
    Routine? _routine;

    protected override void OnEnter()
    {
        base.OnEnter();
        _dataSet.Required.InnerProgressor.SetValue(1, animated: true);
        _dataSet.Required.OuterProgressor.SetValue(1, animated: true);
        UntilExit(StopAllRoutines);
    }

    /// <summary>
    /// The field is passed by reference so that the Fill of an earlier change, which may still be
    /// waiting to move the inner fill, can be replaced.
    /// </summary>
    public void OnNotify(AttributeChange change) => this.StartCleanRoutine(_dataSet.Required.Fill(change, _delay), ref _routine);
    /// <summary>
    /// A notification without a change has no values to show.
    /// </summary>
    public void OnNotify() { }
}
