namespace Norvane;

/// <summary>Fills the pools that a level needs from its first second, during the loading time.</summary>
public class MainPools : Component
{
    [Authored] EventField _generateMainPools = new();
    [Authored] List<SceneObject> _blueprints = [];

    protected override void WhenCreated() => _generateMainPools.Register(null, Generate);
    protected override void WhenDestroyed() => _generateMainPools.Unregister(null, Generate);

    void Generate(EventArgs args) => Fill();

    /// <summary>Creates the pools, and adds an idle object to each pool that is empty.</summary>
    public void Fill()
    {
        foreach (var blueprint in _blueprints)
            if (DefaultPoolProvider.GetGOPool()!.GetOrAddPool(blueprint) is { HasAvailableObject: false } pool)
                pool.SetPooledSceneObjectCount(1);
    }
}
