namespace Blastrix;

public interface ISpinEventService
{
    /// <summary>The charge at the fair is free once a day.</summary>
    bool IsFreeTNTAvailable();
    TimeSpan GetTNTExplosionCooldownTimeRemaining();
    bool IsSpinEventActive();
    /// <summary>Zero while the fair is closed.</summary>
    TimeSpan GetSpinEventTimeRemaining();
}

/// <summary>Tells when the fair is open, and when its charge is free.</summary>
public class APS_SpinEventService : ApplicationMonoService<ISpinEventService>, ISpinEventService
{
    [Authored] DSVarGetter<bool> _spinEventEnabled = new();
    DS_SpinEventGlobal _settings = null!;
    DS_SpinEventGlobalPersistent _progress = null!;
    DS_PlayerExpGlobalPersistent _player = null!;

    protected override ISpinEventService Service => this;

    /// <summary>When the fair opened last; null if it has never been open.</summary>
    DateTime? Opening
    {
        get
        {
            var (first, cycle) = (_progress.SpinEventEnabledTime.Value, _settings.EventDurationInDays + _settings.EventPauseInDays);
            var days = (Clock.LocalTime - first).TotalDays;
            return days < 0 ? null : first.AddDays(Math.Floor(days / cycle) * cycle);
        }
    }

    public override void OnServiceBegin()
    {
        _settings = DS_SpinEventGlobal.GlobalSingle;
        _progress = DS_SpinEventGlobalPersistent.GlobalSingle;
        _player = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();
        _spinEventEnabled.Get(null);
        if (_progress.SpinEventEnabledTime.Value.UnlessAhead(Clock.LocalTime) == default)
            _progress.SpinEventEnabledTime.Value = Clock.LocalTime;
        _player.OnPlayerLevelChanged += OpenForNewcomer;
    }

    public override void OnServiceStop() => _player.OnPlayerLevelChanged -= OpenForNewcomer;

    public bool IsFreeTNTAvailable() => Clock.LocalTime.Date > LastBlast;

    public TimeSpan GetTNTExplosionCooldownTimeRemaining() => AtLeastZero(LastBlast.Date.AddDays(1) - Clock.LocalTime);

    public bool IsSpinEventActive() =>
        _spinEventEnabled.Value && BlastrixFeatureUnlockLevels.IsSpinEventUnlocked(_player.PlayerLevel)
        && GetSpinEventTimeRemaining() > TimeSpan.Zero;

    public TimeSpan GetSpinEventTimeRemaining() =>
        Opening is { } opening ? AtLeastZero(opening.AddDays(_settings.EventDurationInDays) - Clock.LocalTime) : TimeSpan.Zero;

    DateTime LastBlast => _progress.SpinEventLastTNTTime.Value.UnlessAhead(Clock.LocalTime);

    static TimeSpan AtLeastZero(TimeSpan time) => time < TimeSpan.Zero ? TimeSpan.Zero : time;

    // Everybody gets all ten days of the first fair.
    void OpenForNewcomer(int old, int level)
    {
        if (!BlastrixFeatureUnlockLevels.IsSpinEventUnlocked(old) && BlastrixFeatureUnlockLevels.IsSpinEventUnlocked(level))
            _progress.SpinEventEnabledTime.Value = Clock.LocalTime;
    }
}
