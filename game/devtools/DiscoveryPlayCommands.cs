namespace Blastrix;

static class DiscoveryPlayCommands
{
    /// <summary>Marks the next items of a chapter in the discovery book as discovered. Ores also count as mined on their maps.</summary>
    [PlayCommand("discover")]
    static void Discover(string chapter, int count)
    {
        var discovery = GlobalDataSets.GetDataSet<DS_ItemDiscoveryGlobalPersistent>();
        var items = DataSetRegistry<DS_DiscoveryEventGlobal>.GetGlobalData(chapter).IncludedItems.OwnItems();
        foreach (var item in items.Where(item => !discovery.IsItemDiscovered(item)).Take(count))
        {
            discovery.AddToDiscovered(item);
            foreach (var map in DS_MapLogic.GlobalSingle.RegularMaps.OwnItems())
                if (map.GetDataSet<DS_MapItemsDiscovery>().IncludedMines.Contains(item))
                    GlobalDataSets.GetDataSet<DS_MapStatPersistent>().GetOrAddStat(map).CollectedMines[item.MinimizedKey] = 1;
        }
    }
}
