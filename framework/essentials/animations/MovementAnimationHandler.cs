namespace Norvane;

/// <summary>
/// Adapts a locomotion animation to a figure's speed: the speed determines the blend of the gaits and the playback speed, both with
/// smoothing.
/// </summary>
public class MovementAnimationHandler
{
    /// <summary>The smoothing rate per second.</summary>
    const float Softness = 10;

    [Authored] AnimationPlayer _animPlayerComponent;
    [Authored] LineMixTransition _moveLocomotion = new();
    MixerState<float>? _moveLocomotionState;

    // A speed in the first range is mapped to a value in the second one.
    [Authored] Vector2 _locomotionParameterHandlingRange;
    [Authored] Vector2 _locomotionParameterRange;
    [Authored] Vector2 _animationSpeedHandlingRange;
    [Authored] Vector2 _animationSpeedRange;
    float _currentSpeed, _currentAnimationSpeed, _currentParameter;

    public void Play() => _moveLocomotionState = _animPlayerComponent.Play(_moveLocomotion) as MixerState<float>;

    /// <summary>Call it once per frame with the movement speed.</summary>
    public void UpdateAnimation(float moveMagnitude)
    {
        if (_moveLocomotionState is null) Play();
        _currentSpeed = moveMagnitude;
        var step = (Softness * Clock.Delta).Clamp01();
        _currentAnimationSpeed += (TargetOf(_animationSpeedHandlingRange, _animationSpeedRange) - _currentAnimationSpeed) * step;
        _currentParameter += (TargetOf(_locomotionParameterHandlingRange, _locomotionParameterRange) - _currentParameter) * step;
        _moveLocomotionState!.Speed = _currentAnimationSpeed;
        _moveLocomotionState.Parameter = _currentParameter;
    }

    float TargetOf(Vector2 speeds, Vector2 values) => _currentSpeed.Map(speeds.X, speeds.Y, values.X, values.Y);
}
