/*
 * Binds the general response base classes to four kinds of contact: collision and trigger, each in
 * 2D and 3D. A concrete response derives from one of these classes and only implements OnResponse.
 * The base class decides when it listens: from creation on, while its actor runs, or while it is
 * enabled. Collision responses receive a Contact or Contact3D, trigger responses the collider
 * itself.
 */
namespace Norvane;

// The responses to each kind of contact. These use the filter on their own object:

public abstract class ResponseCollision2DImplementation : BaseInteractionResponse<Collision2DCollector, Contact>
{
    /// <summary>
    /// ListenTo searches the own object while this response is being created, so the filter must
    /// already be there. Without one, the response destroys itself.
    /// </summary>
    protected override void AssignToCollector() => ListenTo<Collision2DFilter>();
}

public abstract class ResponseTrigger2DImplementation : BaseInteractionResponse<Trigger2DCollector, Collider>
{
    protected override void AssignToCollector() => ListenTo<Trigger2DFilter>();
}

public abstract class ResponseCollisionImplementation : BaseInteractionResponse<CollisionCollector, Contact3D>
{
    protected override void AssignToCollector() => ListenTo<CollisionFilter>();
}

public abstract class ResponseTriggerImplementation : BaseInteractionResponse<TriggerCollector, Collider3D>
{
    protected override void AssignToCollector() => ListenTo<TriggerFilter>();
}

// These are active while their actor runs:
public abstract class ACM_Collision2DResponseBase : ACM_InteractionResponseBase<Collision2DFilter, Collision2DCollector, Contact>;
public abstract class ACM_Trigger2DResponseBase : ACM_InteractionResponseBase<Trigger2DFilter, Trigger2DCollector, Collider>;
public abstract class ACM_CollisionResponseBase : ACM_InteractionResponseBase<CollisionFilter, CollisionCollector, Contact3D>;
/// <summary>
/// Filter, collector and payload must belong together: the constraints accept TriggerFilter only
/// with the collector and payload type that it is built on.
/// </summary>
public abstract class ACM_TriggerResponseBase : ACM_InteractionResponseBase<TriggerFilter, TriggerCollector, Collider3D>;

// These are active while they are enabled:
public abstract class Mono_Collision2DResponseBase : Mono_InteractionResponseBase<Collision2DFilter, Collision2DCollector, Contact>;
public abstract class Mono_Trigger2DResponseBase : Mono_InteractionResponseBase<Trigger2DFilter, Trigger2DCollector, Collider>;
public abstract class Mono_CollisionResponseBase : Mono_InteractionResponseBase<CollisionFilter, CollisionCollector, Contact3D>;
public abstract class Mono_TriggerResponseBase : Mono_InteractionResponseBase<TriggerFilter, TriggerCollector, Collider3D>;
