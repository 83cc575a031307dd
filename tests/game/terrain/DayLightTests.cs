using Engine;

namespace Blastrix.Tests;

public class DayLightTests : Yard
{
    [Theory]
    [InlineData(-119.9f, "Dust", 3)]
    [InlineData(-120, "Sparks", 2)]
    public void Particles_depend_on_daylight(float height, string expected, float scale)
    {
        GlobalDataSets.SetDataSet(new DS_DayLight { DayLightReachDepthLimit = 120 });
        GlobalDataSets.SetDataSet<IGOPool>(new SceneObject("Pools").AddComponent<PMDefaultHandledSceneObjectPool>());
        Unit(
            states: """{ "type": "State_DayLightPlayParticle", "morningVfxData": { "key": "Day" }, "nightVfxData": { "key": "Night" } }""",
            components: """
                { "type": "ParticleManifest", "Key": "Day", "ParticlePacks": [{ "ParticleSceneObject": "Dust", "Scale": 3 }] },
                { "type": "ParticleManifest", "Key": "Night", "ParticlePacks": [{ "ParticleSceneObject": "Sparks", "Scale": 2 }] }
                """,
            others: [ContentFile.FromText("Dust.json", """{ "blueprint": { "components": ["GOPoolMember"] } }"""),
                ContentFile.FromText("Sparks.json", """{ "blueprint": { "components": ["GOPoolMember"] } }"""),
                ContentFile.FromText("Keys.json", """{ "list": "GenericKey", "assets": ["Day", "Night"] }""")]);
        Place(y: height);
        var effect = Objects.FindAll<Transform>().Last(place => place!.name.StartsWith(expected, StringComparison.Ordinal))!;
        Assert.Equal((height, scale), (effect.Position.Y, effect.LocalScale.X));
    }

    [Theory]
    [InlineData(-119, "Sun Day")]
    [InlineData(-121, "Lamp Night")]
    public void Objects_states_and_materials_depend_on_daylight(float height, string expected)
    {
        GlobalDataSets.SetDataSet(new DS_DayLight { DayLightReachDepthLimit = 120 });
        Unit("""
            { "type": "State_ActivateSceneObjectsBasedOnDayLight", "hasDayLightSceneObjects": ["/Sun"], "hasNoDayLightSceneObjects": ["/Lamp"] },
            { "type": "SM_DayLight", "hasDayLight": "/Day/EmptyState", "hasNoDayLight": "/Night/EmptyState" }
            """,
            children: """
                { "name": "Sun" }, { "name": "Lamp" }, { "name": "Day", "components": ["EmptyState"] }, { "name": "Night", "components": ["EmptyState"] },
                { "name": "Skin", "active": false, "components": ["SpriteRenderer",
                    { "type": "DayLightDependentRenderer", "hasDayLightMaterial": "Day", "hasNoDayLightMaterial": "Night" }] }
                """,
            others: [ContentFile.FromText("Looks.json", """{ "list": "Material", "assets": ["Day", "Night"] }""")]);
        var unit = Place(y: height);
        unit.transform.Find("Skin")!.sceneObject.SetActive(true);
        var shown = new[] { "Sun", "Lamp" }.Single(name => unit.transform.Find(name)!.sceneObject.ActiveSelf);
        var running = new[] { "Day", "Night" }.Single(name => unit.transform.Find(name)!.GetComponent<EmptyState>()!.IsRunning);
        Assert.Equal(expected, $"{shown} {running}");
        Assert.Equal(running, unit.GetComponentInChildren<SpriteRenderer>()!.SharedMaterial!.name);
    }
}
