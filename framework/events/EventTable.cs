namespace Norvane;

/// <summary>
/// Stores the handlers of one delegate type by event ID, per context and globally. A context's handlers are removed with it. Handler
/// lists are immutable, so a raise in progress is not affected by subscribing or unsubscribing.
/// </summary>
public sealed class EventTable<THandler> where THandler : Delegate
{
    readonly LeanDictionary<IEventContext, LeanDictionary<string, THandler>> _byContext = new(ReferenceEqualityComparer.Instance);
    readonly LeanDictionary<string, THandler> _global = new();

    public EventTable() => Statics.OnReset(() =>
    {
        _byContext.Clear();
        _global.Clear();
    });

    public bool Contains(string key) => _global.ContainsKey(key);
    public bool Contains(IEventContext context, string key) => _byContext.TryGetValue(context, out var table) && table.ContainsKey(key);

    /// <summary>Returns the handlers, or null if there are none.</summary>
    public THandler? Find(string key) => _global.Find(key);
    public THandler? Find(IEventContext context, string key) => _byContext.Find(context)?.Find(key);

    public void Install(string key) => _global.TryAdd(key, null);
    public void Remove(string key) => _global.Remove(key);

    public THandler? Register(string key, THandler? handler) => _global[key] = (THandler?)Delegate.Combine(Find(key), handler);

    public THandler? Unregister(string key, THandler? handler) =>
        _global.TryGetValue(key, out var present) ? _global[key] = (THandler?)Delegate.Remove(present, handler) : null;

    public void Install(IEventContext context, string key) => TableOf(context).TryAdd(key, null);

    public THandler? Register(IEventContext context, string key, THandler? handler)
    {
        var table = TableOf(context);
        return table[key] = (THandler?)Delegate.Combine(table.Find(key), handler);
    }

    public THandler? Unregister(IEventContext context, string key, THandler? handler) =>
        _byContext.TryGetValue(context, out var table) && table.TryGetValue(key, out var present)
            ? table[key] = (THandler?)Delegate.Remove(present, handler)
            : null;

    LeanDictionary<string, THandler> TableOf(IEventContext context)
    {
        if (_byContext.TryGetValue(context, out var table)) return table;
        context.requestRemoveEvents += OnRequestRemoveData;
        return _byContext[context] = new();
    }

    void OnRequestRemoveData(IEventContext context)
    {
        _byContext.Remove(context);
        context.requestRemoveEvents -= OnRequestRemoveData;
    }
}
