/*
 * Reacts to contacts with plain objects instead of components, so they have no creation or
 * enabling step and rely on their owner to call OnResponse. One group raises an event on the
 * touched actor, the other switches scene objects on or off and ignores who touched. The shared
 * work sits in ActorContactEvent and ObjectSwitch, which the responses hold as inlined fields.
 */
namespace Norvane;

// Responses that are not components, but parts of an interaction collection.
public abstract class BaseCollision2DResponseClass : IInteractionResponse<Contact>
{
    public abstract void OnResponse(Contact contact, IActor? actor);
}
public abstract class BaseTrigger2DResponseClass : IInteractionResponse<Collider>
{
    public abstract void OnResponse(Collider other, IActor? actor);
}
public abstract class BaseCollisionResponseClass : IInteractionResponse<Contact3D>
{
    public abstract void OnResponse(Contact3D contact, IActor? actor);
}
public abstract class BaseTriggerResponseClass : IInteractionResponse<Collider3D>
{
    public abstract void OnResponse(Collider3D other, IActor? actor);
}

/// <summary>Raises an event on the touched actor. The argument is that actor, or another one from the content.</summary>
public sealed class ActorContactEvent
{
    [Authored] EventField<IActor?> _eventToTrigger = new();
    /// <summary>
    /// Selects only the argument, not the actor on which the event is raised: true sends
    /// _customActorToSend, even if that is null, and false sends the touched actor.
    /// </summary>
    [Authored] bool _sendSelfActor;
    [Authored] Actor? _customActorToSend;

    /// <summary>
    /// If touched is null, RaiseFrom reaches global listeners only, and only if the field is meant
    /// for all. The custom actor can still be the argument then.
    /// </summary>
    public void Raise(IActor? touched) => _eventToTrigger.RaiseFrom(touched, _sendSelfActor ? _customActorToSend : touched);
}

[Toolkit]
public class IPC_RaiseEvent : BaseCollisionResponseClass
{
    [Authored, Inlined] ActorContactEvent _event = new();
    public override void OnResponse(Contact3D contact, IActor? actor) => _event.Raise(actor);
}

[Toolkit]
public class IPT_RaiseEvent : BaseTriggerResponseClass
{
    [Authored, Inlined] ActorContactEvent _event = new();
    public override void OnResponse(Collider3D other, IActor? actor) => _event.Raise(actor);
}

[Toolkit]
public class IPT_RaiseEventNonActor : BaseTriggerResponseClass
{
    [Authored] EventField _eventToTrigger = new();
    /// <summary>
    /// Works without a touched actor too, but then the event goes out only if the field is marked
    /// IsForAll.
    /// </summary>
    public override void OnResponse(Collider3D other, IActor? actor) => _eventToTrigger.RaiseFrom(actor);
}

/// <summary>Deactivates an object on a collision.</summary>
[Toolkit]
public class IPC2D_SetActiveSceneObject : BaseCollision2DResponseClass
{
    [Authored] SceneObject _sceneObject;
    /// <summary>
    /// Only ever deactivates. Further contacts repeat the same call, and nothing here activates the
    /// object again.
    /// </summary>
    public override void OnResponse(Contact contact, IActor? actor) => _sceneObject.SetActive(false);
}

[Toolkit]
public class IPC_SetActiveSceneObject : BaseCollisionResponseClass
{
    [Authored] SceneObject _sceneObject;
    public override void OnResponse(Contact3D contact, IActor? actor) => _sceneObject.SetActive(false);
}

/// <summary>Activates some objects and then deactivates others.</summary>
public sealed class ObjectSwitch
{
    [Authored] SceneObject[] _activatedSceneObjects = [];
    [Authored] SceneObject[] _deactivatedSceneObjects = [];

    public void Throw()
    {
        // Activation comes first, so an object listed in both arrays ends up inactive.
        _activatedSceneObjects.SetActiveAll(true);
        _deactivatedSceneObjects.SetActiveAll(false);
    }
}

[Toolkit]
public class IPT2D_SetActiveSceneObject : BaseTrigger2DResponseClass
{
    [Authored, Inlined] ObjectSwitch _switch = new();
    public override void OnResponse(Collider other, IActor? actor) => _switch.Throw();
}

[Toolkit]
public class IPT_SetActiveSceneObject : BaseTriggerResponseClass
{
    [Authored, Inlined] ObjectSwitch _switch = new();
    public override void OnResponse(Collider3D other, IActor? actor) => _switch.Throw();
}
