namespace Blastrix;

/// <summary>Which kind of ground fills each whole point of the world, also where its cells don't exist now.</summary>
public static class OccupiedWorldPositions
{
    static DictionaryDataSet<Vector2Int, ItemKeyProvider> Kinds => GlobalDataSets.GetOrAddDataset<DictionaryDataSet<Vector2Int, ItemKeyProvider>>();

    /// <summary>Marks all points of a rectangle, its borders included. Who comes last wins.</summary>
    public static void Register(Rect area, ItemKeyProvider kind, List<Vector2Int>? points = null)
    {
        var kinds = Kinds.Dictionary;
        var (min, max) = (area.Min, area.Max);
        for (var x = min.X.RoundToInt(); x <= max.X.RoundToInt(); x++)
            for (var y = min.Y.RoundToInt(); y <= max.Y.RoundToInt(); y++)
            {
                kinds[new(x, y)] = kind;
                points?.Add(new(x, y));
            }
    }

    public static void Clear() => Kinds.Dictionary.Clear();

    public static void Forget(List<Vector2Int> points)
    {
        foreach (var point in points) Kinds.Remove(point);
        points.Clear();
    }

    /// <summary>The extent that an actor carries as a variable, in the world.</summary>
    public static Rect AreaOf(IActor actor, Transform space)
    {
        var bounds = actor.GetDataSet<IVar<Bounds>>().Value;
        var center = space.TransformPoint(bounds.Center);
        return new(center.X - bounds.Extents.X, center.Y - bounds.Extents.Y, bounds.Size.X, bounds.Size.Y);
    }
}
