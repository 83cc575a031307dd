namespace Blastrix;

/// <summary>
/// Base class for states that add up the score of a blast. The score arrives in parts over several frames, until the blast has been
/// processed.
/// </summary>
public abstract class ScoreBufferState : MonoStateComponent
{
    /// <summary>A light saber cuts in every frame, for as long as the player holds it. Its score must not wait for the end.</summary>
    const float LongestWait = 1;

    [Authored, Resolved] protected DSVarGetter<bool> _isCalculatingForeGround = DSVarGetter<bool>.SingleGlobal();
    protected bool _isBuffering;

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        _isBuffering = false;
    }

    /// <summary>Waits until the frame after the flag has become false, or until <see cref="LongestWait"/> is over.</summary>
    protected static IEnumerator WaitUntilClear(DSVarGetter<bool> flag)
    {
        for (var end = Clock.Now + LongestWait; flag.Value && Clock.Now < end;) yield return Wait.Frame;
        yield return Wait.Frame;
    }
}

/// <summary>Adds up score without a position.</summary>
public class ControlScoreBufferState : ScoreBufferState
{
    [Authored] EventField<int> _scoreBufferingEnded = new();
    [Authored] EventField<int> _simpleGainScoreEvent = new();
    [Authored, Resolved] DSVarGetter<bool> _isCalculatingResources = DSVarGetter<bool>.SingleGlobal();
    int _buffered;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_simpleGainScoreEvent, OnGain);
    }

    void OnGain(EventArgs args, int score)
    {
        if (_isBuffering)
        {
            _buffered += score;
            return;
        }
        (_isBuffering, _buffered) = (true, score);
        StartRoutine(Flush());
    }

    IEnumerator Flush()
    {
        yield return Wait.Frame;
        yield return WaitUntilClear(_isCalculatingForeGround);
        yield return WaitUntilClear(_isCalculatingResources);
        _isBuffering = false;
        _scoreBufferingEnded.Raise(Actor, _buffered);
    }
}

/// <summary>Adds up the score of blasts, with their positions and radii.</summary>
public class ControlRadialScoreBufferState : ScoreBufferState
{
    const float MinSecondsBetweenBursts = 0.2f;

    [Authored] EventField<RadialScoreEndArgs> _radialScoreBufferingEnded = new();
    [Authored] EventField<RadialScoreRequest> _radialScoreRequested = new();
    RadialScoreEndArgs _burst;
    float _lastScoreTime;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_radialScoreRequested, OnRequest);
    }

    void OnRequest(EventArgs args, RadialScoreRequest request)
    {
        if (_isBuffering)
        {
            var midpoint = (_burst.AvaragePosition + request.ScoreGainedPosition) / 2;
            _burst = new(MathF.Max(_burst.HighestRadius, request.Radius), midpoint, _burst.TotalScore + request.Score);
            return;
        }
        (_isBuffering, _burst) = (true, new(request.Radius, request.ScoreGainedPosition, request.Score));
        StartRoutine(Flush());
    }

    IEnumerator Flush()
    {
        do yield return Wait.Frame;
        while (Clock.Now - _lastScoreTime < MinSecondsBetweenBursts);
        yield return WaitUntilClear(_isCalculatingForeGround);
        (_isBuffering, _lastScoreTime) = (false, Clock.Now);
        _radialScoreBufferingEnded.Raise(Actor, _burst);
    }
}
