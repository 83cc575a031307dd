namespace Blastrix;

/// <summary>The kind of ground at each whole coordinate of the world, including cells that do not exist at the moment.</summary>
public static class OccupiedWorldPositions
{
    static DictionaryDataSet<Vector2Int, ItemKeyProvider> Kinds =>
        GlobalDataSets.GetOrAddDataset<DictionaryDataSet<Vector2Int, ItemKeyProvider>>();

    /// <summary>Registers all points of a rectangle, including its borders. The last registration of a point wins.</summary>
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

    /// <summary>The rectangle that an actor has as a variable, in world space.</summary>
    public static Rect AreaOf(IActor actor, Transform space)
    {
        var bounds = actor.GetDataSet<IVar<Bounds>>().Value;
        var center = space.TransformPoint(bounds.Center);
        return new(center.X - bounds.Extents.X, center.Y - bounds.Extents.Y, bounds.Size.X, bounds.Size.Y);
    }
}
