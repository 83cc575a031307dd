namespace Blastrix;

/// <summary>The base of actors that put finds on the map at given depths, and remove them when they stop.</summary>
public abstract class MapFindSpawner : Actor
{
    /// <summary>A find lies at a whole x from minus this up to, but not including, this.</summary>
    const int Reach = 10;

    /// <summary>The centre of a find and the corners of its picture.</summary>
    static readonly Vector2[] around = [Vector2.Zero, new(-0.7f, -0.7f), new(-0.7f, 0.7f), new(0.7f, -0.7f), new(0.7f, 0.7f)];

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

    /// <summary>Keeps out of caves, hard rock and bedrock, unless the depth has nothing else.</summary>
    static int DrawX(float depth)
    {
        var ground = GlobalDataSets.TryGetDataSet<DS_MapHollows>();
        int[] soft = [.. Enumerable.Range(-Reach, 2 * Reach).Where(x => around.All(offset => ground?.IsSoftRock(offset + new Vector2(x, -depth)) == true))];
        return soft.Length > 0 ? soft[Chance.Range(0, soft.Length)] : Chance.Range(-Reach, Reach);
    }

    static void Remove(IActor find)
    {
        if (!find.IsAlive()) return;
        find.StopIfNot();
        find.sceneObject.Destroy();
    }
}
