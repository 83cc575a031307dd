namespace Norvane;

/// <summary>
/// A timer that its owner updates each frame. It runs to its duration or back to 0, can be paused, and raises events for all of this.
/// </summary>
public class UpdateTimer
{
    bool _isActive;
    bool _isPaused;
    bool _isBackward;
    bool _isForward;
    float _elapsedTime;
    [Authored] bool _isUnscaled;
    [Authored] float _timeScale = 1;
    [Authored] float _duration;
    bool _isFinished;

    public EngineAction<UpdateTimer>? OnBackwardFinished;
    public EngineAction<UpdateTimer>? OnForwardFinished;
    public EngineAction<UpdateTimer>? OnPaused;
    public EngineAction<UpdateTimer>? OnUnpaused;
    public EngineAction<UpdateTimer>? OnReset;

    public UpdateTimer() : this(1, false) { }
    public UpdateTimer(bool startFromDuration) : this(1, startFromDuration) { }
    public UpdateTimer(float duration, bool startFromDuration) => Reset(duration, startFromDuration);

    public bool IsActive => _isActive;
    public bool IsPaused => _isPaused;
    public bool IsBackward => _isBackward;
    public bool IsForward => _isForward;
    public bool IsFinished => _isFinished;
    public float TimeScale => _timeScale;
    public bool IsUnscaled { get => _isUnscaled; set => _isUnscaled = value; }

    public float ElapsedTime
    {
        get => _elapsedTime;
        set
        {
            _elapsedTime = Math.Clamp(value, 0, _duration);
            if (value > _duration && _isForward && !_isFinished || _elapsedTime == 0 && _isBackward && _isActive) Finish();
        }
    }

    public float Duration
    {
        get => _duration;
        set
        {
            _duration = Math.Max(0, value);
            var isOver = _elapsedTime > _duration;
            if (isOver) _elapsedTime = _duration;
            if (_duration == 0 || isOver && _isForward) Finish();
        }
    }

    public float Percentage { get => _duration == 0 ? 1 : _elapsedTime / _duration; set => _elapsedTime = _duration * value; }
    public float InversePercentage { get => 1 - Percentage; set => _elapsedTime = (1 - value) * _duration; }

    // A reset stops the timer, but does not end a pause.

    public void Reset(bool elapsedTimeToDuration) => Reset(_duration, elapsedTimeToDuration);
    public void Reset(float duration, bool elapsedTimeToDuration) => Reset(duration, elapsedTimeToDuration ? duration : 0);

    public void Reset(float duration, float elapsedTime)
    {
        (_duration, _elapsedTime) = (duration, elapsedTime);
        _isActive = _isFinished = _isBackward = _isForward = false;
        OnReset?.Invoke(this);
    }

    public void BeginForward() => Begin(backward: false);
    public void BeginBackward() => Begin(backward: true);

    public void ResetAndBegin(bool isBackward)
    {
        Reset(isBackward);
        Begin(isBackward);
    }

    void Begin(bool backward)
    {
        (_isBackward, _isForward) = (backward, !backward);
        _isFinished = backward ? _elapsedTime <= 0 : _elapsedTime >= _duration;
        if (!_isFinished) _isActive = true;
    }

    public void Pause()
    {
        if (_isPaused) return;
        _isPaused = true;
        OnPaused?.Invoke(this);
    }

    public void Continue()
    {
        if (!_isPaused) return;
        _isPaused = false;
        OnUnpaused?.Invoke(this);
    }

    /// <summary>Advances it by one frame. Forwards, the timer only ends when it has passed its duration.</summary>
    public void Update()
    {
        if (!_isActive || _isPaused) return;
        var step = _timeScale * (_isUnscaled ? Clock.RealDelta : Clock.Delta);
        _elapsedTime += _isForward ? step : -step;
        if (_isForward ? _elapsedTime <= _duration : _elapsedTime > 0) return;

        _elapsedTime = _isForward ? _duration : 0;
        Finish();
    }

    void Finish()
    {
        _isActive = false;
        _isFinished = true;
        if (_isForward) OnForwardFinished?.Invoke(this);
        else if (_isBackward) OnBackwardFinished?.Invoke(this);
    }
}

/// <summary>An event with a timer, for fields that are set in content.</summary>
public class UpdateTimerEvent
{
    [RunTime] public EngineAction<UpdateTimer>? Raised;

    public void Invoke(UpdateTimer timer) => Raised?.Invoke(timer);
}
