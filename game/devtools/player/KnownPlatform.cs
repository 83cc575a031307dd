namespace Blastrix;

/// <summary>What the scripted player knows of a platform.</summary>
public sealed record KnownPlatform(ItemKeyProvider Key, Vector2 Position, Vector2 PipePosition)
{
    /// <summary>The platforms that are visible on the loaded map, from top to bottom. The maps of events have none.</summary>
    public static IEnumerable<KnownPlatform> All =>
        from section in GlobalDataSets.TryGetDataSet<DS_TerrainSectionsControl>()?.TerrainSections ?? []
        let pipe = section.GetDataSet<DS_TerrainSection>().PipeEnterence
        where pipe is { IsRunning: true }
        select new KnownPlatform(TerrainSectionGetter.KeyOf(section), section.transform.Position.XY(),
            pipe.GetDataSet<ITravelPipeController>().EnterPoint.Position.XY());

    public float Depth => -Position.Y;
    public bool IsOwned => Key.GetCountInDefaultInventory() > 0;
    public bool IsBase => GlobalDataSets.GetDataSet<IVar<string>>("SelectedBase").Value == Key.Key;
    public int Price => Key.GetDataSet<BuyAbleItemDataset>().GetBuyCostPack(0).Sum(cost => cost.Count);

    /// <summary>The deepest ruin whose arrow the player has seen, unless the player owns a platform below it.</summary>
    public static KnownPlatform? WantedWith(MineMemory mine)
    {
        const float ArrowReach = 12;
        return All.LastOrDefault(
            platform => platform.IsOwned || platform.Depth < mine.Deepest + ArrowReach && platform.Depth < PlayerStatus.TooWeakDepth)
            is { IsOwned: false } ruin ? ruin : null;
    }
}
