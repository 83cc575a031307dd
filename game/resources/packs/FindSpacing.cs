using System.Runtime.InteropServices;

namespace Blastrix;

/// <summary>
/// The positions of everything in a map's ground. Prevents chests, crates and boosts from covering each other or the map's places: each
/// kind is distributed evenly, but without regard to the others.
/// </summary>
public class FindSpacing
{
    /// <summary>Slightly more than the width of a find including the stones at its base.</summary>
    public const float Room = 2.4f;
    const int Farthest = 3;
    const float OreRadius = 0.2f, FindRadius = 0.9f;
    /// <summary>Offsets to the positions around one, nearest first.</summary>
    static readonly Vector2[] _ways = [.. from x in Enumerable.Range(-Farthest, 2 * Farthest + 1)
                                         from y in Enumerable.Range(-Farthest, 2 * Farthest + 1)
                                         let way = new Vector2(x, y)
                                         orderby way.Length()
                                         select way];

    readonly List<DS_TerrainSpawnedItemPack> _packs = [];
    readonly List<Vector2> _uniqueFinds = [];
    readonly Dictionary<Vector2Int, int> _counts = [];
    Vector2[]? _places;

    /// <summary>Includes the objects that the sonar reveals around them.</summary>
    Vector2[] Places => _places ??=
        [.. from place in MapPlaces.Of(DS_MapLoad.GlobalSingle.CurrentMap)
            from part in place.GetComponentsInChildren<MNF_RadarDetectable>(true).Select(hidden => hidden.transform)
                .Prepend(place.transform)
            select part.Position.XY()];

    public void Add(DS_TerrainSpawnedItemPack pack)
    {
        if (!_packs.Contains(pack)) _packs.Add(pack);
    }

    public void AddUnique(Vector2 find)
    {
        if (!_uniqueFinds.Contains(find)) _uniqueFinds.Add(find);
    }

    /// <summary>Returns the distance to the nearest find or place, limited to the distance at which they do not overlap.</summary>
    public float RoomAt(Vector2 find) =>
        FindsExceptOf(null).Aggregate(Room, (room, other) => MathF.Min(room, Vector2.Distance(other, find)));

    /// <summary>Adds the areas of all ore, finds and places in a rectangle, including those already dug up.</summary>
    public void FindWithin(Rect area, List<Rect> found)
    {
        var middle = area.Center;
        foreach (var pack in _packs) Add(pack.SpawnedItemsSave.Positions, pack.IsOfFinds ? FindRadius : OreRadius);
        Add(CollectionsMarshal.AsSpan(_uniqueFinds), FindRadius);
        Add(Places, FindRadius);

        // Each cell of an activated tile calls this, so it skips the rest of the map at about a nanosecond per object.
        void Add(ReadOnlySpan<Vector2> positions, float radius)
        {
            var reach = area.Size / 2 + new Vector2(radius);
            foreach (var position in positions)
                if (MathF.Abs(position.Y - middle.Y) < reach.Y && MathF.Abs(position.X - middle.X) < reach.X)
                    found.Add(Rect.FromCenter(position, new(2 * radius)));
        }
    }

    /// <summary>Counts the ore and the finds between two heights in each square of ground. The next call reuses the dictionary.</summary>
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

    /// <summary>Moves each position that is too close to something else to the nearest free rock, if there is any nearby.</summary>
    public List<Vector2> Spread(DS_TerrainSpawnedItemPack pack, List<Vector2> positions)
    {
        var hollows = GlobalDataSets.TryGetDataSet<DS_MapHollows>();
        Vector2[] taken = [.. FindsExceptOf(pack)];
        var laid = new List<Vector2>(positions.Count);
        foreach (var position in positions)
        {
            var wanted = position;
            // An object in a cave would later be moved into the wall, so use that position.
            if (hollows?.TryFindRockBeside(wanted, out var inRock) == true) wanted = inRock;
            // Round before the check. Otherwise, rounding could move it into a cave, and then it would be moved again.
            laid.Add(_ways.Select(way => DS_TerrainSpawnedItemPack.Round(wanted + way * Room)).Where(IsRock).Where(IsFree)
                .DefaultIfEmpty(wanted).First());
        }
        return laid;

        bool IsRock(Vector2 place) => hollows?.IsRockLeft(place) != false;
        bool IsFree(Vector2 place) => taken.Concat(laid).All(other => Vector2.Distance(other, place) > Room * 0.99f);
    }

    /// <summary>Moves the ore of a density curve away from existing ore.</summary>
    public List<Vector2> Loosen(MineResourcePlacementCurve placement, List<Vector2> ores)
    {
        var (halfWidth, height) = (placement.HorizontalBoundWidth, placement.Range);
        return ores.ConvertAll(OreIn(new(-halfWidth, placement.StartDepth - height, halfWidth * 2, height)).Settle);
    }

    public OreSpacing OreIn(Rect area, DS_MapHollows? ground = null)
    {
        var spacing = new OreSpacing(area, ground);
        foreach (var pack in _packs)
            if (!pack.IsOfFinds) spacing.Add(pack.SpawnedItemsSave.Positions);
        return spacing;
    }

    IEnumerable<Vector2> FindsExceptOf(DS_TerrainSpawnedItemPack? own) =>
        [.. Places, .. _uniqueFinds,
            .. _packs.Where(pack => pack != own && pack.IsOfFinds).SelectMany(pack => pack.SpawnedItemsSave.Positions)];
}
