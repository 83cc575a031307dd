namespace Blastrix;

/// <summary>Shows a level as a row of elements that pop in when the level is set or raised.</summary>
public class BlastrixPowerBar : Component
{
    const int NotSet = -1;

    [Authored] List<BlastrixPowerBarElement> _bars = [];
    [Authored] float _startDelay;
    [Authored] float _scaleDuration = 0.1f;
    /// <summary>Levels per element.</summary>
    [Authored] int _cellSubdivideCount = 1;
    Routine? _routine;
    int _currentBarCount = NotSet;

    public List<BlastrixPowerBarElement> Bars => _bars;

    protected override void WhenCreated()
    {
        if (_currentBarCount == NotSet) SetBarCount(_bars.Count);
    }

    /// <summary>Shows only the first elements.</summary>
    public void SetBarCount(int barCount)
    {
        _currentBarCount = Math.Clamp(barCount, 0, _bars.Count);
        for (var i = 0; i < _bars.Count; i++)
        {
            _bars[i].sceneObject.SetActive(i < _currentBarCount);
            _bars[i].SubCellCount = _cellSubdivideCount;
        }
    }

    /// <summary>Animates to the level. The callback is dropped if another level is set first, or if no element is shown.</summary>
    public void SetLevel(int upgradeLevel, Action? onAnimationCompleted = null) => Animate(upgradeLevel, 0, onAnimationCompleted);

    /// <summary>Animates to the level after it was raised by <paramref name="upgradeCount"/>, from where the raise began.</summary>
    public void SetLevel(int upgradeLevel, int upgradeCount, Action? onAnimationCompleted = null) =>
        Animate(upgradeLevel, Math.Max(0, LastIndex(upgradeLevel) - Math.Max(0, upgradeCount)), onAnimationCompleted);

    /// <summary>Makes the next step after this level blink.</summary>
    public void SetSelected(int upgradeLevel)
    {
        var next = upgradeLevel / _cellSubdivideCount;
        for (var i = 0; i < _currentBarCount; i++)
        {
            if (i == next) _bars[i].SetActive(true);
            _bars[i].SetSelected(i == next);
        }
    }

    public float GetBarFillAmount(int index, int totalUnits) =>
        Math.Clamp((totalUnits - index * _cellSubdivideCount) / (float)_cellSubdivideCount, 0, 1);

    int LastIndex(int level) => (level + _cellSubdivideCount - 1) / _cellSubdivideCount - 1;

    void Animate(int level, int first, Action? onCompleted)
    {
        if (_currentBarCount > 0) this.StartCleanRoutine(Fill(level, first, onCompleted), ref _routine);
    }

    IEnumerator Fill(int level, int first, Action? onCompleted)
    {
        foreach (var bar in _bars) bar.ScaleDuration = _scaleDuration;
        var last = LastIndex(level);
        yield return Wait.Seconds(_startDelay);

        for (var i = first; i < _currentBarCount; i++)
        {
            _bars[i].SetActive(i <= last);
            _bars[i].FillAmount = GetBarFillAmount(i, level);
        }
        for (var i = 0; i < _currentBarCount; i++)
        {
            if (i < first ? !_bars[i].IsActive : i <= last)
            {
                _bars[i].SetActive(true);
                yield return Wait.Seconds(_scaleDuration);
            }
            _bars[i].FillAmount = GetBarFillAmount(i, level);
        }
        onCompleted?.Invoke();
    }
}
