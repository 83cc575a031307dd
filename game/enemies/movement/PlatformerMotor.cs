/*
 * Sets a body's velocity in each fixed step from the ground, slope and step that raycasts find
 * below and ahead of its capsule. Callers give a direction, and WhenFixedTicked runs the three
 * checks first, because HorizontalVelocity, PullOntoSlope and ClimbStep read the fields that the
 * checks fill. Pushes are kept apart in _externalForce and added on top of the walking velocity.
 * While _coastTime runs, the checks and pushes go on, but walking, slope pull and step climbing
 * are left out.
 */
namespace Blastrix;

/// <summary>Walks a body with a capsule collider: it accelerates, follows slopes and climbs steps. Gravity does the falling.</summary>
public class PlatformerMotor : Component
{
    const float FootLift = 0.05f, GroundReach = 0.1f, LandingSpeed = -0.1f;
    const float FlatAngle = 0.1f, SteepShare = 0.7f, SlopeJumpFactor = 1.1f;
    const float ForceDecayRate = 5, MinForce = 0.01f;
    const float MinInput = 0.1f, MinStep = 0.05f, StepInterval = 0.2f;

    [Authored] float _maxGroundSpeed = 8;
    [Authored] float _groundAcceleration = 35;
    [Authored] float _groundDeceleration = 40;
    [Authored] float _airAcceleration = 25;
    [Authored] float _airDeceleration = 20;
    [Authored] float _maxAirSpeed = 10;
    /// <summary>The initial vertical speed of a jump.</summary>
    [Authored] float _jumpForce = 12;
    [Authored] float _maxSlopeAngle = 45;
    [Authored] float _slopeCheckDistance = 0.5f;
    [Authored] float _slopeDownForce = 5;
    /// <summary>The share of the speed on the steepest slope.</summary>
    [Authored] float _slopeClimbingPower = 1;
    [Authored] float _downhillSpeedReduction = 0.8f;
    [Authored] float _steepSlopeGravityMultiplier = 1.5f;
    [Authored] float _maxStepHeight = 0.3f;
    /// <summary>Measured from the middle of the capsule.</summary>
    [Authored] float _stepCheckDistance = 0.1f;
    [Authored] float _stepSmoothSpeed = 10;
    [Authored] int _stepDetectionPrecision = 5;
    [Authored] float _stepClimbAssistForce = 2;
    [Authored] LayerMask _groundLayer;
    /// <summary>Logs slopes and steps.</summary>
    [Authored] bool _showDebug;

    Body _rb = null!;
    CapsuleCollider _collider = null!;
    Vector2 _moveDirection, _externalForce, _currentSlopeNormal, _stepTargetPosition, _bottomPosition, _lastStepCheckPosition;
    bool _isGoingUpSlope;
    float _timeSinceLastStepClimb, _coastTime;

    public bool IsGrounded { get; private set; }
    public bool IsOnSlope { get; private set; }
    public bool IsClimbingStep { get; private set; }
    public float CurrentSlopeAngle { get; private set; }
    public float DetectedStepHeight { get; private set; }
    public Vector2 Velocity => _rb.Velocity;
    public Vector2 MoveDirection => _moveDirection;
    public LayerMask GroundLayer => _groundLayer;

    /// <summary>
    /// No input counts as facing right.
    /// </summary>
    float Side => _moveDirection.X >= 0 ? 1 : -1;

    protected override void WhenCreated()
    {
        _rb = GetComponent<Body>()!;
        _collider = GetComponent<CapsuleCollider>()!;
        // _bottomPosition is taken straight below the centre, which holds only while the body
        // stays upright.
        _rb.FreezeRotation = true;
    }

    /// <summary>
    /// Keeps an old push or coasting time from acting when the component is enabled again.
    /// </summary>
    protected override void WhenDisabled() => (_externalForce, _coastTime) = (default, 0);

    protected override void WhenTicked() => _timeSinceLastStepClimb += Clock.Delta;

    protected override void WhenFixedTicked()
    {
        // A body made static, for instance by State_ChangeRb2DState, is left alone; the results of
        // the checks and the coasting time then keep their last values.
        if (_rb.IsStatic || !_rb.Simulated) return;
        _bottomPosition = transform.Position.XY() + _collider.Offset - new Vector2(0, _collider.Size.Y / 2);
        if (_coastTime > 0) _coastTime -= Clock.Delta;
        CheckGround();
        CheckSlope();
        CheckStep();
        if (_coastTime <= 0) _rb.SetVelocity(HorizontalVelocity(), Velocity.Y);
        // Has to follow the walking velocity, which on a slope replaces the horizontal speed and
        // would wipe out the push of this step.
        ApplyExternalForce();
        if (_coastTime > 0) return;
        if (IsOnSlope && IsGrounded) PullOntoSlope();
        if (IsClimbingStep && _timeSinceLastStepClimb > StepInterval) ClimbStep();
    }

    /// <summary>
    /// Length carries no speed: (0.2, 0) becomes (1, 0) and walks at full speed, while (1, 1)
    /// leaves only 0.71 for X. The threshold avoids dividing by zero when normalizing.
    /// </summary>
    public void SetMoveDirection(Vector2 direction) => _moveDirection = direction.Length() > 1e-5f ? Vector2.Normalize(direction) : default;

    /// <summary>Adds a push that decays over time.</summary>
    public void AddForce(Vector2 force) => _externalForce += force;

    /// <summary>
    /// Leaves the body's velocity unchanged for some time. On a slope the motor would cancel a knock-back or a jump at once.
    /// </summary>
    public void Coast(float seconds) => _coastTime = seconds;

    public float GetMoveSpeed() => _maxGroundSpeed;
    /// <summary>
    /// Changes the ground speed only; _maxAirSpeed still limits walking input in the air.
    /// </summary>
    public void SetMoveSpeed(float speed) => _maxGroundSpeed = speed;

    public void Jump()
    {
        // With the default force a jump starts at 12, or at 13.2 on a slope, where PullOntoSlope
        // still takes off speed while the ground rays hit. In the air the call does nothing.
        if (IsGrounded) _rb.SetVelocity(Velocity.X, _jumpForce * (IsOnSlope ? SlopeJumpFactor : 1));
    }

    CastHit Ray(Vector2 origin, Vector2 direction, float length) => Physics.Raycast(origin, direction, length, _groundLayer);

    void CheckGround()
    {
        var wasGrounded = IsGrounded;
        IsGrounded = false;
        // Casts from the left, the middle and the right until one hits, at -0.4, 0 and 0.4 for a
        // capsule of width 1. The outer rays keep the walker grounded when its middle is over an
        // edge.
        for (var i = -1; i <= 1 && !IsGrounded; i++)
            IsGrounded = Ray(_bottomPosition + new Vector2(0.4f * _collider.Size.X * i, 0), -Vector2.UnitY,
                _collider.Size.Y / 2 + GroundReach);
        // Cuts the fall speed on the first grounded step only. A body moving upwards is left out,
        // so that a jump is not braked.
        if (IsGrounded && !wasGrounded && Velocity.Y < 0) _rb.SetVelocity(Velocity.X, LandingSpeed);
    }

    void CheckSlope()
    {
        var hit = Ray(_bottomPosition + new Vector2(0, FootLift), -Vector2.UnitY, _slopeCheckDistance);
        // Keeps the old normal on a miss, which does no harm because the normal is read only while
        // IsOnSlope is true, and a miss makes the angle 0.
        if (hit) _currentSlopeNormal = hit.Normal;
        CurrentSlopeAngle = hit ? float.RadiansToDegrees(MathF.Atan2(MathF.Abs(hit.Normal.X), hit.Normal.Y)) : 0;
        // Ground steeper than the maximum is not treated as a slope, so HorizontalVelocity then
        // accelerates as on flat ground. A normal of (-0.5, 0.87) gives about 30 degrees, which is
        // a slope with the default limit of 45.
        IsOnSlope = CurrentSlopeAngle > FlatAngle && CurrentSlopeAngle <= _maxSlopeAngle;
    }

    void CheckStep()
    {
        if (!IsGrounded || MathF.Abs(_moveDirection.X) < MinInput)
        {
            IsClimbingStep = false;
            return;
        }
        var position = transform.Position.XY();
        // Skips the raycasts shortly after a climb if the body has hardly moved; IsClimbingStep
        // and the target then stay as they were.
        if (Vector2.Distance(position, _lastStepCheckPosition) < MinStep && _timeSinceLastStepClimb < StepInterval / 2) return;
        _lastStepCheckPosition = position;

        var (low, forward) = (_bottomPosition + new Vector2(0, FootLift), new Vector2(Side, 0));
        IsClimbingStep = false;
        if (!Ray(low, forward, _stepCheckDistance)) return;
        DetectedStepHeight = FindStepHeight(low, forward);
        IsClimbingStep = DetectedStepHeight > MinStep;
        if (!IsClimbingStep) return;
        // With the defaults and a step 0.2 high, the target lies 0.08 ahead and 0.25 above the
        // present position, just clear of the edge.
        _stepTargetPosition = position + new Vector2(Side * _stepCheckDistance * 0.8f, DetectedStepHeight + FootLift);
        if (_showDebug) Log.Info($"Step detected: Height={DetectedStepHeight:F2}m", this);
    }

    /// <summary>
    /// Probes at increasing height until the way ahead is free, then looks for the ground from there. Returns 0 if there is no step.
    /// </summary>
    float FindStepHeight(Vector2 low, Vector2 forward)
    {
        for (var i = 1; i <= _stepDetectionPrecision; i++)
        {
            // With the defaults the probes are lifted by 0.06, 0.12, 0.18, 0.24 and 0.3. A wall
            // that blocks them all is no step.
            var lift = (float)i / _stepDetectionPrecision * _maxStepHeight;
            var probe = low + new Vector2(0, lift);
            if (Ray(probe, forward, 1.5f * _stepCheckDistance)) continue;
            // Starts within the stretch just found free, at 1.2 of its 1.5 lengths, and ends 0.05
            // below the feet. Floor at foot level is therefore found too, but its height of 0 is
            // rejected below.
            var top = Ray(probe + forward * (1.2f * _stepCheckDistance), -Vector2.UnitY, lift + GroundReach);
            var height = top.Point.Y - _bottomPosition.Y;
            if (top && height > 0 && height <= _maxStepHeight) return height;
        }
        return 0;
    }

    float HorizontalVelocity()
    {
        var input = _moveDirection.X;
        if (IsOnSlope && IsGrounded)
        {
            // The normal leans against the walking direction uphill: walking right with a normal
            // of (-0.5, 0.87) gives -0.5, which is uphill.
            _isGoingUpSlope = _currentSlopeNormal.X * Side < 0;
            var multiplier = _isGoingUpSlope
                ? float.Lerp(1, _slopeClimbingPower, (CurrentSlopeAngle / _maxSlopeAngle).Clamp01())
                : _downhillSpeedReduction;
            if (_showDebug && input != 0)
                Log.Info($"Slope movement: {(_isGoingUpSlope ? "uphill" : "downhill")}, Multiplier: {multiplier:F2}, Speed: {multiplier * _maxGroundSpeed:F2}", this);
            // Set outright without acceleration, so on a slope the walker stops at once when the
            // input ends.
            return input * multiplier * _maxGroundSpeed;
        }
        var wanted = input * (IsGrounded ? _maxGroundSpeed : _maxAirSpeed);
        var rate = input != 0 ? IsGrounded ? _groundAcceleration : _airAcceleration : IsGrounded ? _groundDeceleration : _airDeceleration;
        // Moves towards the wanted speed without passing it. At 35 and a step of 0.02 seconds it
        // gains at most 0.7 per step, so reaching 8 from rest takes 12 steps.
        return Velocity.X + Math.Clamp(wanted - Velocity.X, -rate * Clock.Delta, rate * Clock.Delta);
    }

    void ApplyExternalForce()
    {
        if (_externalForce == default) return;
        _rb.SetVelocity(Velocity + _externalForce * Clock.Delta);
        // A step of 0.02 seconds removes a tenth: a push of 100 adds 2 to the velocity, then 1.8,
        // and about 20 in all. The clamp keeps a long step from reversing the push.
        _externalForce *= 1 - (Clock.Delta * ForceDecayRate).Clamp01();
        // Shrinking by a share would never reach zero by itself in reasonable time.
        if (_externalForce.Length() < MinForce) _externalForce = default;
    }

    void PullOntoSlope()
    {
        // Grows from one to two times the base force with the angle. At 36 of 45 degrees 5 becomes
        // 9, and uphill, being above 31.5 degrees, 13.5.
        var pull = _slopeDownForce * (CurrentSlopeAngle / _maxSlopeAngle + 1);
        if (_isGoingUpSlope && CurrentSlopeAngle > SteepShare * _maxSlopeAngle) pull *= _steepSlopeGravityMultiplier;
        var factor = MathF.Abs(_moveDirection.X) > MinInput ? 1 : 0.5f;
        _rb.SetVelocity(Velocity.X, Velocity.Y - pull * factor * Clock.Delta);
        if (_showDebug && factor == 1) Log.Info($"Slope force: {pull:F2} * {factor:F2}", this);
    }

    void ClimbStep()
    {
        // Covers a share of the remaining way, a fifth at a step of 0.02 seconds. Resetting the
        // timer below makes the next move wait for StepInterval.
        transform.Position = Vector2.Lerp(transform.Position.XY(), _stepTargetPosition, (_stepSmoothSpeed * Clock.Delta).Clamp01()).XYZ();
        _rb.SetVelocity(Velocity.X, Velocity.Y + _stepClimbAssistForce);
        _timeSinceLastStepClimb = 0;
    }
}
