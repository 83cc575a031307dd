namespace Norvane;

/// <summary>Makes the pools of what a level needs from its first second on, while the player still waits for the start.</summary>
public class MainPools : Component
{
    [Authored] EventField _generateMainPools = new();
    [Authored] List<SceneObject> _blueprints = [];

    protected override void WhenCreated() => _generateMainPools.Register(null, Generate);
    protected override void WhenDestroyed() => _generateMainPools.Unregister(null, Generate);

    void Generate(EventArgs args) => Fill();

    /// <summary>Creates the pools, and gives an idle object to each that has been emptied.</summary>
    public void Fill()
    {
        foreach (var blueprint in _blueprints)
            if (DefaultPoolProvider.GetGOPool()!.GetOrAddPool(blueprint) is { HasAvailableObject: false } pool) pool.SetPooledSceneObjectCount(1);
    }
}
