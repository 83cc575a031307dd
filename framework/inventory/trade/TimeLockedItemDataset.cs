namespace Norvane;

/// <summary>
/// Locks an item for some hours after the player first sees it, by the device's clock. The player can pay to skip the wait.
/// </summary>
[Toolkit]
public class TimeLockedItemDataset : DataSet
{
    [Authored] float _itemUnlockHour;
    [Authored] int _shortenTimeCostPerHour;
    [Authored] DateTime _itemUnlockDate;

    public event Action? onDateTimeChanged;

    public int ShortenTimeCostPerHour => _shortenTimeCostPerHour;
    public DateTime ItemUnlockDate => _itemUnlockDate;
    public bool IsUnlocked => Clock.LocalTime >= _itemUnlockDate;
    public TimeSpan RemainingTimeSpan => _itemUnlockDate - Clock.LocalTime;
    public double RemainingMinutes => RemainingTimeSpan.TotalMinutes;
    /// <summary>The price of skipping the rest of the wait.</summary>
    public int UnlockCost => Math.Max(0, ((float)RemainingTimeSpan.TotalHours * _shortenTimeCostPerHour).RoundToInt());

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        var latest = Clock.LocalTime.AddHours(_itemUnlockHour);
        // Reduce a date that was set while the computer's clock was ahead.
        if (_itemUnlockDate.Ticks != 0 && _itemUnlockDate <= latest) return;
        _itemUnlockDate = latest;
        // Save it, or the wait would start again with every start of the game.
        if (IsPersistent) SaveData(null);
    }

    public void Unlock() => MoveTo(Clock.LocalTime);
    public void ShortenUnlockDate(int hours) => MoveTo(_itemUnlockDate.AddHours(-hours));

    void MoveTo(DateTime date)
    {
        _itemUnlockDate = date;
        SaveData(null);
        onDateTimeChanged?.Invoke();
    }
}
