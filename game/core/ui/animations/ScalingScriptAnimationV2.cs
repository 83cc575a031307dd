/*
 * Runs a clock up to _scaleDuration and back in the late tick, and sets the scale from the curve
 * at that share; enabling restarts it forwards from 0.
 */
namespace Blastrix;

/// <summary>Pulses its object's scale forwards and backwards along a curve.</summary>
public class ScalingScriptAnimationV2 : Component
{
    [Authored] Vector3 _scaleMultiplier = Vector3.One;
    [Authored] AnimationCurve _animationCurve = new();
    [Authored] float _scaleDuration = 1;
    int _scaleDirection = 1;
    float _currentTime;

    public float Perc => _currentTime / _scaleDuration;

    protected override void WhenEnabled() => (_scaleDirection, _currentTime) = (1, 0);

    protected override void WhenLateTicked()
    {
        // The turn comes one tick after the overshoot: with a duration of 1, a time of 1.01 is
        // still shown, then reset to 1 before counting down.
        if (_scaleDirection > 0 && _currentTime > _scaleDuration) (_scaleDirection, _currentTime) = (-1, _scaleDuration);
        else if (_scaleDirection < 0 && _currentTime < 0) (_scaleDirection, _currentTime) = (1, 0);
        _currentTime += Clock.Delta * _scaleDirection;
        transform.LocalScale = _scaleMultiplier * _animationCurve.Evaluate(Perc);
    }
}
