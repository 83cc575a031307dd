namespace Norvane;

/// <summary>What a stop does to the actor's scene object once the stop events are out.</summary>
public enum StopActions { Nothing = 0, ReturnPool = 1, SetActiveFalse = 2, Destroy = 3 }

/// <summary>Tells that a run was finished or cancelled, under which event ID, and the actor's ID at that moment.</summary>
public record struct UsableActorEventArgs(string EventID, IActor Instance, string MainID);

public record struct UsableActorRequestArgs(string RequestID);

/// <summary>
/// Every entity of the game: a context of data and events, a source of behaviour, with a life of initialize, begin, finish
/// and stop. All its operations do nothing when their result already holds.
/// </summary>
public interface IActor : ITagContainer, IComponentInterface, IConfiguredUpdateObject, IDataSetContext,
    IDataSetActionExecutioner, IInitializedBehaviour, IRunningBehaviour, IFinishableBehaviour, IEventContext
{
    /// <summary>The actor on whose behalf this one works: the unit of a bomb, the bomb of an explosion.</summary>
    IActor? UserActor { get; set; }
    /// <summary>The last one in the chain of users; the actor itself without a user.</summary>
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
