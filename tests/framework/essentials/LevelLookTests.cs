/*
 * Checks what a level changes about its look when it is entered: the surroundings' light and fog,
 * and the materials of tagged objects. Both tests load small scenes from JSON, switch to them with
 * Enter and compare global state or renderers afterwards. Material changes depend on a global data
 * set and an event, so the second test goes through them in a fixed order: unprepared level,
 * event, prepared level.
 */
namespace Norvane.Tests;

public class LevelLookTests : GameTest
{
    /// <summary>
    /// Runs a few frames after the load so that the scene's components have had time to act before
    /// anything is compared.
    /// </summary>
    void Enter(string level)
    {
        _ = Scenes.Load(level);
        game.Frames(3);
    }

    [Fact]
    public void Each_level_has_its_own_light()
    {
        Content.Load(
            [ContentFile.FromText("Dusk.json", """{ "type": "LightConfiguration", "AmbientLight": "#804020", "Fog": true }"""),
             ContentFile.FromText("Own.json", """{ "scene": [{ "name": "Light", "components": [{ "type": "LevelLightingKeeper", "EquatorColor": "#ff0000", "Fog": true, "FogEndDistance": 50 }] }] }"""),
             ContentFile.FromText("Shared.json", """
                { "scene": [{ "name": "Light", "components": [{ "type": "LevelLightingKeeper", "UseConfiguration": true, "LightConfiguration": "Dusk", "EquatorColor": "#00ff00" }] }] }
                """),
             ContentFile.FromText("Plain.json", """{ "scene": [{ "name": "Light" }] }""")], typeof(Actor).Assembly);
        Enter("Own");
        Assert.Equal((true, 50, new Color(1, 0, 0)), (Surroundings.HasFog, Surroundings.FogEnd, Surroundings.EquatorColor));
        // With UseConfiguration on, the values come from Dusk and the component's own green
        // EquatorColor is ignored. Dusk names no equator colour, so white is expected. The cast to
        // Color32 compares whole bytes, #804020 being 0x80, 0x40, 0x20.
        Enter("Shared");
        Assert.Equal((true, new Color32(0x80, 0x40, 0x20), Color.White),
            (Surroundings.HasFog, (Color32)Surroundings.AmbientLight, Surroundings.EquatorColor));
        // A level without a keeper must not inherit the fog or the amber light of the one before
        // it.
        Enter("Plain");
        Assert.Equal((false, Color.White), (Surroundings.HasFog, Surroundings.AmbientLight));
    }

    [Fact]
    public void Objects_get_the_materials_that_their_level_sets_for_their_tag()
    {
        Content.Load(
            [ContentFile.FromText("keys.json", """{ "list": "EventKey", "assets": ["Dress"] }"""),
             ContentFile.FromText("stuff.json", """{ "list": "Material", "assets": ["Wood", "Steel", "Ice"] }"""),
             ContentFile.FromText("looks.json", """
                { "list": "TagMaterialConfiguration", "assets": [
                    { "name": "Usual", "TagMaterialPairs": [{ "Tag": "Door", "Materials": ["Wood"] }, { "Tag": "Lamp", "Materials": ["Steel"] }] },
                    { "name": "Winter", "TagMaterialPairs": [{ "Tag": "Door", "Materials": ["Ice", "Wood"] }] }] }
                """),
             ContentFile.FromText("Thing.json",
                 """{ "blueprint": { "components": ["SpriteRenderer", { "type": "TagMaterialObject", "tag": "Door" }] } }"""),
             ContentFile.FromText("House.json", """
                { "scene": [
                    { "name": "Looks", "components": [{ "type": "TagMaterialHandler", "initializeASAP": true, "configurations": ["Usual", "Winter"], "materialApplyEvent": { "key": "Dress", "address": "Global" } }] },
                    { "blueprint": "Thing", "name": "Door" }, { "blueprint": "Thing", "name": "Lamp", "set": { "TagMaterialObject.tag": "Lamp" } }, { "blueprint": "Thing", "name": "Tree", "set": { "TagMaterialObject.tag": "Tree" } }] }
                """)], typeof(Actor).Assembly);
        // This data set does not say yet that the level is prepared, so the objects stay bare
        // after loading, even with initializeASAP, until Dress is raised.
        var level = new GameModeDataSet();
        GlobalDataSets.SetDataSet(level);
        Enter("House");
        Assert.Equal("Door: Lamp: Tree:", Worn());
        // Later configurations replace earlier ones tag by tag: Winter's Ice and Wood win for
        // Door, Lamp keeps Steel from Usual, and Tree has no pair and stays bare.
        EventRegistry.Raise("Dress");
        Assert.Equal("Door:Ice,Wood Lamp:Steel Tree:", Worn());

        // Actors that are created later find the level already prepared.
        level.IsPrepared = true;
        // Renaming the clone does not matter, as its tag is still Door from the blueprint. It gets
        // Door's materials without another event.
        Objects.Clone(Assets.Find<SceneObject>("Thing")!).name = "Gate";
        game.Frames(1);
        Assert.EndsWith("Gate:Ice,Wood", Worn());
        // The data set outlives the scene change and still says prepared, so the new objects are
        // dressed without the event. Gate went away with the old scene.
        Enter("House");
        Assert.Equal("Door:Ice,Wood Lamp:Steel Tree:", Worn());

        // Lists each renderer as name, colon and material names. Nothing after the colon means
        // that no material was set.
        static string Worn() => string.Join(' ', Objects.FindAll<SpriteRenderer>()
            .Select(thing => thing.name + ":" + string.Join(',', thing.SharedMaterials.Select(material => material.name))));
    }
}
