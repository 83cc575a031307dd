namespace Engine.Tests;

public sealed partial class WindowTests
{
    [Fact]
    public void A_solid_hides_what_is_behind_it_whatever_the_drawing_order()
    {
        using (var host = Open(out var camera))
        {
            camera.HasDepth = true;
            Square(0, 0, new(0, 1, 0), size: 10).SortingOrder = 5;
            var solid = new SceneObject("Solid").AddComponent<Solid>();
            solid.transform.Position = new(0, 0, -2);
            (solid.Size, solid.Ink, solid.Paint) = (new(4, 4, 1), 0.2f, new Paint());
            host.Run();
        }
        // The middle, its ink, the square behind it, and the background.
        Assert.Equal(["ffffff", "241a2e", "00ff00", "0000ff"], ColorsAt(new(0, 0), new(2.8f, 0), new(3.5f, 0), new(6, 0)));
    }

    [Fact]
    public void What_is_behind_a_half_transparent_solid_shows_through()
    {
        using (var host = Open(out var camera))
        {
            camera.HasDepth = true;
            var solid = new SceneObject("Solid").AddComponent<Solid>();
            (solid.Size, solid.Ink, solid.Paint, solid.Opacity) = (new(4, 4, 1), 0, new Paint(), 0.5f);
            host.Run();
        }
        // White over blue, whichever way it is rounded.
        Assert.Contains(ColorsAt(new Vector2(0, 0))[0], new[] { "7f7fff", "8080ff" });
    }
}
