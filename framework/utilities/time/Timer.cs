namespace Norvane;

/// <summary>
/// A timer for delays, cooldowns and progress from 0 to 1. Its owner updates it each frame or physics step. It finishes once, and then does
/// not change until it is reset or rewound.
/// </summary>
public class Timer
{
    [Authored] float _duration = 1;
    [Authored] float _elapsedTime;
    [Authored] bool _isFinished;
    bool _isFinishedTrigger;
    bool _isFinishedForward;
    bool _isFinishedBackward;
    /// <summary>If true, uses real time, so it also runs while the game is paused.</summary>
    public bool isUnscaled;

    /// <summary>Called when the timer has finished or has been rewound to 0.</summary>
    public event Action<Timer>? onFinishAny;

    public Timer() { }

    public Timer(float duration, bool beginFinished = false)
    {
        _duration = duration;
        if (!beginFinished) return;
        _elapsedTime = duration;
        _isFinished = true;
    }

    public bool IsFinished => _isFinished;
    public bool IsRunning => !_isFinished;
    public bool IsFinishedForward => _isFinishedForward;
    public bool IsFinishedBackward => _isFinishedBackward;

    /// <summary>Returns true once after the timer has finished.</summary>
    public bool IsFinishedTrigger
    {
        get
        {
            var wasSet = _isFinishedTrigger;
            _isFinishedTrigger = false;
            return wasSet;
        }
    }

    public float Duration
    {
        get => _duration;
        set
        {
            _duration = Math.Max(0, value);
            Settle();
        }
    }

    public float ElapsedTime
    {
        get => _elapsedTime;
        set
        {
            _elapsedTime = Math.Max(0, value);
            Settle();
        }
    }

    // If both are equal, the flag does not change.
    void Settle()
    {
        if (_elapsedTime < _duration) _isFinished = false;
        if (_elapsedTime <= _duration) return;
        _elapsedTime = _duration;
        _isFinished = true;
    }

    /// <summary>The elapsed share of the duration; 1 for a timer without a duration.</summary>
    public float Percentage
    {
        get => _duration == 0 ? 1 : _elapsedTime / _duration;
        set => _elapsedTime = _duration * value;
    }

    public float InversePercentage
    {
        get => 1 - Percentage;
        set => _elapsedTime = (1 - value) * _duration;
    }

    public void Reset()
    {
        _elapsedTime = 0;
        _isFinished = _isFinishedTrigger = _isFinishedForward = _isFinishedBackward = false;
    }

    /// <summary>Advances it by one frame. Returns whether the timer is still running.</summary>
    public bool Tick(float timeScale = 1) => Advance(timeScale * (isUnscaled ? Clock.RealDelta : Clock.Delta));

    /// <summary>Advances it by one physics step.</summary>
    public bool TickFixed(float timeScale = 1) =>
        Advance(timeScale * (isUnscaled && Clock.Scale > 0 ? Clock.FixedStep / Clock.Scale : Clock.FixedStep));

    bool Advance(float step)
    {
        if (_isFinished) return false;
        _elapsedTime += step;
        if (_elapsedTime < _duration) return true;

        SetFinishedForward();
        onFinishAny?.Invoke(this);
        // A listener may have restarted it.
        return !_isFinished;
    }

    /// <summary>Goes back by one frame of game time, at most to 0. A finished timer does not change.</summary>
    public bool Rewind(float timeScale = 1)
    {
        if (_isFinished) return false;
        _elapsedTime -= timeScale * Clock.Delta;
        if (_elapsedTime > 0) return true;

        SetFinishedBackward();
        onFinishAny?.Invoke(this);
        return !_isFinished;
    }

    public void SetFinishedForward()
    {
        _elapsedTime = _duration;
        _isFinished = _isFinishedTrigger = _isFinishedForward = true;
    }

    public void SetFinishedBackward()
    {
        _elapsedTime = 0;
        _isFinished = _isFinishedTrigger = _isFinishedBackward = true;
    }
}
