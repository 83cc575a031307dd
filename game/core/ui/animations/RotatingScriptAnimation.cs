namespace Blastrix;

/// <summary>Rotates its object at a speed that follows a curve: up to a steady spin, or back and forth.</summary>
public class RotatingScriptAnimation : Component
{
    public AnimationCurve AnimationCurve = new();
    /// <summary>Seconds to run through the curve.</summary>
    public float RotateTime = 1;
    /// <summary>Degrees per second where the curve is 1.</summary>
    public float RotateSpeed = 1;
    public bool OneDirection;
    /// <summary>If true, rotates the object's 3D body instead of its transform.</summary>
    public bool RotateInFixedUpdate;
    public bool Unparent;
    public Vector3 RotateDirection = Vector3.UnitY;
    float _current;
    float _turnDirection = 1;
    Body3D? _rigidbody;

    protected override void WhenCreated()
    {
        if (Unparent) transform.SetParent(null);
        if (!RotateInFixedUpdate) return;
        _rigidbody = GetComponent<Body3D>();
        foreach (var body in sceneObject.GetComponentsInChildren<Body3D>())
            if (body != _rigidbody) Objects.Destroy(body);
    }

    protected override void WhenEnabled()
    {
        if (RotateInFixedUpdate) StaticUpdater.onFixedUpdate += TurnBody;
        else StaticUpdater.onUpdate += TurnTransform;
    }

    protected override void WhenDisabled()
    {
        StaticUpdater.onFixedUpdate -= TurnBody;
        StaticUpdater.onUpdate -= TurnTransform;
    }

    void TurnBody() => _rigidbody?.AngularVelocity = Advance(Clock.FixedStep);

    void TurnTransform() =>
        transform.LocalRotation = Quaternion.Normalize(transform.LocalRotation * Rotations.FromEuler(Advance(Clock.Delta)));

    Vector3 Advance(float seconds)
    {
        _current += RotateTime > 0 ? seconds * _turnDirection / RotateTime : _turnDirection;
        if (!OneDirection && _current is > 1 or < 0) _turnDirection = _current > 1 ? -1 : 1;
        _current = Math.Clamp(_current, 0, 1);
        return RotateDirection * (AnimationCurve.Evaluate(_current) * RotateSpeed * _turnDirection * seconds);
    }
}
