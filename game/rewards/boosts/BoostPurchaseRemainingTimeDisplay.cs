namespace Blastrix;

/// <summary>Shows the longest remaining time for some types of boosts, or that they are inactive or unlimited.</summary>
public class BoostPurchaseRemainingTimeDisplay : Component
{
    static readonly Wait WaitOneSecond = Wait.Seconds(1);

    public SceneObject InfiniteTimeVisual;
    public SceneObject RemainingTimedVisual;
    public SceneObject NotActiveVisual;
    public Label RemainingTimeText;
    readonly List<BoostTypeData> _boostTypes = [];
    DS_BlastrixBoostGlobal? _boostGlobal;
    Routine? _timerRoutine;

    /// <summary>Raised when a boost of these types has been added or removed.</summary>
    public event Action? OnUpdated;

    // It may have been set while inactive, when no timer can start.
    protected override void WhenEnabled()
    {
        if (_boostTypes.Count > 0) UpdateDisplay();
    }

    protected override void WhenDisabled() => ClearDisplay();

    public void SetDisplay(DS_BoostTokenItem[] boostTokenItems)
    {
        ClearDisplay();
        if (!GlobalDataSets.TryGetDataSet(out _boostGlobal)) return;
        foreach (var token in boostTokenItems)
            if (_boostGlobal.GetBoostTypeDataByKey(token.BoostKey) is { } type && !_boostTypes.Contains(type)) _boostTypes.Add(type);
        // Use the instances instead of the type's active state, because an unlimited boost can be added while a temporary one is active.
        _boostGlobal.OnBoostInstanceAdded += OnInstancesChanged;
        _boostGlobal.OnBoostInstanceRemoved += OnInstancesChanged;
        UpdateDisplay();
    }

    public void ClearDisplay()
    {
        _boostGlobal?.OnBoostInstanceAdded -= OnInstancesChanged;
        _boostGlobal?.OnBoostInstanceRemoved -= OnInstancesChanged;
        _boostTypes.Clear();
        StopRoutine(_timerRoutine);
    }

    public void UpdateDisplay()
    {
        var isActive = _boostTypes.Exists(type => type.IsActive);
        var isInfinite = _boostTypes.Exists(type => type.HasInfiniteInstance);
        NotActiveVisual.SetActive(!isActive);
        InfiniteTimeVisual.SetActive(isInfinite);
        RemainingTimedVisual.SetActive(isActive && !isInfinite);
        StopRoutine(_timerRoutine);
        if (isActive && !isInfinite && IsActiveAndEnabled) _timerRoutine = StartRoutine(TimerRoutine());
    }

    public static string Format(float remainingTime)
    {
        var left = TimeSpan.FromSeconds(remainingTime.RoundToInt());
        return left.TotalHours < 1 ? $"{left:mm\\:ss}" : left.FormatClock();
    }

    void OnInstancesChanged(BoostTypeData type, BoostInstanceData instance)
    {
        if (!_boostTypes.Contains(type)) return;
        UpdateDisplay();
        OnUpdated?.Invoke();
    }

    IEnumerator TimerRoutine()
    {
        while (true)
        {
            RemainingTimeText.Text = Format(_boostTypes.Max(type => type.LongestRemainingTime));
            yield return WaitOneSecond;
        }
    }
}
