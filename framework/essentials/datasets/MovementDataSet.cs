namespace Norvane;

/// <summary>The wanted and the actual movement of an actor. Steering code sets the wanted values, the movement code the others.</summary>
public class MovementDataSet : DataSet
{
    [Authored] bool _canMove = true;
    [Authored] bool _canRotate = true;
    [Authored] Body3D? _rigidbody;
    [Authored] Vector3 _desiredGravity = new(0, -9.81f, 0);
    [Authored] Vector3 _maxLateralVelocity = new(float.PositiveInfinity);
    bool _isGrounded, _isOnWalkableGround;

    public event Action<IActor?, bool, bool>? onIsGroundedChanged;
    public event Action<IActor?, bool, bool>? onIsOnWalkableGroundChanged;

    public Vector3 DesiredMoveVelocity { get; set; }
    public bool CanMove { get => _canMove; set => _canMove = value; }
    public bool CanRotate { get => _canRotate; set => _canRotate = value; }
    public Body3D? Rigidbody => _rigidbody;
    public Vector3 DesiredGravity { get => _desiredGravity; set => _desiredGravity = value; }
    public Vector3 CurrentPhysicsVelocity { get; set; }
    public Vector3 DesiredLookDirection { get; set; }
    public Quaternion DesiredLookRotation { get; set; }
    public bool IsGrounded { get => _isGrounded; set => Change(ref _isGrounded, value, onIsGroundedChanged); }
    public bool IsOnWalkableGround
    {
        get => _isOnWalkableGround;
        set => Change(ref _isOnWalkableGround, value, onIsOnWalkableGroundChanged);
    }

    public Vector3 GroundNormal { get; set; }
    public Body3D? GroundRigidbody { get; set; }
    public Collider3D? GroundCollider { get; set; }
    public Vector3 GroundHitPoint { get; set; }
    public Vector3 VelocityOutput { get; set; }
    public Vector3 MaxLateralVelocity { get => _maxLateralVelocity; set => _maxLateralVelocity = value; }
}

/// <summary>The last input of the player or AI.</summary>
public class MoveInputDataSet : DataSet
{
    /// <summary>The direction of movement. Its length is the share of the full speed.</summary>
    public Vector3 MoveInputPercentage { get; set; }
    public Vector3 LookInputDirection { get; set; }
}
