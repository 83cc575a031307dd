namespace Blastrix;

/// <summary>Selects the statistics of the current day, week and month, once per start. Intervals count from the first launch.</summary>
/// <remarks>The launch date is only known when the application prepares, so this needs a higher priority than the controllers.</remarks>
public class ConfigureTimeIntervalStats : AmbrelApplicationBehaviour
{
    const int DaysPerWeek = 7, DaysPerMonth = 30;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        var stats = GlobalDataSets.GetDataSet<DS_TimeIntervalStatPersistent>();
        var app = GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>();
        stats.ActiveDailyStat = Select(stats.GetOrAddDailyStat, 1);
        stats.ActiveWeeklyStat = Select(stats.GetOrAddWeeklyStat, DaysPerWeek);
        stats.ActiveMonthlyStat = Select(stats.GetOrAddMonthlyStat, DaysPerMonth);

        TimeIntervalStatPack Select(Func<int, TimeIntervalStatPack> getOrAdd, int days)
        {
            var index = app.DaysPassedSinceFirstLaunch / days;
            var pack = getOrAdd(index);
            pack.StartDate = app.FirstTimeLaunchTime.AddDays(index * days);
            pack.EndDate = pack.StartDate.AddDays(days);
            return pack;
        }
    }
}
