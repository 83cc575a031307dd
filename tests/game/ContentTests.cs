using Engine;
using Norvane;

namespace Blastrix.Tests;

public class ContentTests
{
    [Fact]
    public void Every_file_can_be_loaded_and_no_event_field_lacks_its_key()
    {
        using var game = new HeadlessHost();
        Content.Load(Folders.Content, System.Reflection.Assembly.Load("Norvane"), System.Reflection.Assembly.Load("Blastrix"));

        // Raising a field without a key is an error, so each of these would be a crash waiting.
        var fields = new List<(string Place, EventAddress Found)>();
        foreach (var asset in Assets.FindAll<EngineObject>())
            if (asset is DataAsset) Hooks.FindAll(asset, asset.GetType().Name, fields);
        var trees = Assets.FindAll<SceneObject>().Concat(Assets.FindAll<SceneAsset>().SelectMany(scene => scene.Roots));
        foreach (var component in trees.SelectMany(tree => tree.GetComponentsInChildren<Component>(includeInactive: true)))
            Hooks.FindAll(component, component.GetType().Name, fields);
        Assert.NotEmpty(fields);
        Assert.Empty(fields.Where(field => !field.Found.HasEventKey && !field.Found.IsOptional).Select(field => field.Place).Distinct());
    }
}
