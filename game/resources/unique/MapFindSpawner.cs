namespace Blastrix;

/// <summary>Base class for actors that place finds on the map at given depths, and remove them when they stop.</summary>
public abstract class MapFindSpawner : Actor
{
    /// <summary>Finds are at whole x coordinates from minus this (inclusive) to this (exclusive).</summary>
    const int Reach = 10;

    /// <summary>The centre of a find and the corners of its sprite.</summary>
    static readonly Vector2[] _around = [Vector2.Zero, new(-0.7f, -0.7f), new(-0.7f, 0.7f), new(0.7f, -0.7f), new(0.7f, 0.7f)];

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
        var place = new Vector2(DrawX(depth), -depth);
        GlobalDataSets.TryGetDataSet<DS_TerrainSpawnedResourcesGlobal>()?.FindSpacing.AddUnique(place);
        RelicRenderer.RemoveBehind(place);
        var clone = Objects.Clone(blueprint, place.XYZ(), Quaternion.Identity);
        clone.name = findName;
        _actors.Add(clone.GetComponent<IActor>()!);
        return _actors[^1];
    }

    /// <summary>Avoids caves, hard rock and bedrock if possible, and keeps as far as possible from other finds.</summary>
    static int DrawX(float depth)
    {
        var ground = GlobalDataSets.TryGetDataSet<DS_MapHollows>();
        int[] soft = [.. Enumerable.Range(-Reach, 2 * Reach).Where(x => _around.All(offset => ground?.IsSoftRock(offset + new Vector2(x, -depth)) == true))];
        if (soft.Length == 0) return Chance.Range(-Reach, Reach);
        var spacing = GlobalDataSets.TryGetDataSet<DS_TerrainSpawnedResourcesGlobal>()?.FindSpacing;
        int[] free = [.. soft.GroupBy(x => spacing?.RoomAt(new(x, -depth))).MaxBy(places => places.Key)!];
        return free[Chance.Range(0, free.Length)];
    }

    static void Remove(IActor find)
    {
        if (!find.IsAlive()) return;
        find.StopIfNot();
        find.sceneObject.Destroy();
    }
}
