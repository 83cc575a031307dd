namespace Norvane;

/// <summary>
/// Counts time for its owner, who ticks it each frame or step: delays, cooldowns, and shares of the way from 0 to 1. It
/// finishes once, and stands still until something takes it back.
/// </summary>
public class Timer
{
    [Authored] float _duration = 1;
    [Authored] float _elapsedTime;
    [Authored] bool _isFinished;
    bool _isFinishedTrigger;
    bool _isFinishedForward;
    bool _isFinishedBackward;
    /// <summary>Ticks follow real time, also while the game stands still.</summary>
    public bool isUnscaled;

    /// <summary>A tick or a rewind came to its end.</summary>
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

    /// <summary>True for the first who asks after the timer finished.</summary>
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

    // Where both are equal, the timer stays as finished or unfinished as it was.
    void Settle()
    {
        if (_elapsedTime < _duration) _isFinished = false;
        if (_elapsedTime <= _duration) return;
        _elapsedTime = _duration;
        _isFinished = true;
    }

    /// <summary>The share of the duration that has run; a timer without a duration has run in full.</summary>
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

    /// <summary>Runs on by a frame; tells whether the timer still runs.</summary>
    public bool Tick(float timeScale = 1) => Advance(timeScale * (isUnscaled ? Clock.RealDelta : Clock.Delta));

    /// <summary>Runs on by a physics step.</summary>
    public bool TickFixed(float timeScale = 1) =>
        Advance(timeScale * (isUnscaled && Clock.Scale > 0 ? Clock.FixedStep / Clock.Scale : Clock.FixedStep));

    bool Advance(float step)
    {
        if (_isFinished) return false;
        _elapsedTime += step;
        if (_elapsedTime < _duration) return true;

        SetFinishedForward();
        onFinishAny?.Invoke(this);
        // A listener may have started it anew.
        return !_isFinished;
    }

    /// <summary>Runs back by a frame of game time, down to 0; a finished timer stays where it is.</summary>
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
