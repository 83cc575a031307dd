namespace Norvane;

/// <summary>Hears one kind of contact on its object and passes each one on.</summary>
public abstract class Collector<T> : Component
{
    event Action<T>? _collectionCallback;

    public void Register(Action<T> callback) => _collectionCallback += callback;
    public void Unregister(Action<T> callback) => _collectionCallback -= callback;

    protected void Invoke(T data) => _collectionCallback?.Invoke(data);
}

/// <summary>
/// Takes the contacts of a collector, finds the actor behind each and passes on those whose tags fit. Handlers are called in
/// the order in which they came.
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
            // A collector that is one of several phases cannot be chosen for the author.
            _triggerCollector = typeof(T).IsAbstract ? GetComponent<T>() : sceneObject.GetOrAddComponent<T>();
        }
        if (_triggerCollector is null) Log.Error("Trigger collector is null on " + name, this);
        else _triggerCollector.Register(OnInteraction);
    }

    /// <summary>Judges one contact and raises it if it passes.</summary>
    protected abstract void OnInteraction(P other);

    protected bool ApplyFilter(SceneObject other, out IActor? actor) => _interactionFilter.ApplyFilter(other, out actor);
    protected void Raise(P interaction, IActor? actor) => onInteractionEvent?.Invoke(interaction, actor);

    public void AssignListener(IInteractionResponse<P> listener) => Register(listener.OnResponse);
    public void RemoveListener(IInteractionResponse<P> listener) => Unregister(listener.OnResponse);
    public void Register(Action<P, IActor?> callback) => onInteractionEvent += callback;
    public void Unregister(Action<P, IActor?> callback) => onInteractionEvent -= callback;
}
