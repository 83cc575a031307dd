/*
 * Lets states react to an attribute of their actor. The abstract base subscribes on entry and
 * unsubscribes on exit, and its subclasses choose through two flags whether they get requests,
 * value changes or both. Requests pass the filters before they reach OnModificationApplied, while
 * value changes go straight to OnAttributeChanged. ResetHealthState stands apart: it observes
 * nothing and sets the value once on entry.
 */
namespace Blastrix;

/// <summary>
/// Base class for states that watch an attribute of their actor: requests that were applied or removed, if they pass the filters, and
/// changes of the value.
/// </summary>
public abstract class AttributeHandleOwnerState : MonoStateComponent
{
    [Authored, Resolved] protected DSGetter<INumericAttribute> _attribute = new();
    [Authored, Resolved] protected DSGetter<IAttributeModificationHandler> _handle = new();
    [Authored] bool _hasFilter;
    [Authored] InteractionFilter _filter = new();
    [Authored] bool _hasRequesterFilter;
    [Authored] InteractionFilter _requesterFilter = new();

    /// <summary>
    /// Read on entry and again on exit. If it turned false in between, the callback would stay
    /// subscribed.
    /// </summary>
    protected abstract bool RegisterModificationApplied { get; }
    protected abstract bool RegisterValueChange { get; }
    protected virtual void OnModificationApplied(AttributeModificationArgs args, AttributeChange change) { }
    protected virtual void OnAttributeChanged(IActor? actor, float oldValue, float newValue) { }

    protected override void OnEnter()
    {
        base.OnEnter();
        if (RegisterModificationApplied) _handle.Required.onModificationAppliedOrRemoved += FilterPass;
        if (RegisterValueChange) _attribute.Required.onCurrentChanged += OnAttributeChanged;
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (RegisterModificationApplied) _handle.Required.onModificationAppliedOrRemoved -= FilterPass;
        if (RegisterValueChange) _attribute.Required.onCurrentChanged -= OnAttributeChanged;
    }

    void FilterPass(AttributeModificationArgs args, AttributeChange change)
    {
        if (FilterPass(args)) OnModificationApplied(args, change);
    }

    /// <summary>
    /// Without _hasFilter every request passes, and the requester filter is not read. With it, a
    /// match on the applier is enough, and _hasRequesterFilter adds a match on the final user as a
    /// second way in.
    /// </summary>
    bool FilterPass(AttributeModificationArgs args) =>
        !_hasFilter || _filter.CheckForTags(args.Applier) || _hasRequesterFilter && _requesterFilter.CheckForTags(args.RequesterFinalUser);
}

/// <summary>Raises an event when the attribute drops to its minimum.</summary>
[Toolkit]
public class EventOnAttributeMinState : AttributeHandleOwnerState
{
    [Authored] EventField<IActor> _eventField = new();

    protected override bool RegisterModificationApplied => false;
    protected override bool RegisterValueChange => true;

    protected override void OnAttributeChanged(IActor? actor, float oldValue, float newValue)
    {
        var minimum = _attribute.Required.CurrentMin;
        // Looks for the crossing, not the level. With a minimum of 0, a change from 5 to 0 raises
        // the event, but one from 0 to 0 does not.
        if (oldValue > minimum && newValue <= minimum) _eventField.Raise(Actor, Actor);
    }
}

/// <summary>Raises an event for every request that was applied or removed.</summary>
[Toolkit]
public class EventOnAttributeModificationState : AttributeHandleOwnerState
{
    [Authored] EventField _eventField = new();

    protected override bool RegisterModificationApplied => true;
    protected override bool RegisterValueChange => false;

    protected override void OnModificationApplied(AttributeModificationArgs args, AttributeChange change) => _eventField.Raise(Actor);
}

/// <summary>Raises an event for every request that lowers the attribute.</summary>
public class HealthChangeEventOnDamageState : AttributeHandleOwnerState
{
    [Authored] EventField<AttributeChange> _eventField = new();

    protected override bool RegisterModificationApplied => true;
    protected override bool RegisterValueChange => false;

    protected override void OnModificationApplied(AttributeModificationArgs args, AttributeChange change)
    {
        // The amount is read after the modifiers, so a hit of -10 that armour brings to 0 raises
        // nothing.
        if (args.Modification < 0) _eventField.Raise(Actor, change);
    }
}

/// <summary>Sets the attribute to its maximum.</summary>
public class ResetHealthState : MonoStateComponent
{
    [Authored] DSGetter<NumericAttributeDataSet> _healthDataset = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        // The actor must have this data set. The value is set on it directly, without a request to
        // a handler.
        _healthDataset.GetDataSet(Actor)!.SetCurrentMaximum();
    }
}
