namespace Norvane;

/// <summary>One entry in a list of actors to run, as data that several states can share.</summary>
public struct RunnableBlueprintEntry()
{
    /// <summary>A blueprint, or an object in the scene.</summary>
    [Brief] public SceneObject Blueprint;
    public bool RunByActorUser;
    public bool UseCustomActorUser;
    public DSGetter<ActorUserDataSet> ActorUser = new();
    public bool SetParentOnEnter;
    public bool SnapPosRotToParent;
    public RelationKey? Relation;
}

/// <summary>
/// Runs one actor for a state, either directly or through an actor's <see cref="ActorUserDataSet"/>. Ends it in the same way.
/// </summary>
public sealed class Handler_RunTransientActor
{
    [Authored("blueprint"), Brief] SceneObject _mainContainer;
    [Authored] bool _runByActorUser;
    [Authored] bool _useCustomActorUser = true;
    [Authored] DSGetter<ActorUserDataSet> _actorUser = new();
    [Authored] bool _setParentOnEnter;
    [Authored] bool _snapPosRotToParent;
    [Authored] RelationKey? _relation;
    ActorUserDataSet? _usedActorUser;
    IActor? _runningActor, _contextActor;

    /// <summary>Called with the actor just before it begins.</summary>
    [RunTime] public Action<IActor>? onBeforeStartActor;

    public IActor? RunningActor => _runningActor;
    public IActor? ContextActor => _contextActor;
    public bool IsRunning => _runningActor is { IsRunning: true };

    public void Setup(RunnableBlueprintEntry entry, ActorUserDataSet? actorUserIfNotCustom)
    {
        _mainContainer = entry.Blueprint;
        _runByActorUser = entry.RunByActorUser;
        _useCustomActorUser = entry.UseCustomActorUser;
        _actorUser = entry.ActorUser;
        _setParentOnEnter = entry.SetParentOnEnter;
        _snapPosRotToParent = entry.SnapPosRotToParent;
        _relation = entry.Relation;
        _usedActorUser = actorUserIfNotCustom;
    }

    /// <summary>Starts the actor. If that fails, there is no running actor afterwards.</summary>
    public void Begin(IActor contextActor, ActorUserDataSet? actorUserIfNotCustom)
    {
        _usedActorUser = actorUserIfNotCustom;
        if (!_runByActorUser)
        {
            SelfStartRun(contextActor);
            return;
        }
        if (_useCustomActorUser) _usedActorUser = _actorUser.GetDataSet(contextActor);
        if (_usedActorUser is not null) ActorUserStartRun();
        else Log.Error($"{contextActor.name} has no user data that could start {_mainContainer.name}.", contextActor as EngineObject);
    }

    public void SelfStartRun(IActor contextActor)
    {
        _contextActor = contextActor;
        _runningActor = contextActor.StartTransientUsedActor(_mainContainer, out _, _setParentOnEnter, _snapPosRotToParent, _relation,
            onBeforeStartActor);
    }

    public void ActorUserStartRun() =>
        _usedActorUser!.RequestStartAnActor(_mainContainer, out _runningActor, "StandardStart", onBeforeStartActor);

    public void End()
    {
        if (_runningActor is not { } actor) return;
        _runningActor = null;
        // Cancel this instance, because other copies of the blueprint may be running too.
        if (_runByActorUser) _usedActorUser!.RequestCancelAnActor(actor);
        else _contextActor!.StopTransientUsedActor(actor, _relation);
    }

    /// <summary>Returns whether the actor to run is this one, not a copy.</summary>
    internal bool Runs(IActor? actor) => actor is not null && !_mainContainer.IsBlueprint && actor.sceneObject == _mainContainer;
}
