/*
 * Teleports one target at a time between two linked portals. Entering the trigger starts a routine
 * on the entered portal: Seize closes both ends and holds the target, which is shrunk towards the
 * centre, moved to the other portal and grown back. Seize also stores the matching undo in
 * _endTeleport, which runs when the routine ends or the portal is disabled, so both ways out
 * restore the same state.
 */
namespace Blastrix;

/// <summary>One of a pair of portals. It pulls in what enters it and releases it in front of the other one.</summary>
public class Portal2D : Actor, ITriggerListener
{
    const string FreezeRequestID = "Portal";

    [Authored] Portal2D? _linkedPortal;
    [Authored] LayerMask _targetLayers = new(Layers.Everything);
    /// <summary>Seconds for pulling in. Growing back on the other side takes half as long.</summary>
    [Authored] float _suctionDuration = 1.5f;
    /// <summary>How far from the other portal objects come out, along its up axis.</summary>
    [Authored] float _teleportOffset = 1;
    [Authored] float _portalIgnoreDuration = 0.2f;
    [Authored] SimplePlaySoundSettings _enterSound = new(), _exitSound = new();

    /// <summary>
    /// Targets that have just come out of this portal. It is filled by the linked portal's routine,
    /// so that an arrival does not start the way back.
    /// </summary>
    readonly HashSet<SceneObject> _recentlyTeleported = [];
    Action? _endTeleport;

    public bool InTeleportProcess { get; set; }

    /// <summary>
    /// The shift binds before the mask: layer 3 gives 8, and 8 &amp; 12 is not zero, so a mask of
    /// 12 contains it.
    /// </summary>
    public static bool IsInLayerMask(int layer, LayerMask mask) => (mask.Bits & 1 << layer) != 0;

    protected override void OnAwake()
    {
        base.OnAwake();
        GetComponent<Collider>()!.IsTrigger = true;
    }

    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        _recentlyTeleported.Clear();
        // Releases a target that is still held, as the routine may not get to its own call.
        EndTeleport();
    }

    void ITriggerListener.WhenTriggerEntered(Collider other)
    {
        var target = other.sceneObject;
        if (InTeleportProcess || !_linkedPortal.IsAlive() || !IsInLayerMask(target.Layer, _targetLayers)
            || _recentlyTeleported.Contains(target)) return;
        if (BrixGameStateProvider.IsPlayerReleased) StartRoutine(Teleport(target, _linkedPortal));
    }

    void ITriggerListener.WhenTriggerExited(Collider other) => _recentlyTeleported.Remove(other.sceneObject);

    IEnumerator Teleport(SceneObject target, Portal2D exit)
    {
        // Seize needs the unshrunk scale too, so it must run before the loop below changes it.
        var (from, scale) = (target.transform.Position, target.transform.LocalScale);
        Seize(target, exit);
        _enterSound.PlaySound(transform.Position.XY());
        // With 1.5 seconds, the target is halfway and at half size after 0.75. If CanGoOn fails,
        // the remaining steps are skipped and EndTeleport follows directly.
        for (var elapsed = 0f; elapsed < _suctionDuration && CanGoOn(); elapsed += Clock.Delta)
        {
            target.transform.Position = Vector3.Lerp(from, transform.Position, elapsed / _suctionDuration);
            target.transform.LocalScale = scale * (1 - elapsed / _suctionDuration);
            yield return Wait.Frame;
        }

        if (CanGoOn())
        {
            target.transform.Position = (exit.transform.Position + exit.transform.Up * _teleportOffset).WithZ(0);
            // Run on the exit portal, because its own trigger handler checks its own set.
            exit.StartRoutine(exit.Ignore(target, _portalIgnoreDuration));
            _exitSound.PlaySound(exit.transform.Position.XY(), isVolumeDependOnDistance: false);
        }
        // Taken from the exit portal's duration, not this one's: 1.5 there gives 0.75 seconds.
        var growSeconds = exit._suctionDuration / 2;
        for (var elapsed = 0f; elapsed < growSeconds && CanGoOn(); elapsed += Clock.Delta)
        {
            target.transform.LocalScale = scale * (elapsed / growSeconds);
            yield return Wait.Frame;
        }
        // The loop ends before the factor reaches 1, so the exact scale is set here.
        EndTeleport();

        bool CanGoOn() => target.IsAlive() && target.IsActive && exit.IsActiveAndEnabled && BrixGameStateProvider.IsPlayerReleased;
    }

    /// <summary>Closes both portals, blocks the unit's bombs and holds the target, until <see cref="EndTeleport"/>.</summary>
    void Seize(SceneObject target, Portal2D exit)
    {
        // The blockers are kept in a local, so that the undo removes this portal from the same
        // collection it was added to.
        var (scale, blockers) = (target.transform.LocalScale, BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset?.ExplosionBlockers);
        // A unit's movement controller owns its body, and would move a kinematic one.
        var movement = target.GetComponent<IActor>()?.TryGetDataSet<IBlastrixMovementController>();
        var body = movement is null ? target.GetComponent<Body>() : null;
        InTeleportProcess = exit.InTeleportProcess = true;
        blockers?.Add(this);
        movement?.RequestFreezeMovement(FreezeRequestID, resetVelocity: true);
        SetAtRest(body, BodyType.Kinematic);
        _endTeleport = () =>
        {
            InTeleportProcess = exit.InTeleportProcess = false;
            blockers?.Remove(this);
            // The portals and the blockers are released even if the target is gone; the rest needs
            // a living one.
            if (!target.IsAlive()) return;
            target.transform.LocalScale = scale;
            movement?.RequestUnFreezeMovement(FreezeRequestID);
            SetAtRest(body, BodyType.Dynamic);
        };
    }

    static void SetAtRest(Body? body, BodyType type)
    {
        if (body is not null) (body.Type, body.Velocity) = (type, Vector2.Zero);
    }

    /// <summary>
    /// Clears the field before the call, so the undo runs once. A later call, such as on disabling
    /// after a finished teleport, finds null and does nothing.
    /// </summary>
    void EndTeleport()
    {
        (var end, _endTeleport) = (_endTeleport, null);
        end?.Invoke();
    }

    /// <summary>
    /// The trigger exit may remove the target earlier; removing it again has no effect.
    /// </summary>
    IEnumerator Ignore(SceneObject target, float seconds)
    {
        _recentlyTeleported.Add(target);
        yield return Wait.Seconds(seconds);
        _recentlyTeleported.Remove(target);
    }
}
