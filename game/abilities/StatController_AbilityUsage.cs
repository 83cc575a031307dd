namespace Blastrix;

/// <summary>Counts the abilities that the player uses, in total and for the attempt, the map, the day, the week and the month.</summary>
public class StatController_AbilityUsage : AmbrelApplicationBehaviour
{
    [Authored] EventField<AbilityUsedArgs> _onAnyBlastrixUsedAbility = new();
    [Authored] GenericKey _playerKey = null!;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _onAnyBlastrixUsedAbility.Register(null, OnAnyBlastrixUsedAbility);
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _onAnyBlastrixUsedAbility.Unregister(null, OnAnyBlastrixUsedAbility);
    }

    void OnAnyBlastrixUsedAbility(EventArgs _, AbilityUsedArgs use)
    {
        if (!use.CouldUse || !use.AbilityUser.ContainsTag(_playerKey.ID)) return;
        var attempt = GetComponentInParent<StatsSharedDataProvider>()!.PersistentAttemptCount;
        var intervals = GlobalDataSets.GetDataSet<DS_TimeIntervalStatPersistent>();
        IAbilityUsageStat?[] packs =
        [
            GlobalDataSets.GetDataSet<DS_PlayerStatsPersistent>(),
            GlobalDataSets.GetDataSet<DS_AttemptStatPersistent>().GetOrAddStat(attempt),
            GlobalDataSets.GetDataSet<DS_MapStatPersistent>().ActiveMapStat,
            intervals.ActiveDailyStat, intervals.ActiveWeeklyStat, intervals.ActiveMonthlyStat,
        ];
        foreach (var pack in packs.OfType<IAbilityUsageStat>()) ApplyToStandart(pack, use.AbilityKey.MinimizedKey);
    }

    static void ApplyToStandart(IAbilityUsageStat pack, string ability)
    {
        pack.UsedAbilityCount++;
        pack.UsedAbilityDictionary[ability] = pack.UsedAbilityDictionary.GetValueOrDefault(ability) + 1;
    }
}
