namespace Blastrix;

/// <summary>Moves a creature to a destination in a wave that is largest in the middle of the way and flat at both ends.</summary>
public class ACM_WavyMovement : ActorBehaviour
{
    const float SlowSpeed = 0.1f;

    [Authored] Transform _movementTransform;
    /// <summary>Units per second along the straight line.</summary>
    [Authored] float _moveSpeed = 5;
    /// <summary>Scales the number of waves; 0 moves straight.</summary>
    [Authored] float _stiffness = 2;
    [Authored] float _maxAmplitude = 2;
    /// <summary>How much the amplitude grows per unit of distance, as a share of the largest one.</summary>
    [Authored] float _amplitudeScaleFactor = 0.5f;
    [Authored] float _reachThreshold = 0.1f;
    [Authored] bool _faceMovementDirection;
    [Authored] bool _controlYScaleWhileUpsideDown = true;
    [Authored] float _rotationSpeed = 10;
    /// <summary>If it moves less than this squared distance in a frame, it faces along the wave instead of its movement.</summary>
    [Authored] float _minMoveThreshold = 0.001f;
    [Authored] float _zDepth = -0.02f;

    Vector3 _startPosition, _destination, _moveDirection, _perpendicularDirection;
    float _journeyLength, _distanceCovered, _currentAmplitude, _currentFrequency, _initialStiffness, _initialYScale;

    public event Action? OnReachedDestination;

    public float MoveSpeed { get => _moveSpeed; set => _moveSpeed = value; }
    public float MoveSpeedMultiplier { get; set; } = 1;
    public bool IsMoving { get; private set; }
    public bool IsReachedDestination => !IsMoving;

    // Remember the initial values, because a pooled creature may stop in the middle of a journey with both changed.
    protected override void WhenCreated() => (_initialStiffness, _initialYScale) = (_stiffness, _movementTransform.LocalScale.Y);

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        RegisterUpdate(UpdateMode.Update, Move);
    }

    protected override void OnActorStop() => StopMovement();

    public void MoveToDestination(Vector3 destination)
    {
        (_startPosition, _destination) = (_movementTransform.Position, destination);
        _moveDirection = _startPosition.DirectionTo(destination);
        _perpendicularDirection = new(-_moveDirection.Y, _moveDirection.X, 0);
        (_journeyLength, _distanceCovered, IsMoving) = (Vector3.Distance(_startPosition, destination), 0, true);
        CalculateWaveParameters();
    }

    /// <summary>Restarts the journey from the creature's current position.</summary>
    public void ResetStartPosition() => MoveToDestination(_destination);

    public void StopMovement()
    {
        if (IsMoving) (IsMoving, _stiffness) = (false, _initialStiffness);
    }

    /// <summary>The stiffness lasts until the journey ends. An amplitude factor of 0 keeps the current one.</summary>
    public void ConfigureWave(float stiffness, float amplitudeScaleFactor)
    {
        _stiffness = stiffness;
        if (amplitudeScaleFactor > 0) _amplitudeScaleFactor = amplitudeScaleFactor;
        if (IsMoving) CalculateWaveParameters();
    }

    /// <summary>A rotation speed of 0 keeps the current one.</summary>
    public void SetFaceMovement(bool faceMovement, float rotationSpeed)
    {
        _faceMovementDirection = faceMovement;
        if (rotationSpeed > 0) _rotationSpeed = rotationSpeed;
    }

    void CalculateWaveParameters()
    {
        _currentAmplitude = _maxAmplitude * MathF.Min(_journeyLength * _amplitudeScaleFactor, 1);
        _currentFrequency = _stiffness * MathF.Log(_journeyLength + 1);
    }

    void Move()
    {
        if (!IsMoving || _moveSpeed <= float.Epsilon || MoveSpeedMultiplier <= float.Epsilon) return;
        var speed = _moveSpeed * MoveSpeedMultiplier;
        _distanceCovered += speed * Clock.Delta;
        var share = _journeyLength > 0 ? (_distanceCovered / _journeyLength).Clamp01() : 1;
        var (last, position) = (_movementTransform.Position, WavePoint(share).WithZ(_zDepth));
        _movementTransform.Position = position;
        if (_faceMovementDirection) Face(Heading(last, position, share, speed));
        if (share < 1 && Vector2.Distance(position.XY(), _destination.XY()) > _reachThreshold) return;
        _movementTransform.Position = _destination.WithZ(_zDepth);
        StopMovement();
        OnReachedDestination?.Invoke();
    }

    Vector3 WavePoint(float share) => Vector3.Lerp(_startPosition, _destination, share)
        + _perpendicularDirection * (EaseInOutSine(share) * _currentAmplitude * MathF.Sin(MathF.Tau * _currentFrequency * share));

    static float EaseInOutSine(float share) => MathF.Sin(MathF.PI * share);

    /// <summary>Uses the movement of this frame if it is long enough, otherwise the tangent of the wave.</summary>
    Vector3 Heading(Vector3 last, Vector3 position, float share, float speed)
    {
        if (speed < SlowSpeed) return (position.DirectionTo(WavePoint((share + 0.01f).Clamp01())) + Tangent(0.5f)) / 2;
        return Vector3.DistanceSquared(last, position) > _minMoveThreshold ? last.DirectionTo(position) : Tangent(0.1f * _currentFrequency);

        Vector3 Tangent(float steepness) => Vector3.Zero.DirectionTo(_moveDirection + _perpendicularDirection
            * (EaseInOutSine(share) * _currentAmplitude * MathF.Tau * MathF.Cos(MathF.Tau * _currentFrequency * share) * steepness));
    }

    void Face(Vector3 heading)
    {
        var wanted = Rotations.AboutZ(float.RadiansToDegrees(MathF.Atan2(heading.Y, heading.X)));
        _movementTransform.Rotation = Quaternion.Slerp(_movementTransform.Rotation, wanted, (_rotationSpeed * Clock.Delta).Clamp01());
        if (_controlYScaleWhileUpsideDown)
            _movementTransform.LocalScale = _movementTransform.LocalScale.WithY(heading.X < 0 ? -_initialYScale : _initialYScale);
    }
}

/// <summary>
/// Multiplies a wavy mover's speed by an attribute. When the attribute rises from 0, the journey restarts from the current position.
/// </summary>
public class ACM_WavyMovementSpeedMultiplierController : ActorBehaviour
{
    [Authored] DSGetter<INumericAttribute> _speed = new();
    [Authored] ACM_WavyMovement _movement;

    protected override void OnActorBegin()
    {
        var speed = _speed.GetDataSet(Actor)!;
        _movement.MoveSpeedMultiplier = speed.Current;
        speed.onCurrentChanged += OnSpeedChanged;
    }

    protected override void OnUnregisterOrStopAfterActorBegin() => _speed.Data?.onCurrentChanged -= OnSpeedChanged;

    void OnSpeedChanged(IActor? actor, float old, float now)
    {
        _movement.MoveSpeedMultiplier = now;
        if (old < float.Epsilon && _movement.IsMoving) _movement.ResetStartPosition();
    }
}
