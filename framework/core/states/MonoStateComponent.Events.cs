/*
 * Gives a state short calls to subscribe to actions and event fields, and forwards them to
 * StateEventRegistry together with the state itself, which ties the subscription to it. The
 * overloads differ in the number of values an event carries: none, one or two.
 */
namespace Norvane;

/// <summary>Subscriptions that end when the state exits.</summary>
public partial class MonoStateComponent
{
    public void RegisterToAction(NorvaneActionWrapper action, Action function) =>
        StateEventRegistry.RegisterToAction(this, action, function);
    /// <summary>
    /// Pass the delegate that was registered. Naming the same method twice gives equal delegates,
    /// but two separately written lambdas differ, so keep a lambda in a field if it must be removed
    /// early.
    /// </summary>
    public void UnRegisterFromAction(NorvaneActionWrapper action, Action function) =>
        StateEventRegistry.UnRegisterFromAction(this, action, function);
    /// <summary>
    /// Unlike an action, an event field also gets the actor, read at the moment of the call.
    /// </summary>
    public void RegisterToEventField(EventField eventField, Action<EventArgs> function) =>
        StateEventRegistry.RegisterToEventField(this, eventField, _actor, function);
    public void UnRegisterFromEventField(EventField eventField, Action<EventArgs> function) =>
        StateEventRegistry.UnRegisterFromEventField(this, eventField, _actor, function);

    /// <summary>
    /// Each type argument selects a separate registry class with its own static fields, so
    /// unregister with the same T.
    /// </summary>
    public void RegisterToAction<T>(NorvaneActionWrapper<T> action, Action<T> function) =>
        StateEventRegistry<T>.RegisterToAction(this, action, function);
    public void UnRegisterFromAction<T>(NorvaneActionWrapper<T> action, Action<T> function) =>
        StateEventRegistry<T>.UnRegisterFromAction(this, action, function);
    public void RegisterToEventField<T>(EventField<T> eventField, Action<EventArgs, T> function) =>
        StateEventRegistry<T>.RegisterToEventField(this, eventField, _actor, function);
    public void UnRegisterFromEventField<T>(EventField<T> eventField, Action<EventArgs, T> function) =>
        StateEventRegistry<T>.UnRegisterFromEventField(this, eventField, _actor, function);

    public void RegisterToAction<T1, T2>(NorvaneActionWrapper<T1, T2> action, Action<T1, T2> function) =>
        StateEventRegistry<T1, T2>.RegisterToAction(this, action, function);
    public void UnRegisterFromAction<T1, T2>(NorvaneActionWrapper<T1, T2> action, Action<T1, T2> function) =>
        StateEventRegistry<T1, T2>.UnRegisterFromAction(this, action, function);
    public void RegisterToEventField<T1, T2>(EventField<T1, T2> eventField, Action<EventArgs, T1, T2> function) =>
        StateEventRegistry<T1, T2>.RegisterToEventField(this, eventField, _actor, function);
    public void UnRegisterFromEventField<T1, T2>(EventField<T1, T2> eventField, Action<EventArgs, T1, T2> function) =>
        StateEventRegistry<T1, T2>.UnRegisterFromEventField(this, eventField, _actor, function);
}
