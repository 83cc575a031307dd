namespace Norvane;

/// <summary>Raises an event when particles have ended.</summary>
[Toolkit]
public class ParticleListener : Component
{
    [Authored] ParticleSystem? _particle;

    public event Action<ParticleListener>? onParticleStopped;

    /// <summary>Defaults to the one on the same object.</summary>
    public ParticleSystem Particle => _particle.IsAlive() ? _particle : _particle = GetComponent<ParticleSystem>()!;

    protected override void WhenCreated() => Particle.Stopped += _ => onParticleStopped?.Invoke(this);
}

/// <summary>Returns an effect to its pool when its particles have ended.</summary>
public class NorqPooledParticle : Component
{
    [Authored] GOPoolMember? _poolMember;

    protected override void WhenCreated()
    {
        var member = _poolMember.IsAlive() ? _poolMember : GetComponent<GOPoolMember>()!;
        var particles = GetComponent<ParticleSystem>()!;
        // The pool decides what happens with the object.
        particles.WhenStopped = ParticleStopAction.None;
        particles.Stopped += _ => member.ReturnToPool();
    }
}
