namespace Norvane;

/// <summary>Base class for components that receive one kind of contact on their object and forward it.</summary>
public abstract class Collector<T> : Component
{
    event Action<T>? _collectionCallback;

    public void Register(Action<T> callback) => _collectionCallback += callback;
    public void Unregister(Action<T> callback) => _collectionCallback -= callback;

    protected void Invoke(T data) => _collectionCallback?.Invoke(data);
}

/// <summary>
/// Base class for filters. Receives contacts from a collector, finds the actor of each, and forwards those with matching tags. Handlers are
/// called in the order in which they were added.
/// </summary>
public abstract class BaseInteractionFilter<T, P> : Component where T : Collector<P>
{
    [Authored] bool _selfInteractionControl = true;
    [Authored] T? _triggerCollector;
    [Authored] InteractionFilter _interactionFilter = new();

    event Action<P, IActor?>? onInteractionEvent;

    public InteractionFilter InteractionFilter => _interactionFilter;

    protected override void WhenCreated() => Initialize();

    protected override void WhenDestroyed()
    {
        if (_selfInteractionControl && _triggerCollector is not null) _triggerCollector.Unregister(OnInteraction);
    }

    protected virtual void Initialize()
    {
        if (!_selfInteractionControl) return;
        if (!_triggerCollector.IsAlive())
        {
            Log.Info("Trigger collector is null", this);
            // If the collector type is abstract, there are several to choose from, so content must add one.
            _triggerCollector = typeof(T).IsAbstract ? GetComponent<T>() : sceneObject.GetOrAddComponent<T>();
        }
        if (_triggerCollector is null) Log.Error("Trigger collector is null on " + name, this);
        else _triggerCollector.Register(OnInteraction);
    }

    /// <summary>Checks one contact, and raises the event if it passes.</summary>
    protected abstract void OnInteraction(P other);

    protected bool ApplyFilter(SceneObject other, out IActor? actor) => _interactionFilter.ApplyFilter(other, out actor);
    protected void Raise(P interaction, IActor? actor) => onInteractionEvent?.Invoke(interaction, actor);

    public void AssignListener(IInteractionResponse<P> listener) => Register(listener.OnResponse);
    public void RemoveListener(IInteractionResponse<P> listener) => Unregister(listener.OnResponse);
    public void Register(Action<P, IActor?> callback) => onInteractionEvent += callback;
    public void Unregister(Action<P, IActor?> callback) => onInteractionEvent -= callback;
}
