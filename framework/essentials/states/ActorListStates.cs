/*
 * Runs lists of actors for as long as a state runs, one after another or all at once, and decides
 * what follows when the list is through. BeginPass notes the frame and calls RunPass; once the
 * last actor has ended, the subclass calls ReachEnd, which stays, finishes the state or the actor,
 * or begins another pass. The sequence moves on through Advance, the parallel list through a count
 * of open actors. Both listen to onActorCancelOrFinish and detach before they end an actor
 * themselves, so that their own clean-up does not count as progress.
 */
namespace Norvane;

/// <summary>Base class for states that run a list of actors.</summary>
public abstract class ActorListState : MonoStateComponent
{
    /// <summary>
    /// Stay has no branch in ReachEnd, so the state keeps running with nothing left to start. It is
    /// also the value of a field without an initializer.
    /// </summary>
    public enum ReachedEndHandling { Stay = 0, FinishState = 1, FinishActor = 2, Loop = 3 }

    /// <summary>
    /// ReachEnd compares this with the current frame: a looping pass that begins and ends in frame
    /// 10 is repeated in frame 11, while one that ends in frame 12 is repeated at once.
    /// </summary>
    int _passBegan;

    protected abstract ReachedEndHandling EndHandling { get; }
    protected abstract string FinishEventID { get; }
    protected abstract void RunPass();

    protected void BeginPass()
    {
        _passBegan = Clock.Frame;
        RunPass();
    }

    // Continue in the next frame, so that a loop of actors that end at once does not block the frame.
    protected void ReachEnd()
    {
        if (EndHandling == ReachedEndHandling.FinishState) FinishIfNot();
        else if (EndHandling == ReachedEndHandling.FinishActor) Actor.CheckoutFinished(FinishEventID);
        else if (EndHandling == ReachedEndHandling.Loop)
        {
            if (Clock.Frame > _passBegan) BeginPass();
            else InNextFrame(BeginPass);
        }
    }

    /// <summary>Calls the action in the next frame, unless the state has exited by then.</summary>
    protected void InNextFrame(Action action)
    {
        // Tick may still be called in the frame in which it is registered, so it waits until the
        // frame number differs.
        var now = Clock.Frame;
        RegisterUpdate(UpdateMode.Update, Tick);

        void Tick()
        {
            if (Clock.Frame == now) return;
            // Unregister before the call, so that the action runs once and may itself use
            // InNextFrame again.
            UnregisterUpdate(UpdateMode.Update, Tick);
            action();
        }
    }

    protected static bool IsAtWork([NotNullWhen(true)] IActor? actor) => actor is { IsRunning: true, IsFinishedOrCancelled: false };
}

/// <summary>Base class for running actors in sequence.</summary>
public abstract class ActorSequenceState : ActorListState
{
    int _currentIndex;
    /// <summary>
    /// Null while no actor is in progress, which Advance needs to go on. It is set before Begin and
    /// cleared by Release, so a change during Begin shows that the state was exited meanwhile.
    /// </summary>
    Handler_RunTransientActor? _currentHandler;
    bool _isAdvancing;

    protected abstract List<Handler_RunTransientActor> Runners { get; }
    protected abstract ActorUserDataSet? DefaultUser { get; }

    protected override void OnEnter()
    {
        base.OnEnter();
        BeginPass();
    }

    protected override void OnExit()
    {
        base.OnExit();
        Release();
    }

    protected override void RunPass()
    {
        _currentIndex = 0;
        Advance(null);
    }

    // Actors that end while they begin are handled in this loop, because there is no event for their end yet. An actor may also exit this
    // state.
    void Advance(IActor? ended)
    {
        // Begin can lead back here if the actor exits this state and it is entered again. The
        // nested call returns, and the outer loop goes on from the index that RunPass has set to
        // 0.
        if (_isAdvancing) return;
        _isAdvancing = true;
        try
        {
            while (IsRunning && _currentHandler is null && _currentIndex < Runners.Count)
            {
                var handler = Runners[_currentIndex];
                // The index stays as it is, so the same entry is tried again in the next frame.
                if (handler.Runs(ended))
                {
                    // It must have ended completely before it can begin again.
                    InNextFrame(() => Advance(null));
                    return;
                }
                _currentHandler = handler;
                handler.Begin(Actor, DefaultUser);
                // Release has already run during Begin, so whatever Begin set up after that is
                // ended here.
                if (_currentHandler != handler) handler.End();
                else if (IsAtWork(handler.RunningActor))
                {
                    handler.RunningActor.onActorCancelOrFinish += OnActorEnded;
                    return;
                }
                else
                {
                    Release();
                    _currentIndex++;
                }
            }
        }
        finally { _isAdvancing = false; }
        // An empty list gets here at once. The returns above skip this, because an actor is still
        // at work or a retry is due.
        if (IsRunning && _currentHandler is null) ReachEnd();
    }

    void OnActorEnded(UsableActorEventArgs args)
    {
        // Release comes first, as Advance starts nothing while a handler is current. With three
        // runners of which the second ends at once, the end of the first moves the index to 1, and
        // the loop then moves it to 2 and waits for the third.
        Release();
        _currentIndex++;
        Advance(args.Instance);
    }

    void Release()
    {
        if (_currentHandler is not { } handler) return;
        // Clear the field and detach before End, because ending the actor may raise its event or
        // exit the state. A nested Release then returns at once, and the list does not advance.
        _currentHandler = null;
        if (handler.RunningActor is { } actor) actor.onActorCancelOrFinish -= OnActorEnded;
        handler.End();
    }
}

/// <summary>Runs the actors of a shared list in sequence.</summary>
[Toolkit]
public class State_RunUsableActorList : ActorSequenceState
{
    [Authored] ReachedEndHandling _endHandling = ReachedEndHandling.FinishState;
    [Authored, Resolved] DSGetter<ListDataSet<RunnableBlueprintEntry>> _blueprintList = new();
    [Authored, Resolved(Optional = true)] DSGetter<ActorUserDataSet> _actorUser = new();
    readonly List<Handler_RunTransientActor> _transientRunners = [];

    protected override ReachedEndHandling EndHandling => _endHandling;
    protected override string FinishEventID => "RunTransientFinished";
    protected override List<Handler_RunTransientActor> Runners => _transientRunners;
    protected override ActorUserDataSet? DefaultUser => _actorUser.Data;

    /// <summary>
    /// The handlers must be ready before base.OnEnter, which begins the first pass. They are reused
    /// if the count is the same, and entries added to the shared list later are only run after the
    /// state is entered again.
    /// </summary>
    protected override void OnEnter()
    {
        var entries = _blueprintList.Required.List;
        if (entries.Count != _transientRunners.Count)
        {
            _transientRunners.Clear();
            foreach (var _ in entries) _transientRunners.Add(new());
        }
        for (var i = 0; i < entries.Count; i++) _transientRunners[i].Setup(entries[i], DefaultUser);
        base.OnEnter();
    }
}

/// <summary>Runs its own list of actors in sequence, and raises an event before each begins.</summary>
[Toolkit]
public class State_RunTransientActorListInSequence : ActorSequenceState
{
    [Authored] List<Handler_RunTransientActor> _transientRunners = [];
    [Authored] ReachedEndHandling _reachedEndHandling;
    [Authored] DSGetter<ActorUserDataSet> _defaultUser = new();
    [Authored] EventField<IActor> _onBeforeStartActor = new();

    protected override ReachedEndHandling EndHandling => _reachedEndHandling;
    protected override string FinishEventID => "FinishByTransientList";
    protected override List<Handler_RunTransientActor> Runners => _transientRunners;
    protected override ActorUserDataSet? DefaultUser => _defaultUser.Data;

    protected override void OnEnter()
    {
        _defaultUser.TryGetDataSet(Actor);
        // Assigned rather than added, so that entering the state repeatedly does not raise the
        // event several times for one actor.
        foreach (var runner in _transientRunners) runner.onBeforeStartActor = OnBeforeStartActor;
        base.OnEnter();
    }

    void OnBeforeStartActor(IActor starting) => _onBeforeStartActor.TryRaise(Actor, starting);
}

/// <summary>Runs all actors of its list in parallel.</summary>
[Toolkit]
public class State_RunTransientUsableActorList : ActorListState
{
    [Authored] List<SceneObject> _blueprintOrInstanceList = [];
    [Authored] ReachedEndHandling _endHandling = ReachedEndHandling.FinishState;
    /// <summary>
    /// If false, actors still at work on exit are only detached and run on.
    /// </summary>
    [Authored] bool _stopOnExit = true;
    [Authored] RelationKey? _relationKey;
    [Authored] bool _setParentOnEnter;
    [Authored] bool _snapPosRotToParent;
    readonly List<IActor> _actorsInstances = [];
    int _runningActorCount;

    protected override ReachedEndHandling EndHandling => _endHandling;
    protected override string FinishEventID => "RunTransientFinished";

    protected override void OnEnter()
    {
        base.OnEnter();
        BeginPass();
    }

    /// <summary>
    /// End takes the actor out of the list through Release, so the loop removes the first one until
    /// none is left.
    /// </summary>
    protected override void OnExit()
    {
        base.OnExit();
        while (_actorsInstances.Count > 0) End(_actorsInstances[0]);
    }

    // Start with one more than there are, so that the list does not count as ended while actors are still being started.
    protected override void RunPass()
    {
        // With two entries the count begins at 3. If one ends at once it drops to 2, the last line
        // of this method makes it 1, and the end of the other actor makes it 0. An empty list goes
        // from 1 to 0 directly.
        _runningActorCount = _blueprintOrInstanceList.Count + 1;
        foreach (var entry in _blueprintOrInstanceList)
        {
            var actor = Actor.StartTransientUsedActor(entry, out _, _setParentOnEnter, _snapPosRotToParent, _relationKey);
            // The new actor has exited this state. OnExit could not end it, because it was not in
            // the list yet.
            if (!IsRunning)
            {
                if (actor is not null) End(actor);
                return;
            }
            if (IsAtWork(actor))
            {
                _actorsInstances.Add(actor);
                actor.onActorCancelOrFinish += OnActorEnded;
                continue;
            }
            if (actor is not null) Release(actor);
            _runningActorCount--;
        }
        CountDown();
    }

    void OnActorEnded(UsableActorEventArgs args)
    {
        Release(args.Instance);
        CountDown();
    }

    void CountDown()
    {
        if (--_runningActorCount == 0 && IsRunning) ReachEnd();
    }

    void End(IActor actor)
    {
        // Detach first, so that stopping the actor does not reach OnActorEnded and lower the
        // count.
        Release(actor);
        if (_stopOnExit) actor.StopIfNot();
    }

    /// <summary>
    /// Also used for actors that were never added: removing an absent listener or list item does
    /// nothing.
    /// </summary>
    void Release(IActor actor)
    {
        actor.onActorCancelOrFinish -= OnActorEnded;
        _actorsInstances.Remove(actor);
        if (_relationKey.IsAlive()) ActorExtensions.Unrelate(Actor, actor);
    }
}
