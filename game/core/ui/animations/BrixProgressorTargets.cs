namespace Blastrix;

/// <summary>Moves its object along a spline as the value grows.</summary>
[Toolkit]
public class CurveProgressorTarget : ProgressorTarget
{
    [Authored] Spline _spline;
    [Authored] float _offset;

    public override void SetValue(float value) => transform.Position = _spline.PointAt(_offset + value);
}

/// <summary>Spreads one value over a row of targets, which fill one after another.</summary>
[Toolkit]
public class BrixSubProgressor : ProgressorTarget
{
    [Authored] List<ProgressorTarget> _progressorTargets = [];

    public int ProgressorCount => _progressorTargets.Count;
    /// <summary>The share of the value that each target stands for.</summary>
    public float FrameLength => 1f / ProgressorCount;

    public override void SetValue(float value)
    {
        for (var i = 0; i < ProgressorCount; i++) _progressorTargets[i].SetValue(Math.Clamp(value * ProgressorCount - i, 0, 1));
    }
}
