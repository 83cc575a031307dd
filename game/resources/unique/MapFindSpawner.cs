namespace Blastrix;

/// <summary>The base of actors that put finds on the map at given depths, and remove them when they stop.</summary>
public abstract class MapFindSpawner : Actor
{
    /// <summary>A find lies at a whole x from minus this up to, but not including, this.</summary>
    const int Reach = 10;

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
        var clone = Objects.Clone(blueprint, new(Chance.Range(-Reach, Reach), -depth, 0), Quaternion.Identity);
        clone.name = findName;
        _actors.Add(clone.GetComponent<IActor>()!);
        return _actors[^1];
    }

    static void Remove(IActor find)
    {
        if (!find.IsAlive()) return;
        find.StopIfNot();
        find.sceneObject.Destroy();
    }
}
