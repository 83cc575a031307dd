/*
 * Runs the fall as one routine that starts when a unit enters the trigger. The unit first falls
 * freely to the hold height, is then frozen there while Hold advances the displayed depth and the
 * streaks, and is finally released with a fixed downward speed. The exit closes once the unit is
 * well below it, and only then is the trigger armed again. Disabling the object lets go of a held
 * unit through the same LetGo that ends a normal fall.
 */
namespace Blastrix;

/// <summary>
/// Makes a short shaft look endless: it holds the falling unit in place, while streaks move past and the displayed depth increases quickly,
/// and then drops it into the cave.
/// </summary>
public class RazivodAreaSpeedyFall : AmbrelGameModeBehaviour
{
    const string FreezeID = "SpeedyFall";
    const float SpeedUpSeconds = 0.5f;
    static readonly Wait Leaving = Wait.Seconds(1);

    /// <summary>The unit is held at this object's height; its x position follows the unit.</summary>
    [Authored] Transform _snappedHeight;
    [Authored] SceneObject _camera, _vfx;
    [Authored] ParticleSystem _speedLinesParticle;
    /// <summary>Closes the way back up.</summary>
    [Authored] Collider _exitLockCollider;
    [Authored] TriggerArea2D _triggerArea2D;
    [Authored] InGamePanelMinimizeRequester _inGamePanelMinimizeRequester;
    [Authored] float _fallDuration = 10, _exitSpeed = 10;

    /// <summary>
    /// The unit whose movement and shell are changed at the moment; null when there is nothing to
    /// restore.
    /// </summary>
    IActor? _editedActor;
    DS_StoryFlowGlobal _storyFlowGlobal = null!;

    public Collider ExitLockCollider => _exitLockCollider;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        _storyFlowGlobal = DS_StoryFlowGlobal.GlobalSingle;
        _triggerArea2D.onTriggerEnterEvent += OnEntered;
        _exitLockCollider.enabled = false;
        ShowFall(false);
        _speedLinesParticle.sceneObject.SetActive(false);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        _triggerArea2D.onTriggerEnterEvent -= OnEntered;
        _storyFlowGlobal.IsFallingToRazivodCave = false;
        LetGo();
    }

    void OnEntered(Collider collider, IActor? unit) => StartRoutine(Fall(unit!));

    IEnumerator Fall(IActor unit)
    {
        // Keeps a second entry from starting another fall while this one runs; the last line of
        // the routine subscribes again.
        _triggerArea2D.onTriggerEnterEvent -= OnEntered;
        (_editedActor, _exitLockCollider.enabled) = (unit, false);
        (_storyFlowGlobal.RazivodFallPercentage, _storyFlowGlobal.IsFallingToRazivodCave) = (0, true);
        SetShell(unit, ShellVisualPartsStatus.SnappedToMin);
        var place = unit.MovementTransform;
        Follow(place);
        ShowFall(true);
        while (place.Position.Y > _snappedHeight.Position.Y)
        {
            yield return null;
            Follow(place);
        }

        var movement = unit.GetService<IBlastrixMovementController>();
        var body = movement.Rigidbody!;
        // Read before the freeze, which resets the velocity. Hold and the release both need it.
        var spin = body.AngularVelocity;
        // The height is checked once a frame, so the unit may have dropped past it and is put back
        // exactly.
        place.Position = place.Position.WithY(_snappedHeight.Position.Y);
        movement.RequestFreezeMovement(FreezeID, resetVelocity: true);
        yield return Hold(place, spin);
        LetGo();
        (body.AngularVelocity, body.Velocity) = (spin, new(0, -_exitSpeed));

        yield return Leaving;
        // A unit with wings can stay above, and must not be locked out.
        while (place.Position.Y > _exitLockCollider.transform.Position.Y - 1) yield return null;
        // Reached once the unit is at least 1 below the collider: with the collider at height 20,
        // at 19 or lower.
        _exitLockCollider.enabled = true;
        _speedLinesParticle.sceneObject.SetActive(false);
        _storyFlowGlobal.IsFallingToRazivodCave = false;
        _triggerArea2D.onTriggerEnterEvent += OnEntered;
    }

    IEnumerator Hold(Transform place, float spin)
    {
        Follow(place);
        _speedLinesParticle.transform.Position = place.Position;
        _speedLinesParticle.SimulationSpeed = 0;
        _speedLinesParticle.sceneObject.SetActive(true);
        // Counts fixed steps. With a duration of 10, after 0.25 seconds the depth is at 0.025 and
        // the streaks run at half speed; from 0.5 seconds on they run at full speed.
        for (var elapsed = 0f; elapsed < _fallDuration;)
        {
            yield return Wait.Step;
            elapsed += Clock.FixedStep;
            _storyFlowGlobal.RazivodFallPercentage = (elapsed / _fallDuration).Clamp01();
            _speedLinesParticle.SimulationSpeed = (elapsed / SpeedUpSeconds).Clamp01();
            // The freeze took the body's own spin, so the saved one is applied by hand, one step
            // at a time.
            place.Rotation = Rotations.AboutZ(spin * Clock.FixedStep) * place.Rotation;
        }
    }

    void Follow(Transform place)
    {
        _snappedHeight.Position = _snappedHeight.Position.WithX(place.Position.X);
        _vfx.transform.Position = place.Position;
    }

    /// <summary>
    /// Can run twice for one fall, at its end and on disabling. The cleared field makes the second
    /// call skip the unit, as does a unit that is being destroyed.
    /// </summary>
    void LetGo()
    {
        ShowFall(false);
        _speedLinesParticle.Stop();
        if (_editedActor is { IsBeingDestroyed: false } unit)
        {
            unit.GetService<IBlastrixMovementController>().RequestUnFreezeMovement(FreezeID);
            SetShell(unit, ShellVisualPartsStatus.Dynamic);
        }
        _editedActor = null;
    }

    void ShowFall(bool isShown)
    {
        _camera.SetActive(isShown);
        _vfx.SetActive(isShown);
        _inGamePanelMinimizeRequester.enabled = isShown;
    }

    /// <summary>
    /// Does nothing for a unit that lacks a skin owner, an active skin or the skin's data.
    /// </summary>
    static void SetShell(IActor unit, ShellVisualPartsStatus status) =>
        unit.TryGetDataSet<DS_BlastrixSkinOwner>()?.ActiveSkinInstance?.TryGetDataSet<DS_BlastrixSkin>()?.Status = status;
}
