namespace Norvane;

/// <summary>
/// A unit of behaviour. Its owner enters it with an actor and later exits it; in between it may report that it has finished. Everything
/// it registers on entry must be undone on exit.
/// </summary>
public interface IActorState : ICastableInterface
{
    string name { get; }
    IActor Actor { get; }
    bool IsRunning { get; }
    /// <summary>Whether the state has finished since it was last entered.</summary>
    bool IsFinished { get; }
    bool IsPoolableDataAsset { get; }
    void CheckoutEnter(IActor actor);
    void CheckoutExit();
    /// <summary>Enters the state and exits it immediately.</summary>
    void CheckoutInstant(IActor main);
    /// <summary>The state's identity: the original asset for a pooled clone, the component itself otherwise.</summary>
    IActorState RealReference { get; }
    event Action<IActorState> onStateFinish;
    /// <summary>Raised on every exit, before the state's own exit code runs.</summary>
    event Action<IActorState> onStateExit;
    /// <summary>Returns a pooled instance if this state is a blueprint or an asset; otherwise the state itself.</summary>
    IActorState GetPluggableInstance(ISOPool? pool, IGOPool? goPool);
    /// <summary>Returns the state to its pool if it came from <see cref="GetPluggableInstance"/>.</summary>
    void HandleIfPluggableInstance();
}

/// <summary>A state that needs the data-asset pool once before its first use.</summary>
public interface IInitializedSubState : IActorState
{
    bool IsInitialized { get; }
    void Initialize(ISOPool? pool);
}

[Flags]
public enum StateFlags { Nothing = 0, Running = 1, Finished = 2, Initialized = 4 }
