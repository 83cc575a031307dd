namespace Norvane;

public enum ProgressFlowState { Operating, Stopped }

public enum ProgressFlowType { Advancing, Hindering }

/// <summary>
/// A value that its owner lets fill and empty along curves. Turned round on the way, it goes back in the time it took to
/// get there.
/// </summary>
public class ProgressFlow
{
    [Authored] AnimationCurve advancingCurve = AnimationCurve.EaseInOut(0, 0, 1, 1);
    [Authored] AnimationCurve hinderingCurve = AnimationCurve.EaseInOut(0, 0, 1, 1);
    [Authored] float duration = 0.5f;
    [Authored] float fromFloat;
    [Authored] float toFloat = 1;
    [Authored] float startingElapsedTime;
    [Authored] ProgressFlowState startingState;
    [Authored] ProgressFlowType startingType;
    bool isFinished;
    bool isFull;
    bool isEmpty;
    ProgressFlowState state;
    ProgressFlowType type;
    float dynamicDuration;
    float elapsedTime;

    public float Duration => duration;
    public float FromFloat => fromFloat;
    public float ToFloat => toFloat;
    public bool IsFinished => isFinished;
    public bool IsFull => isFull;
    public bool IsEmpty => isEmpty;
    /// <summary>How long the current run takes.</summary>
    public float DynamicDuration => dynamicDuration;
    public float ElapsedTime => elapsedTime;
    public bool IsAdvancing => state == ProgressFlowState.Operating && type == ProgressFlowType.Advancing;
    public bool IsHindering => state == ProgressFlowState.Operating && type == ProgressFlowType.Hindering;

    /// <summary>Puts the flow where it starts; it rests there until it is given a new direction.</summary>
    public void Initialize()
    {
        dynamicDuration = duration;
        elapsedTime = startingElapsedTime = Math.Clamp(startingElapsedTime, 0, duration);
        var isAtStart = elapsedTime == 0 && duration != 0;
        var isAtEnd = elapsedTime == duration && duration != 0;
        (isEmpty, isFull) = startingType == ProgressFlowType.Advancing ? (isAtStart, isAtEnd) : (isAtEnd, isAtStart);
        isFinished = true;
        (state, type) = (startingState, startingType);
    }

    public float GetValue()
    {
        var share = (dynamicDuration == 0 ? 1 : elapsedTime / dynamicDuration).Clamp01();
        return type == ProgressFlowType.Advancing
            ? fromFloat + (toFloat - fromFloat) * advancingCurve.Evaluate(share)
            : toFloat + (fromFloat - toFloat) * hinderingCurve.Evaluate(share);
    }

    public void SetToAdvancing() => Turn(ProgressFlowType.Advancing, isEmpty);
    public void SetToHindering() => Turn(ProgressFlowType.Hindering, isFull);

    void Turn(ProgressFlowType direction, bool hasWholeWay)
    {
        if (type == direction) return;
        if (hasWholeWay) dynamicDuration = duration;
        else if (elapsedTime != 0) dynamicDuration = elapsedTime;
        elapsedTime = 0;
        isFinished = false;
        type = direction;
    }

    public void Pause() => state = ProgressFlowState.Stopped;
    public void Continue() => state = ProgressFlowState.Operating;

    /// <summary>Runs on by a frame.</summary>
    public void Update()
    {
        if (isFinished || state == ProgressFlowState.Stopped) return;
        elapsedTime += Clock.Delta;
        isFinished = elapsedTime > dynamicDuration;
        if (isFinished) elapsedTime = dynamicDuration;
        if (type == ProgressFlowType.Advancing) (isEmpty, isFull) = (false, isFull || isFinished);
        else (isFull, isEmpty) = (false, isEmpty || isFinished);
    }
}
