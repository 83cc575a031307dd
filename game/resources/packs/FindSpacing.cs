namespace Blastrix;

/// <summary>
/// Keeps the chests, crates and boosts of a map from covering each other and what stands at its places. Each kind is spread evenly over
/// the map, but knows nothing of the others.
/// </summary>
public class FindSpacing
{
    /// <summary>A little more than the width of a find with the stones at its foot.</summary>
    const float Room = 2.4f;
    const int Farthest = 3;
    /// <summary>Steps to the places around one, the nearest first.</summary>
    static readonly Vector2[] ways = [.. from x in Enumerable.Range(-Farthest, 2 * Farthest + 1)
                                         from y in Enumerable.Range(-Farthest, 2 * Farthest + 1)
                                         let way = new Vector2(x, y)
                                         orderby way.Length()
                                         select way];

    readonly List<DS_TerrainSpawnedItemPack> packs = [];

    public void Add(DS_TerrainSpawnedItemPack pack)
    {
        if (!packs.Contains(pack)) packs.Add(pack);
    }

    /// <summary>Lists where ore and finds lie within an area, dug up or not.</summary>
    public void FindWithin(Rect area, List<Vector2> found)
    {
        found.Clear();
        foreach (var pack in packs)
            foreach (var position in pack.SpawnedItemsSave.Positions)
                if (area.Contains(position)) found.Add(position);
    }

    /// <summary>Moves each position that is too near to something else to the closest free rock, if there is any beside it.</summary>
    public List<Vector2> Spread(DS_TerrainSpawnedItemPack pack, List<Vector2> positions)
    {
        var hollows = GlobalDataSets.TryGetDataSet<DS_MapHollows>();
        Vector2[] taken =
        [
            .. MapPlaces.Of(DS_MapLoad.GlobalSingle.CurrentMap).Select(place => place.transform.Position.XY()),
            .. packs.Where(other => other != pack && other.IsOfFinds).SelectMany(other => other.SpawnedItemsSave.Positions),
        ];
        var laid = new List<Vector2>(positions.Count);
        foreach (var position in positions)
        {
            var wanted = position;
            // One in a cave would be moved into its wall when it wakes.
            if (hollows?.TryFindRockBeside(wanted, out var inRock) == true) wanted = inRock;
            laid.Add(ways.Select(way => wanted + way * Room).Where(IsRock).Where(IsFree).DefaultIfEmpty(wanted).First());
        }
        return laid;

        bool IsRock(Vector2 place) => hollows is null || hollows.TryFindRockBeside(place, out var inRock) && inRock == place;
        bool IsFree(Vector2 place) => taken.Concat(laid).All(other => Vector2.Distance(other, place) > Room * 0.99f);
    }
}
