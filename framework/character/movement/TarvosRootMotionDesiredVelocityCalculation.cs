namespace Norvane;

/// <summary>
/// Moves the actor as its animation does. At the beginning, this can be blended with the velocity that it had before, or with that of the
/// move input.
/// </summary>
public class TarvosRootMotionDesiredVelocityCalculation : MonoStateComponent
{
    [Authored] ConfiguredUpdateField _update = new();
    [Authored, Resolved] DSGetter<MovementDataSet> _movementData = new();
    [Authored, Resolved] DSGetter<TarvosAnimatedCharacterDataSet> _animatedData = new();
    [Authored] float _velocityScale = 1;
    [Authored] float _lateralVelocityScale = 1;
    [Authored] bool _useEntranceVelocityMix;
    /// <summary>If true, the blend follows a window of the animation instead of the timer.</summary>
    [Authored] bool _useMomentWindowForTiming;
    [Authored] DSGetter<IAnimationMomentHolder> _momentHolder = new();
    [Authored] string _windowID = "";
    /// <summary>The share of the earlier velocity.</summary>
    [Authored] AnimationCurve _entranceVelocityMixCurve = new(new Keyframe(0, 1));
    [Authored] Timer _entranceVelocityTimer = new();
    [Authored] AnimationCurve _lateralVelocityScaleCurve = AnimationCurve.Constant(0, 1, 1);
    Vector3 _entranceVelocity;
    /// <summary>If true, the velocity of the move input takes the place of the earlier one.</summary>
    [Authored] bool _mixWithGenericCalculation;
    [Authored] bool _keepYRootVelocity = true;
    [Authored] DSGetter<NumericAttributeDataSet> _moveSpeed = new();
    [Authored] DSGetter<MoveInputDataSet> _moveInput = new();
    [Authored] float _upwardsFactor;
    [Authored] float _horizontalFactor;
    MomentWindow? _window;

    public bool IsMixedWithGenericCalculation => _mixWithGenericCalculation && _useEntranceVelocityMix;

    protected override void OnEnter()
    {
        base.OnEnter();
        _entranceVelocity = _movementData.Required.VelocityOutput;
        if (_useEntranceVelocityMix)
        {
            _entranceVelocityTimer.Reset();
            if (_mixWithGenericCalculation)
            {
                _moveSpeed.GetDataSet(Actor);
                _moveInput.GetDataSet(Actor);
            }
        }
        if (_useMomentWindowForTiming) _window = _momentHolder.GetDataSet(Actor)!.GetWindow(_windowID);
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
        var facing = Actor.GetFinalFacingTransform();
        var local = facing.InverseTransformDirection(_animatedData.Required.AnimatorMotion!.Velocity);
        var velocity = facing.TransformDirection(local with { X = local.X * _horizontalFactor }) * _velocityScale;

        var lateral = _lateralVelocityScale;
        if (_useEntranceVelocityMix)
        {
            var share = BlendTime();
            lateral *= _lateralVelocityScaleCurve.Evaluate(share);
            var target = _mixWithGenericCalculation ? _moveInput.Required.MoveInputPercentage * _moveSpeed.Required.Current
                : _entranceVelocity;
            var mixed = Vector3.Lerp(velocity, target, Math.Clamp(_entranceVelocityMixCurve.Evaluate(share), 0, 1));
            velocity = _keepYRootVelocity ? mixed with { Y = velocity.Y } : mixed;
        }
        _movementData.Required.DesiredMoveVelocity = new Vector3(lateral, _upwardsFactor, lateral) * velocity
            * _animatedData.Required.AnimPlayer!.Layer(0).Speed;
    }

    float BlendTime()
    {
        if (_useMomentWindowForTiming) return Math.Clamp((float)_window!.CalculateAndGetWindowPercentage(), 0, 1);
        _entranceVelocityTimer.Tick();
        return _entranceVelocityTimer.Percentage;
    }
}
