/*
 * Holds small components for trying out terrain and clips by hand. Both movement controllers read
 * the horizontal axis in the frame tick and apply it to their body in the fixed tick. The first
 * sets the velocity along the slope it touches, while the second pushes the body towards a target
 * speed. The clip player stands apart from them.
 */
namespace Blastrix;

/// <summary>Moves a body along slopes with the keyboard, for testing terrain.</summary>
[Toolkit]
public class CustomMovementController : Component
{
    const float RayLength = 0.5f;

    [Authored] float _moveSpeed = 5;
    [Authored] float _customGravityScale = 1;
    [Authored] LayerMask _groundLayer;

    Body _rb = null!;
    Collider _col = null!;
    Vector2 _movement, _slope;
    bool _isLaunched;

    protected override void WhenCreated() => (_rb, _col) = (GetComponent<Body>()!, GetComponent<Collider>()!);

    protected override void WhenTicked() => _movement.X = InputAxes.GetRaw("Horizontal");

    protected override void WhenFixedTicked()
    {
        // Adds only the difference to normal gravity: a scale of 1 adds nothing, 3 adds it twice
        // more.
        _rb.Velocity += Physics.Gravity * (_customGravityScale - 1) * Clock.Delta;
        // After a launch the walking code must not overwrite the velocity that the impulse gave.
        if (_isLaunched) return;
        CheckSlope();
        // Off a slope only X is set, so that falling continues; on a slope the whole velocity
        // follows the ground, and without input it is left alone.
        if (_slope == default) _rb.Velocity = _rb.Velocity.WithX(_movement.X * _moveSpeed);
        else if (_movement.X != 0) _rb.Velocity = _movement.X * _moveSpeed * _slope;
    }

    /// <summary>Launches the body, which stops walking.</summary>
    public void AddForce(Vector2 force)
    {
        _rb.AddForce(force, ForceMode.Impulse);
        _isLaunched = true;
    }

    void CheckSlope()
    {
        var (foot, right) = (transform.Position.XY() - new Vector2(0, _col.Bounds.Extents.Y), transform.Right.XY());
        var hit = Physics.Raycast(foot, right, RayLength, _groundLayer);
        if (!hit) hit = Physics.Raycast(foot, -right, RayLength, _groundLayer);
        // Turns the normal a quarter clockwise to point along the ground: (-0.6, 0.8) gives (0.8,
        // 0.6), uphill to the right. No hit counts as flat.
        _slope = hit ? new(hit.Normal.Y, -hit.Normal.X) : default;
    }
}

/// <summary>Moves a body with the keyboard, more slowly on slopes, for testing terrain.</summary>
[Toolkit]
public class SlopeMovementController : Component
{
    const float RayLength = 2, PushStrength = 5;

    [Authored] float _moveSpeed = 5;
    [Authored] float _maxSlopeAngle = 45;
    [Authored] LayerMask _groundLayer;

    Body _rb = null!;
    Collider _col = null!;
    Vector2 _movement;
    float _slopeDownAngle;
    bool _isOnSlope;

    protected override void WhenCreated() => (_rb, _col) = (GetComponent<Body>()!, GetComponent<Collider>()!);

    protected override void WhenTicked()
    {
        _movement.X = InputAxes.GetRaw("Horizontal");
        var hit = Physics.Raycast(transform.Position.XY() - new Vector2(0, _col.Bounds.Extents.Y), -Vector2.UnitY, RayLength, _groundLayer);
        // The angle between the normal and straight up: (0.6, 0.8) gives about 37 degrees, whose
        // cosine later cuts the speed to 0.8.
        _slopeDownAngle = hit ? float.RadiansToDegrees(MathF.Atan2(MathF.Abs(hit.Normal.X), hit.Normal.Y)) : 0;
        _isOnSlope = _slopeDownAngle > 0 && _slopeDownAngle <= _maxSlopeAngle;
    }

    protected override void WhenFixedTicked()
    {
        var input = _movement.X * (_isOnSlope ? MathF.Cos(float.DegreesToRadians(_slopeDownAngle)) : 1);
        // Pushes by the missing speed only: at a target of 5 and a velocity of 3 the impulse is 2,
        // and above the target it brakes.
        _rb.AddForce(new(_moveSpeed * input - _rb.Velocity.X, 0), ForceMode.Impulse);
    }

    public void Force(Vector2 direction) => _rb.AddForce(direction * PushStrength, ForceMode.Impulse);
}

/// <summary>Plays a clip on the figure below it, for previewing the clip.</summary>
[Toolkit]
public class AnimTest : Component
{
    [Authored] ClipTransition _clip = new();

    public void Play() => GetComponentInChildren<AnimationPlayer>()!.Play(_clip);
}
