namespace Norvane;

/// <summary>Requests an actor to start another one.</summary>
public struct AURequestStartSendArgs
{
    /// <summary>Identifies the requester. All actors with the same ID can be cancelled together. Defaults to "StandardStart".</summary>
    public string? RequestID;
    /// <summary>The ID of the actor to run. Defaults to the blueprint's ID.</summary>
    public string? MainID;
    /// <summary>A blueprint, or an object in the scene.</summary>
    public SceneObject Blueprint;
    public bool DoNotParentToUser;
    public Action<IActor>? onBeforeStart;
    public List<RelationKey>? UserToUsedRelations;
    public List<RelationKey>? UsedToUserRelations;
}

/// <summary>Requests an actor to cancel one of those that it has started. The index starts at 0.</summary>
public record struct AURequestCancelSendArgs(string? RequestReason, string MainID, int MainIndex)
{
    public string? RequestReason = RequestReason;
    public string MainID = MainID;
    public int MainIndex = MainIndex;
}

/// <summary>Describes an event of a used actor: the reason, the ID and the instance.</summary>
public record struct AUEventArgs(string? EventID, string DMRType, string MainID, IActor Instance);

/// <summary>Lets a listener refuse a start by setting the result to false.</summary>
public record struct AUValidateArgs(string DMRType, string MainID, SceneObject Blueprint, DelegatedObject<bool> DelegateObject);

/// <summary>
/// Lets an actor run others temporarily: abilities, launchers, effects. They are tracked by ID and by requester, and are cancelled when the
/// actor stops.
/// </summary>
public class ActorUserDataSet : DataSet
{
    const string Type = "Default";

    readonly record struct Start(string RequestID, string MainID);

    [Authored] DSGetter<ListDataSet<IActor>> _runningList = new();
    [Authored] DSGetter<DictionaryDataSet<string, List<IActor>>> _runningDictionary = new();
    [Authored] ReturnEventField<AURequestStartSendArgs, bool> _requestStartMain = new();
    [Authored] ReturnEventField<AURequestCancelSendArgs, bool> _requestCancelMain = new();
    [Authored] EventField<AUEventArgs> _eventOnCancelOrFinish = new() { IsOptional = true };
    // An instance's ID can differ from the one with which it was started, so store that too.
    readonly Dictionary<IActor, Start> _actorStartRequestMap = new(ReferenceEqualityComparer.Instance);
    bool _isStopping;

    public event Action<AUValidateArgs>? onValidateMainStart;
    public event Action<AUEventArgs>? onMainFinish;
    public event Action<AUEventArgs>? onActorCancelled;
    public event Action<AUEventArgs>? onActorCancelledOrFinished;
    /// <summary>Raised when the start has been allowed and the instance is initialized.</summary>
    public event Action<AUEventArgs>? onStartActorConfirmed;
    /// <summary>Raised just before the instance begins, so that listeners can set its data.</summary>
    public event Action<AUEventArgs>? onDelegatePrepareInstanceDataBeforeStart;

    public ListDataSet<IActor> RunningList => _runningList.Required;
    public DictionaryDataSet<string, List<IActor>> RunningDictionary => _runningDictionary.Required;
    public Dictionary<string, List<IActor>> RequestIDRunningDictionary { get; } = [];

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        if (Actor is not { } user) return;
        _requestStartMain.Register(user, RequestStartAnActor);
        _requestCancelMain.Register(user, RequestCancelAnActor);
        _runningDictionary.GetDataSet(user);
        _runningList.GetDataSet(user);
        user.onActorStop += OnUserStop;
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        if (context is not IActor user) return;
        _requestStartMain.Unregister(user, RequestStartAnActor);
        _requestCancelMain.Unregister(user, RequestCancelAnActor);
        user.onActorStop -= OnUserStop;
    }

    public bool RequestStartAnActor(AURequestStartSendArgs sendArgs) => RequestStartAnActor(sendArgs, out _);

    public bool RequestStartAnActor(SceneObject blueprint, out IActor? startedActor, string requestID = "StandardStart",
        Action<IActor>? onBeforeStart = null, bool doNotParentToUser = false) =>
        RequestStartAnActor(new()
        {
            RequestID = requestID, Blueprint = blueprint, onBeforeStart = onBeforeStart,
            DoNotParentToUser = doNotParentToUser
        }, out startedActor);

    /// <summary>Returns false if the user is stopping, a listener refuses, or there is no such actor.</summary>
    public bool RequestStartAnActor(AURequestStartSendArgs sendArgs, [NotNullWhen(true)] out IActor? startedActor)
    {
        startedActor = null;
        var user = Actor!;
        if (user.IsBeingDestroyed || _isStopping) return false;

        var mainID = sendArgs.MainID ?? ActorExtensions.GetMainID(sendArgs.Blueprint);
        var verdict = new DelegatedObject<bool> { DelegateObject = true };
        HandlerValidateStart(mainID, sendArgs.Blueprint, verdict);
        if (!verdict.DelegateObject || ActorExtensions.TakeActor(user, sendArgs.Blueprint) is not { } instance) return false;

        startedActor = instance;
        ActorExtensions.SetUser(instance, user);
        instance.InitializeIfNot();
        var start = new Start(sendArgs.RequestID ?? "StandardStart", mainID);
        onStartActorConfirmed?.Invoke(new(start.RequestID, Type, mainID, instance));
        HandleInstanceStartOperations(instance, start, sendArgs);
        return true;
    }

    public void HandlerValidateStart(string mainID, SceneObject targetObject, DelegatedObject<bool> delegateObject) =>
        onValidateMainStart?.Invoke(new(Type, mainID, targetObject, delegateObject));

    /// <summary>Returns false if there is no such actor.</summary>
    public bool RequestCancelAnActor(AURequestCancelSendArgs sendArgs)
    {
        if (!RunningDictionary.TryGetValue(sendArgs.MainID, out var instances) || sendArgs.MainIndex < 0
            || sendArgs.MainIndex >= instances.Count) return false;
        Cancel(instances[sendArgs.MainIndex], sendArgs.RequestReason);
        return true;
    }

    /// <summary>Cancels the first actor that runs with the object's ID.</summary>
    public bool RequestCancelAnActor(SceneObject blueprintOrInstance, string requestReason = "StandardCancel") =>
        RequestCancelAnActor(new AURequestCancelSendArgs(requestReason, ActorExtensions.GetMainID(blueprintOrInstance), 0));

    /// <summary>Cancels the given instance. Returns false if this user is not running it.</summary>
    public bool RequestCancelAnActor(IActor instance, string? requestReason = "StandardCancel")
    {
        if (!_actorStartRequestMap.ContainsKey(instance)) return false;
        Cancel(instance, requestReason);
        return true;
    }

    public void CancelAllRunningInstancesByActorID(string actorID, string requestReason = "StandardCancel")
    {
        if (RunningDictionary.TryGetValue(actorID, out var instances)) CancelAll(instances, requestReason);
    }

    /// <summary>Returns false if there are no actors with this request ID.</summary>
    public bool CancelAllRunningInstancesByRequestID(string requestID, string requestReason = "StandardCancel")
    {
        if (!RequestIDRunningDictionary.TryGetValue(requestID, out var instances)) return false;
        CancelAll(instances, requestReason);
        return true;
    }

    void HandleInstanceStartOperations(IActor instance, Start start, in AURequestStartSendArgs sendArgs)
    {
        var user = Actor!;
        // An object in the scene can be started again while it is running, even by another requester.
        if (_actorStartRequestMap.TryGetValue(instance, out var earlier) && earlier != start) Forget(instance, earlier);
        RunningDictionary.Dictionary.AddOrCreate(start.MainID, instance);
        foreach (var key in sendArgs.UsedToUserRelations ?? []) ActorExtensions.Relate(instance, key, user);
        foreach (var key in sendArgs.UserToUsedRelations ?? []) ActorExtensions.Relate(user, key, instance);
        onDelegatePrepareInstanceDataBeforeStart?.Invoke(new(start.RequestID, Type, start.MainID, instance));

        if (!sendArgs.DoNotParentToUser && instance.TryGetDataSet<UsableActorDataSet>() is not { SetParentToUser: false })
            ActorExtensions.SetParent(instance, user, snap: true);
        if (_actorStartRequestMap.TryAdd(instance, start))
        {
            instance.onActorFinished += OnUsedActorFinished;
            instance.onActorCancelled += OnUsedActorCancelled;
            RequestIDRunningDictionary.AddOrCreate(start.RequestID, instance);
            RunningList.Add(instance);
        }

        sendArgs.onBeforeStart?.Invoke(instance);
        // A listener may already have cancelled it.
        if (_actorStartRequestMap.ContainsKey(instance)) instance.BeginIfNot();
        else if (instance.GetComponent<IGOPoolMember>() is { IsRegistered: true } member) member.ReturnToPool();
    }

    // Newest first, but for the same ID, oldest first.
    void OnUserStop(IActor user)
    {
        _isStopping = true;
        try
        {
            while (RunningList.Count > 0)
            {
                var newest = RunningList[^1];
                if (_actorStartRequestMap.TryGetValue(newest,
                    out var start)) Cancel(RunningDictionary[start.MainID].Find(_actorStartRequestMap.ContainsKey)!, "UserActorStop");
                else RunningList.Remove(newest);
            }
        }
        finally { _isStopping = false; }
    }

    // Newest first. Actors that are started by the cancelled ones are not cancelled.
    void CancelAll(List<IActor> instances, string requestReason)
    {
        for (var left = instances.Count; left > 0 && instances.Count > 0; left--) Cancel(instances[^1], requestReason);
    }

    void Cancel(IActor instance, string? requestReason)
    {
        var reason = requestReason ?? "";
        instance.ForceCancel(reason);
        // An actor raises no event if its run is already over or has not begun.
        if (_actorStartRequestMap.ContainsKey(instance)) OnUsedActorCancelled(new(reason, instance, instance.ActorID));
    }

    void OnUsedActorFinished(UsableActorEventArgs args) => Release(args, onMainFinish);
    void OnUsedActorCancelled(UsableActorEventArgs args) => Release(args, onActorCancelled);

    void Release(UsableActorEventArgs args, Action<AUEventArgs>? notice)
    {
        var instance = args.Instance;
        if (!_actorStartRequestMap.TryGetValue(instance, out var start)) return;
        var user = Actor!;
        ActorExtensions.Unrelate(instance, user);
        ActorExtensions.Unrelate(user, instance);
        Forget(instance, start);

        var told = new AUEventArgs(args.EventID, Type, start.MainID, instance);
        notice?.Invoke(told);
        onActorCancelledOrFinished?.Invoke(told);
        if (_eventOnCancelOrFinish.HasEventKey) _eventOnCancelOrFinish.Raise(user, told);
    }

    void Forget(IActor instance, Start start)
    {
        _actorStartRequestMap.Remove(instance);
        instance.onActorFinished -= OnUsedActorFinished;
        instance.onActorCancelled -= OnUsedActorCancelled;
        RunningList.Remove(instance);
        Remove(RunningDictionary.Dictionary, start.MainID, instance);
        Remove(RequestIDRunningDictionary, start.RequestID, instance);
    }

    static void Remove(Dictionary<string, List<IActor>> table, string id, IActor instance)
    {
        if (!table.TryGetValue(id, out var instances)) return;
        while (instances.Remove(instance)) { }
        if (instances.Count == 0) table.Remove(id);
    }
}

/// <summary>Lets an actor start others.</summary>
public class ActorUserManifest : MBDataSetManifest
{
    [Authored] DSInstaller<ActorUserDataSet> _actorUserData = new();
    [Authored] DSInstaller<ListDataSet<IActor>> _runningList = new();
    [Authored] DSInstaller<DictionaryDataSet<string, List<IActor>>> _runningDictionary = new();

    // Install it last, because it reads the other two.
    public override void OnInstallManifestData(IActor? actor)
    {
        _runningList.InstallField(actor);
        _runningDictionary.InstallField(actor);
        _actorUserData.InstallField(actor);
    }
}
