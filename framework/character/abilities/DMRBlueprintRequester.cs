/*
 * Turns the start and stop of blueprints into raised events, so that whoever listens for the
 * selected actor does the running. The states here raise a start when they enter and a cancel when
 * they exit. Nothing is kept from the start to identify the run: the cancel is matched by the same
 * request ID and by a main ID derived again from the same blueprint. The bool that an event
 * returns is not read, so the exit raises its cancel whatever the start returned.
 */
namespace Norvane;

/// <summary>Asks an actor, which is not necessarily the own one, to run a blueprint or to cancel it.</summary>
public class DMRBlueprintRequester
{
    [Authored] ReturnEventField<AURequestStartSendArgs, bool> _requestStartMain = new();
    [Authored] ReturnEventField<AURequestCancelSendArgs, bool> _requestStopMain = new();
    [Authored] string _requestID = "ENTER_WHO_WANTS_THIS_TO_HAPPEN";
    [Authored] List<RelationKey> _usedToUserRelations = [];
    [Authored] List<RelationKey> _userToUsedRelations = [];
    [Authored] bool _doNotParentToUser;

    public void RequestStart(IActor selfMain, SceneObject blueprint, Action<IActor>? onBeforeStart) =>
        _requestStartMain.Raise(selfMain, new()
        {
            RequestID = _requestID,
            MainID = ActorExtensions.GetMainID(blueprint),
            Blueprint = blueprint,
            DoNotParentToUser = _doNotParentToUser,
            onBeforeStart = onBeforeStart,
            UserToUsedRelations = _userToUsedRelations,
            UsedToUserRelations = _usedToUserRelations,
        });

    /// <summary>
    /// Pass the same blueprint as to RequestStart, because the main ID is computed from it again
    /// and a different object would name a different run.
    /// </summary>
    public void RequestCancel(IActor selfMain, SceneObject blueprint) =>
        _requestStopMain.Raise(selfMain, new(_requestID, ActorExtensions.GetMainID(blueprint), 0));
}

/// <summary>Runs a blueprint until the state exits.</summary>
public class DMRSimpleRunBlueprintState : MonoStateComponent, IChecked
{
    [Authored] DMRBlueprintRequester _requester = new();
    [Authored] SceneObject? _blueprint;
    [Authored] bool _isOptional;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_blueprint.IsAlive()) _requester.RequestStart(Actor, _blueprint, null);
        else if (!_isOptional) Log.Error($"{name} has no blueprint to run.", this);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Tested again, because the blueprint may have been destroyed while the state ran. No
        // cancel is raised then.
        if (_blueprint.IsAlive()) _requester.RequestCancel(Actor, _blueprint);
    }

    IEnumerable<string> IChecked.Faults()
    {
        // Keep this condition equal to the one in OnEnter that logs the error: no living
        // blueprint, and not marked as optional.
        if (!_blueprint.IsAlive() && !_isOptional) yield return "There is no blueprint to run. Name one, or write \"isOptional\": true.";
    }
}

/// <summary>Runs several blueprints, or the actors below an object, until the state exits.</summary>
public class State_DMRSimpleRunBlueprintList : MonoStateComponent
{
    public class DMRRunPack
    {
        [Authored] string _requestID = "ENTER_WHO_WANTS_THIS_TO_HAPPEN";
        [Authored] List<RelationKey> _usedToUserRelations = [];
        [Authored] List<RelationKey> _userToUsedRelations = [];
        [Authored] bool _doNotParentToUser;
        /// <summary>
        /// Must be set unless _getActorsFromParent is true.
        /// </summary>
        [Authored] SceneObject? _blueprint;
        /// <summary>If true, the direct children of the parent are run instead of the blueprint.</summary>
        [Authored] bool _getActorsFromParent;
        /// <summary>
        /// Read only if _getActorsFromParent is true, and must be set then: the "!" at its use
        /// checks nothing at run time.
        /// </summary>
        [Authored] Transform? _parent;

        // Remembered, because an actor that is started may move from the parent to its user.
        SceneObject[] _started = [];

        public void RequestStart(ReturnEventField<AURequestStartSendArgs, bool> requestStartMain, IActor selfMain)
        {
            // The children are copied into an array before the first request, so a child that
            // leaves the parent on its start does not disturb the loop. A parent with three
            // children gives three requests; a parent without children gives none.
            _started = _getActorsFromParent ? [.. _parent!.Children.Select(child => child.sceneObject)] : [_blueprint!];
            foreach (var blueprint in _started)
                requestStartMain.Raise(selfMain, new()
                {
                    RequestID = _requestID,
                    MainID = ActorExtensions.GetMainID(blueprint),
                    Blueprint = blueprint,
                    DoNotParentToUser = _doNotParentToUser,
                    UserToUsedRelations = _userToUsedRelations,
                    UsedToUserRelations = _usedToUserRelations,
                });
        }

        public void RequestCancel(ReturnEventField<AURequestCancelSendArgs, bool> requestStopMain, IActor selfMain)
        {
            // Goes through what was really started, not through the parent's present children, and
            // skips objects that were destroyed meanwhile.
            foreach (var blueprint in _started)
                if (blueprint.IsAlive()) requestStopMain.Raise(selfMain, new(_requestID, ActorExtensions.GetMainID(blueprint), 0));
            // Emptied so that a second cancel without a new start raises nothing.
            _started = [];
        }
    }

    [Authored] ReturnEventField<AURequestStartSendArgs, bool> _requestStartMain = new();
    [Authored] ReturnEventField<AURequestCancelSendArgs, bool> _requestStopMain = new();
    [Authored] DMRRunPack[] _runPacks = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        // The packs share this state's two events, but each sends its own request ID and
        // relations, and cancels only what it started itself.
        foreach (var pack in _runPacks) pack.RequestStart(_requestStartMain, Actor);
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var pack in _runPacks) pack.RequestCancel(_requestStopMain, Actor);
    }
}
