namespace Blastrix;

/// <summary>A shot that flies in its up direction until it hits something or its lifetime is over.</summary>
public class LinearProjectile : BaseProjectile, ITriggerListener
{
    [Authored] float _speed = 10;
    /// <summary>In real seconds.</summary>
    [Authored] float _lifetime = 5;
    [Authored] bool _useGravity;
    [Authored] bool _canPenetrate;
    [Authored] int _maxRicochets;
    [Authored] SceneObject? _trailEffectBlueprint;
    SceneObject? _trail;
    int _currentRicochets;
    bool _isFlying;

    public override void Initialize(IActor? owner, Vector3? targetPosition = null)
    {
        base.Initialize(owner, targetPosition);
        (_currentRicochets, _isFlying) = (0, true);
        _rb.Velocity = transform.Up.XY() * _speed;
        _rb.GravityScale = _useGravity ? 1 : 0;
        RenewTrail();
        StartRoutine(Expire());
    }

    void RenewTrail()
    {
        if (_trailEffectBlueprint is null) return;
        if (_trail.IsAlive()) Objects.Destroy(_trail);
        _trail = Objects.Clone(_trailEffectBlueprint);
        _trail.transform.SetPositionAndRotation(transform.Position, Quaternion.Identity);
        _trail.transform.SetParent(transform);
    }

    IEnumerator Expire()
    {
        yield return Wait.RealSeconds(_lifetime);
        Land();
    }

    void ITriggerListener.WhenTriggerEntered(Collider other)
    {
        // Ignore triggers: every cell of the ground has one that also covers its holes.
        if (_isFlying && !other.IsTrigger && _damageLayers.Contains(other.sceneObject.Layer)) Hit(other);
    }

    protected virtual void Hit(Collider other)
    {
        ApplyDamageToActor(other, other.ClosestPoint(transform.Position.XY()).XYZ());
        KnockBack(other);
        PlayHitEffect(transform.Position);
        if (_canPenetrate) return;
        if (_currentRicochets++ < _maxRicochets) _rb.Velocity = Vector2.Reflect(_rb.Velocity, other.transform.Up.XY());
        else Land();
    }

    void Land()
    {
        // Ignore the other colliders that were entered in the same physics step.
        _isFlying = false;
        ReturnToPool();
    }
}

/// <summary>A straight shot that passes through its owner, so it can start inside the shooter.</summary>
public class Projectile2D : LinearProjectile
{
    protected override IActor? ActorOf(Collider collider) =>
        collider.GetComponent<ColliderOwnerPointer>()?.Owner ?? collider.GetComponent<CoreActor>();

    protected override void Hit(Collider other)
    {
        Log.Info("collided projectile " + other.sceneObject);
        if (_ownerActor is null || ActorOf(other) != _ownerActor) base.Hit(other);
    }
}
