/*
 * Checks how places in the world and on a canvas are turned into each other, how a label follows
 * an object, and how states and clips set up a canvas. A fixed camera serves as the reference:
 * expected places come from its own WorldToScreenPoint and are compared with Near, which allows a
 * hundredth of a unit. Tests that need an actor build it with Unit, and the camera has to exist
 * before that.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class CanvasTests : Yard
{
    static void Near(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 0.01f, $"{actual} is not {expected}");

    static Camera Camera()
    {
        var camera = new SceneObject("Camera").AddComponent<Camera>();
        camera.transform.Position = new(3, -20, -15);
        return camera;
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_point_of_the_world_leads_to_the_canvas_and_back(bool isInWorld)
    {
        var camera = Camera();
        var canvas = new SceneObject("Canvas").AddComponent<Canvas>();
        canvas.IsInWorld = isInWorld;
        // A canvas in the world is put at depth -2, between the camera at -15 and the target at 0,
        // and shrunk to a hundredth.
        if (isInWorld) (canvas.transform.Position, canvas.transform.LocalScale) = (new(3, -20, -2), new(0.01f));
        var data = new DS_Canvas { Canvas = canvas }; // it has not been installed

        var target = new Vector3(4, -22, 0);
        var place = data.GetWorldToCanvasOrientatedWorldPosition(target);
        // A place on a screen canvas is already in screen units, whereas one in the world must be
        // projected first. Depth is dropped, since only the position on the screen has to agree.
        Near(camera.WorldToScreenPoint(target) with { Z = 0 }, (isInWorld ? camera.WorldToScreenPoint(place) : place) with { Z = 0 });
        var sight = data.GetLocalPointToRay(canvas.Rect.InverseTransformPoint(place));
        // Follows the ray back to the target's depth: the distance along it is the missing depth
        // divided by the ray's depth per unit. It must arrive at the target again.
        Near(target, sight.At((target.Z - sight.Origin.Z) / sight.Direction.Z));
    }

    /// <summary>
    /// The "IfVisible" states follow only while the group's alpha is above zero, so 0.01 is enough
    /// and 0 is not. The other states take no group and follow at alpha 0 as well.
    /// </summary>
    [Theory]
    [InlineData("EnUIWorldObjectFollowState", 0, true)]
    [InlineData("EnUIWorldFollowIfVisibleState", 0, false)]
    [InlineData("EnUIWorldFollowIfVisibleState", 0.01f, true)]
    [InlineData("UIWorldObjectFollowState", 0, true)]
    [InlineData("UIWorldFollowIfVisibleState", 0, false)]
    [InlineData("UIWorldFollowIfVisibleState", 0.01f, true)]
    public void A_name_stays_over_its_owner(string state, float alpha, bool follows)
    {
        var camera = Camera();
        GlobalDataSets.SetDataSet(new EnCameraDataset { GamePlayCamera = camera, InitialCameraKey = DataAsset.Make<GenericKey>("Near") });
        // Ends with a comma, so that it fits before the next field, and is empty for states
        // without a group.
        var group = state.Contains("Visible", StringComparison.Ordinal) ? "\"canvasGroup\": \"/Sheet\"," : "";
        var unit = Unit(
            $$"""{ "type": "{{state}}", {{group}} "followedTransform": "/Look", "followingTransform": "/Sheet/Name", "offset": [0, 1, 0] }""",
            """{ "type": "MNF_Canvas", "Canvas": "Sheet" }, { "type": "MNF_Canvas", "installGlobal": true, "Canvas": "Sheet" }""",
            $$"""{ "name": "Sheet", "components": ["Canvas", { "type": "CanvasGroup", "alpha": {{alpha}} }], "children": [{ "name": "Name", "rect": [0, 0, 10, 10] }] }""");
        var look = unit.transform.Find("Look")!;
        var name = unit.transform.Find("Sheet/Name")!;
        var before = name.Position;
        look.Position = new(4, -22, 0);
        game.Frames(2);
        // The offset of 1 lifts the owner's -22 to -21 before projection. A label that does not
        // follow must stay exactly where it was.
        Near(follows ? camera.WorldToScreenPoint(new(4, -21, 0)) with { Z = 0 } : before, name.Position);
    }

    [Fact]
    public void A_clip_moves_a_canvas_to_the_front_and_a_state_gives_it_the_main_camera()
    {
        var camera = Camera();
        var unit = Unit("""{ "type": "SetWorldCanvasCameraState", "canvas": "/Sheet" }""", children: """
            { "name": "Sheet", "components": [
                "Canvas", { "type": "AnimationCanvasProxy", "canvas": "." }, { "type": "ClipPlayer", "clips": { "Rise": "Rise" } }] }
            """, others: ContentFile.FromText("Rise.json",
                """{ "type": "AnimationClip", "tracks": { "AnimationCanvasProxy.Sorting": [[0, 1], [0.5, 5, "Linear"]] } }"""));
        unit.GetComponentInChildren<ClipPlayer>()!.Play("Rise");
        // The sorting track rises from 1 to 5 within 0.5 seconds, so after one second the order
        // holds its last value, 5.
        game.Seconds(1);
        var canvas = unit.GetComponentInChildren<Canvas>()!;
        Assert.Equal((camera, 5), (canvas.Camera, canvas.Order));
    }
}
