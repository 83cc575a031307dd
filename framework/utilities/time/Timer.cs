namespace Norvane;

/// <summary>
/// Counts time for its owner, who ticks it each frame or step: delays, cooldowns, and shares of the way from 0 to 1. It
/// finishes once, and stands still until something takes it back.
/// </summary>
public class Timer
{
    [Authored] float duration = 1;
    [Authored] float elapsedTime;
    [Authored] bool isFinished;
    bool isFinishedTrigger;
    bool _isFinishedForward;
    bool _isFinishedBackward;
    /// <summary>Ticks follow real time, also while the game stands still.</summary>
    public bool isUnscaled;

    /// <summary>A tick or a rewind came to its end.</summary>
    public event Action<Timer>? onFinishAny;

    public Timer() { }

    public Timer(float duration, bool beginFinished = false)
    {
        this.duration = duration;
        if (!beginFinished) return;
        elapsedTime = duration;
        isFinished = true;
    }

    public bool IsFinished => isFinished;
    public bool IsRunning => !isFinished;
    public bool IsFinishedForward => _isFinishedForward;
    public bool IsFinishedBackward => _isFinishedBackward;

    /// <summary>True for the first who asks after the timer finished.</summary>
    public bool IsFinishedTrigger
    {
        get
        {
            var wasSet = isFinishedTrigger;
            isFinishedTrigger = false;
            return wasSet;
        }
    }

    public float Duration
    {
        get => duration;
        set
        {
            duration = Math.Max(0, value);
            Settle();
        }
    }

    public float ElapsedTime
    {
        get => elapsedTime;
        set
        {
            elapsedTime = Math.Max(0, value);
            Settle();
        }
    }

    // Where both are equal, the timer stays as finished or unfinished as it was.
    void Settle()
    {
        if (elapsedTime < duration) isFinished = false;
        if (elapsedTime <= duration) return;
        elapsedTime = duration;
        isFinished = true;
    }

    /// <summary>The share of the duration that has run; a timer without a duration has run in full.</summary>
    public float Percentage
    {
        get => duration == 0 ? 1 : elapsedTime / duration;
        set => elapsedTime = duration * value;
    }

    public float InversePercentage
    {
        get => 1 - Percentage;
        set => elapsedTime = (1 - value) * duration;
    }

    public void Reset()
    {
        elapsedTime = 0;
        isFinished = isFinishedTrigger = _isFinishedForward = _isFinishedBackward = false;
    }

    /// <summary>Runs on by a frame; tells whether the timer still runs.</summary>
    public bool Tick(float timeScale = 1) => Advance(timeScale * (isUnscaled ? Clock.RealDelta : Clock.Delta));

    /// <summary>Runs on by a physics step.</summary>
    public bool TickFixed(float timeScale = 1) =>
        Advance(timeScale * (isUnscaled && Clock.Scale > 0 ? Clock.FixedStep / Clock.Scale : Clock.FixedStep));

    bool Advance(float step)
    {
        if (isFinished) return false;
        elapsedTime += step;
        if (elapsedTime < duration) return true;

        SetFinishedForward();
        onFinishAny?.Invoke(this);
        // A listener may have started it anew.
        return !isFinished;
    }

    /// <summary>Runs back by a frame of game time, down to 0; a finished timer stays where it is.</summary>
    public bool Rewind(float timeScale = 1)
    {
        if (isFinished) return false;
        elapsedTime -= timeScale * Clock.Delta;
        if (elapsedTime > 0) return true;

        SetFinishedBackward();
        onFinishAny?.Invoke(this);
        return !isFinished;
    }

    public void SetFinishedForward()
    {
        elapsedTime = duration;
        isFinished = isFinishedTrigger = _isFinishedForward = true;
    }

    public void SetFinishedBackward()
    {
        elapsedTime = 0;
        isFinished = isFinishedTrigger = _isFinishedBackward = true;
    }
}
