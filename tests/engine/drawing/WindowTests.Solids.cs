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
}
