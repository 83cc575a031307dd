namespace Blastrix;

/// <summary>The base of the behaviours that turn events into statistics. It belongs below a <see cref="StatsSharedDataProvider"/>.</summary>
public abstract class StatControllerBase : AmbrelApplicationBehaviour
{
    protected DS_PlayerStatsPersistent _playerStatsPersistent = null!;
    DS_MapStatPersistent _mapStatPersistent = null!;
    DS_TimeIntervalStatPersistent _timeIntervalStatPersistent = null!;
    DS_AttemptStatPersistent _attemptStatPersistent = null!;
    DS_MapLoad _mapLoad = null!;
    StatsSharedDataProvider _statsSharedDataProvider = null!;
    Action? _unsubscribe;

    protected int AttemptCount => _statsSharedDataProvider.PersistentAttemptCount;
    protected AttemptStatPack ActiveAttemptStatPack => _attemptStatPersistent.GetOrAddStat(AttemptCount);
    /// <summary>Null while no map is active.</summary>
    protected MapStatPack? ActiveMapStat => _mapLoad.ActiveMap is null ? null : _mapStatPersistent.ActiveMapStat;
    protected TimeIntervalStatPack? ActiveDailyStat => _timeIntervalStatPersistent.ActiveDailyStat;
    protected TimeIntervalStatPack? ActiveWeeklyStat => _timeIntervalStatPersistent.ActiveWeeklyStat;
    protected TimeIntervalStatPack? ActiveMonthlyStat => _timeIntervalStatPersistent.ActiveMonthlyStat;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _playerStatsPersistent = GlobalDataSets.GetDataSet<DS_PlayerStatsPersistent>();
        _mapStatPersistent = GlobalDataSets.GetDataSet<DS_MapStatPersistent>();
        _timeIntervalStatPersistent = GlobalDataSets.GetDataSet<DS_TimeIntervalStatPersistent>();
        _attemptStatPersistent = GlobalDataSets.GetDataSet<DS_AttemptStatPersistent>();
        _mapLoad = GlobalDataSets.GetDataSet<DS_MapLoad>();
        _statsSharedDataProvider = GetComponentInParent<StatsSharedDataProvider>()!;
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _unsubscribe?.Invoke();
    }

    protected void UntilDestroyed(Action undo) => _unsubscribe += undo;

    protected void Listen<T>(EventField<T> field, Action<EventArgs, T> listener)
    {
        field.Register(null, listener);
        UntilDestroyed(() => field.Unregister(null, listener));
    }

    /// <summary>Applies a rule to each current pack that has the statistic. A static rule allocates nothing.</summary>
    protected void Count<TStat, TValue>(TValue value, Action<TStat, TValue> rule) where TStat : class
    {
        // Asking for the attempt's pack creates it, and may push an older one out.
        var attempt = typeof(TStat).IsAssignableFrom(typeof(AttemptStatPack)) ? ActiveAttemptStatPack : null;
        ReadOnlySpan<object?> packs = [_playerStatsPersistent, attempt, ActiveMapStat, ActiveDailyStat, ActiveWeeklyStat, ActiveMonthlyStat];
        foreach (var pack in packs)
            if (pack is TStat stat) rule(stat, value);
    }

    /// <summary>Adds without overflowing: a total stops at the largest number.</summary>
    protected static int Sum(int total, long amount) => (int)Math.Min(total + amount, int.MaxValue);

    protected static void Add(Dictionary<string, int> counts, string key, int amount = 1) =>
        counts[key] = Sum(counts.GetValueOrDefault(key), amount);
}
