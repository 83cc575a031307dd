namespace Norvane;

/// <summary>What happens to the actor's scene object after its stop events have been raised.</summary>
public enum StopActions { Nothing = 0, ReturnPool = 1, SetActiveFalse = 2, Destroy = 3 }

/// <summary>Describes a finished or cancelled run: the reason, the actor, and the actor's ID at that moment.</summary>
public record struct UsableActorEventArgs(string EventID, IActor Instance, string MainID);

public record struct UsableActorRequestArgs(string RequestID);

/// <summary>
/// An entity of the game. It holds data sets and event handlers, and is initialized, begun, finished and stopped. Each of these
/// operations does nothing if the actor is already in that condition.
/// </summary>
public interface IActor : ITagContainer, IComponentInterface, IConfiguredUpdateObject, IDataSetContext,
    IDataSetActionExecutioner, IInitializedBehaviour, IRunningBehaviour, IFinishableBehaviour, IEventContext
{
    /// <summary>The actor that this one works for: a bomb's user is the unit, an explosion's user is the bomb.</summary>
    IActor? UserActor { get; set; }
    /// <summary>The top of the chain of users; the actor itself if it has no user.</summary>
    IActor FinalUser { get; }
    string ActorID { get; set; }
    string ArchetypeID { get; }
    bool IsBeingDestroyed { get; }
    IConfiguredUpdateBehaviour? ConfiguredUpdateHandler { get; set; }
    bool CanDebug { get; }
    Vector3 MoveDirection { get; set; }
    Vector3 FacingDirection { get; set; }
    ISOPool? SOPool { get; }
    IGOPool? GOPool { get; }
    /// <summary>Whether finishing or cancelling the run also stops the actor.</summary>
    bool StopOnFinish { get; set; }
    Routine StartRoutine(IEnumerator routine);
    void StopRoutine(Routine? handle);
    bool IsInitialized { get; }
    bool IsRunning { get; }
    bool IsApplicationQuit { get; }
    Transform MovementTransform { get; set; }

    event Action<IActor> onBeforeOnBegin;
    event Action<IActor> onActorBegin;
    event Action<IActor> onActorStop;
    event Action<IActor> onDestroyActor;
    event Action<UsableActorEventArgs> onActorFinished;
    event Action<UsableActorEventArgs> onActorCancelled;
    event Action<UsableActorEventArgs> onActorCancelOrFinish;
    event Action<UsableActorRequestArgs> requestCancel;
    event Action<IActor> onFinishStateChanged;

    T GetService<T>() where T : class;
    bool TryGetService<T>([NotNullWhen(true)] out T? service) where T : class;
}
