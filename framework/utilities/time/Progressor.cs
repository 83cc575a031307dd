namespace Norvane;

/// <summary>
/// A shown number that glides to its goal, as the fill of a health, energy or cargo bar does. Its targets render the value,
/// each in its own way. It glides in real time, also while the game stands still.
/// </summary>
public class Progressor : Component
{
    [Authored] ProgressorTarget?[] _progressorTargets = [];
    [Authored] bool _isAnimated = true;
    [Authored] bool _useFixedDuration = true;
    /// <summary>Units a second, where the duration is not fixed.</summary>
    [Authored] float _speed;
    [Authored] float _duration;
    [Authored] float _playDelay;
    /// <summary>Plays the last stretch again whenever the bar comes into sight.</summary>
    [Authored] bool _reanimateOnEnable;
    [Authored] float _reanimateStartSubstraction = 0.25f;

    Tween? _sequence;
    float _targetValue;
    float _currentVal;
    bool _isAnimating;

    /// <summary>The glide came to its goal, with the value.</summary>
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
        // A new glide begins to move in the next frame. Under way already, the bar moves in this one too, or a goal that
        // changes with every frame would hold it up for good.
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

/// <summary>Shows a progressor's value: as a fill, a slider, a text.</summary>
public abstract class ProgressorTarget : Component
{
    public abstract void SetValue(float value);
}
