namespace Blastrix;

/// <summary>
/// Throws a harpoon's rope to its hook and pulls the unit there. The hook bomb and the hook ability have their own settings.
/// </summary>
public sealed class HookFlight
{
    const float StabSeconds = 0.25f;
    const float ArrivalDistance = 0.55f;
    /// <summary>A unit that hardly moves for this long is considered stuck.</summary>
    const float StuckSeconds = 1;
    const float CameraSharpness = 10, CameraPullBack = 5;

    [Authored] EventField<CameraRigImpulseArgs> _impulseArgs = new();
    [Authored] ParticleSystem? _stabParticle;
    [Authored] AudioSource? _hookSound;
    [Authored] float _hookThrowSpeed = 20;
    [Authored] float _speed = 12, _acceleration = 30;
    /// <summary>The unit's spin while it is pulled, in degrees.</summary>
    [Authored] float _rotateSpeed = 150, _rotateAcceleration = 150;
    float _currentSpeed;

    /// <summary>The share of the top speed that the last pull reached, from 0 to 1.</summary>
    public float SpeedShare => _speed > 0 ? _currentSpeed / _speed : 0;

    public float ThrowSeconds(DS_HarpoonGun gun, Body unit) =>
        Vector2.Distance(unit.Position, gun.Hook.transform.Position.XY()) / _hookThrowSpeed;

    /// <summary>Throws the rope to the hook's position. The hook must be detached from the gun.</summary>
    /// <param name="stabSound">Null for a miss, which also has no effects.</param>
    public IEnumerator Throw(IActor actor, DS_HarpoonGun gun, Body unit, BrixTimelineDataset? stabSound)
    {
        var target = gun.Hook.transform.Position.WithZ(0);
        _hookSound?.Play();
        gun.Grapple.sceneObject.SetActive(true);
        gun.Grapple.InitializePhases();
        gun.Grapple.Line.enabled = true;
        var start = gun.Grapple.transform.Position;
        for (var timer = new Timer(ThrowSeconds(gun, unit)); timer.IsRunning;)
        {
            gun.LookAhead(unit.transform.Position, target.XY() - unit.Position, gun.HookLookDistance, CameraSharpness);
            gun.Grapple.UpdateThrowPhaseRendering(start, target, timer.Percentage);
            timer.Tick();
            yield return Wait.Frame;
        }
        // A short throw ends before the wave has flattened out.
        gun.Grapple.UpdateThrowPhaseRendering(start, target, 1);

        if (stabSound is not null)
        {
            _impulseArgs.Raise(actor, new(1));
            _stabParticle?.transform.Position = target;
            _stabParticle?.Play();
            stabSound.Play();
        }
        yield return Wait.Seconds(StabSeconds);
    }

    /// <summary>Pulls the unit to the hook until it arrives, gets stuck or the movement module loses control.</summary>
    public IEnumerator Pull(IActor actor, DS_HarpoonGun gun, Body unit, DS_BlastrixMovementModule module)
    {
        var target = gun.Hook.transform.Position.XY();
        var stuckTimer = new Timer(StuckSeconds);
        var spin = _currentSpeed = 0;
        unit.SetVelocity(default);
        while (module.IsControlling)
        {
            actor.transform.Position = unit.Position.XYZ();
            var (delta, reachedSpeed) = (target - unit.Position, unit.Velocity.Length());
            _currentSpeed = MathF.Min(_speed, _currentSpeed + Clock.Delta * _acceleration);
            spin = MathF.Min(_rotateSpeed, spin + Clock.Delta * _rotateAcceleration);
            unit.SetVelocity(unit.Position.DirectionTo(target) * _currentSpeed);
            unit.SetAngularVelocity(spin);

            gun.LookAhead(unit.transform.Position, delta, gun.HookLookDistance, CameraSharpness);
            gun.FollowTransform.Position = gun.FollowTransform.Position.WithZ(-CameraPullBack * SpeedShare);
            gun.Grapple.UpdateReelPhaseRendering(unit.Position.XYZ(), target.XYZ(), stuckTimer.Percentage, isLineerPull: true);

            if (delta.Length() < ArrivalDistance) break;
            stuckTimer.Tick();
            if (stuckTimer.IsFinished && reachedSpeed < _speed / 10) break;
            yield return Wait.Frame;
        }
        unit.SetAngularVelocity(0);
    }
}
