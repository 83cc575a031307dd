namespace Norvane;

/// <summary>
/// A displayed value that moves smoothly to its target, such as that of a health, energy or cargo bar. Its targets display the value in
/// different ways. It runs in real time, so also while the game is paused.
/// </summary>
public class Progressor : Component
{
    [Authored] ProgressorTarget?[] _progressorTargets = [];
    [Authored] bool _isAnimated = true;
    [Authored] bool _useFixedDuration = true;
    /// <summary>In units per second, if the duration is not fixed.</summary>
    [Authored] float _speed;
    [Authored] float _duration;
    [Authored] float _playDelay;
    /// <summary>If true, repeats the last part of the animation whenever the bar becomes visible.</summary>
    [Authored] bool _reanimateOnEnable;
    [Authored] float _reanimateStartSubstraction = 0.25f;

    Tween? _sequence;
    float _targetValue;
    float _currentVal;
    bool _isAnimating;

    /// <summary>Called with the value when it has reached its target.</summary>
    public Action<float>? OnReachedTargetValue;
    public Action<bool>? onIsAnimatingChanged;

    public float TargetValue => _targetValue;
    public bool UseFixedDuration { get => _useFixedDuration; set => _useFixedDuration = value; }
    public float Duration { get => _duration; set => _duration = value; }

    public bool IsAnimating
    {
        get => _isAnimating;
        private set
        {
            if (_isAnimating == value) return;
            _isAnimating = value;
            onIsAnimatingChanged?.Invoke(value);
        }
    }

    protected override void WhenEnabled()
    {
        if (!_reanimateOnEnable || !_isAnimated) return;
        var goal = _targetValue;
        SetValue(Math.Max(goal - _reanimateStartSubstraction, 0), false);
        SetValue(goal, true);
    }

    protected override void WhenDisabled()
    {
        _sequence?.Kill();
        IsAnimating = false;
    }

    public void SetValue(float value, bool animated)
    {
        _targetValue = value;
        _sequence?.Kill();
        if (!_isAnimated || !animated)
        {
            SetCurrentValue(value);
            IsAnimating = false;
            return;
        }

        var seconds = _useFixedDuration ? _duration : _speed > 0 ? MathF.Abs(value - _currentVal) / _speed : 0;
        // A new animation starts to move in the next frame. If the bar is already moving, it must also move in this frame. Otherwise a
        // target that changes every frame would stop it forever.
        if (IsAnimating && seconds > Clock.RealDelta) SetCurrentValue(float.Lerp(_currentVal, value, Clock.RealDelta / seconds));
        IsAnimating = true;
        _sequence = Tweens.To(this, static bar => bar._currentVal, static (bar, now) => bar.SetCurrentValue(now), value, seconds)
            .Delayed(_playDelay).InRealTime().Then(OnReachedValue);
    }

    void SetCurrentValue(float value)
    {
        _currentVal = value;
        foreach (var target in _progressorTargets)
            if (target.IsAlive()) target.SetValue(value);
    }

    void OnReachedValue()
    {
        _currentVal = _targetValue;
        IsAnimating = false;
        OnReachedTargetValue?.Invoke(_currentVal);
    }
}

/// <summary>Base class for displaying a progressor's value, as a fill, a slider or a text.</summary>
public abstract class ProgressorTarget : Component
{
    public abstract void SetValue(float value);
}
