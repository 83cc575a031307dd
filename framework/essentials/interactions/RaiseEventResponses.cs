/*
 * Turns contacts into events. Each component hands its contact to a ContactEvents object, which
 * raises up to three events through the RaiseFrom extensions. The ACM components raise them on
 * their own actor and the Mono components on the touched one, so the same authored events reach
 * different listeners. RaiseFrom handles the case without an actor by going to the global
 * registry.
 */
namespace Norvane;

/// <summary>The events that a contact can raise: without an argument, with the touched collider, and with its actor.</summary>
public sealed class ContactEvents<P>
{
    [Authored] bool _useNoArgsEvent;
    [Authored] EventField _noArgsEvent = new();
    [Authored] bool _useColliderEvent;
    /// <summary>
    /// P is the payload of the response: the collider for triggers, but the whole contact for
    /// collisions.
    /// </summary>
    [Authored] EventField<P> _colliderEvent = new();
    [Authored] bool _useActorEvent;
    [Authored] EventField<IActor?> _actorEvent = new();

    public void Raise(IActor? context, P interaction, IActor? actor)
    {
        // Each event has its own switch, and several can be raised for one contact. The order is
        // fixed: no argument, then payload, then actor.
        if (_useNoArgsEvent) _noArgsEvent.RaiseFrom(context);
        if (_useColliderEvent) _colliderEvent.RaiseFrom(context, interaction);
        if (_useActorEvent) _actorEvent.RaiseFrom(context, actor);
    }
}

/// <summary>Raises events on the touched actor. If there is none, only global listeners get them.</summary>
static class ContactEventExtensions
{
    public static void RaiseFrom(this EventField field, IActor? context)
    {
        // With an actor, the field itself raises the event there. Without one, a field marked
        // IsForAll is raised globally by the ID of its key, which must then be set, and any other
        // field is silently skipped.
        if (context is not null) field.Raise(context);
        else if (field.IsForAll) EventRegistry.Raise(field.EventKey!.ID);
    }

    public static void RaiseFrom<T>(this EventField<T> field, IActor? context, T argument)
    {
        if (context is not null) field.Raise(context, argument);
        else if (field.IsForAll) EventRegistry<T>.Raise(field.EventKey!.ID, argument);
    }
}

// On their own actor, while it runs.

[Toolkit]
public class ACMCollision2D_RaiseEvent : ACM_Collision2DResponseBase
{
    [Authored, Inlined] ContactEvents<Contact> _events = new();
    /// <summary>
    /// The own actor is the context and the touched actor only the argument, so listeners here
    /// learn who touched them. That argument is null if the touched object has no actor.
    /// </summary>
    public override void OnResponse(Contact contact, IActor? actor) => _events.Raise(Actor, contact, actor);
}

[Toolkit]
public class ACMTrigger2D_RaiseEvent : ACM_Trigger2DResponseBase
{
    [Authored, Inlined] ContactEvents<Collider> _events = new();
    public override void OnResponse(Collider other, IActor? actor) => _events.Raise(Actor, other, actor);
}

[Toolkit]
public class ACMCollision_RaiseEvent : ACM_CollisionResponseBase
{
    [Authored, Inlined] ContactEvents<Contact3D> _events = new();
    public override void OnResponse(Contact3D contact, IActor? actor) => _events.Raise(Actor, contact, actor);
}

[Toolkit]
public class ACMTrigger_RaiseEvent : ACM_TriggerResponseBase
{
    [Authored, Inlined] ContactEvents<Collider3D> _events = new();
    public override void OnResponse(Collider3D other, IActor? actor) => _events.Raise(Actor, other, actor);
}

// On the touched actor, while they are enabled.

[Toolkit]
public class MonoCollision2D_RaiseEvent : Mono_Collision2DResponseBase
{
    [Authored, Inlined] ContactEvents<Contact> _events = new();
    /// <summary>
    /// The touched actor is both context and argument. If it is null, only global listeners can be
    /// reached, and the actor event passes them null.
    /// </summary>
    public override void OnResponse(Contact contact, IActor? actor) => _events.Raise(actor, contact, actor);
}

[Toolkit]
public class MonoTrigger2D_RaiseEvent : Mono_Trigger2DResponseBase
{
    [Authored, Inlined] ContactEvents<Collider> _events = new();
    public override void OnResponse(Collider other, IActor? actor) => _events.Raise(actor, other, actor);
}

[Toolkit]
public class MonoCollision_RaiseEvent : Mono_CollisionResponseBase
{
    [Authored, Inlined] ContactEvents<Contact3D> _events = new();
    public override void OnResponse(Contact3D contact, IActor? actor) => _events.Raise(actor, contact, actor);
}

[Toolkit]
public class MonoTrigger_RaiseEvent : Mono_TriggerResponseBase
{
    [Authored, Inlined] ContactEvents<Collider3D> _events = new();
    public override void OnResponse(Collider3D other, IActor? actor) => _events.Raise(actor, other, actor);
}
