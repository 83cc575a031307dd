namespace Blastrix;

/// <summary>A burning rock that can orbit a centre. It breaks on the first hit, and stuns and throws back whatever hit it.</summary>
public class VoidAreaFlameRock : SelfStartingActor
{
    const float Spin = 150, StaggerSeconds = 1, SlowestFragment = 1, FastestFragment = 10;
    static readonly Vector2 _throwImpulse = new(0, 10);

    [Authored] bool _isOrbiting;
    [Authored] Transform? _target;
    [Authored] float _orbitDistance = 2;
    /// <summary>Degrees per second, counter-clockwise.</summary>
    [Authored] float _orbitSpeed = 45;
    [Authored] SceneObject _staggerEffectBlueprint;
    [Authored] SceneObject _stableSceneObject, _unstableSceneObject;

    readonly Dictionary<Body, Vector2> _fructedRocks = [];
    Body _rigidbody = null!;
    CollisionArea2D _collisionArea2D = null!;
    float _initialAngle;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        (_rigidbody, _collisionArea2D) = (GetComponent<Body>()!, GetComponent<CollisionArea2D>()!);
        foreach (var child in _unstableSceneObject.transform.Children)
            if (child.sceneObject.ActiveSelf && child.TryGetComponent<Body>(out var fragment))
                _fructedRocks[fragment] = child.LocalPosition.XY();
        if (!_isOrbiting) return;
        var away = transform.Position - _target!.Position;
        _initialAngle = float.RadiansToDegrees(MathF.Atan2(-away.X, away.Y));
        // The orbit is in world space, so the rock must not move with a rotating centre.
        if (transform.Parent == _target) transform.SetParent(_target.Parent);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        ShowShattered(false);
        foreach (var (fragment, rest) in _fructedRocks)
        {
            (fragment.transform.LocalPosition, fragment.transform.LocalRotation) = (rest.XYZ(), Quaternion.Identity);
            fragment.ResetVelocities();
        }
        if (_isOrbiting) StartRoutine(Orbit());
        _collisionArea2D.onCollisionEnterEvent += OnEnterPassed;
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
        _collisionArea2D.onCollisionEnterEvent -= OnEnterPassed;
    }

    IEnumerator Orbit()
    {
        for (var angle = _initialAngle; ;)
        {
            angle += _orbitSpeed * Clock.FixedStep;
            _rigidbody.Velocity = _target!.Position.XY() + Vector2.UnitY.Rotate(angle) * _orbitDistance - _rigidbody.Position;
            _rigidbody.AngularVelocity = Spin;
            yield return Wait.Step;
        }
    }

    void OnEnterPassed(Contact contact, IActor? actor)
    {
        StopAllRoutines();
        _collisionArea2D.onCollisionEnterEvent -= OnEnterPassed;
        _rigidbody.ResetVelocities();
        actor?.TryAddEffect(this, this, _staggerEffectBlueprint, StaggerSeconds, beginEffect: true, setParentOnEnter: true,
            snapPosRotToParent: true);
        contact.Other.Body?.AddForce(_throwImpulse, ForceMode.Impulse);
        ShowShattered(true);
        foreach (var fragment in _fructedRocks.Keys)
        {
            var position = fragment.transform.Position.XY();
            fragment.Velocity = contact.Point.DirectionTo(position) * Math.Clamp(Vector2.Distance(contact.Point, position), SlowestFragment,
                FastestFragment);
        }
    }

    void ShowShattered(bool isShattered)
    {
        _stableSceneObject.SetActive(!isShattered);
        _unstableSceneObject.SetActive(isShattered);
    }
}
