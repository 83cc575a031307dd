namespace Norvane;

/// <summary>Handles the contacts that pass a filter. The touched object may have no actor.</summary>
public interface IInteractionResponse<in P>
{
    void OnResponse(P interaction, IActor? actor);
}

/// <summary>Base class for responses that are active from their creation on, with the filter on the same object.</summary>
public abstract class BaseInteractionResponse<T, P> : Component, IInteractionResponse<P> where T : Collector<P>
{
    public BaseInteractionFilter<T, P>? InteractionFilter;

    protected override void WhenCreated() => Initialize();
    protected virtual void Initialize() => AssignToCollector();

    /// <summary>Finds the filter. Most classes call <see cref="ListenTo{TFilter}"/> with its type.</summary>
    protected abstract void AssignToCollector();

    public abstract void OnResponse(P interaction, IActor? actor);

    protected void ListenTo<TFilter>() where TFilter : BaseInteractionFilter<T, P>
    {
        InteractionFilter = GetComponent<TFilter>();
        if (InteractionFilter is not null)
        {
            InteractionFilter.AssignListener(this);
            return;
        }
        Log.Info("No collector found!", this);
        Objects.Destroy(this);
    }
}

/// <summary>Base class for responses that are active while their actor runs.</summary>
public abstract class ACM_InteractionResponseBase<T, I, P> : ActorBehaviour, IInteractionResponse<P>
    where T : BaseInteractionFilter<I, P> where I : Collector<P>
{
    [Authored] T? _interactionFilter;

    protected override void OnActorBegin()
    {
        base.OnActorBegin();
        if (_interactionFilter.IsAlive()) _interactionFilter.AssignListener(this);
    }

    protected override void OnActorStop()
    {
        base.OnActorStop();
        if (_interactionFilter.IsAlive()) _interactionFilter.RemoveListener(this);
    }

    public abstract void OnResponse(P interaction, IActor? actor);
}

/// <summary>Base class for responses that are active while they are enabled.</summary>
public abstract class Mono_InteractionResponseBase<T, I, P> : Component, IInteractionResponse<P>
    where T : BaseInteractionFilter<I, P> where I : Collector<P>
{
    [Authored] T? _interactionFilter;

    protected override void WhenEnabled()
    {
        if (_interactionFilter.IsAlive()) _interactionFilter.AssignListener(this);
    }

    protected override void WhenDisabled()
    {
        if (_interactionFilter.IsAlive()) _interactionFilter.RemoveListener(this);
    }

    public abstract void OnResponse(P interaction, IActor? actor);
}
