namespace Norvane;

/// <summary>A source of contacts and the responses to them, as a field of a component that enables and disables it.</summary>
public interface IInteractionCollection
{
    void BeginListening();
    void StopListening();
}

/// <summary>
/// Responds to the contacts that pass the filter. Without a filter, responds to all contacts of the collector, without their actor.
/// </summary>
public abstract class InteractionCollection<TFilter, TCollector, TResponse, P> : IInteractionCollection
    where TFilter : BaseInteractionFilter<TCollector, P> where TCollector : Collector<P> where TResponse : class, IInteractionResponse<P>
{
    public TFilter? TriggerFilter;
    public TCollector? Collector;
    public TResponse? TriggerResponse;

    public void BeginListening()
    {
        if (TriggerFilter.IsAlive()) TriggerFilter.Register(OnFiltered);
        else if (Collector.IsAlive()) Collector.Register(OnCollected);
    }

    public void StopListening()
    {
        if (TriggerFilter.IsAlive()) TriggerFilter.Unregister(OnFiltered);
        else if (Collector.IsAlive()) Collector.Unregister(OnCollected);
    }

    void OnFiltered(P interaction, IActor? actor) => TriggerResponse!.OnResponse(interaction, actor);
    void OnCollected(P interaction) => TriggerResponse!.OnResponse(interaction, null);
}

[Toolkit]
public class InteractionCollection_Collision2D
    : InteractionCollection<Collision2DFilter, Collision2DCollector, BaseCollision2DResponseClass, Contact>;
[Toolkit]
public class InteractionCollection_Trigger2D
    : InteractionCollection<Trigger2DFilter, Trigger2DCollector, BaseTrigger2DResponseClass, Collider>;
[Toolkit]
public class InteractionCollection_Collision
    : InteractionCollection<CollisionFilter, CollisionCollector, BaseCollisionResponseClass, Contact3D>;
[Toolkit]
public class InteractionCollection_Trigger : InteractionCollection<TriggerFilter, TriggerCollector, BaseTriggerResponseClass, Collider3D>;

/// <summary>Active while the component is enabled.</summary>
[Toolkit]
public class Mono_InteractionResponse : Component
{
    [Authored] IInteractionCollection _collection;

    protected override void WhenEnabled() => _collection.BeginListening();
    protected override void WhenDisabled() => _collection.StopListening();
}

/// <summary>Active while the state runs.</summary>
[Toolkit]
public class State_InteractionResponse : MonoStateComponent
{
    [Authored] IInteractionCollection _collection;

    protected override void OnEnter() => _collection.BeginListening();
    protected override void OnExit() => _collection.StopListening();
}
