namespace Norvane;

/// <summary>
/// Lets a figure walk as fast as it moves: the speed decides how its gaits are mixed and how quickly they play, and both
/// follow it softly.
/// </summary>
public class MovementAnimationHandler
{
    /// <summary>The part of the way to the target that is made good in a second, were it not for the nearing.</summary>
    const float Softness = 10;

    [Authored] AnimationPlayer _animPlayerComponent;
    [Authored] LineMixTransition _moveLocomotion = new();
    MixerState<float>? _moveLocomotionState;

    // From the lower end of a speed range (x) to the upper one (y) the value goes from the one end of its own range to the other.
    [Authored] Vector2 _locomotionParameterHandlingRange;
    [Authored] Vector2 _locomotionParameterRange;
    [Authored] Vector2 _animationSpeedHandlingRange;
    [Authored] Vector2 _animationSpeedRange;
    float _currentSpeed, _currentAnimationSpeed, _currentParameter;

    public void Play() => _moveLocomotionState = _animPlayerComponent.Play(_moveLocomotion) as MixerState<float>;

    /// <summary>Called once a frame with the speed of the movement.</summary>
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
