namespace Blastrix;

/// <summary>Base class for behaviours that turn events into statistics. Place them below a <see cref="StatsSharedDataProvider"/>.</summary>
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
        _mapLoad = DS_MapLoad.GlobalSingle;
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

    /// <summary>Applies a rule to each current set of statistics that has the value. Pass a static lambda to avoid allocations.</summary>
    protected void Count<TStat, TValue>(TValue value, Action<TStat, TValue> rule) where TStat : class
    {
        // Reading the attempt's pack creates it and may remove the oldest one, so only read it if needed.
        var attempt = typeof(TStat).IsAssignableFrom(typeof(AttemptStatPack)) ? ActiveAttemptStatPack : null;
        ReadOnlySpan<object?> packs = [_playerStatsPersistent, attempt, ActiveMapStat, ActiveDailyStat, ActiveWeeklyStat,
            ActiveMonthlyStat];
        foreach (var pack in packs)
            if (pack is TStat stat) rule(stat, value);
    }

    /// <summary>Adds without overflowing: a total stops at <see cref="int.MaxValue"/>.</summary>
    protected static int Sum(int total, long amount) => (int)Math.Min(total + amount, int.MaxValue);

    protected static void Add(Dictionary<string, int> counts, string key, int amount = 1) =>
        counts[key] = Sum(counts.GetValueOrDefault(key), amount);
}
