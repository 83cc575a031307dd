namespace Norvane;

/// <summary>A source of contacts and what to do with them, written into whoever switches it on and off.</summary>
public interface IInteractionCollection
{
    void BeginListening();
    void StopListening();
}

/// <summary>Listens to the filter, or without one to all that the collector hears; such contacts come without an actor.</summary>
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

public class InteractionCollection_Collision2D : InteractionCollection<Collision2DFilter, Collision2DCollector, BaseCollision2DResponseClass, Contact>;
public class InteractionCollection_Trigger2D : InteractionCollection<Trigger2DFilter, Trigger2DCollector, BaseTrigger2DResponseClass, Collider>;
public class InteractionCollection_Collision : InteractionCollection<CollisionFilter, CollisionCollector, BaseCollisionResponseClass, Contact3D>;
public class InteractionCollection_Trigger : InteractionCollection<TriggerFilter, TriggerCollector, BaseTriggerResponseClass, Collider3D>;

/// <summary>Listens while it is enabled.</summary>
public class Mono_InteractionResponse : Component
{
    [Authored] IInteractionCollection _collection;

    protected override void WhenEnabled() => _collection.BeginListening();
    protected override void WhenDisabled() => _collection.StopListening();
}

/// <summary>Listens while the state runs.</summary>
public class State_InteractionResponse : MonoStateComponent
{
    [Authored] IInteractionCollection _collection;

    protected override void OnEnter() => _collection.BeginListening();
    protected override void OnExit() => _collection.StopListening();
}
