namespace Norvane;

public enum ProgressFlowState { Operating, Stopped }

public enum ProgressFlowType { Advancing, Hindering }

/// <summary>
/// A value that rises and falls along curves. If the direction changes halfway, the way back takes as long as the way there.
/// </summary>
public class ProgressFlow
{
    [Authored] AnimationCurve _advancingCurve = AnimationCurve.EaseInOut(0, 0, 1, 1);
    [Authored] AnimationCurve _hinderingCurve = AnimationCurve.EaseInOut(0, 0, 1, 1);
    [Authored] float _duration = 0.5f;
    [Authored] float _fromFloat;
    [Authored] float _toFloat = 1;
    [Authored] float _startingElapsedTime;
    [Authored] ProgressFlowState _startingState;
    [Authored] ProgressFlowType _startingType;
    bool _isFinished;
    bool _isFull;
    bool _isEmpty;
    ProgressFlowState _state;
    ProgressFlowType _type;
    float _dynamicDuration;
    float _elapsedTime;

    public float Duration => _duration;
    public float FromFloat => _fromFloat;
    public float ToFloat => _toFloat;
    public bool IsFinished => _isFinished;
    public bool IsFull => _isFull;
    public bool IsEmpty => _isEmpty;
    /// <summary>The duration of the current run.</summary>
    public float DynamicDuration => _dynamicDuration;
    public float ElapsedTime => _elapsedTime;
    public bool IsAdvancing => _state == ProgressFlowState.Operating && _type == ProgressFlowType.Advancing;
    public bool IsHindering => _state == ProgressFlowState.Operating && _type == ProgressFlowType.Hindering;

    /// <summary>Resets it to its start value, where it stays until it gets a direction.</summary>
    public void Initialize()
    {
        _dynamicDuration = _duration;
        _elapsedTime = _startingElapsedTime = Math.Clamp(_startingElapsedTime, 0, _duration);
        var isAtStart = _elapsedTime == 0 && _duration != 0;
        var isAtEnd = _elapsedTime == _duration && _duration != 0;
        (_isEmpty, _isFull) = _startingType == ProgressFlowType.Advancing ? (isAtStart, isAtEnd) : (isAtEnd, isAtStart);
        _isFinished = true;
        (_state, _type) = (_startingState, _startingType);
    }

    public float GetValue()
    {
        var share = (_dynamicDuration == 0 ? 1 : _elapsedTime / _dynamicDuration).Clamp01();
        return _type == ProgressFlowType.Advancing
            ? _fromFloat + (_toFloat - _fromFloat) * _advancingCurve.Evaluate(share)
            : _toFloat + (_fromFloat - _toFloat) * _hinderingCurve.Evaluate(share);
    }

    public void SetToAdvancing() => Turn(ProgressFlowType.Advancing, _isEmpty);
    public void SetToHindering() => Turn(ProgressFlowType.Hindering, _isFull);

    void Turn(ProgressFlowType direction, bool hasWholeWay)
    {
        if (_type == direction) return;
        if (hasWholeWay) _dynamicDuration = _duration;
        else if (_elapsedTime != 0) _dynamicDuration = _elapsedTime;
        _elapsedTime = 0;
        _isFinished = false;
        _type = direction;
    }

    public void Pause() => _state = ProgressFlowState.Stopped;
    public void Continue() => _state = ProgressFlowState.Operating;

    /// <summary>Advances it by one frame.</summary>
    public void Update()
    {
        if (_isFinished || _state == ProgressFlowState.Stopped) return;
        _elapsedTime += Clock.Delta;
        _isFinished = _elapsedTime > _dynamicDuration;
        if (_isFinished) _elapsedTime = _dynamicDuration;
        if (_type == ProgressFlowType.Advancing) (_isEmpty, _isFull) = (false, _isFull || _isFinished);
        else (_isFull, _isEmpty) = (false, _isEmpty || _isFinished);
    }
}
