using Engine;

namespace Blastrix.Tests;

/// <summary>A headless game without gravity, and actors with bodies that tests can move.</summary>
public abstract class Yard : GameTest
{
    /// <summary>Returns a content file of the real game.</summary>
    protected static ContentFile GameFile(string path) => new(path, Path.Combine(Folders.Content, path));

    /// <summary>Loads a blueprint "Unit" with the given states, and starts an actor of it.</summary>
    protected CoreActor Unit(string states = "", string components = "", string children = "", params ContentFile[] others)
    {
        Content.Load(
            [ContentFile.FromText("Unit.json", $$"""
                { "blueprint": {
                    "components": [
                      { "type": "CoreActor", "running": "Run" }, "CoreManifest", "BasePhysicsManifest",
                      { "type": "Body", "gravityScale": 0 }, { "type": "CircleCollider", "radius": 0.5 }, {{components}} ],
                    "children": [{ "name": "Run", "components": ["MultiStateComponent", "EmptyState", {{states}}] }, { "name": "Look" }, {{children}}] } }
                """), .. others], typeof(Actor).Assembly, typeof(BasePhysicsDataSet).Assembly, GetType().Assembly);
        return Place();
    }

    /// <summary>Starts another actor of the blueprint "Unit".</summary>
    protected static CoreActor Place(float x = 0, float y = 0)
    {
        var unit = Objects.Clone(Assets.Find<SceneObject>("Unit")!).GetComponent<CoreActor>()!;
        unit.transform.Position = new(x, y, 0);
        unit.InitializeIfNot();
        unit.BeginIfNot();
        return unit;
    }
}
