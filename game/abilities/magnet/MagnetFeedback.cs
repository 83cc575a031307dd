/*
 * Turns the events of magnets and their targets into particles, sounds and an effect. On the
 * magnet, one behaviour keeps a beam for each shaking target and another plays the sounds and the
 * hum. On the target, MagnetTargetBehaviour forwards status changes to two subclasses, one for
 * particles and one for the effect on arrival. Subscriptions made when a behaviour starts are
 * removed when it stops, so a new event needs a line in both methods. The visuals and the hum get
 * their strength from Magnetism.Closeness.
 */
namespace Blastrix;

/// <summary>Shows a beam from the magnet to every shaking target.</summary>
public class ACM_MagnetParticles : ActorBehaviour
{
    [Authored] SceneObject _attractionParticle;
    // Each range runs from the farthest target to the closest.
    [Authored] Vector2 _particleAlphaRange;
    [Authored] Vector2 _particleYScaleRange;
    [Authored] Vector2 _simulationSpeedRange = new(1, 1.5f);
    /// <summary>
    /// Holds the beams that still need aiming; StopBeam takes a beam out when it stops it.
    /// </summary>
    readonly Dictionary<IMagnetTarget, ParticleSystem> _beams = [];
    IMagnet _magnet = null!;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _magnet = Actor.GetDataSet<IMagnet>();
        _magnet.OnTargetStartedVibration += AddBeam;
        _magnet.OnTargetStoppedVibration += StopBeam;
        // Aiming in the late update uses the positions that the frame's regular updates have left.
        RegisterUpdate(UpdateMode.LateUpdate, AimBeams);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _magnet.OnTargetStartedVibration -= AddBeam;
        _magnet.OnTargetStoppedVibration -= StopBeam;
        // StopBeam removes entries during this enumeration. Dictionary allows that in current
        // .NET, whereas adding an entry here would make the loop throw.
        foreach (var target in _beams.Keys) StopBeam(target);
    }

    void AddBeam(IMagnetTarget target)
    {
        // A second beam for the same target would overwrite the first, which could then no longer
        // be stopped.
        if (!_beams.ContainsKey(target))
            _beams[target] = Actor.GOPool!.Retrieve(_attractionParticle, Actor.MovementTransform)!.GetComponent<ParticleSystem>()!;
    }

    void StopBeam(IMagnetTarget target)
    {
        if (_beams.Remove(target, out var beam) && beam.IsAlive()) beam.Stop();
    }

    void AimBeams()
    {
        foreach (var (target, beam) in _beams)
        {
            if (!target.IsAlive()) continue;
            // Measured from the actor's transform and not from MagnetTargetObject, which the shake
            // displaces every frame.
            var closeness = Magnetism.Closeness(_magnet.VibrationRange, target.Actor.MovementTransform, Actor.MovementTransform);
            beam.transform.PointUpAt(target.Actor.MovementTransform);
            beam.transform.LocalScale = beam.transform.LocalScale with { Y = _particleYScaleRange.At(closeness) };
            // At a distance of 2.25 in a range of (2, 3) the closeness is 0.75, so a speed range
            // of (1, 1.5) gives 1.375.
            beam.SetIntensity(_particleAlphaRange.At(closeness), _simulationSpeedRange.At(closeness));
        }
    }
}

/// <summary>Plays the magnet's sounds, and a hum that gets louder as the nearest shaking target comes closer.</summary>
public class ACM_MagnetSounds : ActorBehaviour
{
    [Authored] AudioClipData _activationSound = new();
    [Authored] AudioClipData _vibrationStartSound = new();
    [Authored] AudioClipData _attractionStartSound = new();
    [Authored] AudioSource _idleLoopSound;
    [Authored] AnimationCurve _idleLoopVolumeCurve;
    IBlastrixAbility _ability = null!;
    IMagnet _magnet = null!;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        (_ability, _magnet) = (Actor.GetDataSet<IBlastrixAbility>(), Actor.GetDataSet<IMagnet>());
        _ability.onIsAbilityActiveChanged += OnActiveChanged;
        _magnet.OnTargetStartedVibration += OnShaken;
        _magnet.OnTargetPulled += OnPulled;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _ability.onIsAbilityActiveChanged -= OnActiveChanged;
        _magnet.OnTargetStartedVibration -= OnShaken;
        _magnet.OnTargetPulled -= OnPulled;
        Silence();
    }

    void OnShaken(IMagnetTarget target) => Play(_vibrationStartSound);
    void OnPulled(IMagnetTarget target) => Play(_attractionStartSound);

    void OnActiveChanged(bool isActive)
    {
        // Ends the previous hum routine first, so a new activation can't leave two of them setting
        // the volume.
        Silence();
        if (!isActive) return;
        Play(_activationSound);
        StartRoutine(IdleSoundRoutine());
    }

    void Silence()
    {
        StopAllRoutines();
        _idleLoopSound.Stop();
    }

    IEnumerator IdleSoundRoutine()
    {
        while (true)
        {
            var closeness = 0f;
            // The largest closeness wins: with a range of (2, 3), targets at 2.8 and 2.2 give 0.2
            // and 0.8, and the curve is read at 0.8. Without targets it stays 0.
            foreach (var target in _magnet.CurrentVibratingTargets)
                if (target.MagnetTargetObject.IsAlive())
                    closeness = MathF.Max(closeness,
                        Magnetism.Closeness(_magnet.VibrationRange, target.MagnetTargetObject.transform, transform));

            _idleLoopSound.Volume = _idleLoopVolumeCurve.Evaluate(closeness);
            // The exact comparison works because Closeness is clamped and returns exactly 0 from
            // the outer distance on.
            if (closeness == 0) _idleLoopSound.Stop();
            // A pause of the run has paused the loop too.
            else if (!_idleLoopSound.IsPlaying && !Clock.IsSuspended) _idleLoopSound.Play();
            yield return null;
        }
    }

    static void Play(AudioClipData sound) => PlaySoundExtension.Play(sound.AudioClip, sound.Volume);
}

/// <summary>Base class for behaviours that react to the status of their actor's magnet target.</summary>
public abstract class MagnetTargetBehaviour : ActorBehaviour
{
    /// <summary>
    /// Null until OnBehaviourReadyToStart has run, so a subclass that overrides that method must
    /// call the base before it uses this.
    /// </summary>
    protected IMagnetTarget Target { get; private set; } = null!;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        Target = Actor.GetDataSet<IMagnetTarget>();
        Target.onStatusChanged += OnStatusChanged;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        Target.onStatusChanged -= OnStatusChanged;
    }

    protected abstract void OnStatusChanged(VibrationTargetStatus status);
}

/// <summary>Shows particles on a shaking target, turned towards the magnet.</summary>
public class ACM_MagnetTargetParticle : MagnetTargetBehaviour
{
    [Authored] SceneObject _particleBlueprint;
    [Authored] Vector2 _particleAlphaRange;
    [Authored] Vector2 _particleScaleRange;
    [Authored] Vector2 _simulationSpeedRange = new(1, 1.5f);
    SceneObject? _instance;

    protected override void OnBehaviourReadyToStop()
    {
        // Unsubscribes first, so no status change can spawn a new particle after the clean-up.
        base.OnBehaviourReadyToStop();
        ClearParticle();
    }

    protected override void OnStatusChanged(VibrationTargetStatus status)
    {
        // Every change removes the old particle, so Idle, Pulling and Pulled end up without one
        // and Vibrating never has two.
        ClearParticle();
        if (status == VibrationTargetStatus.Vibrating && Target.InteractedMagnet?.TryGetDataSet<IMagnet>() is { } magnet)
            StartRoutine(SpawnParticleAndControl(magnet));
    }

    IEnumerator SpawnParticleAndControl(IMagnet magnet)
    {
        _instance = Actor.GOPool!.Retrieve(_particleBlueprint, Actor.MovementTransform)!;
        var (systems, source) = (_instance.GetComponentsInChildren<ParticleSystem>(), magnet.Actor.MovementTransform);
        // This loop only steers the particle. ClearParticle removes it, at the next status change
        // or when the behaviour stops.
        while (source.IsAlive())
        {
            _instance.transform.PointUpAt(source);
            var closeness = Magnetism.Closeness(magnet.VibrationRange, _instance.transform, source);
            foreach (var particles in systems)
            {
                particles.SetIntensity(_particleAlphaRange.At(closeness), _simulationSpeedRange.At(closeness));
                particles.transform.LocalScale = new(_particleScaleRange.At(closeness));
            }
            yield return null;
        }
    }

    void ClearParticle()
    {
        // The routine must end before the instance goes back to the pool, or it would go on
        // turning and scaling an object that someone else may use.
        StopAllRoutines();
        if (_instance.IsAlive())
        {
            // Clearing also removes the particles already in the air, so they don't show up at the
            // next use of the pooled instance.
            _instance.GetComponent<ParticleSystem>()?.Stop(clear: true);
            _instance.GetComponent<IGOPoolMember>()?.ReturnToPool();
        }
        _instance = null;
    }
}

/// <summary>Adds an effect to the target when it reaches the magnet, with the magnet's user as its cause.</summary>
public class ACM_ActorEffectOnMagnetTargetPulled : MagnetTargetBehaviour
{
    [Authored] SceneObject _effectBlueprint;

    protected override void OnStatusChanged(VibrationTargetStatus status)
    {
        // The target raises Pulled before it deactivates its object, and keeps the magnet from
        // GetPulled, so both the actor and the cause are still available here.
        if (status == VibrationTargetStatus.Pulled && Target.InteractedMagnet is { } magnet)
            Actor.TryAddEffect(magnet.FinalUser, magnet, _effectBlueprint, beginEffect: true, setParentOnEnter: true,
                snapPosRotToParent: true);
    }
}
