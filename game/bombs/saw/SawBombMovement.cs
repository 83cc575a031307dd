namespace Blastrix;

/// <summary>The saw's movement module: it pushes the unit in the steering direction, but upwards only while it touches rock.</summary>
public class SawBombMovement : ActorBehaviour
{
    /// <summary>Seconds without rock after which there is no upward push left.</summary>
    const float LongestFloat = 0.5f;
    const float FloatRecovery = 5, ContactInRadii = 1.5f;

    static readonly QueryFilter ForeGroundFilter = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);

    [Authored] DSGetter<DS_BlastrixMovementModule> _movementModule = new();
    [Authored] DSGetter<IBlastrixMovementController> _movementController = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] DSGetter<BasePhysicsDataSet> _physicsDataSet = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] DSGetter<DS_InputDataset> _inputDataSet = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] DSGetter<IAttributeModificationHandler> _fuelHandle = new();
    [Authored] float _acceleration;
    [Authored] float _maxSpeed;
    AttributeModificationArgs _fuelArgs = null!;
    bool _isActive;
    float _radius, _airFloatTime;

    public Body Rigidbody => _physicsDataSet.Required.Rigidbody!;

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        Deactivate();
    }

    public void Activate()
    {
        if (_isActive) return;
        _isActive = true;
        _movementModule.GetDataSet(Actor);
        _physicsDataSet.GetDataSet(Actor);
        _inputDataSet.GetDataSet(Actor);
        _fuelHandle.GetDataSet(Actor);
        (_radius, _airFloatTime) = (ContactInRadii * _physicsDataSet.Required.CircleCollider!.Radius, 0);
        _fuelArgs = new(0, Actor.FinalUser, Actor, Actor);
        _movementController.GetDataSet(Actor)!.TryRequestTakeControl(Actor);
        RegisterUpdate(UpdateMode.FixedUpdate, UpdateMovement);
    }

    public void Deactivate()
    {
        if (!_isActive) return;
        _isActive = false;
        _movementController.Required.RequestReleaseControl(Actor);
        UnregisterUpdate(UpdateMode.FixedUpdate, UpdateMovement);
    }

    void UpdateMovement()
    {
        if (!_movementModule.Required.IsControlling) return;
        var input = _inputDataSet.Required;
        if (input.HasDirectionalInput) Push(input.TwoDimensionalInput * _acceleration);
        if (Rigidbody.Velocity.Length() > _maxSpeed) Rigidbody.SetVelocity(input.InputDirection * _maxSpeed);
    }

    void Push(Vector2 force)
    {
        var touchesRock = Physics.OverlapCircle(Rigidbody.Position, _radius, ForeGroundFilter) is not null;
        _airFloatTime = Math.Clamp(_airFloatTime + Clock.FixedStep * (touchesRock ? -FloatRecovery : 1), 0, LongestFloat);
        if (!touchesRock && force.Y > -Physics.Gravity.Y) force.Y *= 1 - _airFloatTime / LongestFloat;
        Rigidbody.AddForce(force);
        _fuelArgs.ReinitializeValues(-_movementModule.Required.FuelConsumption * Clock.FixedStep);
        _fuelHandle.Required.RequestHandle(_fuelArgs);
    }
}
