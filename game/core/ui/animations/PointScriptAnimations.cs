namespace Blastrix;

/// <summary>Base class for animations that ease a value from point to point, starting over whenever they are enabled.</summary>
public abstract class PointScriptAnimation : Component
{
    [Authored] bool _useAnimationCurve;
    [Authored] NorqEasing.Ease _ease = NorqEasing.Ease.EaseInQuad;
    [Authored] AnimationCurve _animationCurve = new();
    /// <summary>Seconds from one point to the next.</summary>
    [Authored] float _duration = 1;
    [Authored] float _delay;
    [Authored] bool _ignoreTimeScale;
    [Authored] bool _snapTopFirstPointOnStart = true;
    [Authored] bool _looping = true;
    /// <summary>If true, every second segment runs backwards, from its target to its start.</summary>
    [Authored] bool _pingPong;
    /// <summary>If true, varies the points, the delay and the duration at random once, so that copies do not move in step.</summary>
    [Authored] bool _randomizeParameters;
    [Authored] float _durationRandomizeAmount;
    [Authored] float _delayRandomizeAmount;
    Vector3[] _points = [];

    protected abstract Vector3 Value { get; set; }
    protected abstract Vector3 RandomizeVector { get; }
    protected abstract IEnumerable<Vector3> BuildPoints();

    protected override void WhenCreated()
    {
        _points = [.. BuildPoints()];
        if (!_randomizeParameters) return;
        foreach (ref var point in _points.AsSpan()) point += RandomizeVector * Chance.Range(-1f, 1f);
        _delay += Chance.Range(-_delayRandomizeAmount, _delayRandomizeAmount);
        _duration += Chance.Range(-_durationRandomizeAmount, _durationRandomizeAmount);
    }

    protected override void WhenEnabled()
    {
        if (_points.Length > 0) StartRoutine(Run());
    }

    IEnumerator Run()
    {
        if (_snapTopFirstPointOnStart) Value = _points[0];
        for (var delay = new Timer(_delay) { isUnscaled = _ignoreTimeScale }; !delay.IsFinished;)
        {
            delay.Tick();
            yield return null;
        }

        var timer = new Timer(_duration) { isUnscaled = _ignoreTimeScale };
        var ease = NorqEasing.GetEasingFunction(_ease)!;
        var (index, isReversed) = (0, false);
        do
        {
            index = (index + 1) % _points.Length;
            var start = Value;
            for (timer.Reset(); !timer.IsFinished;)
            {
                timer.Tick();
                var share = isReversed ? timer.InversePercentage : timer.Percentage;
                Value = start + (_points[index] - start) * (_useAnimationCurve ? _animationCurve.Evaluate(share) : ease(0, 1, share));
                yield return null;
            }
            isReversed = _pingPong && !isReversed;
        }
        while (_looping || index + 1 < _points.Length);
    }
}

/// <summary>Moves its object along waypoints, or back and forth around its position.</summary>
public class MovingScriptAnimation : PointScriptAnimation
{
    [Authored] bool _useMovementPoints = true;
    /// <summary>If true, moves in the parent's space, and so along with the parent.</summary>
    [Authored] bool _useLocalPoint;
    [Authored] Vector3 _movementRandomizeVector;
    [Authored] List<Transform> _movementPointTransforms = [];
    /// <summary>Without waypoints, how far the object moves to either side.</summary>
    [Authored] Vector3 _movementOffset;

    bool IsLocal => _useLocalPoint && transform.Parent is not null;

    protected override Vector3 RandomizeVector => _movementRandomizeVector;

    protected override Vector3 Value
    {
        get => !IsLocal ? transform.Position : transform is RectTransform rect ? rect.AnchoredPosition.XYZ() : transform.LocalPosition;
        set
        {
            if (!IsLocal) transform.Position = value;
            else if (transform is RectTransform rect) rect.AnchoredPosition = value.XY();
            else transform.LocalPosition = value;
        }
    }

    protected override IEnumerable<Vector3> BuildPoints()
    {
        if (_useMovementPoints) return _movementPointTransforms.Select(point => FromWorld(point.Position));
        if (IsLocal && transform is RectTransform) return [Value + _movementOffset.XY().XYZ(), Value - _movementOffset.XY().XYZ()];
        return [FromWorld(transform.Position + _movementOffset), FromWorld(transform.Position - _movementOffset)];
    }

    Vector3 FromWorld(Vector3 position) => IsLocal ? transform.Parent!.InverseTransformPoint(position) : position;
}

/// <summary>Scales its object through a list of sizes.</summary>
[Toolkit]
public class ScalingScriptAnimation : PointScriptAnimation
{
    [Authored] Vector3 _scaleRandomizeVector;
    [Authored] List<Vector3> _scales = [];

    protected override Vector3 RandomizeVector => _scaleRandomizeVector;
    protected override Vector3 Value { get => transform.LocalScale; set => transform.LocalScale = value; }
    protected override IEnumerable<Vector3> BuildPoints() => _scales;
}
