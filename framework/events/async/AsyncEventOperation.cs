/*
 * Runs an event whose members may take time to finish, and announces the end once they are done.
 * TryStart stores the context, arguments and callback, raises the started event, and then starts
 * either all members or the one with the highest priority. Each member reports through its
 * OnOperationFinished event, which takes it off the list of unfinished members and starts the next
 * one or ends the run. Everything happens inside those calls, with no thread or timer, so a member
 * that never reports keeps the run open. The classes at the end only translate between typed
 * arguments and the single value that the run carries.
 */
namespace Norvane;

/// <summary>A member of an asynchronous event: it does some work and reports when it is done.</summary>
public interface IAsyncEventOpMemberBase
{
    /// <summary>In a sequenced run, higher priorities go first.</summary>
    int OperationPriority { get; }
    /// <summary>
    /// Used only for reporting; null is shown as "No Debug Name".
    /// </summary>
    string? DebugName { get; }
    /// <summary>
    /// Must be raised with the member itself as the argument, since the operation uses it to
    /// unsubscribe and to find the member in its list.
    /// </summary>
    event Action<IAsyncEventOpMemberBase> OnOperationFinished;
}

public interface IAsyncEventOpMember : IAsyncEventOpMemberBase
{
    /// <summary>
    /// May raise OnOperationFinished before returning. In a sequenced run the next member then
    /// starts inside this call.
    /// </summary>
    void OnOperationStarted(AsyncEventOperation op, IEventContext? context);
    /// <summary>
    /// Called when the member is skipped or the operation is cleared. The member need not report
    /// that it finished.
    /// </summary>
    void OnOperationForcedToStop(AsyncEventOperation op, IEventContext? context);
}

public interface IAsyncEventOpMember<T> : IAsyncEventOpMemberBase
{
    /// <summary>
    /// Receives the value that the run was started with, the same for each member.
    /// </summary>
    void OnOperationStarted(AsyncEventOperation<T> op, IEventContext? context, T eventArgs);
    void OnOperationForcedToStop(AsyncEventOperation<T> op, IEventContext? context, T eventArgs);
}

public interface IAsyncEventOpMember<T1, T2> : IAsyncEventOpMemberBase
{
    void OnOperationStarted(AsyncEventOperation<T1, T2> op, IEventContext? context, T1 eventArgs1, T2 eventArgs2);
    void OnOperationForcedToStop(AsyncEventOperation<T1, T2> op, IEventContext? context, T1 eventArgs1, T2 eventArgs2);
}

/// <summary>An event that waits for its members to finish. They run either in parallel or one after another by priority.</summary>
public abstract class AsyncEventOperationBase
{
    /// <summary>
    /// Keeps its value after the run has ended, and is reset by the next successful start.
    /// </summary>
    public bool SequencedOperationIterationStopRequested { get; protected set; }
    /// <summary>
    /// Describes the latest run and is not reset when that ends. Before the first run it is false,
    /// so IsOperatingParallel is true on an idle operation; check IsOperating first.
    /// </summary>
    public bool IsOperatingSequenced { get; protected set; }
    public bool IsOperatingParallel => !IsOperatingSequenced;
    public abstract bool IsOperating { get; }
    /// <summary>The member that the run is waiting for; in a sequenced run, the only one working.</summary>
    public abstract IAsyncEventOpMemberBase? CurrentOperatingMember { get; }
    /// <summary>
    /// Gives -1 when no member is working. A member may have that priority itself, so test
    /// CurrentOperatingMember to tell the two apart.
    /// </summary>
    public int CurrentOperatingMemberPriority => CurrentOperatingMember?.OperationPriority ?? -1;
    public string CurrentOperatingMemberDebugName =>
        CurrentOperatingMember is { } member ? member.DebugName ?? "No Debug Name" : "No Operating Member";

    /// <summary>Ends a sequenced run after the current member.</summary>
    public void StopSequencedOperationIterating()
    {
        // A listener to the started event can already request this, as the mode is set by then.
        // The run then ends without starting a member.
        if (IsOperatingSequenced) SequencedOperationIterationStopRequested = true;
    }

    /// <summary>Continues a sequenced run without waiting for the current member. That member stays registered and is notified.</summary>
    public abstract void SkipCurrentMember();

    /// <summary>Removes all members and aborts a run in progress.</summary>
    public abstract void Clear();
}

/// <summary>
/// Runs an asynchronous event, independent of its argument types. The run's state is reset before its end is announced, so a listener
/// can start the next run. A member that throws counts as finished.
/// </summary>
public abstract class AsyncEventOperationRun<TMember, TArgs> : AsyncEventOperationBase where TMember : class, IAsyncEventOpMemberBase
{
    /// <summary>
    /// In order of joining. Members stay here between runs, until they unregister or the operation
    /// is cleared.
    /// </summary>
    readonly List<TMember> _memberList = [];
    /// <summary>
    /// Holds the same members as the list, compared by reference, to reject a second registration
    /// quickly.
    /// </summary>
    readonly HashSet<TMember> _memberSet = new(ReferenceEqualityComparer.Instance);
    // The members that have not finished. In a sequenced run they are in ascending priority, and the last one is working.
    readonly List<TMember> _operatingMemberList = [];
    /// <summary>
    /// Set only in sequenced runs, from just before a member starts until it is done.
    /// </summary>
    TMember? _sequencedOperatingMember;
    /// <summary>
    /// Belongs to one run: it is cleared before it is invoked, so it cannot fire again for a later
    /// run.
    /// </summary>
    Action<IEventContext?, TArgs>? _operationInstanceEndedCallback;
    IEventContext? _operatingContext;
    TArgs _operatingEventArgs = default!;

    public override bool IsOperating => _operatingMemberList.Count > 0;
    /// <summary>
    /// In a parallel run this is the last unfinished member in order of joining. With A, B and C at
    /// work it is C, and once C finishes it is B.
    /// </summary>
    public override IAsyncEventOpMemberBase? CurrentOperatingMember => _sequencedOperatingMember ?? _operatingMemberList.LastOrDefault();

    public bool TryRegister(TMember eventOpMember)
    {
        if (!_memberSet.Add(eventOpMember)) return false;
        _memberList.Add(eventOpMember);
        // A member that joins during a parallel run only takes part from the next run on.
        if (IsOperating && IsOperatingSequenced) InsertToOperatingListConsideringPriority(eventOpMember);
        return true;
    }

    public bool TryUnregister(TMember eventOpMember)
    {
        if (!_memberSet.Remove(eventOpMember)) return false;
        _memberList.Remove(eventOpMember);
        // Not part of the current run, or already finished in it, so there is nothing to continue.
        if (!_operatingMemberList.Contains(eventOpMember)) return true;
        // A member still waiting for its turn can just be dropped, as it was not yet subscribed
        // to. The working member, or one in a parallel run, is treated as finished so that the run
        // does not wait for it forever.
        if (IsOperatingSequenced && eventOpMember != _sequencedOperatingMember) _operatingMemberList.Remove(eventOpMember);
        else OnMemberFinished(eventOpMember);
        return true;
    }

    public override void SkipCurrentMember()
    {
        // Null in a parallel run and when idle, so skipping does nothing there.
        if (_sequencedOperatingMember is not { } member) return;
        Guarded(member, start: false);
        // The member may have reported its finish while it was being notified. Suppose A is
        // skipped and B is next: if A finishes in its handler, B is already current, and this
        // check keeps A from being finished twice.
        if (_sequencedOperatingMember == member) OnMemberFinished(member);
    }

    public override void Clear()
    {
        _memberList.Clear();
        _memberSet.Clear();
        if (!IsOperating) return;
        // A copy, because the list is emptied before the members are notified. Their handlers
        // therefore already see an operation that is not running.
        var members = _operatingMemberList.ToArray();
        _operatingMemberList.Clear();
        _sequencedOperatingMember = null;
        foreach (var member in members)
        {
            // Unsubscribed before the notification, so a finish reported from the handler is not
            // taken for progress. In a sequenced run this loop also reaches members that had not
            // started yet; for them the removal has no effect.
            member.OnOperationFinished -= OnMemberFinished;
            Guarded(member, start: false);
        }
        if (_operationInstanceEndedCallback is not null) SendOperatorEnded();
    }

    protected abstract void Start(TMember member, IEventContext? context, TArgs args);
    protected abstract void ForceToStop(TMember member, IEventContext? context, TArgs args);
    protected abstract void RaiseStarted(IEventContext? context, TArgs args);
    protected abstract void RaiseEnded(IEventContext? context, TArgs args, bool wasStoppedEarly);

    /// <summary>
    /// Returns whether a run was started, not whether it is still going: with no members, or with
    /// members that finish at once, it is over by the time this returns true.
    /// </summary>
    protected bool TryStart(bool isSequenced, Action<IEventContext?, TArgs>? onEnded, IEventContext? context, TArgs args)
    {
        if (IsOperating) return false;
        (_operationInstanceEndedCallback, _operatingContext, _operatingEventArgs) = (onEnded, context, args);
        // Reset before the started event, so that a stop requested by one of its listeners is
        // kept.
        SequencedOperationIterationStopRequested = false;
        IsOperatingSequenced = isSequenced;
        // Raised before the members are collected, so one that registers in response still takes
        // part in this run.
        RaiseStarted(context, args);
        if (_memberList.Count == 0) SendOperatorEnded();
        else if (isSequenced)
        {
            foreach (var member in _memberList) InsertToOperatingListConsideringPriority(member);
            StartNextSequencedOperation();
        }
        else StartAll();
        return true;
    }

    /// <summary>
    /// Each member is subscribed to and listed before the first one starts. If A were started alone
    /// and finished at once, the list would be empty and the run would end before B had begun.
    /// </summary>
    void StartAll()
    {
        // A copy, since starting a member can register or unregister others.
        var members = _memberList.ToArray();
        foreach (var member in members) member.OnOperationFinished += OnMemberFinished;
        _operatingMemberList.AddRange(members);
        // Skips a member that an earlier one caused to leave, or that was dropped because the
        // operation was cleared.
        foreach (var member in members)
            if (_operatingMemberList.Contains(member)) Guarded(member, start: true);
    }

    void StartNextSequencedOperation()
    {
        // Reached at the start and after each member. A stop request takes effect here, so the
        // current member gets to finish first.
        if (_operatingMemberList.Count == 0 || SequencedOperationIterationStopRequested)
        {
            SendOperatorEnded();
            return;
        }
        // The list is in ascending priority, so the last entry is the highest. It stays listed
        // while it works, which keeps IsOperating true.
        var member = _sequencedOperatingMember = _operatingMemberList[^1];
        // Subscribed only now, so a waiting member that reports a finish too early is not heard.
        member.OnOperationFinished += OnMemberFinished;
        Guarded(member, start: true);
    }

    void OnMemberFinished(IAsyncEventOpMemberBase finished)
    {
        finished.OnOperationFinished -= OnMemberFinished;
        // A member that is no longer listed has been handled already, for example one that
        // finished and then threw. Going on would start another member too soon.
        if (!_operatingMemberList.Remove((TMember)finished)) return;
        if (IsOperatingSequenced)
        {
            // Cleared first, because starting the next member sets it again, and may run through
            // the rest of the sequence before returning.
            _sequencedOperatingMember = null;
            StartNextSequencedOperation();
        }
        else if (_operatingMemberList.Count == 0) SendOperatorEnded();
    }

    void SendOperatorEnded()
    {
        // Taken out before the reset. A listener may start another run, which overwrites these
        // fields and resets the stop flag, and the announcements below must still describe the run
        // that ended.
        var (ended, context, args, wasStoppedEarly) = (_operationInstanceEndedCallback, _operatingContext, _operatingEventArgs,
            SequencedOperationIterationStopRequested);
        _sequencedOperatingMember = null;
        _operationInstanceEndedCallback = null;
        (_operatingContext, _operatingEventArgs) = (null, default!);
        // After a stop request there are still waiting members here. Left in place, they would
        // make the operation look busy and block the next start.
        _operatingMemberList.Clear();
        // The callback of this run goes first, then the event for general listeners.
        ended?.Invoke(context, args);
        RaiseEnded(context, args, wasStoppedEarly);
    }

    /// <summary>
    /// Puts the member before the first one with a strictly higher priority, or at the end. Adding
    /// A with 1, B with 5 and C with 1 gives A, C, B. As runs take from the end, the order of work
    /// is B, C, A: among equals, the one added last goes first.
    /// </summary>
    void InsertToOperatingListConsideringPriority(TMember member)
    {
        var place = _operatingMemberList.FindIndex(other => other.OperationPriority > member.OperationPriority);
        _operatingMemberList.Insert(place < 0 ? _operatingMemberList.Count : place, member);
    }

    /// <summary>
    /// Keeps an exception in one member from breaking the run for the others.
    /// </summary>
    void Guarded(TMember member, bool start)
    {
        try
        {
            if (start) Start(member, _operatingContext, _operatingEventArgs);
            else ForceToStop(member, _operatingContext, _operatingEventArgs);
        }
        catch (Exception error)
        {
            Log.Exception(error);
            // Only a failed start needs this. After a failed forced stop the callers themselves
            // take the member out of the run. If the member had already finished before it threw,
            // the call changes nothing.
            if (start) OnMemberFinished(member);
        }
    }
}

/// <summary>
/// Has no arguments to carry, so the empty ValueTuple fills the place of the run's argument type.
/// </summary>
public class AsyncEventOperation : AsyncEventOperationRun<IAsyncEventOpMember, ValueTuple>
{
    /// <summary>
    /// Raised before any member has started.
    /// </summary>
    public event Action<IEventContext?>? OnOperationStarted;
    /// <summary>Raised when a run ends, with the context and whether the sequence was stopped early.</summary>
    public event Action<IEventContext?, bool>? OnOperationEnded;

    public bool TryStartParallel(Action<IEventContext?>? operationInstanceEndedCallback, IEventContext? operatingContext) =>
        Start(false, operationInstanceEndedCallback, operatingContext);
    public bool TryStartSequenced(Action<IEventContext?>? operationInstanceEndedCallback, IEventContext? operatingContext) =>
        Start(true, operationInstanceEndedCallback, operatingContext);

    /// <summary>
    /// A null callback stays null; wrapped in the lambda, it would fail when the run ends.
    /// </summary>
    bool Start(bool isSequenced, Action<IEventContext?>? onEnded, IEventContext? context) =>
        TryStart(isSequenced, onEnded is null ? null : (where, _) => onEnded(where), context, default);

    protected override void Start(IAsyncEventOpMember member, IEventContext? context, ValueTuple args) =>
        member.OnOperationStarted(this, context);
    protected override void ForceToStop(IAsyncEventOpMember member, IEventContext? context, ValueTuple args) =>
        member.OnOperationForcedToStop(this, context);
    protected override void RaiseStarted(IEventContext? context, ValueTuple args) => OnOperationStarted?.Invoke(context);
    protected override void RaiseEnded(IEventContext? context, ValueTuple args, bool wasStoppedEarly) =>
        OnOperationEnded?.Invoke(context, wasStoppedEarly);
}

/// <summary>
/// Carries one argument as it is, so callbacks go to the run without a wrapper.
/// </summary>
public class AsyncEventOperation<T> : AsyncEventOperationRun<IAsyncEventOpMember<T>, T>
{
    public event Action<IEventContext?, T>? OnOperationStarted;
    /// <summary>
    /// The last value tells whether a stop was requested during the run.
    /// </summary>
    public event Action<IEventContext?, T, bool>? OnOperationEnded;

    public bool TryStartParallel(Action<IEventContext?, T>? operationInstanceEndedCallback, IEventContext? operatingContext, T eventArgs) =>
        TryStart(false, operationInstanceEndedCallback, operatingContext, eventArgs);
    public bool TryStartSequenced(Action<IEventContext?, T>? operationInstanceEndedCallback, IEventContext? operatingContext,
        T eventArgs) => TryStart(true, operationInstanceEndedCallback, operatingContext, eventArgs);

    protected override void Start(IAsyncEventOpMember<T> member, IEventContext? context, T args) =>
        member.OnOperationStarted(this, context, args);
    protected override void ForceToStop(IAsyncEventOpMember<T> member, IEventContext? context, T args) =>
        member.OnOperationForcedToStop(this, context, args);
    protected override void RaiseStarted(IEventContext? context, T args) => OnOperationStarted?.Invoke(context, args);
    protected override void RaiseEnded(IEventContext? context, T args, bool wasStoppedEarly) =>
        OnOperationEnded?.Invoke(context, args, wasStoppedEarly);
}

/// <summary>
/// Packs the two arguments into one tuple for the run, and unpacks them for members, callbacks and
/// events.
/// </summary>
public class AsyncEventOperation<T1, T2> : AsyncEventOperationRun<IAsyncEventOpMember<T1, T2>, (T1, T2)>
{
    public event Action<IEventContext?, T1, T2>? OnOperationStarted;
    public event Action<IEventContext?, T1, T2, bool>? OnOperationEnded;

    public bool TryStartParallel(Action<IEventContext?, T1, T2>? operationInstanceEndedCallback, IEventContext? operatingContext,
        T1 eventArgs1, T2 eventArgs2) => Start(false, operationInstanceEndedCallback, operatingContext, (eventArgs1, eventArgs2));
    public bool TryStartSequenced(Action<IEventContext?, T1, T2>? operationInstanceEndedCallback, IEventContext? operatingContext,
        T1 eventArgs1, T2 eventArgs2) => Start(true, operationInstanceEndedCallback, operatingContext, (eventArgs1, eventArgs2));

    /// <summary>
    /// Adapts the two-argument callback to the tuple that the run hands back, and leaves null as
    /// null.
    /// </summary>
    bool Start(bool isSequenced, Action<IEventContext?, T1, T2>? onEnded, IEventContext? context, (T1, T2) args) =>
        TryStart(isSequenced, onEnded is null ? null : (where, carried) => onEnded(where, carried.Item1, carried.Item2), context, args);

    protected override void Start(IAsyncEventOpMember<T1, T2> member, IEventContext? context, (T1, T2) args) =>
        member.OnOperationStarted(this, context, args.Item1, args.Item2);
    protected override void ForceToStop(IAsyncEventOpMember<T1, T2> member, IEventContext? context, (T1, T2) args) =>
        member.OnOperationForcedToStop(this, context, args.Item1, args.Item2);
    protected override void RaiseStarted(IEventContext? context, (T1, T2) args) =>
        OnOperationStarted?.Invoke(context, args.Item1, args.Item2);
    protected override void RaiseEnded(IEventContext? context, (T1, T2) args, bool wasStoppedEarly) =>
        OnOperationEnded?.Invoke(context, args.Item1, args.Item2, wasStoppedEarly);
}
