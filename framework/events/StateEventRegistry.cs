/*
 * Ties callbacks and event handlers to the lifetime of an actor state, so that a state need not
 * undo its own subscriptions. The generic tracker keeps a record per state of what was added and
 * where, and hooks the state's exit when the first record is made. On exit it replays the records
 * backwards into removals and drops the state. The static classes below it are thin fronts, one
 * for each number of arguments, each with its own tracker, so clearing a state through one of them
 * leaves the subscriptions made through the others.
 */
namespace Norvane;

/// <summary>
/// Tracks a state's subscriptions and removes them when it exits. Each is removed from the targets it was added to, even if the actor's
/// user or relatives have changed since. A state that has already exited, for instance because a child stopped its actor during the entry,
/// gets none.
/// </summary>
sealed class StateSubscriptions<TWrapper, TCallback, TField, THandler>
    where TWrapper : class, ICallbackHolder<TCallback>
    where TCallback : Delegate
    where TField : EventAddress<THandler>
    where THandler : Delegate
{
    /// <summary>
    /// What one state has subscribed. An entry here is the proof that a removal is due, so entries
    /// and actual subscriptions must change together.
    /// </summary>
    sealed class OfState
    {
        /// <summary>
        /// Tuples compare by their parts, and delegates by target and method, so passing the same
        /// method again finds the earlier entry. A lambda that captures fresh variables does not
        /// match.
        /// </summary>
        public readonly List<(TWrapper Wrapper, TCallback Callback)> Actions = [];
        /// <summary>
        /// ID and Targets are stored as they were at registration, and removal uses them instead of
        /// asking the field again. A null target stands for the global table.
        /// </summary>
        public readonly List<(TField Field, string? ID, THandler Handler, List<IEventContext?> Targets)> Fields = [];
    }

    /// <summary>
    /// Keyed by reference, so two states that count as equal still keep separate records.
    /// </summary>
    readonly Dictionary<IActorState, OfState> _states = new(ReferenceEqualityComparer.Instance);

    /// <summary>
    /// A reset forgets the states. Unregister calls for a state from before it then find no record
    /// and do nothing.
    /// </summary>
    public StateSubscriptions() => Statics.OnReset(_states.Clear);

    /// <summary>Does nothing if the state has already added this callback to this wrapper.</summary>
    public void RegisterToAction(IActorState state, TWrapper action, TCallback function)
    {
        if (!state.IsRunning) return;
        var actions = Of(state).Actions;
        // Without this check the callback would be added to the wrapper twice and run twice for
        // each invocation.
        if (actions.Contains((action, function))) return;
        actions.Add((action, function));
        action.Add(function);
    }

    public void UnRegisterFromAction(IActorState state, TWrapper action, TCallback function)
    {
        // The wrapper is touched only if this state's own record existed, so a state cannot remove
        // a callback that it did not add through this tracker.
        if (_states.TryGetValue(state, out var own) && own.Actions.Remove((action, function))) action.Remove(function);
    }

    public void UnRegisterFromAllActions(IActorState state)
    {
        if (!_states.TryGetValue(state, out var own)) return;
        foreach (var (wrapper, callback) in own.Actions) wrapper.Remove(callback);
        // The state's record itself stays, along with its exit hook, so the state can subscribe
        // again without a second hook.
        own.Actions.Clear();
    }

    public void RegisterToEventField(IActorState state, TField field, IEventContext? actor, THandler function)
    {
        if (!state.IsRunning) return;
        var fields = Of(state).Fields;
        // The actor is not compared: the same field and handler count as registered already,
        // whichever actor is passed.
        if (Find(fields, field, function) >= 0) return;
        // A field without a key gets an entry with no targets. Nothing is registered, and undoing
        // it later loops over nothing, so its null ID is not used.
        var targets = field.HasEventKey ? field.TargetsOf(actor) : [];
        // The same list that is iterated below is stored, so removal visits exactly the targets
        // that were registered.
        fields.Add((field, field.EventKey?.ID, function, targets));
        foreach (var target in targets)
            if (target is null) field.Table.Register(field.EventKey!.ID, function);
            else field.Table.Register(target, field.EventKey!.ID, function);
    }

    public void UnRegisterFromEventField(IActorState state, TField field, THandler function)
    {
        // Find gives -1 for an unknown pair, which fails the pattern and returns; otherwise the
        // index is bound to place.
        if (!_states.TryGetValue(state, out var own) || Find(own.Fields, field, function) is not (>= 0 and var place)) return;
        Undo(own.Fields[place]);
        own.Fields.RemoveAt(place);
    }

    public void UnRegisterFromAllEventFields(IActorState state)
    {
        if (!_states.TryGetValue(state, out var own)) return;
        foreach (var entry in own.Fields) Undo(entry);
        own.Fields.Clear();
    }

    /// <summary>
    /// Runs from the state's exit event, and can also be called earlier. A second call finds no
    /// record and changes nothing.
    /// </summary>
    public void ClearState(IActorState state)
    {
        // Both removals look the state up in the map, so they must come before it is taken out.
        UnRegisterFromAllActions(state);
        UnRegisterFromAllEventFields(state);
        // Unhooks only if there was a record, which pairs each removal with the hook that Of
        // added.
        if (_states.Remove(state)) state.onStateExit -= ClearState;
    }

    OfState Of(IActorState state)
    {
        if (_states.TryGetValue(state, out var own)) return own;
        // Hooked only when the record is created, so a state with many subscriptions is still
        // cleared by one handler.
        state.onStateExit += ClearState;
        return _states[state] = new();
    }

    /// <summary>
    /// Returns the index of the entry with this field and handler, or -1. The ID and targets play
    /// no part in the match.
    /// </summary>
    static int Find(List<(TField Field, string? ID, THandler Handler, List<IEventContext?> Targets)> fields, TField field, THandler handler)
    {
        for (var i = 0; i < fields.Count; i++)
            if (fields[i].Field.Equals(field) && fields[i].Handler.Equals(handler)) return i;
        return -1;
    }

    /// <summary>
    /// Takes the handler off each recorded target, under the recorded ID.
    /// </summary>
    static void Undo((TField Field, string? ID, THandler Handler, List<IEventContext?> Targets) entry)
    {
        foreach (var target in entry.Targets)
            if (target is null) entry.Field.Table.Unregister(entry.ID!, entry.Handler);
            else entry.Field.Table.Unregister(target, entry.ID!, entry.Handler);
    }
}

/// <summary>Subscriptions that last until a state exits, for callback lists and events without arguments.</summary>
public static class StateEventRegistry
{
    /// <summary>
    /// The tracker for callbacks without arguments. Its event handlers still receive EventArgs.
    /// </summary>
    static readonly StateSubscriptions<NorvaneActionWrapper, Action, EventField, Action<EventArgs>> _all = new();

    public static void RegisterToAction(IActorState state, NorvaneActionWrapper action, Action function) =>
        _all.RegisterToAction(state, action, function);
    public static void UnRegisterFromAction(IActorState state, NorvaneActionWrapper action, Action function) =>
        _all.UnRegisterFromAction(state, action, function);
    public static void UnRegisterFromAllActions(IActorState state) => _all.UnRegisterFromAllActions(state);
    public static void RegisterToEventField(IActorState state, EventField eventField, IActor? actor, Action<EventArgs> function) =>
        _all.RegisterToEventField(state, eventField, actor, function);
    /// <summary>
    /// The actor does not affect the result, because the targets come from the record made at
    /// registration.
    /// </summary>
    public static void UnRegisterFromEventField(IActorState state, EventField eventField, IActor? actor, Action<EventArgs> function) =>
        _all.UnRegisterFromEventField(state, eventField, function);
    public static void UnRegisterFromAllEventFields(IActorState state, IActor? actor) => _all.UnRegisterFromAllEventFields(state);
    public static void ClearState(IActorState state) => _all.ClearState(state);
}

/// <summary>Subscriptions that last until a state exits, for callbacks and events with one argument.</summary>
public static class StateEventRegistry<T>
{
    /// <summary>
    /// Each T has its own tracker, which hooks the state's exit by itself. A state that uses both
    /// int and string events is therefore cleared by two handlers.
    /// </summary>
    static readonly StateSubscriptions<NorvaneActionWrapper<T>, Action<T>, EventField<T>, Action<EventArgs, T>> _all = new();

    public static void RegisterToAction(IActorState state, NorvaneActionWrapper<T> action, Action<T> function) =>
        _all.RegisterToAction(state, action, function);
    public static void UnRegisterFromAction(IActorState state, NorvaneActionWrapper<T> action, Action<T> function) =>
        _all.UnRegisterFromAction(state, action, function);
    public static void UnRegisterFromAllActions(IActorState state) => _all.UnRegisterFromAllActions(state);
    public static void RegisterToEventField(IActorState state, EventField<T> eventField, IActor? actor, Action<EventArgs, T> function) =>
        _all.RegisterToEventField(state, eventField, actor, function);
    public static void UnRegisterFromEventField(IActorState state, EventField<T> eventField, IActor? actor,
        Action<EventArgs, T> function) => _all.UnRegisterFromEventField(state, eventField, function);
    public static void UnRegisterFromAllEventFields(IActorState state, IActor? actor) => _all.UnRegisterFromAllEventFields(state);
    public static void ClearState(IActorState state) => _all.ClearState(state);
}

/// <summary>Subscriptions that last until a state exits, for callbacks and events with two arguments.</summary>
public static class StateEventRegistry<T1, T2>
{
    /// <summary>
    /// One tracker for each pair of type arguments, in that order.
    /// </summary>
    static readonly StateSubscriptions<NorvaneActionWrapper<T1, T2>, Action<T1, T2>, EventField<T1, T2>, Action<EventArgs, T1, T2>> _all =
        new();

    public static void RegisterToAction(IActorState state, NorvaneActionWrapper<T1, T2> action, Action<T1, T2> function) =>
        _all.RegisterToAction(state, action, function);
    public static void UnRegisterFromAction(IActorState state, NorvaneActionWrapper<T1, T2> action, Action<T1, T2> function) =>
        _all.UnRegisterFromAction(state, action, function);
    public static void UnRegisterFromAllActions(IActorState state) => _all.UnRegisterFromAllActions(state);
    public static void RegisterToEventField(IActorState state, EventField<T1, T2> eventField, IActor? actor,
        Action<EventArgs, T1, T2> function) => _all.RegisterToEventField(state, eventField, actor, function);
    public static void UnRegisterFromEventField(IActorState state, EventField<T1, T2> eventField, IActor? actor,
        Action<EventArgs, T1, T2> function) => _all.UnRegisterFromEventField(state, eventField, function);
    /// <summary>
    /// Covers only the events with these two argument types; callbacks added to wrappers stay.
    /// </summary>
    public static void UnRegisterFromAllEventFields(IActorState state, IActor? actor) => _all.UnRegisterFromAllEventFields(state);
    public static void ClearState(IActorState state) => _all.ClearState(state);
}
