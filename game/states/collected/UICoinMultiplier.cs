namespace Blastrix;

/// <summary>A marker that moves back and forth along a spline. The closer to the middle it is stopped, the higher the multiplier.</summary>
[Toolkit]
public class UICoinMultiplier : Component
{
    /// <summary>At the border between two ranges, the later one is used.</summary>
    static readonly OrderedDictionary<(float Low, float High), float> MultiplierDictionary = new()
    {
        [(0, 0.15f)] = 1.5f, [(0.15f, 0.36f)] = 2, [(0.36f, 0.64f)] = 3, [(0.64f, 0.85f)] = 2, [(0.85f, 1)] = 1.5f,
    };

    [Authored] PathFollower _multiplierSelector;

    public bool IsMultiplierWorking { get; private set; }

    public float MultiplierValue
    {
        get
        {
            var (position, value) = (_multiplierSelector.Share, 2f);
            foreach (var (range, multiplier) in MultiplierDictionary)
                if (range.Low <= position && position <= range.High) value = multiplier;
            return value;
        }
    }

    protected override void WhenDisabled() => StopMultiplier();

    public void StartMultiplier()
    {
        if (IsMultiplierWorking) return;
        IsMultiplierWorking = true;
        StartRoutine(Sweep());
    }

    public void StopMultiplier()
    {
        StopAllRoutines();
        IsMultiplierWorking = false;
    }

    // One second per direction.
    IEnumerator Sweep()
    {
        var (progress, direction) = (0f, 1);
        while (true)
        {
            progress += direction * Clock.Delta;
            if (progress is < 0 or > 1) (progress, direction) = (Math.Clamp(progress, 0, 1), -direction);
            _multiplierSelector.Share = NorqEasing.EaseInOutCubic(0, 1, progress);
            yield return null;
        }
    }
}
