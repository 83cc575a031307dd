namespace Blastrix;

/// <summary>Counts all boost boxes that the player has dug up, on all maps.</summary>
public class Mission_CollectCountAnyBoost() : CountMission("Collect at least <count> boost"), IInitializedNorvaneObject<ItemKeyProvider>
{
    public int RequiredCount = 1;
    DS_MapLogic? _mapLogic;
    DS_MapStatPersistent? _mapStatPersistent;

    public bool IsInitialized { get; set; }
    protected override int Target => RequiredCount;

    protected override int Count => MapLogic is { } logic && MapStatPersistent is { } stats
        ? new[] { logic.RegularMaps, logic.DLCMaps }.SelectMany(list => list?.KeyDictionary.Values ?? Enumerable.Empty<ItemKeyProvider>())
            .Sum(map => stats.TryGetMapStat(map, out var pack) ? pack.CollectedBoostBoxCounts?.Values.Sum() ?? 0 : 0)
        : 0;

    DS_MapLogic? MapLogic => _mapLogic ??= GlobalDataSets.TryGetDataSet<DS_MapLogic>(out var found) ? found : null;
    DS_MapStatPersistent? MapStatPersistent =>
        _mapStatPersistent ??= GlobalDataSets.TryGetDataSet<DS_MapStatPersistent>(out var found) ? found : null;

    public void Initialize(ItemKeyProvider initializeParameter)
    {
        IsInitialized = true;
        (_mapLogic, _mapStatPersistent) = (null, null);
    }
}
