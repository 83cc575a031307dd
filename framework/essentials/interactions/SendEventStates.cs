/*
 * Raises events on the state's own actor for contacts with a filter or collector. Entering the
 * state registers a handler and finishes the state at once, but the handler stays registered until
 * the state is left. Each contact then runs through OnFiltered, which calls SendEvents for the
 * events without contact data and SendContactEvents for those with it. Subclasses supply the
 * authored source fields and say how to get the collider from a contact.
 */
namespace Norvane;

/// <summary>Base class for states that raise events on their actor for contacts while they run. They finish at once.</summary>
public abstract class State_SendEventOnInteractionBase : MonoStateComponent
{
    [Authored] bool _sendNoInputEvent;
    [Authored] EventField _noInputEventField = new();
    [Authored] bool _sendActorEvent;
    [Authored] EventField<IActor> _actorInputEventField = new();

    protected virtual void SendEvents(IActor? actor)
    {
        if (_sendNoInputEvent) _noInputEventField.Raise(Actor);
        // The argument of this event is never null: contacts without an actor skip it, even if it
        // is switched on.
        if (actor is not null && _sendActorEvent) _actorInputEventField.Raise(Actor, actor);
    }
}

/// <summary>Base class for the four kinds of contact. Uses the filter, or all contacts of the collector if there is none.</summary>
public abstract class State_SendEventOnInteraction<TFilter, TCollector, P, TCollider> : State_SendEventOnInteractionBase
    where TFilter : BaseInteractionFilter<TCollector, P> where TCollector : Collector<P>
{
    [Authored] bool _sendColliderEvent;
    [Authored] EventField<TCollider> _colliderInputEventField = new();

    protected abstract TFilter? Filter { get; }
    protected abstract TCollector? Collector { get; }
    protected abstract TCollider ColliderOf(P interaction);

    protected override void OnEnter()
    {
        base.OnEnter();
        // The filter takes precedence, and the collector is used only if no living filter is set.
        // Registering with both would send the events twice for a contact that passes the filter.
        if (Filter.IsAlive()) Filter.Register(OnFiltered);
        else if (Collector.IsAlive()) Collector.Register(OnCollected);
        else Log.Error("trigger filter and trigger collector of " + name + " is null", this);
        // Runs in every case, also after the error above, so a missing source does not hold up
        // whatever waits for this state to finish.
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Must make the same choice as OnEnter, because the filter and the collector were given
        // different handlers.
        if (Filter.IsAlive()) Filter.Unregister(OnFiltered);
        else if (Collector.IsAlive()) Collector.Unregister(OnCollected);
    }

    protected virtual void SendContactEvents(P interaction)
    {
        if (_sendColliderEvent) _colliderInputEventField.Raise(Actor, ColliderOf(interaction));
    }

    /// <summary>
    /// A collector reports no actor, so null is passed on and the actor event is not sent for these
    /// contacts, even if the touched object has an actor.
    /// </summary>
    void OnCollected(P interaction) => OnFiltered(interaction, null);

    void OnFiltered(P interaction, IActor? actor)
    {
        // Events without contact data go out first, then the collider, then, for collisions, the
        // complete contact.
        SendEvents(actor);
        SendContactEvents(interaction);
    }
}

/// <summary>For collisions, the complete contact can be sent too.</summary>
public abstract class State_SendEventOnSolidContact<TFilter, TCollector, P, TCollider>
    : State_SendEventOnInteraction<TFilter, TCollector, P, TCollider>
    where TFilter : BaseInteractionFilter<TCollector, P> where TCollector : Collector<P>
{
    [Authored] bool _sendCollisionEvent;
    [Authored] EventField<P> _collisonInputEventField = new();
    [Authored] TCollector? _collisionCollector;
    [Authored] TFilter? _collisionFilter;

    protected override TFilter? Filter => _collisionFilter;
    protected override TCollector? Collector => _collisionCollector;

    protected override void SendContactEvents(P contact)
    {
        // The base call sends the collider event. An override that leaves it out would lose that
        // event.
        base.SendContactEvents(contact);
        if (_sendCollisionEvent) _collisonInputEventField.Raise(Actor, contact);
    }
}

public abstract class State_SendEventOnTriggerContact<TFilter, TCollector, TCollider>
    : State_SendEventOnInteraction<TFilter, TCollector, TCollider, TCollider>
    where TFilter : BaseInteractionFilter<TCollector, TCollider> where TCollector : Collector<TCollider>
{
    [Authored] TCollector? _triggerCollector;
    [Authored] TFilter? _triggerFilter;

    protected override TFilter? Filter => _triggerFilter;
    protected override TCollector? Collector => _triggerCollector;
    /// <summary>
    /// For triggers the payload already is the collider, so there is no separate event for a
    /// complete contact.
    /// </summary>
    protected override TCollider ColliderOf(TCollider other) => other;
}

[Toolkit]
public class State_SendEventOnCollision2D : State_SendEventOnSolidContact<Collision2DFilter, Collision2DCollector, Contact, Collider>
{
    protected override Collider ColliderOf(Contact contact) => contact.Other;
}

[Toolkit]
public class State_SendEventOnCollision : State_SendEventOnSolidContact<CollisionFilter, CollisionCollector, Contact3D, Collider3D>
{
    protected override Collider3D ColliderOf(Contact3D contact) => contact.Other;
}

[Toolkit]
public class State_SendEventOnTrigger2D : State_SendEventOnTriggerContact<Trigger2DFilter, Trigger2DCollector, Collider>;
[Toolkit]
public class State_SendEventOnTrigger : State_SendEventOnTriggerContact<TriggerFilter, TriggerCollector, Collider3D>;
