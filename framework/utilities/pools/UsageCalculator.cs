namespace Norvane;

public record struct UsagePair(float UsageValue, float DeltaTime);

/// <summary>Computes a pool's average usage, weighting each sample by the time since the previous one.</summary>
public class UsageCalculator
{
    /// <summary>The average is recalculated once the samples cover this many seconds.</summary>
    public float AverageCalculateInterval = 15;

    readonly List<UsagePair> _usageBuffer = [];
    float _lastCalculationTime, _totalIntervalTime;

    public float AverageUsageCount { get; private set; }

    public void SetInitial() => _lastCalculationTime = Clock.Now;

    public void EvaluateUsage(float usageValue)
    {
        var passed = Clock.Now - _lastCalculationTime;
        if (passed <= 1) return;
        _usageBuffer.Add(new(usageValue, passed));
        _totalIntervalTime += passed;
        _lastCalculationTime = Clock.Now;
        if (_totalIntervalTime <= AverageCalculateInterval) return;

        var sum = 0f;
        foreach (var (usage, time) in _usageBuffer) sum += usage * time;
        AverageUsageCount = sum / _totalIntervalTime;
        _usageBuffer.Clear();
        _totalIntervalTime = 0;
    }
}
