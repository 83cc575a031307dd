/*
 * Checks widgets one at a time, from power bars and switches to scroll lists and tiled images. A
 * test writes the widget as JSON, Place clones it under a canvas of order 5 and hands back its
 * component, and the test then drives it by calls and by game time. Some tests set Clock.Scale to
 * 0 to show that a widget runs on unscaled time. Where a result is read with no frame in between,
 * the widget has to apply it at once.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>Widgets that only need a canvas.</summary>
public class WidgetTests : GameTest
{
    /// <summary>Creates objects from their JSON notation on a canvas and returns the first component of the type.</summary>
    T Place<T>(string children) where T : Component
    {
        GameContent.Load(ContentFile.FromText("Bench.json", $$"""
            { "blueprint": { "rect": "Fill", "components": [{ "type": "Canvas", "order": 5 }], "children": [{{children}}] } }
            """));
        return Objects.Clone(Assets.Find<SceneObject>("Bench")!).GetComponentInChildren<T>()!;
    }

    /// <summary>
    /// A cell holds perCell levels: level 7 with 2 per cell fills three cells and half of the
    /// fourth. A selection adds one level, so 3 with 3 per cell becomes 4 / 3, a full cell and
    /// 0.33. At level 5 of five single cells there is no room for a further one.
    /// </summary>
    [Theory]
    [InlineData(1, 3, false, "1 1 1 - -")]
    [InlineData(1, 3, true, "1 1 1 1 -")]
    [InlineData(1, 5, true, "1 1 1 1 1")]
    [InlineData(1, 0, false, "- - - - -")]
    [InlineData(2, 7, false, "1 1 1 0.5 -")]
    [InlineData(2, 7, true, "1 1 1 1 -")]
    [InlineData(3, 3, true, "1 0.33 - - -")]   // a second selection still previews one step
    public void A_power_bar_shows_its_level_and_previews_the_next(int perCell, int level, bool selects, string cells)
    {
        var bar = Place<BlastrixPowerBar>($$"""
            { "name": "Widget", "rect": "Fill",
              "components": [{ "type": "BlastrixPowerBar", "cellSubdivideCount": {{perCell}}, "bars": ["A", "B", "C", "D", "E", "F"] }],
              "children": [{{string.Join(',', "ABCDEF".Select(name => $$"""{ "name": "{{name}}", "blueprint": "UiPowerCell" }"""))}}] }
            """);
        var calls = new List<string>();
        bar.SetBarCount(5);
        // The second SetLevel comes after 0.2 seconds, while this one is still running, and this
        // callback must then stay silent.
        bar.SetLevel(5, () => calls.Add("replaced"));
        game.Seconds(0.2f);
        bar.SetLevel(level, () => calls.Add("done"));
        game.Seconds(1);
        for (var i = 0; selects && i < 2; i++) bar.SetSelected(level);

        Assert.Equal(["done"], calls);
        // The bar has six cells but a count of five, so the sixth is switched off and left out; a
        // dash stands for a cell that is shown but not active.
        Assert.Equal(cells, string.Join(' ', bar.Bars.Where(cell => cell.sceneObject.ActiveSelf)
            .Select(cell => cell.IsActive ? FormattableString.Invariant($"{cell.FillAmount:0.##}") : "-")));
    }

    [Fact]
    public void A_switch_mirrors_another_and_catches_up_after_being_hidden()
    {
        const string look = """
            "rect": "Fill", "components": ["CanvasGroup", "BlastrixSwitchButtonAnimation", { "type": "QuickAnimComponent", "playOnStart": false,
                "anims": [{ "name": "Active", "source": "TabPageOpened" }, { "name": "Inactive", "source": "TabPageClosing" }] }],
            "children": [{ "name": "Look", "rect": "Fill" }]
            """;
        var mirror = Place<BlastrixSwitchButtonAnimation>($$"""
            { "name": "Mirror", {{look}}, "set": { "BlastrixSwitchButtonAnimation.registerToAnotherSwitcher": true,
                "BlastrixSwitchButtonAnimation.registeredSwitcher": "/Leader" } },
            { "name": "Leader", {{look}}, "set": { "BlastrixSwitchButtonAnimation.isActive": true } }
            """);
        var leader = mirror.transform.Parent!.Find("Leader")!.GetComponent<BlastrixSwitchButtonAnimation>()!;
        var changes = new List<bool>();
        mirror.onIsActiveChanged += changes.Add;
        game.Frames(3);
        Assert.True(mirror.IsActive);

        // The leader is deactivated twice while its object is hidden: the mirror must report one
        // change only, and both must have faded out after the leader is shown again.
        leader.sceneObject.SetActive(false);
        leader.Deactivate();
        leader.Deactivate();
        leader.sceneObject.SetActive(true);
        game.Seconds(0.5f);
        Assert.Equal([false], changes);
        Assert.All([mirror, leader], button => Assert.Equal(0, button.GetComponent<CanvasGroup>()!.Alpha));
    }

    [Fact]
    public void A_section_folds_while_the_game_stands_still()
    {
        var section = Place<ExpandSection>("""
            { "name": "Widget", "rect": [0, 0, 1400, 0], "components": [{ "type": "ExpandSection", "expandButton": "Head", "verticalExpand": true,
                "verticalCollapsedSize": 200, "verticalExpandSize": 560, "expandedFadeGroups": ["Body"] }],
              "children": [{ "name": "Head", "rect": "Fill", "components": ["Button"] }, { "name": "Body", "rect": "Fill", "components": ["CanvasGroup"] }] }
            """);
        var (rect, body) = ((RectTransform)section.transform, section.GetComponentInChildren<CanvasGroup>()!);
        Clock.Scale = 0;
        section.Expand();
        game.Seconds(0.5f);
        Assert.Equal(new(1400, 560), rect.Size);
        Assert.Equal(1, body.Alpha);

        // The section is open now, so the click on its head has to close it, to a height of 200
        // rather than to nothing.
        section.GetComponentInChildren<Button>()!.Click();
        game.Seconds(0.5f);
        Assert.Equal(new(1400, 200), rect.Size);
        Assert.Equal(0, body.Alpha);
    }

    [Fact]
    public void A_button_hidden_during_its_click_animation_comes_back_at_full_size()
    {
        var button = Place<Button>("""{ "blueprint": "UiButton" }""");
        button.Click();
        game.Frames(4);
        Assert.True(button.transform.LocalScale.X < 1);
        button.sceneObject.SetActive(false);
        button.sceneObject.SetActive(true);
        // No frame runs after the object is shown again, so the scale must be reset by the hiding
        // or showing itself.
        Assert.Equal(Vector3.One, button.transform.LocalScale);
    }

    /// <summary>
    /// Without a loop the last point is held, here long after it was reached. A loop adds a third
    /// step of one second from 2 back to 0, so 2.5 seconds give 1. A delay of 1 leaves half a
    /// second for the first step, which gives 0.5.
    /// </summary>
    [Theory]
    [InlineData("\"looping\": false", 5, 2)]
    [InlineData("\"looping\": true", 2.5f, 1)]     // halfway back to the first point
    [InlineData("\"pingPong\": true", 1.25f, 1.75f)]
    [InlineData("\"delay\": 1", 1.5f, 0.5f)]
    public void A_script_animation_runs_through_its_points(string settings, float seconds, float scale)
    {
        var scaler = Place<ScalingScriptAnimation>($$"""
            { "name": "Widget", "rect": "Fill", "components": [{ "type": "ScalingScriptAnimation", "ease": "Linear", "ignoreTimeScale": true,
                "scales": [[0, 0, 0], [1, 1, 1], [2, 2, 2]], {{settings}} }] }
            """);
        Clock.Scale = 0;
        game.Seconds(seconds);
        Assert.Equal(scale, scaler.transform.LocalScale.X, 0.1f);
    }

    /// <summary>
    /// The value spans all five cells: 0.5 * 5 = 2.5, so two are full and the third is half full.
    /// Values outside 0 to 1 end in an entirely full or empty bar.
    /// </summary>
    [Theory]
    [InlineData(0.5f, new[] { 1, 1, 0.5f, 0, 0 })]
    [InlineData(1.7f, new float[] { 1, 1, 1, 1, 1 })]
    [InlineData(-0.3f, new float[] { 0, 0, 0, 0, 0 })]
    public void Cells_fill_one_after_another(float value, float[] fills)
    {
        var bar = Place<BrixSubProgressor>($$"""
            { "name": "Widget", "rect": "Fill",
              "components": [{ "type": "BrixSubProgressor", "progressorTargets": ["A/Fill", "B/Fill", "C/Fill", "D/Fill", "E/Fill"] }],
              "children": [{{string.Join(',', "ABCDE".Select(name => $$"""{ "name": "{{name}}", "blueprint": "RunEnergyCell" }"""))}}] }
            """);
        bar.SetValue(value);
        Assert.Equal(fills,
            bar.sceneObject.GetComponentsInChildren<ImageProgressorTarget>().Select(cell => cell.GetComponent<Image>()!.FillAmount));
    }

    [Fact]
    public void A_mark_moves_along_a_curve()
    {
        var mark = Place<CurveProgressorTarget>("""
            { "name": "Way", "components": [{ "type": "Spline", "points": ["From", "To"] }],
              "children": [{ "name": "From" }, { "name": "To", "position": [8, 4] }] },
            { "name": "Mark", "components": [{ "type": "CurveProgressorTarget", "spline": "/Way", "offset": 0.25 }] }
            """);
        mark.SetValue(0.5f);
        var way = mark.transform.Parent!.Find("Way")!;
        // The offset is added to the value: 0.5 + 0.25 = 0.75 of the way from (0, 0) to (8, 4) is
        // (6, 3), which TransformPoint turns from the spline's space into world space.
        Assert.Equal(0, Vector3.Distance(way.TransformPoint(new(6, 3, 0)), mark.transform.Position), 0.01f);
    }

    /// <summary>
    /// Two tiles shifted by a quarter are drawn as three pieces, 0.25 to 1, 0 to 1 and 0 to 0.25,
    /// together still two tiles. Only the fraction of the offset matters, so 1.25 gives the same.
    /// With zero tiles no vertices are added.
    /// </summary>
    [Theory]
    [InlineData(2, 0.25f, new[] { 0.25f, 1, 0, 1, 0, 0.25f })]
    [InlineData(2, 1.25f, new[] { 0.25f, 1, 0, 1, 0, 0.25f })]
    [InlineData(0, 0, new float[0])]
    public void Tiles_are_cut_at_the_edge(float across, float offset, float[] leftAndRightUs)
    {
        var (image, mesh) = (Place<ImageWithTileOffset>("""{ "name": "Widget", "rect": "Fill", "components": ["ImageWithTileOffset"] }"""),
            new CanvasMesh());
        (image.Tiling, image.TileOffset) = (new(across, 1), new(offset, 0));
        image.AddTiles(mesh, new(0, 0, 256, 128), new(0, 0, 1, 1));
        Assert.Equal(leftAndRightUs, mesh.Vertices.ToArray().Where((_, i) => i % 2 == 0).Select(vertex => vertex.Uv.X));
    }

    [Theory]
    [InlineData("true")]
    [InlineData("false")]
    public void A_rectangle_covers_its_target_whatever_its_anchors(string preservesAnchors)
    {
        var cover = Place<MatchRectTransformBounds>($$"""
            { "name": "Target", "rect": [300, -200, 100, 50], "scale": [2, 2] },
            { "name": "Widget", "rect": { "at": "UpperLeft", "size": [900, 900] }, "children": [{ "name": "Widget", "rect": { "at": "Upper", "across": 20 }, "components": [
                { "type": "MatchRectTransformBounds", "targetRect": "/Target", "preserveAnchors": {{preservesAnchors}} }] }] }
            """);
        // The target's size counts with its scale, 100 by 50 times 2, and the comparison is made
        // on the screen because the widget has another parent and other anchors.
        Assert.Equal(Rect.FromCenter(Screen.Center + new Vector2(300, -200), new(200, 100)), ((RectTransform)cover.transform).RectIn(null));
    }

    /// <summary>
    /// The content is 1000 high in a view of 400, so 600 can be scrolled, and its top lies at 500.
    /// A child top at 200 is 300 below that, half of the range, hence 0.5. At -400 it would take
    /// 900, more than there is, and the list stops at the bottom, 0.
    /// </summary>
    [Theory]
    [InlineData(500, 1)]
    [InlineData(200, 0.5f)]
    [InlineData(-400, 0)]
    public void A_list_scrolls_a_child_to_its_top(float childTop, float position)
    {
        var list = Place<ScrollList>($$"""
            { "name": "Widget", "rect": [0, 0, 400, 400], "components": [{ "type": "ScrollList", "content": "Content" },
                { "type": "ScrollRectScrollTo", "scrollRect": ".", "content": "Content", "viewPort": "." }],
              "children": [{ "name": "Content", "rect": [0, 0, 400, 1000], "children": [{ "name": "Row", "rect": [0, {{childTop - 50}}, 400, 100] }] }] }
            """);
        list.GetComponent<ScrollRectScrollTo>()!.ScrollTo((RectTransform)list.transform.Find("Content/Row")!, 0.3f);
        game.Seconds(0.5f);
        Assert.Equal(position, list.VerticalPosition, 0.001f);
    }

    [Fact]
    public void A_canvas_sorts_above_the_one_it_is_drawn_in_while_enabled()
    {
        var offset = Place<CanvasOrderOffset>("""
            { "name": "Widget", "rect": "Fill", "components": ["Canvas"], "children": [{ "name": "Widget", "rect": "Fill", "components": ["Canvas", "CanvasOrderOffset"] }] }
            """);
        var canvas = offset.GetComponent<Canvas>()!;
        // One above the 5 of the canvas that Place creates; the canvas in between has no order
        // set.
        Assert.Equal(6, canvas.Order);
        offset.enabled = false;
        Assert.False(canvas.HasOwnOrder);
    }

    [Theory]
    [InlineData("true", 60)]
    [InlineData("false", 0)]   // it swings back
    public void A_rotation_keeps_its_direction_or_swings(string oneDirection, float degrees)
    {
        var rotator = Place<RotatingScriptAnimation>($$"""
            { "name": "Widget", "rect": "Fill", "components": [{ "type": "RotatingScriptAnimation", "AnimationCurve": [[0, 1], [1, 1]],
                "RotateSpeed": 30, "RotateDirection": [0, 0, 1], "OneDirection": {{oneDirection}} }] }
            """);
        game.Seconds(2);
        // The remainder brings the difference into -180 to 180, so that 359 degrees counts as 1
        // degree away from 0.
        Assert.Equal(0, MathF.IEEERemainder(rotator.transform.Angle - degrees, 360), 2f);
    }

    [Fact]
    public void An_offset_reaches_only_the_material_of_its_own_image()
    {
        var image = Place<ImageWithOffsetSet>("""{ "name": "Widget", "rect": "Fill", "components": ["ImageWithOffsetSet"] }""");
        image.CurrentOffset = new(0.25f, 0.5f);
        Assert.Equal(new(0.25f, 0.5f, 0, 0), image.Material.GetVector("_Offset"));
        // Writing to the shared plain material would shift other images too.
        Assert.NotSame(Material.Plain, image.Material);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_loadable_icon_arrives_unless_it_was_released_first(bool isReleased)
    {
        GameContent.Load();
        var getter = new IconGetter_LoadableSprite { Sprite = { AssetReference = new("IconGift") } };
        var calls = 0;
        getter.LoadItemIcon(() => calls++);
        // The release comes in the same frame as the request, and the callback must then not
        // arrive even after ten frames.
        if (isReleased) getter.ReleaseItemIcon();
        game.Frames(10);
        Assert.Equal(isReleased ? 0 : 1, calls);
    }
}
