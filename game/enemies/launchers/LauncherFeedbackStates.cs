/*
 * Gives feedback for a launcher's shots: camera impulse, animation, particles, sound, vibration,
 * ejected shells and dust. The abstract base registers one handler on entry, and each derived
 * state supplies only its reaction in OnLaunched. The states share no data, so an actor can
 * combine them freely. Most react within the call, but the dust runs on as a routine over several
 * frames and has to be stopped on exit.
 */
namespace Blastrix;

/// <summary>Base class for states that react once to each launch or burst of their actor's launcher.</summary>
public abstract class LauncherEventListenerState : MonoStateComponent
{
    /// <summary>
    /// Carries the launched missiles, like the event that LauncherBaseState raises after spawning,
    /// and unlike its launch request, which has only the arguments.
    /// </summary>
    [Authored] EventField<LauncherSpawnArgs, IEnumerable<IActor>> _launchEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_launchEvent, OnLaunched);
    }

    /// <summary>
    /// RadialLauncherBaseState uses one list for all bursts of a launch and clears it before each,
    /// so an override should not keep the sequence for later.
    /// </summary>
    protected abstract void OnLaunched(EventArgs eventArgs, LauncherSpawnArgs args, IEnumerable<IActor> launched);
}

public class LauncherImpulseEventOnFireState : LauncherEventListenerState
{
    [Authored] EventField<CameraRigImpulseArgs> _impulseEvent = new();
    [Authored] float _impulse = 0.2f;

    protected override void OnLaunched(EventArgs eventArgs, LauncherSpawnArgs args, IEnumerable<IActor> launched) =>
        _impulseEvent.Raise(Actor, new(_impulse));
}

public class LauncherPlayAnimationOnFireState : LauncherEventListenerState
{
    [Authored, Resolved] DSGetter<IAnimationDataSet> _animationDataset = new();
    [Authored, Resolved] DSGetter<IAnimPlayerDataSet> _animPlayerDataset = new();

    protected override void OnLaunched(EventArgs eventArgs, LauncherSpawnArgs args, IEnumerable<IActor> launched) =>
        _animationDataset.Required.PlayOnAnimPlayer(0, _animPlayerDataset.Required.AnimPlayer!, 1);
}

public class LauncherPlayParticleOnFireState : LauncherEventListenerState
{
    [Authored] ParticleSystem _particleSystem;

    protected override void OnLaunched(EventArgs eventArgs, LauncherSpawnArgs args, IEnumerable<IActor> launched) =>
        _particleSystem.Restart();
}

public class LauncherPlaySoundOnFireState : LauncherEventListenerState
{
    [Authored, Resolved] DSGetter<BrixSoundDataSet> _soundDataset = new();

    protected override void OnLaunched(EventArgs eventArgs, LauncherSpawnArgs args, IEnumerable<IActor> launched) =>
        _soundDataset.Required.PlayRandom(1);
}

public class LauncherVibrateOnFireState : LauncherEventListenerState
{
    [Authored] BlastrixHapticType _hapticType;
    /// <summary>Launches that follow sooner than this are ignored.</summary>
    [Authored] float _minTimeSpawn;
    float _lastVibratedTime;

    protected override void OnLaunched(EventArgs eventArgs, LauncherSpawnArgs args, IEnumerable<IActor> launched)
    {
        // An equal time is also refused, so even with a minimum of 0 a second launch at the same
        // clock time does not vibrate.
        if (Clock.Now - _lastVibratedTime <= _minTimeSpawn) return;
        BlastrixHaptic.PlayPreset(_hapticType);
        // Stored only when a preset plays, so fast fire is thinned out and not silenced: with a
        // minimum of 0.1 and a launch every 0.06 seconds, every second launch vibrates.
        _lastVibratedTime = Clock.Now;
    }
}

/// <summary>Ejects a spent shell.</summary>
public class LauncherSpawnMuzzleOnFireState : LauncherEventListenerState
{
    /// <summary>The offset from the launcher, in world space.</summary>
    [Authored] Vector3 _spawnPosition;
    /// <summary>Degrees counter-clockwise from straight up.</summary>
    [Authored] float _spawnAngle;
    [Authored] SceneObject _muzzleBlueprint;
    [Authored] float _muzzleVelocityRandomness;
    [Authored] float _muzzleSpeed;
    [Authored] float _angularVelocityMultiplier = 1;

    protected override void OnLaunched(EventArgs eventArgs, LauncherSpawnArgs args, IEnumerable<IActor> launched)
    {
        // Each axis gets its own random factor, so the direction varies as well as the speed. With
        // angle 90, speed 4 and randomness 0.25, the shell flies left at 3 to 5 units per second.
        var velocity = Vector2.UnitY.Rotate(_spawnAngle) * new Vector2(RandomFactor(), RandomFactor()) * _muzzleSpeed;
        var shell = GOPool!.Retrieve(_muzzleBlueprint, Actor.MovementTransform.Position + _spawnPosition, Quaternion.Identity)!;
        shell.SetActive(true);
        var body = shell.GetComponent<Body>();
        body.SetVelocity(velocity);
        // The spin follows the sideways speed, so its sign changes with the side of ejection, and
        // a shell thrown straight up does not spin.
        body.SetAngularVelocity(velocity.X * _angularVelocityMultiplier * Chance.Range(0.5f, 1.5f));
    }

    float RandomFactor() => Chance.Range(1 - _muzzleVelocityRandomness, 1 + _muzzleVelocityRandomness);
}

/// <summary>Shows dust on the ground below some points, one point per frame.</summary>
public class LauncherEnvironmentVFXOnFireState : LauncherEventListenerState
{
    const float RayLength = 5;

    [Authored, Resolved] DSGetter<ParticleDataset> _particleData = new();
    /// <summary>Offsets from the launcher.</summary>
    [Authored] Vector3[] _positions = [];
    /// <summary>The share by which an offset may vary.</summary>
    [Authored] float _positionRandomness = 0.25f;
    [Authored] LayerMask _terrainLayer;

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
    }

    protected override void OnLaunched(EventArgs eventArgs, LauncherSpawnArgs args, IEnumerable<IActor> launched) =>
        StartRoutine(KickUpDust());

    IEnumerator KickUpDust()
    {
        foreach (var offset in _positions)
        {
            // One factor scales the whole offset, which keeps its direction: at 0.25, (2, 1) lands
            // between (1.5, 0.75) and (2.5, 1.25). The launcher's position is read anew for each
            // point, so later points follow a moving launcher.
            var start = Actor.MovementTransform.Position + offset * (1 + Chance.Range(-_positionRandomness, _positionRandomness));
            if (Physics.Raycast(start.XY(), -Vector2.UnitY, RayLength, _terrainLayer) is { IsHit: true } ground)
                _particleData.Required.PlayRandom(1, ground.Point.XYZ(), Quaternion.Identity);
            yield return Wait.Frame;
        }
    }
}
