/*
 * Checks the projection of a Camera in both directions, its corners and its test for visibility.
 * The constructor fixes one simple view, 90 degrees wide from top to bottom, so that half the
 * height of the view equals the distance and the expected values can be worked out by hand. Near
 * compares the results with a tolerance.
 */
namespace Engine.Tests;

public sealed class CameraTests : IDisposable
{
    readonly HeadlessHost host = new();
    readonly Camera camera = new SceneObject("Camera").AddComponent<Camera>();

    public CameraTests()
    {
        // Ten units in front of the plane, where the view is 20 units high.
        camera.transform.Position = new(3, -5, -10);
        camera.FieldOfView = 90;
    }

    public void Dispose() => host.Dispose();

    /// <summary>
    /// The point at Y 5 is 10 above the camera. At distance 10 that is the upper edge, share 1; at
    /// distance 20 the view is 40 high, giving 0.5 + 10 / 40 = 0.75. Behind the camera the distance
    /// is negative, and the way back must still work.
    /// </summary>
    [Theory]
    [InlineData(3, -5, 0, 0.5f, 0.5f, 10)]
    [InlineData(3, 5, 0, 0.5f, 1f, 10)]
    [InlineData(3, -5, 10, 0.5f, 0.5f, 20)]
    [InlineData(3, 5, 10, 0.5f, 0.75f, 20)]
    [InlineData(3, -5, -12, 0.5f, 0.5f, -2)] // behind the camera
    public void Points_carry_their_distance_and_come_back(float x, float y, float z, float shareX, float shareY, float distance)
    {
        var world = new Vector3(x, y, z);
        Near(new(shareX, shareY, distance), camera.WorldToViewportPoint(world));
        Near(new(shareX * Screen.Width, shareY * Screen.Height, distance), camera.WorldToScreenPoint(world));
        Near(world, camera.ScreenToWorldPoint(camera.WorldToScreenPoint(world)));
    }

    [Fact]
    public void A_screen_point_gives_the_line_of_sight_and_the_view_its_corners()
    {
        var ray = camera.ScreenPointToRay(new(Screen.Width / 2, Screen.Height));
        // Goes along the ray to the plane Z = 0 from wherever the ray starts, so the test does not
        // require it to start at the camera.
        Near(new(3, 5, 0), ray.At((0 - ray.Origin.Z) / ray.Direction.Z));

        Span<Vector3> corners = stackalloc Vector3[4];
        // Corners are relative to the camera, without its position of (3, -5, -10), and run from
        // lower left over upper left and upper right to lower right.
        camera.GetCorners(10, corners);
        var half = 10 * Screen.Aspect;
        Near(new(-half, -10, 10), corners[0]);
        Near(new(-half, 10, 10), corners[1]);
        Near(new(half, 10, 10), corners[2]);
        Near(new(half, -10, 10), corners[3]);
    }

    /// <summary>
    /// A box counts as seen when part of it is inside. At Z 5 the distance is 15 and the upper edge
    /// lies at Y 10, so the box at 7.1 is in view there but not at Z 0.
    /// </summary>
    [Theory]
    [InlineData(3, -5, 0, true)]
    [InlineData(3, 5.9f, 0, true)]     // across the upper plane
    [InlineData(3, 7.1f, 0, false)]
    [InlineData(3, 7.1f, 5, true)]     // the view widens with distance
    [InlineData(22, -5, 0, false)]
    [InlineData(3, -5, -12, false)]    // behind the camera
    [InlineData(3, -5, 195, false)]    // beyond the far plane
    public void Six_planes_bound_the_view(float x, float y, float z, bool seen) =>
        Assert.Equal(seen, camera.CanSee(new Bounds(new(x, y, z), Vector3.One)));

    /// <summary>
    /// Y -1 is 4 above the camera, which is HalfHeight and so the upper edge at both distances. The
    /// third value still carries the distance.
    /// </summary>
    [Fact]
    public void Without_perspective_distance_changes_nothing()
    {
        camera.IsOrthographic = true;
        camera.HalfHeight = 4;
        Near(new(0.5f, 1, 10), camera.WorldToViewportPoint(new(3, -1, 0)));
        Near(new(0.5f, 1, 50), camera.WorldToViewportPoint(new(3, -1, 40)));
    }

    /// <summary>
    /// The tolerance grows with the expected vector: 0.001 near zero, about 0.011 at length 10.
    /// </summary>
    static void Near(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 1e-3f * (1 + expected.Length()), $"expected {expected}, got {actual}");
}
