namespace Blastrix;

/// <summary>A bomb that is thrown in an arc. Its first bounce lights the fuse, and it explodes when the fuse has burnt down.</summary>
public class BombProjectile : BaseProjectile, IContactListener
{
    const float UnaimedDistance = 5;
    /// <summary>A bomb that has not landed by then is falling through ground that is inactive.</summary>
    static readonly Wait LongestFlight = Wait.Seconds(10);

    /// <summary>The height of a throw at a distance of <see cref="_maxArcDistance"/> or more; shorter throws are flatter.</summary>
    [Authored] float _arcHeight = 2.5f;
    [Authored] float _maxArcDistance = 10;
    [Authored] float _minOvershoot = 0.5f, _maxOvershoot = 2.5f;
    [Authored] float _bounciness = 0.5f;
    [Authored] float _groundDrag = 2;
    /// <summary>The maximum spin impulse of a throw, and the torque of a bounce. A small bomb needs far less.</summary>
    [Authored] float _throwSpin = 30, _bounceTorque = 10;
    [Authored] float _explosionRadius = 3;
    [Authored] float _fuseTime = 2;
    /// <summary>Contact with these layers explodes the bomb at once.</summary>
    [Authored] LayerMask _enemyLayers;
    [Authored] bool _explodeOnEnemyHit = true;
    /// <summary>Shown while the fuse burns; its child "Progress" grows to full size.</summary>
    [Authored] SceneObject? _warningIndicator;
    readonly List<Collider> _caught = [];
    bool _isExploded, _hasHitGround;
    Tween? _filling;

    public override void Initialize(IActor? owner, Vector3? targetPosition = null)
    {
        base.Initialize(owner, targetPosition);
        _isExploded = _hasHitGround = false;
        (_rb.Type, _rb.GravityScale, _rb.Drag, _rb.AngularDrag) = (BodyType.Dynamic, 1, 0, 0.05f);
        _filling?.Kill();
        _warningIndicator?.SetActive(false);

        var start = transform.Position;
        var target = targetPosition ?? start + transform.Right * UnaimedDistance;
        _rb.Velocity = LaunchVelocity(target + start.DirectionTo(target) * Chance.Range(_minOvershoot, _maxOvershoot) - start);
        _rb.AngularVelocity = 0;
        _rb.AddTorque(Chance.Range(-_throwSpin, _throwSpin), ForceMode.Impulse);
        StartRoutine(Fly());
    }

    Vector2 LaunchVelocity(Vector3 way)
    {
        var gravity = Physics.Gravity.Y;
        var height = MathF.Max(_arcHeight * Math.Clamp(way.Length() / _maxArcDistance, 0, 1), 0.1f);
        var seconds = MathF.Sqrt(-2 * height / gravity) + MathF.Sqrt(MathF.Max(0, 2 * (way.Y - height) / gravity));
        return new(way.X / seconds, MathF.Sqrt(-2 * gravity * height));
    }

    IEnumerator Fly()
    {
        yield return Wait.RealSeconds(_fuseTime / 3);
        GetComponent<AudioSource>()?.Play();
        yield return LongestFlight;
        if (!_hasHitGround) ReturnToPool();
    }

    void IContactListener.WhenContactBegan(Contact contact)
    {
        if (_isExploded || _rb is null) return;
        var layer = contact.Other.sceneObject.Layer;
        if (_explodeOnEnemyHit && _enemyLayers.Contains(layer)) Explode();
        else if (_damageLayers.Contains(layer)) Bounce(contact);
    }

    void Bounce(Contact contact)
    {
        if (!_hasHitGround)
        {
            _hasHitGround = true;
            _rb.Drag = _groundDrag;
            StartRoutine(BurnFuse());
        }
        var reflected = -Vector2.Reflect(contact.RelativeVelocity, contact.Normal);
        _rb.Velocity = reflected * _bounciness;
        _rb.AddTorque(reflected.X >= 0 ? -_bounceTorque : _bounceTorque);
    }

    IEnumerator BurnFuse()
    {
        _warningIndicator?.SetActive(true);
        if (_warningIndicator?.transform.Find("Progress") is { } progress)
        {
            progress.LocalScale = Vector3.UnitZ;
            _filling = progress.ScaleTo(Vector3.One, _fuseTime).Eased(Ease.Linear);
        }
        yield return Wait.Seconds(_fuseTime);
        Explode();
    }

    void Explode()
    {
        _isExploded = true;
        _rb.Velocity = Vector2.Zero;
        _rb.Type = BodyType.Kinematic;
        var center = transform.Position;
        PlayHitEffect(center);
        Physics.OverlapCircle(center.XY(), _explosionRadius, _damageLayers, _caught);
        foreach (var collider in _caught)
        {
            if (!collider.IsAlive()) continue;
            KnockBack(collider);
            ApplyDamageToActor(collider, center);
        }
        _caught.Clear();
        ReturnToPool();
    }
}
