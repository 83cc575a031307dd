using System.Runtime.InteropServices;

namespace Blastrix;

/// <summary>
/// Knows where everything in a map's ground lies. It keeps chests, crates and boosts from covering each other and what stands at the map's
/// places: each kind is spread evenly over the map, but knows nothing of the others.
/// </summary>
public class FindSpacing
{
    /// <summary>A little more than the width of a find with the stones at its foot.</summary>
    const float Room = 2.4f;
    const int Farthest = 3;
    const float OreRadius = 0.2f, FindRadius = 0.9f;
    /// <summary>Steps to the places around one, the nearest first.</summary>
    static readonly Vector2[] _ways = [.. from x in Enumerable.Range(-Farthest, 2 * Farthest + 1)
                                         from y in Enumerable.Range(-Farthest, 2 * Farthest + 1)
                                         let way = new Vector2(x, y)
                                         orderby way.Length()
                                         select way];

    readonly List<DS_TerrainSpawnedItemPack> _packs = [];
    readonly List<Vector2> _uniqueFinds = [];
    readonly Dictionary<Vector2Int, int> _counts = [];
    Vector2[]? _places;

    /// <summary>With what the sonar reveals around them.</summary>
    Vector2[] Places => _places ??=
        [.. from place in MapPlaces.Of(DS_MapLoad.GlobalSingle.CurrentMap)
            from part in place.GetComponentsInChildren<MNF_RadarDetectable>(true).Select(hidden => hidden.transform).Prepend(place.transform)
            select part.Position.XY()];

    public void Add(DS_TerrainSpawnedItemPack pack)
    {
        if (!_packs.Contains(pack)) _packs.Add(pack);
    }

    public void AddUnique(Vector2 find)
    {
        if (!_uniqueFinds.Contains(find)) _uniqueFinds.Add(find);
    }

    /// <summary>How far the nearest find or place is, up to where neither covers the other.</summary>
    public float RoomAt(Vector2 find) => FindsExceptOf(null).Aggregate(Room, (room, other) => MathF.Min(room, Vector2.Distance(other, find)));

    /// <summary>Adds the room that ore, finds and places take in an area, dug up or not.</summary>
    public void FindWithin(Rect area, List<Rect> found)
    {
        var middle = area.Center;
        foreach (var pack in _packs) Add(pack.SpawnedItemsSave.Positions, pack.IsOfFinds ? FindRadius : OreRadius);
        Add(CollectionsMarshal.AsSpan(_uniqueFinds), FindRadius);
        Add(Places, FindRadius);

        // A waking tile asks for each of its cells, so this passes over the rest of the map at about a nanosecond a piece.
        void Add(ReadOnlySpan<Vector2> positions, float radius)
        {
            var reach = area.Size / 2 + new Vector2(radius);
            foreach (var position in positions)
                if (MathF.Abs(position.Y - middle.Y) < reach.Y && MathF.Abs(position.X - middle.X) < reach.X)
                    found.Add(Rect.FromCenter(position, new(2 * radius)));
        }
    }

    /// <summary>Counts the ore and the finds between two heights, by squares of ground. The next call reuses the dictionary.</summary>
    public Dictionary<Vector2Int, int> CountBySquare(float side, float bottom, float top)
    {
        _counts.Clear();
        foreach (var pack in _packs)
            foreach (var position in pack.SpawnedItemsSave.Positions)
            {
                if (position.Y < bottom || position.Y > top) continue;
                var square = SquareOf(position, side);
                _counts[square] = _counts.GetValueOrDefault(square) + 1;
            }
        return _counts;
    }

    public static Vector2Int SquareOf(Vector2 point, float side) => new((int)MathF.Floor(point.X / side), (int)MathF.Floor(point.Y / side));

    /// <summary>Moves each position that is too near to something else to the closest free rock, if there is any beside it.</summary>
    public List<Vector2> Spread(DS_TerrainSpawnedItemPack pack, List<Vector2> positions)
    {
        var hollows = GlobalDataSets.TryGetDataSet<DS_MapHollows>();
        Vector2[] taken = [.. FindsExceptOf(pack)];
        var laid = new List<Vector2>(positions.Count);
        foreach (var position in positions)
        {
            var wanted = position;
            // One in a cave would be moved into its wall when it wakes.
            if (hollows?.TryFindRockBeside(wanted, out var inRock) == true) wanted = inRock;
            laid.Add(_ways.Select(way => wanted + way * Room).Where(IsRock).Where(IsFree).DefaultIfEmpty(wanted).First());
        }
        return laid;

        bool IsRock(Vector2 place) => hollows is null || hollows.TryFindRockBeside(place, out var inRock) && inRock == place;
        bool IsFree(Vector2 place) => taken.Concat(laid).All(other => Vector2.Distance(other, place) > Room * 0.99f);
    }

    /// <summary>Moves strewn ore off the ore that lies there already.</summary>
    public List<Vector2> Loosen(MineResourcePlacementCurve placement, List<Vector2> ores)
    {
        var (halfWidth, height) = (placement.HorizontalBoundWidth, placement.Range);
        var spacing = new OreSpacing(new(-halfWidth, placement.StartDepth - height, halfWidth * 2, height));
        foreach (var pack in _packs)
            if (!pack.IsOfFinds) spacing.Add(pack.SpawnedItemsSave.Positions);
        return ores.ConvertAll(spacing.Settle);
    }

    IEnumerable<Vector2> FindsExceptOf(DS_TerrainSpawnedItemPack? own) =>
        [.. Places, .. _uniqueFinds, .. _packs.Where(pack => pack != own && pack.IsOfFinds).SelectMany(pack => pack.SpawnedItemsSave.Positions)];
}
