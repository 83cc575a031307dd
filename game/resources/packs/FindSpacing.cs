namespace Blastrix;

/// <summary>
/// Keeps the chests, crates and boosts of a map from covering each other. Each kind is spread evenly over the map, but knows nothing of
/// the others.
/// </summary>
public class FindSpacing
{
    /// <summary>A little more than the width of a find with the stones at its foot.</summary>
    const float Room = 2.4f;
    static readonly Vector2[] ways = [new(1, 0), new(-1, 0), new(0, 1), new(0, -1), new(2, 0), new(-2, 0), new(1, 1), new(-1, 1), new(1, -1), new(-1, -1)];

    readonly List<DS_TerrainSpawnedItemPack> packs = [];

    public void Add(DS_TerrainSpawnedItemPack pack)
    {
        if (pack.IsOfFinds && !packs.Contains(pack)) packs.Add(pack);
    }

    /// <summary>Moves each position that is too near to another find to the closest free rock, if there is any beside it.</summary>
    public List<Vector2> Spread(DS_TerrainSpawnedItemPack pack, List<Vector2> positions)
    {
        var hollows = GlobalDataSets.TryGetDataSet<DS_MapHollows>();
        var laid = new List<Vector2>(positions.Count);
        foreach (var position in positions)
        {
            var wanted = position;
            // One in a cave would be moved into its wall when it wakes.
            if (hollows?.TryFindRockBeside(wanted, out var inRock) == true) wanted = inRock;
            if (!IsFree(wanted)) wanted = ways.Select(way => wanted + way * Room).Where(IsRock).Where(IsFree).DefaultIfEmpty(wanted).First();
            laid.Add(wanted);
        }
        return laid;

        bool IsRock(Vector2 place) => hollows is null || hollows.TryFindRockBeside(place, out var inRock) && inRock == place;
        bool IsFree(Vector2 place) => packs.Where(other => other != pack).SelectMany(other => other.SpawnedItemsSave.Positions).Concat(laid)
            .All(taken => Vector2.Distance(taken, place) > Room * 0.99f);
    }
}
