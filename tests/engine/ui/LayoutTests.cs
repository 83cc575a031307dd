/*
 * Checks where rectangles end up when anchors, pivots, parents, canvases and layout groups decide
 * it. Each test opens a HeadlessHost of its own, builds a small tree through Ui, changes a
 * property and compares positions or sizes with numbers that can be worked out by hand. Same does
 * this for vectors. Many checks read a size straight after the change, with no frame in between,
 * so they also require that reading brings the layout up to date.
 */
namespace Engine.Tests;

public class LayoutTests
{
    /// <summary>
    /// Compares by distance, so that rounding in float sums does not fail a test.
    /// </summary>
    static void Same(Vector2 expected, Vector2 actual) =>
        Assert.True((expected - actual).Length() < 0.01f, $"expected {expected}, but it is {actual}");

    [Fact]
    public void Rectangles_follow_their_anchors()
    {
        using var game = new HeadlessHost();
        var parent = Ui.Rect(new SceneObject().transform, "parent", 1000, 1000, 500, 400);
        var middle = Ui.Rect(parent, "middle", 10, 20, 100, 50);
        var stretched = Ui.Rect(parent, "stretched", 0, 0, 0, 0).Fill(25);
        var corner = Ui.Rect(parent, "corner", -30, -40, 60, 80);
        // SetAnchors keeps the offset of -30, -40 but measures it from the upper right corner from
        // now on, so the rectangle itself moves.
        corner.SetAnchors(Vector2.One, Vector2.One);
        var inner = Ui.Rect(stretched, "inner", 0, 0, 0, 0).Fill();

        // The parent grows around its centre at 1000, 1000. Its upper right corner gets to 1400,
        // 1300, which puts corner at 1370, 1260, and stretched loses 25 on each side: 800 - 50 and
        // 600 - 50.
        parent.SizeDelta = new(800, 600);
        Same(new(1010, 1020), middle.Position.XY());
        Same(new(750, 550), stretched.Size);
        Same(new(750, 550), inner.Size);
        Same(new(1370, 1260), corner.Position.XY());

        // Changing the pivot moves the contents, not the position.
        parent.Pivot = new(0, 1);
        Same(new(1000, 1000), parent.Position.XY());
        // The parent now hangs from its upper left corner, so its centre is at 1400, 700 and
        // middle is still 10, 20 away from that.
        Same(new(1410, 720), middle.Position.XY());

        // Code that moves a transform only changes its distance from the anchors.
        corner.Position += new Vector3(5, 5, 0);
        Same(new(-25, -35), corner.AnchoredPosition);
        parent.SizeDelta = new(900, 600);
        // The right edge moves to 1900 and the upper one stays at 1000: 1900 - 25 and 1000 - 35.
        Same(new(1875, 965), corner.Position.XY());

        stretched.Size = new(100, 200);
        Same(new(100, 200), stretched.Size);
        // SizeDelta is what the size adds to the space between the anchors: 100 - 900 and 200 -
        // 600.
        Same(new(-800, -400), stretched.SizeDelta);
    }

    [Fact]
    public void A_rectangle_keeps_its_place_when_it_changes_its_parent_or_is_cloned()
    {
        using var game = new HeadlessHost();
        var canvas = Ui.Canvas().Rect;
        var small = Ui.Rect(canvas, "small", -200, 0, 100, 100);
        var child = Ui.Rect(canvas, "child", 300, 300, 50, 50);
        child.SetAnchors(Vector2.Zero, Vector2.Zero);
        var before = child.Position;
        // The new parent has another place and size, so the offset from the anchors must change
        // for the position to stay.
        child.SetParent(small);
        Same(before.XY(), child.Position.XY());

        var stretched = Ui.Rect(small, "stretched", 0, 0, 0, 0).Fill(10);
        Same(new(80, 80), stretched.Size);
        var copy = Objects.Clone(stretched, canvas);
        // The clone keeps its margins of 10 and not its size of 80 by 80, so it fills the canvas.
        Same(canvas.Size - new Vector2(20), copy.Size);
    }

    /// <summary>
    /// The numbers x and y count from the lower left corner of a panel of 1000 by 500. In the first
    /// case the centre is at 510, 270, so 300 by 100 begins at 360, 220. With UpperLeft the
    /// position is that of the rectangle's own upper left corner: 500 - 24 - 100 = 376. In "down"
    /// the upper margin comes first, then the lower one.
    /// </summary>
    [Theory]
    [InlineData("""[10, 20, 300, 100]""", 360, 220, 300, 100)]
    [InlineData("""  "Fill"  """, 0, 0, 1000, 500)]
    [InlineData("""{ "at": "UpperLeft", "position": [24, -24], "size": [200, 100] }""", 24, 376, 200, 100)]
    [InlineData("""{ "at": "Lower", "size": [0, 100], "across": 20 }""", 20, 0, 960, 100)]
    [InlineData("""{ "down": [0, 200], "size": [50, 0] }""", 475, 200, 50, 300)]
    [InlineData("""{ "margin": 10, "pivot": [0, 0] }""", 10, 10, 980, 480)]
    public void Content_files_write_rectangles_in_few_words(string written, float x, float y, float width, float height)
    {
        using var game = new HeadlessHost();
        Content.Load([ContentFile.FromText("Panel.json", $$"""
            { "blueprint": { "rect": [0, 0, 1000, 500], "children": [
                { "name": "Inner", "components": ["Image"], "rect": {{written}} } ] } }
            """)]);
        var panel = Objects.Clone(Assets.Find<SceneObject>("Panel")!, Ui.Canvas().transform).transform;
        var place = ((RectTransform)panel.Find("Inner")!).RectIn(panel);
        // RectIn measures from the middle of the panel here, hence the 500 and 250.
        Same(new(x - 500, y - 250), place.Min);
        Same(new(width, height), place.Size);
    }

    /// <summary>
    /// The height is 2688 units in both cases, and 1600 / 900 * 2688 gives 4778.667. The narrow
    /// screen would get only 1242 by that rule, but the width expected is 3584, four thirds of the
    /// height.
    /// </summary>
    [Theory]
    [InlineData(621, 1344, 3584)]
    [InlineData(1600, 900, 4778.667f)]
    public void The_top_canvas_spans_the_screen_in_its_units(int width, int height, float wide)
    {
        using var game = new HeadlessHost();
        var canvas = Ui.Canvas();
        Screen.Resize(width, height);
        game.Frames();
        Same(new(wide, 2688), canvas.Rect.Size);
        Same(Vector2.Zero, canvas.Rect.RectIn(null).Min);
    }

    [Fact]
    public void Groups_settle_inner_ones_first_and_reading_a_size_is_enough()
    {
        using var game = new HeadlessHost();
        var list = Ui.Add<VerticalLayout>(Ui.Canvas().transform, "list", 0, 0, 400, 100);
        list.Padding = new(10);
        list.Spacing = 5;
        list.SizesWidth = list.SizesHeight = list.ExpandsWidth = true;
        list.sceneObject.AddComponent<ContentFit>().Set(width: false, height: true);

        var row = Ui.Add<HorizontalLayout>(list.transform, "row", 0, 0, 10, 10);
        row.SizesHeight = true;
        var icon = Ui.Add<LayoutElement>(row.transform, "icon", 0, 0, 60, 60);
        icon.Preferred = new(60, 90);
        var text = Ui.Add<Label>(list.transform, "text", 0, 0, 10, 10);
        text.FontSize = 40;
        text.Text = "A text that is long enough to need a second line here";

        var rect = (RectTransform)list.transform;
        // No frame has run since the groups were built, so reading this size has to settle them. A
        // line is 1.21 font sizes high, which makes the quotient a whole number.
        var lines = text.Rect.Size.Y / text.FontSize / 1.21f;
        Assert.Equal(MathF.Round(lines), lines, 0.01f);
        Assert.True(lines > 1);
        Assert.Equal(380, text.Rect.Size.X, 0.01f);
        // Padding, row, spacing, text, padding. The row has its 90 from the icon only if it is
        // settled before the list.
        Assert.Equal(10 + 90 + 5 + text.Rect.Size.Y + 10, rect.Size.Y, 0.01f);

        row.sceneObject.SetActive(false);
        // An inactive child gives up its spacing too.
        Assert.Equal(10 + text.Rect.Size.Y + 10, rect.Size.Y, 0.01f);

        // While it is disabled, code can move the children.
        list.enabled = false;
        row.sceneObject.SetActive(true);
        text.Rect.Position = new(7, 7, 0);
        game.Frames();
        Same(new(7, 7), text.Rect.Position.XY());
    }

    [Fact]
    public void Room_left_over_goes_to_the_flexible_and_a_grid_breaks_its_rows()
    {
        using var game = new HeadlessHost();
        var canvas = Ui.Canvas().transform;
        var row = Ui.Add<HorizontalLayout>(canvas, "row", 0, 0, 500, 100);
        row.SizesWidth = true;
        var widths = new List<LayoutElement>();
        foreach (var (least, preferred, flexible) in new[] { (50f, 100f, 0f), (50f, 100f, 1f), (50f, 100f, 3f) })
        {
            var element = Ui.Add<LayoutElement>(row.transform, "element", 0, 0, 0, 50);
            (element.Minimum, element.Preferred, element.Flexible) = (new(least, -1), new(preferred, -1), new(flexible, -1));
            widths.Add(element);
        }
        string Widths() => string.Join(" ", widths.Select(element => ((RectTransform)element.transform).Size.X));
        // The preferred widths take 300 of 500. The other 200 are shared 0 : 1 : 3, which adds 0,
        // 50 and 150.
        Assert.Equal("100 150 250", Widths());
        ((RectTransform)row.transform).SizeDelta = new(225, 100);
        // 225 lies between the minimum of 150 and the preferred 300, so each element gets half of
        // the way from 50 to 100.
        Assert.Equal("75 75 75", Widths());

        var grid = Ui.Add<GridLayout>(canvas, "grid", 0, 0, 250, 500);
        (grid.CellSize, grid.Spacing) = (new(100, 60), new(10, 10));
        for (var i = 0; i < 5; i++) Ui.Rect(grid.transform, "cell", 0, 0, 1, 1);
        var last = (RectTransform)grid.transform.GetChild(4);
        Same(new(100, 60), last.Size);
        // Two cells and their gap need 210 of 250, and a third would need 320. The fifth cell
        // therefore begins the third row, 2 * (60 + 10) = 140 below the upper edge.
        Same(new(-125 + 50, 250 - 140 - 30), last.LocalPosition.XY());
    }
}
