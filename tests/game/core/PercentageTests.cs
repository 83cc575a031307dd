/*
 * Checks that a single percentage drives the look of a unit: sprite tint, material colour and
 * renderer properties. The first test writes the percentage straight into the data set and reads
 * the renderer and the material back, the second lets states set it, and the third starts from a
 * map state and goes on with the data set's own fades. Time passes through the game's clock in
 * Seconds, so what is expected of a fade depends on the seconds run before it.
 */
using Engine;

namespace Blastrix.Tests;

public class PercentageTests : Yard
{
    /// <summary>
    /// No colour is given for the sprite pack, so its default applies: the tests expect 0.65 red at
    /// percentage 0. Glass, Shine and Glow state their own ends.
    /// </summary>
    const string dressed = """
        "SpriteRenderer",
        { "type": "PercentageEffectedObjectsManifest",
          "SpritePacks": [{ "Objects": ["SpriteRenderer"] }], "ColoredMaterials": [{ "Objects": ["Glass"], "DeActiveColor": "#000000" }],
          "RendererMaterialFloatPacks": [{ "Objects": ["SpriteRenderer"], "floatString": "Shine", "Start": 2, "End": 12 }],
          "RendererMaterialColorPacks": [{ "Objects": ["SpriteRenderer"], "colorString": "Glow", "DeActiveColor": "#000000" }] }
        """;

    static readonly ContentFile glass = ContentFile.FromText("Glass.json", """{ "type": "Material" }""");

    /// <summary>
    /// Shine is 2 + 10 * percentage, so -0.2 gives 0 and 1.5 gives 17. The sprite's red is 0.65 +
    /// 0.35 * percentage with the percentage held between 0 and 1, so 0.5 gives 0.825. Glow runs
    /// from black to full red in the same clamped way.
    /// </summary>
    [Theory]
    [InlineData(-0.2f, 0, 0.65f, 0)]
    [InlineData(0.5f, 7, 0.825f, 0.5f)]
    [InlineData(1.5f, 17, 1, 1)]      // colours are clamped, numbers are not
    public void One_percentage_drives_colours_and_numbers_of_single_renderers(float percentage, float shine, float color, float glow)
    {
        var unit = Unit(components: dressed, others: [glass]);
        var renderer = unit.GetComponent<SpriteRenderer>()!;
        var own = new PropertySet();
        // A property that no pack names, to show at the end that clean-up leaves foreign values
        // alone.
        own.SetFloat("Other", 3);
        renderer.SetProperties(own);
        var material = renderer.SharedMaterial;
        Assert.Equal(Color.White, renderer.Color);

        unit.GetDataSet<PercentageEffectedObjectsDataset>().Percentage = percentage;
        renderer.GetProperties(own);
        Assert.Equal((shine, color, glow), (own.GetFloat("Shine"), renderer.Color.R, own.GetColor("Glow").R));
        // Renderer values travel in the property set, so the shared material must not be swapped
        // for a copy. Glass is different: there the colour of the material asset itself changes.
        Assert.Same(material, renderer.SharedMaterial);
        Assert.Equal(glow, Assets.Find<Material>("Glass")!.GetColor(PropertyId.Of("_BaseColor")).R);

        // Removing the data takes Shine and Glow out of the property set but keeps Other at 3.
        unit.GetDataSet<PercentageEffectedObjectsDataset>().OnRemoveData(unit);
        renderer.GetProperties(own);
        Assert.Equal((false, false, 3f), (own.Has("Shine"), own.Has("Glow"), own.GetFloat("Other")));
    }

    [Fact]
    public void A_percentage_can_be_constant_or_follow_a_curve()
    {
        var unit = Unit(components: dressed, children: """
            { "name": "Stay", "components": [{ "type": "PercentageEffectedControlState", "value": 0.3 }] },
            { "name": "Flash", "components": [{ "type": "PercentageEffectedControlState", "animate": true, "durationTimer": { "duration": 0.5 },
                "animationCurve": [[0, 0], [0.5, 1, "Linear"], [1, 0.25, "Linear"]] }] }
            """, others: [glass]);
        var look = unit.GetDataSet<PercentageEffectedObjectsDataset>();
        var (stay, flash) = (State("Stay"), State("Flash"));
        stay.CheckoutEnter(unit);
        // A constant value applies on entering, without a frame in between, and the state does not
        // finish by itself.
        Assert.Equal((0.3f, false), (look.Percentage, stay.IsFinished));
        flash.CheckoutEnter(unit);
        game.Seconds(0.25f);
        // A quarter of a second is half of the 0.5 duration, where the curve peaks at 1. The
        // tolerance allows for the frame not landing exactly on the peak.
        Assert.Equal(1, look.Percentage, 0.1f);
        // 0.55 seconds in total lie past the duration, so the value rests exactly on the last key,
        // 0.25.
        game.Seconds(0.3f);
        Assert.Equal((0.25f, true), (look.Percentage, flash.IsFinished));

        MonoStateComponent State(string name) => unit.transform.Find(name)!.GetComponent<MonoStateComponent>()!;
    }

    [Fact]
    public void A_group_fades_once_the_map_has_loaded_and_a_new_fade_replaces_the_old_one()
    {
        // Loading is already active when the state is entered, so the fade has to wait: a whole
        // second later the percentage is still 1.
        var maps = new DS_MapLogic { MapLoadingActive = true };
        GlobalDataSets.SetDataSet(maps);
        var unit = Unit(components: """
            "SpriteRenderer", { "type": "BrixPercentageEffectedObjectsManifest", "SpritePacks": [{ "Objects": ["SpriteRenderer"] }] }
            """, children: """{ "name": "Arrive", "components": ["State_MapPercentageEffected"] }""");
        var look = unit.GetDataSet<BrixPercentageEffectedObjectsDataset>();
        unit.GetComponentInChildren<State_MapPercentageEffected>()!.CheckoutEnter(unit);
        game.Seconds(1);
        Assert.Equal(1, look.Percentage);

        maps.MapLoadingActive = false;
        game.Seconds(0.53f);
        // 0.825 is 0.65 + 0.35 * 0.5, so the fade is about half way here. DoActivate then
        // interrupts it, and the old fade must not go on writing its own values.
        Assert.Equal(0.825f, unit.GetComponent<SpriteRenderer>()!.Color.R, 0.02f);
        look.DoActivate();
        game.Seconds(0.6f);
        Assert.Equal(1, look.Percentage);

        // Both calls come within one frame. If the first fade survived the second call, the
        // percentage would have left 1 after 0.2 seconds.
        look.DoDeActivate();
        look.DoActivate();
        game.Seconds(0.2f);
        Assert.Equal(1, look.Percentage);
    }
}
