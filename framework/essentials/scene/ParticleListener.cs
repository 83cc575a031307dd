namespace Norvane;

/// <summary>Tells when particles have come to their end.</summary>
public class ParticleListener : Component
{
    [Authored] ParticleSystem? _particle;

    public event Action<ParticleListener>? onParticleStopped;

    /// <summary>By default the one on the same object.</summary>
    public ParticleSystem Particle => _particle.IsAlive() ? _particle : _particle = GetComponent<ParticleSystem>()!;

    protected override void WhenCreated() => Particle.Stopped += _ => onParticleStopped?.Invoke(this);
}

/// <summary>Brings an effect back to its pool when its particles have come to their end.</summary>
public class NorqPooledParticle : Component
{
    [Authored] GOPoolMember? _poolMember;

    protected override void WhenCreated()
    {
        var member = _poolMember.IsAlive() ? _poolMember : GetComponent<GOPoolMember>()!;
        var particles = GetComponent<ParticleSystem>()!;
        // The pool alone decides what becomes of the object.
        particles.WhenStopped = ParticleStopAction.None;
        particles.Stopped += _ => member.ReturnToPool();
    }
}
