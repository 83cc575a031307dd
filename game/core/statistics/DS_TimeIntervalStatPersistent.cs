namespace Blastrix;

/// <summary>The statistics of the last days, weeks and months, each in its own local file.</summary>
public class DS_TimeIntervalStatPersistent : DS_CloudSaveFileContent
{
    public const string DailyStatFileName = "DailyStat.save";
    public const string WeeklyStatFileName = "WeeklyStat.save";
    public const string MonthlyStatFileName = "MonthlyStat.save";
    const string EntryKey = "Stat";
    const int MaxDays = 10, MaxWeeks = 5, MaxMonths = 3;

    public Dictionary<int, TimeIntervalStatPack> DailyStat { get; private set; } = [];
    public Dictionary<int, TimeIntervalStatPack> WeeklyStat { get; private set; } = [];
    public Dictionary<int, TimeIntervalStatPack> MonthlyStat { get; private set; } = [];

    public TimeIntervalStatPack? ActiveDailyStat { get; set; }
    public TimeIntervalStatPack? ActiveWeeklyStat { get; set; }
    public TimeIntervalStatPack? ActiveMonthlyStat { get; set; }

    public override object LoadData(string? category)
    {
        var loaded = (DS_TimeIntervalStatPersistent)base.LoadData(category);
        loaded.DailyStat = SaveStore.Local.Load(EntryKey, DailyStatFileName, loaded.DailyStat);
        loaded.WeeklyStat = SaveStore.Local.Load(EntryKey, WeeklyStatFileName, loaded.WeeklyStat);
        loaded.MonthlyStat = SaveStore.Local.Load(EntryKey, MonthlyStatFileName, loaded.MonthlyStat);
        return loaded;
    }

    public override void SaveData(string? category)
    {
        base.SaveData(category);
        SaveStore.Local.Save(EntryKey, DailyStatFileName, DailyStat);
        SaveStore.Local.Save(EntryKey, WeeklyStatFileName, WeeklyStat);
        SaveStore.Local.Save(EntryKey, MonthlyStatFileName, MonthlyStat);
    }

    /// <summary>The cloud file does not contain the intervals, so a download must not replace them.</summary>
    public override void OnSaveFileUpdated()
    {
        var kept = (DailyStat, WeeklyStat, MonthlyStat);
        base.OnSaveFileUpdated();
        (DailyStat, WeeklyStat, MonthlyStat) = kept;
    }

    public TimeIntervalStatPack GetOrAddDailyStat(int dayIndex) => GetOrAdd(DailyStat, dayIndex, MaxDays);
    public TimeIntervalStatPack GetOrAddWeeklyStat(int weekIndex) => GetOrAdd(WeeklyStat, weekIndex, MaxWeeks);
    public TimeIntervalStatPack GetOrAddMonthlyStat(int monthIndex) => GetOrAdd(MonthlyStat, monthIndex, MaxMonths);

    static TimeIntervalStatPack GetOrAdd(Dictionary<int, TimeIntervalStatPack> packs, int index, int limit)
    {
        if (packs.TryGetValue(index, out var pack)) return pack;
        packs[index] = pack = new() { TimeIntervalIndex = index };
        // If the clock was set back, the new entry is the oldest and must stay.
        if (packs.Count > limit && packs.Keys.Min() is var oldest && oldest != index) packs.Remove(oldest);
        return pack;
    }
}
