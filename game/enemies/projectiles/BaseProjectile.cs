/*
 * Carries what the projectiles share: damage, knockback, hit effects and the return to the pool.
 * Whoever spawns one places and rotates it, then calls Initialize, which stores the owner and body
 * that the later steps rely on. Subclasses detect contacts themselves, call ApplyDamageToActor,
 * KnockBack and PlayHitEffect as needed, and end with ReturnToPool. Instances can be reused, so an
 * override of Initialize has to reset its own flight state.
 */
namespace Blastrix;

public interface IProjectile
{
    /// <summary>Launches a projectile that is already placed and rotated. Only thrown ones use the target position.</summary>
    void Initialize(IActor? owner, Vector3? targetPosition = null);
}

/// <summary>Base class of enemy projectiles: damages and pushes what they hit, shows the hit, and returns them to the pool.</summary>
public abstract class BaseProjectile : Component, IProjectile
{
    [Authored] protected int _damage = 10;
    [Authored] protected LayerMask _damageLayers;
    [Authored] protected float _knockbackForce = 5;
    /// <summary>If not empty, a hit applies these instead of the owner's damage effect.</summary>
    [Authored] SceneObject?[] _actorEffectsToApply = [];
    [Authored] SceneObject? _hitEffectBlueprint;
    [Authored] EventField<PlaySoundArgs> _playSoundEvent = new();
    [Authored] AudioClip? _hitSound;
    [Authored] float _hitSoundVolume = 0.5f;
    [Authored] bool _randomPitch;
    protected IActor? _ownerActor;
    protected Body _rb = null!;

    public virtual void Initialize(IActor? owner, Vector3? targetPosition = null)
    {
        // Otherwise a lifetime or fuse routine from an earlier launch could end the new flight.
        StopAllRoutines();
        _ownerActor = owner;
        _rb = GetComponent<Body>()!;
        _rb.Simulated = true;
    }

    protected virtual IActor? ActorOf(Collider collider) =>
        collider.GetComponent<IActor>() ?? collider.GetComponent<ColliderOwnerPointer>()?.Owner;

    protected void ApplyDamageToActor(Collider collider, Vector3 hitPos)
    {
        // Nothing is damaged once the owner is gone, because the owner is passed to each effect
        // and supplies the default damage. The owner is never damaged by its own projectile.
        if (ActorOf(collider) is not { } target || !_ownerActor.IsAlive() || target == _ownerActor) return;
        var owner = _ownerActor;
        foreach (var blueprint in _actorEffectsToApply)
            if (blueprint is not null)
                Begin(target.TryAddEffect(owner, owner, blueprint, beginEffect: false, setParentOnEnter: true, snapPosRotToParent: true),
                    hitPos);
        if (_actorEffectsToApply.Length == 0 && owner.TryGetDataSet<DamagerDataset>(out var damager)
            && damager.DamageBlueprint is { } damage)
            Begin(target.PrepareDamage(owner, owner, damage, _damage), hitPos);
    }

    /// <summary>
    /// The hit position is set before the start, so that the effect finds it in place when it
    /// begins.
    /// </summary>
    static void Begin(IActor? effect, Vector3 hitPos)
    {
        if (effect is null) return;
        if (effect.TryGetDataSet<DamageDataset>(out var damage)) damage.Set(null, null, hitPos);
        effect.MovementTransform.Position = hitPos;
        effect.BeginIfNot();
    }

    /// <summary>
    /// Pushes away from the projectile's centre in the xy plane, whatever the flight direction; a
    /// collider without a body is not pushed.
    /// </summary>
    protected void KnockBack(Collider collider) =>
        collider.Body?.AddForce(transform.Position.XY().DirectionTo(collider.transform.Position.XY()) * _knockbackForce, ForceMode.Impulse);

    protected void PlayHitEffect(Vector3 position)
    {
        if (_hitEffectBlueprint is not null) DefaultPoolProvider.Retrieve(_hitEffectBlueprint, position, Quaternion.Identity);
        if (_hitSound is not null)
            _playSoundEvent.Raise(null, new(_hitSound, _hitSoundVolume, pitch: _randomPitch ? Chance.Range(0.8f, 1.2f) : 1));
    }

    protected void ReturnToPool()
    {
        StopAllRoutines();
        if (TryGetComponent<GOPoolMember>(out var member)) member.ReturnToPool();
        else Objects.Destroy(sceneObject);
    }
}
