/*
 * Brings units back to the base and controls how the player's unit vanishes and returns.
 * State_PlayerRebaseControl follows the run: the pre-base event starts the cloud, the move and the
 * shrinking, the rebase restores the unit, and the release hands the skin over to the run. It does
 * not move the body itself but raises a reposition request. State_RepositionBlastrixs answers such
 * a request by placing the units of its group and making their bodies static.
 */
namespace Blastrix;

/// <summary>
/// Moves the player's unit home: at the end of a run it shrinks in a cloud, and appears again when the player is at the base.
/// </summary>
public class State_PlayerRebaseControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _playerPhysicsDataset = new();
    [Authored, Resolved] DSGetter<DS_BlastrixSkinOwner> _playerShellDataset = new();
    [Authored, Resolved] DSGetter<BrixTimelineDataset> _prebaseSoundDataset = new();
    [Authored] AsyncEventField _preBaseEvent = new();
    [Authored] EventField _playerRePositioned = new();
    [Authored] EventField _repositionRequest = new();
    [Authored] ParticleSystem _rebaseVFX;
    [Authored] float _repositionDelay = 0.5f;
    [Authored] float _disappearDelay = 0.5f;
    /// <summary>
    /// Also the time in which the skin grows back at the base, as Scale uses it in both directions.
    /// </summary>
    [Authored] float _disappearDuration = 0.5f;

    Body Body => _playerPhysicsDataset.Required.Rigidbody!;
    IActor? Skin => _playerShellDataset.Required.ActiveSkinInstance;

    protected override void OnEnter()
    {
        base.OnEnter();
        _preBaseEvent.TryRegisterEvent(Actor, OnPreBase, PreBaseDelegationPriorities.BlastrixTeleport, "PlayerRebaseControl");
        BrixGameStateEventProvider.OnReleased += OnReleased;
        UntilExit(() => BrixGameStateEventProvider.OnReleased -= OnReleased);
        BrixGameStateEventProvider.OnRebased += OnRebased;
        UntilExit(() => BrixGameStateEventProvider.OnRebased -= OnRebased);
        // Entering the state treats the unit as just returned, so it starts at the base and at
        // full size.
        OnRebased();
    }

    protected override void OnExit()
    {
        base.OnExit();
        _preBaseEvent.TryUnregisterEvent(Actor);
    }

    // The screen darkens while the unit disappears, so continue the sequence now.
    void OnPreBase(IEventContext? context)
    {
        _preBaseEvent.FinishOperation();
        // The two routines run side by side. With the default delays the move comes after about
        // 0.5 seconds, just when the shrinking starts, which then ends about 1 second after the
        // event.
        StartRoutine(Reposition());
        StartRoutine(Disappear());
        _prebaseSoundDataset.Required.Play();
    }

    IEnumerator Reposition()
    {
        var cloud = _rebaseVFX.sceneObject;
        cloud.SetActive(true);
        // Read before the request below, while the body is still where the run ended.
        cloud.transform.Position = Body.Position.XYZ(-0.1f);
        _rebaseVFX.Play();
        yield return Wait.Seconds(_repositionDelay);
        _repositionRequest.Raise(Actor);
        _playerRePositioned.Raise(Actor);
        cloud.SetActive(false);
    }

    IEnumerator Disappear()
    {
        yield return Wait.Seconds(_disappearDelay);
        // Read after the wait, so that a skin exchanged in the meantime is the one that shrinks.
        // Without a skin, only the body does.
        if (Skin is { } skin)
        {
            skin.GetDataSet<DS_BlastrixSkin>().Status = ShellVisualPartsStatus.SnappedToMax;
            Scale(skin.MovementTransform, 0);
        }
        Scale(Body.transform, 0);
    }

    void OnRebased()
    {
        _repositionRequest.Raise(Actor);
        // The actor follows the body, so this has to come after the request that moves the body.
        Actor.transform.Position = Body.Position.XYZ();
        if (Skin is { } skin)
        {
            skin.GetDataSet<DS_BlastrixSkin>().Status = ShellVisualPartsStatus.SnappedToMiddle;
            Scale(skin.MovementTransform, 1);
        }
        // The body is at full size immediately, while the skin takes its time to grow.
        ScaleAtOnce(Body.transform);
    }

    void OnReleased()
    {
        if (Skin is not { } skin) return;
        skin.GetDataSet<DS_BlastrixSkin>().Status = ShellVisualPartsStatus.Dynamic;
        // If the run starts while the skin is still growing, this ends the growth at full size.
        ScaleAtOnce(skin.MovementTransform);
    }

    void Scale(Transform transform, float scale)
    {
        // Shrinking and growing may overlap if the unit is rebased early. Two tweens on one
        // transform would both write its scale, so the older one has to end.
        Tweens.Kill(transform);
        transform.ScaleTo(scale, _disappearDuration);
    }

    static void ScaleAtOnce(Transform transform)
    {
        // A tween still running would overwrite the scale set below.
        Tweens.Kill(transform);
        transform.LocalScale = Vector3.One;
    }
}

/// <summary>Moves all units of a group to the base on an event and holds them there, or holds them where they are.</summary>
public class State_RepositionBlastrixs : MonoStateComponent
{
    [Authored] DSGetter<ListDataSet<Transform>> _playerRebasePositions = DSGetter<ListDataSet<Transform>>.SingleGlobal();
    [Authored] EventField _repositionRequest = new();
    [Authored] GenericKey _blastrixGenericKey;
    [Authored] bool _onlyResetLocalPosition;
    [Authored] bool _shuffle;

    protected override void OnGetData()
    {
        base.OnGetData();
        // Units that stay where they are need no places, so the global list is not required in
        // that case.
        if (!_onlyResetLocalPosition) _playerRebasePositions.GetDataSet(Actor);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_repositionRequest, Reposition);
    }

    void Reposition(EventArgs args)
    {
        // A copy, so that shuffling leaves the shared list in its order.
        var places = _onlyResetLocalPosition ? [] : _playerRebasePositions.Required.List.ToArray();
        if (_shuffle) Chance.Generator.Shuffle(places);
        var units = ActorUtility.GetOrCreateActorGroupList(_blastrixGenericKey.ID).MainList;
        // Pairs units and places by index. With 3 places and 5 units, the last two are held at
        // their own positions, as are all units if there are no places.
        for (var i = 0; i < units.Count; i++) Hold(units[i], i < places.Length ? places[i] : units[i].transform);
    }

    /// <summary>
    /// Stops the body before making it static, so that it keeps no motion from the run. The
    /// rotation is reset even for a unit that stays in its place.
    /// </summary>
    static void Hold(IActor unit, Transform place)
    {
        var body = unit.GetDataSet<BasePhysicsDataSet>().Rigidbody!;
        body.sceneObject.SetActive(true);
        body.Velocity = default;
        body.AngularVelocity = 0;
        body.Type = BodyType.Static;
        body.Position = place.Position.XY();
        body.Rotation = 0;
    }
}
