namespace Norvane;

/// <summary>A transition from one state to another.</summary>
public interface IActorStateTransition
{
    void OnTransition(IActor actor, IActorState? fromState, IActorState toState);
    IActorState ToState { get; }
    /// <summary>Whether this any-state transition wins over the current state's own transitions.</summary>
    bool SupersedeDirectEvaluation { get; }
    /// <summary>For a pooled clone, the asset it was made from.</summary>
    IActorStateTransition? RealReference { get; }
    bool IsPooled { get; }
    void CheckoutStartEvaluate(IActor actor, IActorState? fromStateInstance, IActorState toState, bool disallowReenter,
        bool supersedeDirectEvaluation);
    void CheckoutStopEvaluate();
}

/// <summary>A transition defined in code, taken when its callback returns true. Without a source state it applies to any state.</summary>
public record struct CallbackTransitionInfo(
    bool WaitForFinish, Func<bool> Callback, Action<IActor, IActorState?, IActorState>? TransitionCallback,
    IActorState? fromState, IActorState toState, bool disallowReenter, bool supersedeDirectEvaluation) : IActorStateTransition
{
    public readonly IActorState? FromState => fromState;
    public readonly IActorState ToState => toState;
    public readonly bool SupersedeDirectEvaluation => supersedeDirectEvaluation;
    public readonly IActorStateTransition RealReference => this;
    public readonly bool IsPooled => false;

    public readonly void OnTransition(IActor actor, IActorState? fromState, IActorState toState) =>
        TransitionCallback?.Invoke(actor, fromState, toState);
    public readonly void CheckoutStartEvaluate(IActor actor, IActorState? fromStateInstance, IActorState toState, bool disallowReenter,
        bool supersedeDirectEvaluation)
    {
    }

    public readonly void CheckoutStopEvaluate() { }
}

/// <summary>What triggers a declared transition: a condition asset, or the source state finishing.</summary>
public struct TransitionInfo
{
    public ActorStateTransition? Transition;
    public bool TransitionOnFinish;
    public IActorState? NextStateOnFinish;
}

/// <summary>One declared transition of a state machine. Without a source state it applies to any state.</summary>
public class ActorStateBinding
{
    public IActorState? FromState;
    public IActorState? ToState;
    public bool DisallowReenter;
    public bool SupersedeDirectEvaluation;
    public TransitionInfo Transition;
}

public class ActorStateMachineData : IChecked
{
    public List<ActorStateBinding> Bindings = [];
    public IActorState? InitialState;

    IEnumerable<string> IChecked.Faults()
    {
        foreach (var bindings in Bindings.GroupBy(binding => binding.FromState))
            if (bindings.SkipWhile(binding => !binding.Transition.TransitionOnFinish)
                .Any(binding => !binding.Transition.TransitionOnFinish))
                yield return $"The edge that waits for the finish of {bindings.Key?.name} holds up those after it; it must be the last.";
    }
}

/// <summary>The base class of transition objects created in code.</summary>
public abstract class AmbrelTransition : IActorStateTransition
{
    public IActorStateTransition RealReference => this;
    public bool IsPooled => false;
    public abstract void OnTransition(IActor actor, IActorState? fromState, IActorState toState);
    public abstract IActorState ToState { get; }
    public abstract bool SupersedeDirectEvaluation { get; }
    public abstract void CheckoutStartEvaluate(IActor actor, IActorState? fromStateInstance, IActorState toState, bool disallowReenter,
        bool supersedeDirectEvaluation);
    public abstract void CheckoutStopEvaluate();
}

/// <summary>A transition authored as a data asset; each run of a state takes a clone of it.</summary>
public abstract class ActorStateTransition : PoolableDataAsset, IActorStateTransition
{
    [Authored] bool _not;
    IActor? _actor;

    public ActorStateTransition? Asset => Original as ActorStateTransition;
    public IActorState? FromStateInstance { get; private set; }
    public virtual IActorState ToState { get; private set; } = null!;
    public bool DisallowReenter { get; private set; }
    public virtual bool SupersedeDirectEvaluation { get; private set; }
    public virtual IActorStateTransition? RealReference => Asset;
    public virtual bool IsPooled => true;
    protected IActor? Actor => _actor;

    public bool Evaluate(IActor actor) => OnEvaluate(actor) ^ _not;

    public virtual void CheckoutStartEvaluate(IActor actor, IActorState? fromStateInstance, IActorState toState, bool disallowReenter,
        bool supersedeDirectEvaluation)
    {
        _actor = actor;
        (FromStateInstance, ToState, DisallowReenter, SupersedeDirectEvaluation) =
            (fromStateInstance, toState, disallowReenter, supersedeDirectEvaluation);
        OnStart();
    }

    public virtual void CheckoutStopEvaluate()
    {
        _actor = null;
        OnStop();
    }

    public virtual void OnTransition(IActor actor, IActorState? fromState, IActorState toState) { }
    protected virtual void OnStart() { }
    protected virtual void OnStop() { }
    protected abstract bool OnEvaluate(IActor actor);
}

/// <summary>Passes once each time it is triggered.</summary>
public class TriggerActorStateTransition : ActorStateTransition
{
    bool _isPrimed;

    public void PrimeTrigger() => _isPrimed = true;
    public void CancelTrigger() => _isPrimed = false;

    protected override bool OnEvaluate(IActor actor)
    {
        var isPrimed = _isPrimed;
        _isPrimed = false;
        return isPrimed;
    }
}

/// <summary>Always passes.</summary>
[Toolkit]
public class EmptyActorStateTransition : ActorStateTransition
{
    protected override bool OnEvaluate(IActor actor) => true;
}
