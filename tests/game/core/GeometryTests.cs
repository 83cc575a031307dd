/*
 * Checks the geometry helpers: directions fanned out by RadialHelper, points along a CatmullRom
 * spline, and conversions of rectangles between local, world and screen space. The first two are
 * pure calculation; the rectangles need a HeadlessHost because they involve transforms, a camera
 * and the screen size.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class GeometryTests
{
    /// <summary>
    /// An open fan includes both ends: 90 degrees for 3 directions gives steps of 45. In a full
    /// circle the ends coincide, so 4 directions are 90 apart. A single direction exists only for
    /// the full circle.
    /// </summary>
    [Theory]
    [InlineData(90, 3, "-45 0 45")]
    [InlineData(360, 4, "-180 -90 0 90")]
    [InlineData(60, 2, "-30 30")]
    [InlineData(60, 1, "")]
    [InlineData(360, 1, "-180")]
    [InlineData(360, 0, "")]
    public void Directions_fan_out_around_the_middle(float angle, int count, string expected)
    {
        var angles = RadialHelper.GetDirections(new(3 * Vector3.UnitX, angle, count)).Select(direction =>
        {
            Assert.Equal(3, direction.Length(), 1e-4f);
            // Maps angles to the range from -180 up to but not including 180, so that both signs
            // of a half turn read the same: 180 + 540 = 720, modulo 360 is 0, minus 180 is -180.
            return (MathF.Round(MathF.Atan2(direction.Y, direction.X) * 180 / MathF.PI) + 540) % 360 - 180;
        });
        Assert.Equal(expected, string.Join(' ', angles));
    }

    [Fact]
    public void A_spline_passes_through_its_control_points()
    {
        Vector3[] corners = [new(0, 0, 0), new(2, 2, 0), new(4, 0, 0)];
        var spline = new CatmullRom(corners, 10, false);
        var points = spline.GetPoints();
        // Ten points for each of the two segments; closing the curve below adds a third segment
        // and makes 30. Index 10 is therefore the start of the second segment, at the middle
        // corner.
        Assert.Equal(20, points.Length);
        Assert.Equal(corners, new[] { points[0].position, points[10].position, points[19].position });
        // The tangent at a corner follows the line between its neighbours, here from (0, 0) to (4,
        // 0).
        Assert.Equal(Vector3.UnitX, points[10].tangent);
        Assert.Equal(new(0, 0, 0.5f), points[10].normal);

        spline.Update(10, true);
        points = spline.GetPoints();
        Assert.Equal(30, points.Length);
        Assert.Equal(corners[0], points[29].position);
        spline.Update([.. corners.Select(corner => corner + Vector3.UnitY)]);
        Assert.Equal(Vector3.UnitY, spline.GetPoints()[0].position);

        // Fewer than two points per segment, fewer than three corners and an empty update are all
        // rejected.
        Assert.Throws<ArgumentException>(() => new CatmullRom(corners, 1, false));
        Assert.Throws<ArgumentException>(() => new CatmullRom(corners[..2], 10, false));
        Assert.Throws<ArgumentException>(() => spline.Update([]));
    }

    [Fact]
    public void Rectangles_lead_from_space_to_space()
    {
        using var game = new HeadlessHost();
        Assert.Equal(new(1, 2, 2, 2), RectUtility.PointRect(new(2, 3), 2));
        Assert.Equal(new(2, 3, 0, 0), RectUtility.PointRect(new(2, 3), 0));
        Assert.Equal(new(1, 2, 2, 0), RectUtility.PointRect(new(2, 2), new Vector2(2, 0)));
        Assert.Equal(new(-1, 0, 4, 2), Bounds.FromMinMax(new(-1, 0, 5), new(3, 2, 6)).ToRect());

        // Defined by their centres.
        Assert.True(RectUtility.RectOverlap(new(0, 0, 2, 2), new(2, 0, 2, 2)));
        Assert.False(RectUtility.RectOverlap(new(0, 0, 2, 2), new(2.1f, 0, 2, 2)));

        var place = new SceneObject("place").transform;
        place.Position = new(10, 0, 0);
        place.LocalScale = new(-2, 2, 1);
        var world = RectUtility.GetWorldRect(new Rect(1, 1, 3, 3), place);
        // The mirrored x axis gives 1 * -2 + 10 = 8 and a width of 3 * -2 = -6. The negative width
        // is kept, which lets GetLocalRect find the way back.
        Assert.Equal(new(8, 2, -6, 6), world);
        Assert.Equal(new(1, 1, 3, 3), RectUtility.GetLocalRect(world, place));

        // Asked before the test creates its camera, and answered with an empty rectangle.
        Assert.Equal(default, RectUtility.GetScreenRect(default));
        var camera = new SceneObject("camera").AddComponent<Camera>();
        camera.transform.Position = new(0, 0, -10);
        camera.IsOrthographic = true;
        camera.HalfHeight = 5;
        // Half a height of 5 means a view of 10 units, so bounds 5 units high fill half of the
        // screen.
        var seen = RectUtility.GetScreenRect(Bounds.FromSize(default, new(2, 5, 1)));
        Assert.Equal(Screen.Height / 2f, seen.Height, 0.1f);
        Assert.Equal(Screen.Width / 2f, seen.Center.X, 0.1f);
    }
}
