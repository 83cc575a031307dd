/*
 * Chooses a locomotion blueprint by whether the actor is on walkable ground and asks an
 * ActorUserDataSet to run it. After the choice on entry, events drive the rest: a ground change
 * switches blueprints, a new blueprint value replaces the one in use, and a released slot can lead
 * to another request. Start records the desired blueprint and its occupier before Request reads
 * the blueprint, and the released-slot handler relies on both fields.
 */
namespace Norvane;

/// <summary>
/// Keeps the right locomotion running: one blueprint on the ground, the other in the air. If another occupier displaces it from one of the
/// listed slots, it is started again as soon as that slot is released.
/// </summary>
public class TarvosLocomotionBaseBodyRuleState : MonoStateComponent
{
    [Authored] List<GenericKey> _slots = [];
    [Authored, Resolved] DSVarGetter<SceneObject> _airborneLocomotion = new();
    [Authored, Resolved] DSVarGetter<SceneObject> _groundedLocomotion = new();
    [Authored, Resolved] DSGetter<MovementDataSet> _movement = new();
    [Authored, Resolved] DSGetter<OccupiableSlotDataSet> _occupiableSlot = new();
    [Authored, Resolved] DSGetter<ActorUserDataSet> _runnerData = new();
    [Authored] List<RelationKey> _userToUsedRelations = [];
    [Authored] List<RelationKey> _usedToUserRelations = [];
    SceneObject? _desiredBlueprint;
    SlotOccupierDataSet? _desiredBlueprintOccupier;
    IActor? _runningActor;

    public ActorUserDataSet RunnerData => _runnerData.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        var (movement, slots) = (_movement.Required, _occupiableSlot.Required);
        // Exit only unsubscribes and cancels nothing, so the blueprint may still hold its slots on
        // a later entry; it is then not started twice.
        if (BlueprintFor(movement.IsOnWalkableGround) is { } first && !slots.ContainsOccupier(OccupierOf(first))) Start(first);

        _airborneLocomotion.onValueChanged += OnAirborneChanged;
        _groundedLocomotion.onValueChanged += OnGroundedChanged;
        movement.onIsOnWalkableGroundChanged += OnGroundChanged;
        slots.onReleaseSlot += OnSlotReleased;
        UntilExit(() =>
        {
            _airborneLocomotion.onValueChanged -= OnAirborneChanged;
            _groundedLocomotion.onValueChanged -= OnGroundedChanged;
            movement.onIsOnWalkableGroundChanged -= OnGroundChanged;
            slots.onReleaseSlot -= OnSlotReleased;
        });
    }

    void OnGroundChanged(IActor? actor, bool was, bool isGrounded)
    {
        // With no blueprint for the new ground, or one whose occupier is already the desired one,
        // the current locomotion is left alone.
        if (BlueprintFor(isGrounded) is not { } blueprint || OccupierOf(blueprint) == _desiredBlueprintOccupier) return;
        // Cancel comes before Start: if it releases slots at once, the old occupier is still the
        // desired one and OnSlotReleased ignores it. In the other order, that release could send a
        // second request for the new blueprint.
        if (_desiredBlueprint.IsAlive()) CancelIfRunning(_desiredBlueprint);
        Start(blueprint);
    }

    void OnGroundedChanged(IDataSetContext? context, SceneObject? old, SceneObject? now)
    {
        // A change to the blueprint not in use needs no action, as BlueprintFor reads the value at
        // the next ground change.
        if (_movement.Required.IsOnWalkableGround) Replace(old, now);
    }

    void OnAirborneChanged(IDataSetContext? context, SceneObject? old, SceneObject? now)
    {
        if (!_movement.Required.IsOnWalkableGround) Replace(old, now);
    }

    void Replace(SceneObject? old, SceneObject? now)
    {
        if (old.IsAlive()) CancelIfRunning(old);
        if (now.IsAlive()) Start(now);
    }

    void OnSlotReleased(IActor? actor, OccupationInfo released)
    {
        // The desired occupier's own release is ignored, so only another's departure restarts it.
        // If an attack took a listed slot and then frees it, the IDs match and the desired
        // blueprint is requested again.
        if (_desiredBlueprint is null || released.CompareOccupantIsSame(_desiredBlueprintOccupier!)) return;
        if (_slots.Exists(slot => slot.ID == released.ID)) Request();
    }

    SceneObject? BlueprintFor(bool isGrounded) => (isGrounded ? _groundedLocomotion : _airborneLocomotion).Value.OrNull();

    static SlotOccupierDataSet OccupierOf(SceneObject blueprint) => blueprint.GetComponent<IActor>()!.GetDataSet<SlotOccupierDataSet>();

    void Start(SceneObject blueprint)
    {
        (_desiredBlueprint, _desiredBlueprintOccupier) = (blueprint, OccupierOf(blueprint));
        Request();
    }

    void Request() => RunnerData.RequestStartAnActor(new AURequestStartSendArgs
    {
        RequestID = "TarvosLocomotionBodyRuleState",
        MainID = ActorExtensions.GetBlueprintID(_desiredBlueprint!),
        Blueprint = _desiredBlueprint!,
        UserToUsedRelations = _userToUsedRelations,
        UsedToUserRelations = _usedToUserRelations,
    }, out _runningActor);

    void CancelIfRunning(SceneObject blueprint)
    {
        // A blueprint that was displaced from its slots is no longer an occupier, so no cancel is
        // sent for it.
        if (_occupiableSlot.Required.ContainsOccupier(OccupierOf(blueprint)))
            RunnerData.RequestCancelAnActor(new AURequestCancelSendArgs("BlueprintChange", ActorExtensions.GetBlueprintID(blueprint), 0));
    }
}
