/*
 * Runs one actor on behalf of a state and replaces it when a variable changes.
 * State_RunTransientActor starts the actor itself and holds it in _runningActor until Forget,
 * called through onActorStop, clears it. RunUsableActorState instead sends start and cancel
 * requests to an ActorUserDataSet and keeps what the last start request returned. Both follow the
 * variable from entry to exit.
 */
namespace Norvane;

/// <summary>Runs one actor while the state runs. With a variable, always runs the actor in it.</summary>
public class State_RunTransientActor : MonoStateComponent
{
    [Authored("blueprint")] SceneObject? _mainContainer;
    [Authored] bool _fromVariable;
    [Authored] DSVarGetter<SceneObject?> _blueprintVariable = new();
    [Authored] bool _setParentOnEnter;
    [Authored] bool _snapPosRotToParent;
    [Authored] RelationKey? _relation;
    IActor? _runningActor;

    public SceneObject? UsedBlueprint => _fromVariable ? _blueprintVariable.Value : _mainContainer;

    protected override void OnGetData()
    {
        base.OnGetData();
        if (_fromVariable) _blueprintVariable.Get(Actor);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_fromVariable) _blueprintVariable.onValueChanged += OnBlueprintChanged;
        StartActor();
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_fromVariable) _blueprintVariable.onValueChanged -= OnBlueprintChanged;
        StopActor();
    }

    void OnBlueprintChanged(IDataSetContext? context, SceneObject? old, SceneObject? now)
    {
        // The old actor is stopped before the next one starts. StartActor reads UsedBlueprint
        // again, so an emptied variable leaves the state running without an actor.
        StopActor();
        StartActor();
    }

    void StartActor()
    {
        if (!UsedBlueprint.IsAlive()) return;
        var actor = Actor.StartTransientUsedActor(UsedBlueprint, out _, _setParentOnEnter, _snapPosRotToParent, _relation);
        if (actor is null) return;
        // Its stop came before the subscription below, so the relation is removed here. An actor
        // that has finished but still runs is kept, unlike in the list states.
        if (!actor.IsRunning)
        {
            Forget(actor);
            return;
        }
        _runningActor = actor;
        actor.onActorStop += Forget;
        // The actor may have exited this state while it began.
        if (!IsRunning) StopActor();
    }

    /// <summary>
    /// The field is not cleared here but in Forget, when the actor raises its stop.
    /// </summary>
    void StopActor() => _runningActor?.StopIfNot();

    // An actor that has stopped may already be in use elsewhere.
    void Forget(IActor actor)
    {
        actor.onActorStop -= Forget;
        _runningActor = null;
        if (_relation.IsAlive()) ActorExtensions.Unrelate(Actor, actor);
    }
}

/// <summary>Runs the actor in a variable, through an actor's <see cref="ActorUserDataSet"/>.</summary>
[Toolkit]
public class RunUsableActorState : MonoStateComponent
{
    [Authored, Resolved] DSVarGetter<SceneObject?> _sceneObject = new();
    [Authored, Resolved] DSGetter<ActorUserDataSet> _runnerData = new();
    [Authored] List<RelationKey> _userToUsedRelations = [];
    [Authored] List<RelationKey> _usedToUserRelations = [];
    /// <summary>
    /// Keeps its value after a cancel request, until the next start request overwrites it.
    /// </summary>
    IActor? _lastRunningActor;

    /// <summary>These accept listeners, but this state does not raise them.</summary>
    public event Action<IActor>? onCancelOld { add { } remove { } }
    public event Action<IActor>? onStartNew { add { } remove { } }

    public ActorUserDataSet RunnerData => _runnerData.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        // Without an old value this only starts an actor. OnExit passes null as the new value, so
        // there it only cancels.
        ChangeOldLocomotionBlueprint(null, _sceneObject.Value);
        _sceneObject.onValueChanged += OnSceneObjectChanged;
        UntilExit(() => _sceneObject.onValueChanged -= OnSceneObjectChanged);
    }

    protected override void OnExit()
    {
        base.OnExit();
        ChangeOldLocomotionBlueprint(_sceneObject.Value, null);
    }

    void OnSceneObjectChanged(IDataSetContext? context, SceneObject? old, SceneObject? now) => ChangeOldLocomotionBlueprint(old, now);

    void ChangeOldLocomotionBlueprint(SceneObject? old, SceneObject? now)
    {
        // The check of the old value avoids a second request for the same actor: a change from A
        // to empty cancels A, and a later change from empty to B only starts B.
        if (old.IsAlive() && _lastRunningActor is not null) RunnerData.RequestCancelAnActor(_lastRunningActor, "BlueprintChange");
        if (!now.IsAlive()) return;
        // MainID is null if the object has no IGOPoolMember.
        RunnerData.RequestStartAnActor(new()
        {
            RequestID = "TarvosLocomotionBodyRuleState",
            MainID = now.GetComponent<IGOPoolMember>()?.BlueprintID,
            Blueprint = now,
            UserToUsedRelations = _userToUsedRelations,
            UsedToUserRelations = _usedToUserRelations,
        }, out _lastRunningActor);
    }
}
