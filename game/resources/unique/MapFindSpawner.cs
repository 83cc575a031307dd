namespace Blastrix;

/// <summary>Base class for actors that place finds on the map at given depths, and remove them when they stop.</summary>
public abstract class MapFindSpawner : Actor
{
    /// <summary>Finds are at whole x coordinates from minus this (inclusive) to this (exclusive).</summary>
    const int Reach = 10;

    /// <summary>The centre of a find and the corners of its sprite.</summary>
    static readonly Vector2[] _around = [Vector2.Zero, new(-0.7f, -0.7f), new(-0.7f, 0.7f), new(0.7f, -0.7f), new(0.7f, 0.7f)];

    /// <summary>The changes in height that are tried in turn.</summary>
    static readonly int[] _shifts = [0, 1, -1, 2, -2, 3, -3];

    readonly List<IActor> _actors = [];

    protected override void OnStop()
    {
        base.OnStop();
        foreach (var find in _actors) Guard.Run(Remove, find, this);
        _actors.Clear();
    }

    /// <summary>Returns the clone's actor, which is not initialized yet.</summary>
    protected IActor Place(SceneObject blueprint, float depth, string findName)
    {
        var place = DrawPlace(depth);
        GlobalDataSets.TryGetDataSet<DS_TerrainSpawnedResourcesGlobal>()?.FindSpacing.AddUnique(place);
        RelicRenderer.RemoveBehind(place);
        var clone = Objects.Clone(blueprint, place.XYZ(), Quaternion.Identity);
        clone.name = findName;
        _actors.Add(clone.GetComponent<IActor>()!);
        return _actors[^1];
    }

    /// <summary>
    /// Avoids caves, hard rock and bedrock if possible, and keeps away from other finds. If there is no room at that depth, it is placed
    /// slightly above or below it.
    /// </summary>
    static Vector2 DrawPlace(float depth)
    {
        var ground = GlobalDataSets.TryGetDataSet<DS_MapHollows>();
        var spacing = GlobalDataSets.TryGetDataSet<DS_TerrainSpawnedResourcesGlobal>()?.FindSpacing;
        var (best, mostRoom) = (Array.Empty<Vector2>(), 0f);
        foreach (var shift in _shifts)
        {
            var soft = Enumerable.Range(-Reach, 2 * Reach).Select(x => new Vector2(x, shift - depth))
                .Where(place => _around.All(offset => ground?.IsSoftRock(place + offset) == true));
            if (soft.GroupBy(place => spacing?.RoomAt(place) ?? FindSpacing.Room).MaxBy(places => places.Key) is not { } free
                || free.Key <= mostRoom) continue;
            (best, mostRoom) = ([.. free], free.Key);
            if (mostRoom >= FindSpacing.Room) break;
        }
        return best.Length == 0 ? new(Chance.Range(-Reach, Reach), -depth) : best[Chance.Range(0, best.Length)];
    }

    static void Remove(IActor find)
    {
        if (!find.IsAlive()) return;
        find.StopIfNot();
        find.sceneObject.Destroy();
    }
}
