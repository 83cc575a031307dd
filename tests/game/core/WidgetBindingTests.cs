/*
 * Checks components that derive a scale, a shadow, a position or a camera's sway from something
 * else. Each test describes its objects in JSON, and Place puts them under a canvas, clones the
 * whole and returns the one component under test. Some frames pass before anything is changed, so
 * that the components have started with their first values.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>Components that make a widget or a camera follow another object.</summary>
public class WidgetBindingTests : GameTest
{
    static T Place<T>(string children) where T : Component
    {
        GameContent.Load(ContentFile.FromText("Bench.json", $$"""
            { "blueprint": { "rect": "Fill", "components": [{ "type": "Canvas", "order": 5 }], "children": [{{children}}] } }
            """));
        return Objects.Clone(Assets.Find<SceneObject>("Bench")!).GetComponentInChildren<T>()!;
    }

    /// <summary>
    /// The target grows from 200 by 100 to 400 by 150, which gives the ratios 2 and 1.5. Keeping
    /// the aspect applies the smaller or the larger one to both axes; otherwise each axis takes its
    /// own.
    /// </summary>
    [Theory]
    [InlineData("Min", true, 1.5f, 1.5f)]
    [InlineData("Max", true, 2, 2)]
    [InlineData("Min", false, 2, 1.5f)]
    public void A_bound_scale_follows_the_size(string mode, bool keepsAspect, float x, float y)
    {
        var binder = Place<RectScaleBinder>($$"""
            { "name": "Target", "rect": [0, 0, 200, 100], "children": [{ "name": "Bound", "components": [
                { "type": "RectScaleBinder", "targetRect": "..", "bindMode": "{{mode}}", "preserveAspectRatio": {{(keepsAspect ? "true" : "false")}} }] }] }
            """);
        game.Frames(2);
        ((RectTransform)binder.transform.Parent!).SizeDelta = new(400, 150);
        game.Frames();
        Assert.Equal(0, Vector2.Distance(new(x, y), binder.transform.LocalScale.XY()), 0.001f);
    }

    [Fact]
    public void A_turned_widget_still_casts_its_shadow_downwards()
    {
        var shadow = Place<WidgetShadow>("""
            { "name": "Rock", "rect": [0, 0, 100, 100], "rotation": 90, "components": ["Image", "WidgetShadow", "ShadowDirectionKeeper"] }
            """);
        game.Frames(2);
        // The distance is in the widget's own axes: turned by 90 degrees, (-0.5, 0) points down on
        // the screen.
        Assert.Equal(0, Vector2.Distance(new(-0.5f, 0), shadow.EffectDistance), 0.001f);
    }

    [Fact]
    public void A_note_is_dragged_by_its_button_and_stays_on_the_screen()
    {
        var note = Place<RectTransformDragger>("""
            { "name": "Note", "rect": [0, 0, 200, 100], "components": [{ "type": "RectTransformDragger", "target": "." }],
              "children": [{ "name": "Face", "rect": "Fill", "components": ["Image", "Button"] }] }
            """).transform;
        var (x, y) = (Screen.Center.X, Screen.Center.Y);
        var script = PlayScript.Parse(
            $"wait 2 frames\npress {x + 50} {y}\nwait 2 frames\nmove {x + 350} {Screen.Height - 1} 0.2\nwait 0.3\nrelease");
        script.Start();
        game.Seconds(1);
        // The pointer moves 300 to the right from where it took hold, and so does the note.
        // Upwards its centre stops half its height, 50, below the screen's edge.
        Assert.Equal(0, Vector2.Distance(new(300, Screen.Height / 2 - 50), note.LocalPosition.XY()), 1f);
    }

    [Fact]
    public void Shake_clips_add_up_by_weight_and_the_camera_gets_its_own_sway_back()
    {
        var director = Place<TimelineDirector>("""
            { "name": "View", "components": [{ "type": "RigCamera", "swayAmplitude": 0.25 }] },
            { "name": "Rig", "components": [{ "type": "Camera", "enabled": false }, "CameraRig"] },
            { "name": "Scene", "components": [{ "type": "TimelineDirector", "tracks": [{ "type": "CameraShakeTrack", "Clips": [
                { "From": 0, "To": 2, "FadeOut": 2, "template": { "amplitude": 2 } },
                { "From": 0, "To": 2, "FadeIn": 2, "template": { "amplitude": 4 } }] }] }] }
            """);
        game.Frames(2);
        director.Play();
        game.Seconds(1);
        var camera = Objects.FindFirst<RigCamera>()!;
        // After one of two seconds both fades are halfway: 0.5 * 2 + 0.5 * 4 = 3.
        Assert.Equal(3, camera.SwayAmplitude, 0.05f);
        game.Seconds(1.2f);
        Assert.Equal(0.25f, camera.SwayAmplitude);
    }
}
