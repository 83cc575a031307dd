namespace Norvane;

/// <summary>Turns the movement keys into the actor's move input, relative to the camera or to where the actor looks.</summary>
public class TarvosCameraRelativePlayerMoveInput : MonoStateComponent
{
    [Authored] bool _alsoSetLookInput = true;
    [Authored] ConfiguredUpdateField _inputUpdate = new();
    [Authored, Resolved] DSGetter<MoveInputDataSet> _moveInputData = new();
    [Authored, Resolved] DSGetter<Var<Transform>> _cameraTransform = new();
    /// <summary>
    /// If true, directions are relative to the last look input. Together with <see cref="_alsoSetLookInput"/>, a sideways key then turns
    /// the actor by a right angle in every update.
    /// </summary>
    [Authored] bool _lookInputRelative = true;

    protected override void OnEnter()
    {
        base.OnEnter();
        _inputUpdate.RegisterUpdate(this, OnInputUpdate);
        UntilExit(() => _inputUpdate.UnregisterUpdate(this, OnInputUpdate));
    }

    void OnInputUpdate()
    {
        var input = _moveInputData.Required;
        var (sideways, forwards) = (InputAxes.Get("Horizontal"), InputAxes.Get("Vertical"));
        var jump = InputAxes.IsHeld("Jump") ? 1 : 0;
        var reference = _lookInputRelative
            ? Rotations.Look(input.LookInputDirection with { Y = 0 })
            : Rotations.FromEuler(new(0, _cameraTransform.Required.Value!.EulerAngles.Y, 0));

        var direction = HVectorMath.Normalize(Vector3.Transform(new(sideways, 0, forwards), reference), out _);
        var strength = Math.Max(jump, Math.Max(MathF.Abs(sideways), MathF.Abs(forwards)));
        input.MoveInputPercentage = new Vector3(direction.X, jump + direction.Y, direction.Z) * strength;
        if (_alsoSetLookInput) input.LookInputDirection = direction with { Y = 0 };
    }
}

/// <summary>Turns the move input into the wanted velocity.</summary>
public class TarvosDesiredVelocityCalculationState : MonoStateComponent
{
    [Authored] ConfiguredUpdateField _update = new();
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _moveSpeed = new();
    [Authored, Resolved] DSGetter<MoveInputDataSet> _moveInput = new();
    [Authored, Resolved] DSGetter<MovementDataSet> _movementData = new();
    [Authored] float _upwardsFactor;

    protected override void OnEnter()
    {
        base.OnEnter();
        _update.RegisterUpdate(this, OnUpdate);
        UntilExit(() =>
        {
            _movementData.Required.DesiredMoveVelocity = Vector3.Zero;
            _update.UnregisterUpdate(this, OnUpdate);
        });
    }

    void OnUpdate()
    {
        // The last update after an exit must not set the velocity again.
        if (!IsRunning) return;
        var input = _moveInput.Required.MoveInputPercentage;
        _movementData.Required.DesiredMoveVelocity = _moveSpeed.Required.Current * input with { Y = input.Y * _upwardsFactor };
    }
}

/// <summary>Turns the actor towards where it wants to move.</summary>
public class TarvosDesiredMoveVelocityToDesiredLookDirection : MonoStateComponent
{
    [Authored] ConfiguredUpdateField _update = new();
    /// <summary>In degrees per second.</summary>
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _rotationRate = new();
    [Authored, Resolved] DSGetter<MovementDataSet> _movementData = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _update.RegisterUpdate(this, OnUpdate);
        UntilExit(() => _update.UnregisterUpdate(this, OnUpdate));
    }

    void OnUpdate()
    {
        var movement = _movementData.Required;
        movement.DesiredLookDirection = Actor.GetFinalFacingTransform().TurnTowards(movement.DesiredMoveVelocity with { Y = 0 },
            _rotationRate.Required.Current);
    }
}

/// <summary>Turns the actor towards whoever hit it last.</summary>
public class TarvosDesiredDirectionToPositionEffectSource : MonoStateComponent
{
    [Authored] float _speed = 10;
    [Authored] ConfiguredUpdateField _update = new();
    [Authored, Resolved] DSGetter<PositionalHittableObjectData> _hittableData = new();
    [Authored, Resolved] DSGetter<MovementDataSet> _movementData = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _update.RegisterUpdate(this, OnUpdate);
        UntilExit(() => _update.UnregisterUpdate(this, OnUpdate));
    }

    void OnUpdate()
    {
        var movement = _movementData.Required;
        var direction = movement.Rigidbody!.Position.DirectionTo(_hittableData.Required.LatestHitData.SourcePoint);
        movement.DesiredLookDirection = Vector3.Lerp(movement.DesiredLookDirection, direction, Math.Clamp(Clock.Delta * _speed, 0, 1));
    }
}

static class LookExtensions
{
    /// <summary>Returns the transform's forward direction after it has turned for one frame, at this many degrees per second.</summary>
    public static Vector3 TurnTowards(this Transform facing, Vector3 direction, float rate) =>
        HMath.RotateTowards(facing.Rotation, direction, facing.Up, facing.Forward, rate, isPlanar: true);
}
