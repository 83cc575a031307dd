namespace Norvane;

/// <summary>A state that is initialized once with the data-asset pool before its first use.</summary>
public abstract class InitializedMonoStateComponent : MonoStateComponent, IInitializedSubState
{
    bool _isInitialized;

    public virtual bool IsInitialized => _isInitialized;
    public override StateFlags Flags => base.Flags | (IsInitialized ? StateFlags.Initialized : 0);

    public virtual void Initialize(ISOPool? pool)
    {
        if (_isInitialized) return;
        OnInitialize(pool);
        _isInitialized = true;
    }

    protected override void WhenDestroyed()
    {
        base.WhenDestroyed();
        if (_isInitialized) OnDestroyInitialized();
    }

    protected abstract void OnInitialize(ISOPool? pool);
    protected virtual void OnDestroyInitialized() { }
}

/// <summary>Runs exactly one child state at a time.</summary>
public abstract class BranchMonoStateComponent : InitializedMonoStateComponent
{
    IActorState? _currentState;

    protected abstract IActorState? InitialState { get; }
    protected IActorState? CurrentState => _currentState;

    protected virtual void OnAfterInitialStateEntered() { }

    protected override void OnEnter()
    {
        base.OnEnter();
        _currentState = InitialState;
        _currentState?.CheckoutEnter(Actor);
        OnAfterInitialStateEntered();
    }

    protected override void OnExit()
    {
        base.OnExit();
        HStateExtensions.Switch(ref _currentState, null, Actor);
    }

    protected void SwitchStateIfNotEntered(IActorState? toState) => HStateExtensions.Switch(ref _currentState, toState, Actor);
}

/// <summary>A state whose update methods are called while it runs.</summary>
public abstract class UpdatedMonoStateComponent : MonoStateComponent
{
    [Authored] protected bool _updateEnabled = true;
    [Authored] protected bool _fixedUpdateEnabled = true;
    [Authored] protected bool _lateUpdateEnabled = true;

    protected virtual void OnFixedUpdate() { }
    protected virtual void OnUpdate() { }
    protected virtual void OnLateUpdate() { }

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_fixedUpdateEnabled) RegisterUpdate(UpdateMode.FixedUpdate, OnFixedUpdate);
        if (_updateEnabled) RegisterUpdate(UpdateMode.Update, OnUpdate);
        if (_lateUpdateEnabled) RegisterUpdate(UpdateMode.LateUpdate, OnLateUpdate);
    }
}

/// <summary>A state whose asynchronous work is cancelled when it exits.</summary>
public class MonoStateComponentWithCancellationToken : MonoStateComponent
{
    protected CancellationTokenSource? _runningTokenSource;

    protected override void OnEnter()
    {
        base.OnEnter();
        _runningTokenSource = _runningTokenSource.RefreshToken();
    }

    protected override void OnExit()
    {
        base.OnExit();
        Cancel();
    }

    protected override void WhenDestroyed()
    {
        base.WhenDestroyed();
        Cancel();
    }

    void Cancel()
    {
        _runningTokenSource.CancelAndDispose();
        _runningTokenSource = null;
    }
}

/// <summary>Does nothing; optionally finishes as soon as it is entered.</summary>
public class EmptyState : MonoStateComponent
{
    [Authored] bool _finishOnEnter;

    protected override void OnEnter()
    {
        if (_finishOnEnter) FinishIfNot();
    }
}

public static class HStateExtensions
{
    public static void TryInitializeIfInitializedSubState(this IActorState actorState, ISOPool? pool)
    {
        if (actorState is IInitializedSubState { IsInitialized: false } state) state.Initialize(pool);
    }

    /// <summary>Exits the current state and enters the next one. Does nothing if they are the same.</summary>
    public static void Switch(ref IActorState? current, IActorState? next, IActor main)
    {
        if (ReferenceEquals(current, next)) return;
        var left = current;
        current = next;
        if (left is { IsRunning: true }) left.CheckoutExit();
        // Exiting the old state may already have switched to a third one.
        if (ReferenceEquals(current, next) && next is { IsRunning: false }) next.CheckoutEnter(main);
    }

    /// <summary>Enters the state if the value is true and exits it otherwise, unless it is already in that condition.</summary>
    public static void CheckoutIf(this IActorState state, IActor main, bool value)
    {
        if (value == state.IsRunning) return;
        if (value) state.CheckoutEnter(main);
        else state.CheckoutExit();
    }
}
