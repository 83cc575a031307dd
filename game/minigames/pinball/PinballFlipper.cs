namespace Blastrix;

/// <summary>
/// A flipper. It turns around its hinge while it is held, and falls back by itself. Mirror the right one with a negative scale.
/// </summary>
public class PinballFlipper : Component, IContactListener
{
    const float MinSpeedToBoost = 0.1f;

    [Authored] float _flipTorque = 500;
    /// <summary>An additional push for balls that leave the flipper shortly after it was raised.</summary>
    [Authored] float _flipBoostMultiplier = 2;
    [Authored] float _flipBoostWindow = 0.2f;
    /// <summary>If true, the push is the same for all speeds of the ball.</summary>
    [Authored] bool _normalizeIncomingVelocity;
    [Authored] AudioClip? _flipUp, _flipDown;
    Body _rb = null!;
    float _scaleSign = 1;
    bool _isFlipping, _isInBoostWindow;
    double _flipStartTime;

    protected override void WhenCreated()
    {
        _rb = GetComponent<Body>()!;
        _scaleSign = transform.WorldScale.X >= 0 ? 1 : -1;
    }

    protected override void WhenDisabled() => _isFlipping = _isInBoostWindow = false;

    protected override void WhenFixedTicked()
    {
        if (!_isFlipping) return;
        _rb.AddTorque(_scaleSign * _flipTorque);
        if (Clock.NowExact - _flipStartTime > _flipBoostWindow) _isInBoostWindow = false;
    }

    public void Flip()
    {
        PinballEffects.Play(_flipUp, transform.Position);
        _isFlipping = _isInBoostWindow = true;
        _flipStartTime = Clock.NowExact;
    }

    public void Release()
    {
        PinballEffects.Play(_flipDown, transform.Position);
        _isFlipping = _isInBoostWindow = false;
        _rb.AddTorque(-_scaleSign * _flipTorque);
    }

    void IContactListener.WhenContactEnded(Contact contact)
    {
        if (!_isInBoostWindow || contact.Body is not { } ball) return;
        var direction = HVectorMath.Normalize(ball.Velocity, out var speed);
        if (speed < MinSpeedToBoost) return;
        ball.AddForce(direction * _flipBoostMultiplier * (_normalizeIncomingVelocity ? 1 : speed), ForceMode.Impulse);
    }
}
