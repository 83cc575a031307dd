namespace Norvane;

/// <summary>
/// A unit of behaviour: entered with an actor, perhaps finished, exited by whoever entered it. Whatever it registers when
/// entered is gone when it has exited.
/// </summary>
public interface IActorState : ICastableInterface
{
    string name { get; }
    IActor Actor { get; }
    bool IsRunning { get; }
    /// <summary>Reported finished since the last entry.</summary>
    bool IsFinished { get; }
    bool IsPoolableDataAsset { get; }
    void CheckoutEnter(IActor actor);
    void CheckoutExit();
    /// <summary>Enters and exits at once.</summary>
    void CheckoutInstant(IActor main);
    /// <summary>The object by which the state is known; a component returns itself.</summary>
    IActorState RealReference { get; }
    event Action<IActorState> onStateFinish;
    /// <summary>Raised on every exit, before the state's own exit work.</summary>
    event Action<IActorState> onStateExit;
    /// <summary>The state to use when this one is a template.</summary>
    IActorState GetPluggableInstance(ISOPool? pool, IGOPool? goPool);
    /// <summary>Gives a pluggable instance back to its pool.</summary>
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
