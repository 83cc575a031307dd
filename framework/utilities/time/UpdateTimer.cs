namespace Norvane;

/// <summary>
/// A timer that its owner updates each frame, that runs to its duration or back to 0, can be paused, and tells of all of it.
/// </summary>
public class UpdateTimer
{
    bool isActive;
    bool isPaused;
    bool isBackward;
    bool isForward;
    float elapsedTime;
    [Authored] bool isUnscaled;
    [Authored] float timeScale = 1;
    [Authored] float duration;
    bool isFinished;

    public EngineAction<UpdateTimer>? OnBackwardFinished;
    public EngineAction<UpdateTimer>? OnForwardFinished;
    public EngineAction<UpdateTimer>? OnPaused;
    public EngineAction<UpdateTimer>? OnUnpaused;
    public EngineAction<UpdateTimer>? OnReset;

    public UpdateTimer() : this(1, false) { }
    public UpdateTimer(bool startFromDuration) : this(1, startFromDuration) { }
    public UpdateTimer(float duration, bool startFromDuration) => Reset(duration, startFromDuration);

    public bool IsActive => isActive;
    public bool IsPaused => isPaused;
    public bool IsBackward => isBackward;
    public bool IsForward => isForward;
    public bool IsFinished => isFinished;
    public float TimeScale => timeScale;
    public bool IsUnscaled { get => isUnscaled; set => isUnscaled = value; }

    public float ElapsedTime
    {
        get => elapsedTime;
        set
        {
            elapsedTime = Math.Clamp(value, 0, duration);
            if (value > duration && isForward && !isFinished || elapsedTime == 0 && isBackward && isActive) Finish();
        }
    }

    public float Duration
    {
        get => duration;
        set
        {
            duration = Math.Max(0, value);
            var isOver = elapsedTime > duration;
            if (isOver) elapsedTime = duration;
            if (duration == 0 || isOver && isForward) Finish();
        }
    }

    public float Percentage { get => duration == 0 ? 1 : elapsedTime / duration; set => elapsedTime = duration * value; }
    public float InversePercentage { get => 1 - Percentage; set => elapsedTime = (1 - value) * duration; }

    // A reset stops the run but leaves a pause on.

    public void Reset(bool elapsedTimeToDuration) => Reset(duration, elapsedTimeToDuration);
    public void Reset(float duration, bool elapsedTimeToDuration) => Reset(duration, elapsedTimeToDuration ? duration : 0);

    public void Reset(float duration, float elapsedTime)
    {
        (this.duration, this.elapsedTime) = (duration, elapsedTime);
        isActive = isFinished = isBackward = isForward = false;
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
        (isBackward, isForward) = (backward, !backward);
        isFinished = backward ? elapsedTime <= 0 : elapsedTime >= duration;
        if (!isFinished) isActive = true;
    }

    public void Pause()
    {
        if (isPaused) return;
        isPaused = true;
        OnPaused?.Invoke(this);
    }

    public void Continue()
    {
        if (!isPaused) return;
        isPaused = false;
        OnUnpaused?.Invoke(this);
    }

    /// <summary>Runs on by a frame. Forward, the end is reached only once it is passed.</summary>
    public void Update()
    {
        if (!isActive || isPaused) return;
        var step = timeScale * (isUnscaled ? Clock.RealDelta : Clock.Delta);
        elapsedTime += isForward ? step : -step;
        if (isForward ? elapsedTime <= duration : elapsedTime > 0) return;

        elapsedTime = isForward ? duration : 0;
        Finish();
    }

    void Finish()
    {
        isActive = false;
        isFinished = true;
        if (isForward) OnForwardFinished?.Invoke(this);
        else if (isBackward) OnBackwardFinished?.Invoke(this);
    }
}
