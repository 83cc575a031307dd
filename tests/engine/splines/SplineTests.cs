namespace Engine.Tests;

public sealed class SplineTests : IDisposable
{
    readonly HeadlessHost game = new();

    public void Dispose() => game.Dispose();

    static Spline Line(params Vector3[] points)
    {
        var spline = new SceneObject("Spline").AddComponent<Spline>();
        spline.Points = [.. points.Select(place =>
        {
            var point = new SceneObject("Point").transform;
            point.Position = place;
            return point;
        })];
        return spline;
    }

    [Theory]
    [InlineData(3, 2, 0.3f)]
    [InlineData(-5, 1, 0)]     // before the start
    [InlineData(14, -1, 1)]    // beyond the end
    public void The_nearest_point_is_found_as_a_share_of_the_length(float x, float y, float share) =>
        Assert.Equal(share, Line(new(0, 0, 0), new(1, 0, 0), new(10, 0, 0)).NearestShare(new(x, y, 0)), 0.001f);

    [Fact]
    public void A_closed_spline_counts_its_closing_stretch_and_is_smooth_across_the_seam()
    {
        var ring =
            Line([.. Enumerable.Range(0, 8).Select(i => 2 * new Vector3(MathF.Cos(i * MathF.Tau / 8), MathF.Sin(i * MathF.Tau / 8), 0))]);
        ring.IsClosed = true;
        Assert.Equal(2 * MathF.Tau, ring.Length, 0.1f);
        Assert.Equal(ring.PointAt(0), ring.PointAt(1));
        Assert.Equal(0, Vector3.Distance(Vector3.UnitY, ring.TangentAt(0)), 0.001f);
        Assert.Equal(0, Vector3.Distance(Vector3.UnitY, ring.TangentAt(1)), 0.001f);
        Assert.Equal(15 / 16f, ring.NearestShare(new(MathF.Cos(MathF.Tau / 16), -MathF.Sin(MathF.Tau / 16), 0)), 0.01f);
    }

    [Fact]
    public void A_share_is_a_share_of_the_length_and_the_curve_follows_its_points()
    {
        var spline = Line(new(0, 0, 0), new(1, 0, 0), new(10, 0, 0));
        Assert.Equal(10, spline.Length, 0.01f);
        Assert.Equal(5, spline.PointAt(0.5f).X, 0.01f);
        Assert.Equal((new Vector3(0, 0, 0), new Vector3(10, 0, 0)), (spline.PointAt(-1), spline.PointAt(2)));

        spline.Points[1].Position = new(5, 5, 0);
        Assert.InRange(spline.Length, 14.2f, 16);
        Assert.Equal(5, spline.PointAt(0.5f).Y, 0.05f);
    }

    [Fact]
    public void A_spline_works_with_no_points_one_or_equal_ones()
    {
        var spline = Line();
        spline.transform.Position = new(3, 4, 0);
        Assert.Equal((0f, new Vector3(3, 4, 0)), (spline.Length, spline.PointAt(0.5f)));
        Assert.Equal((0f, new Vector3(1, 1, 0)), (Line(new Vector3(1, 1, 0)).Length, Line(new Vector3(1, 1, 0)).PointAt(0.5f)));
        Assert.Equal(new(1, 1, 0), Line(new(1, 1, 0), new(1, 1, 0)).PointAt(0.3f));
    }

    [Fact]
    public void Plain_positions_can_be_appended_inserted_and_cleared()
    {
        var spline = Line(new Vector3(0, 0, 0));
        spline.Append(new(10, 0, 0));
        Assert.Equal(10, spline.Length, 0.01f);
        spline.Insert(1, new(5, 5, 0));
        Assert.Equal(5, spline.PointAt(0.5f).Y, 0.05f);
        Assert.Equal(1, spline.TangentAt(0.5f).X, 0.01f);

        spline.Clear();
        for (var count = 0; count <= 2; count++)
        {
            Assert.Equal((0f, Vector3.Zero), (spline.Length, spline.TangentAt(0.5f)));
            spline.Append(new(1.3f, 2.7f, 0));
            Assert.Equal(new(1.3f, 2.7f, 0), spline.PointAtDistance(3));
        }
    }

    [Fact]
    public void Queries_by_distance_and_in_local_space_agree_and_allocate_nothing()
    {
        var spline = Line(new(2, 0, 0), new(2, 0, 0), new(2, 10, 0), new(2, 10, 0));
        spline.transform.SetPositionAndRotation(new(2, 0, 0), Rotations.FromEuler(new(0, 0, 90)));
        var follower = new SceneObject("Traveller").AddComponent<PathFollower>();
        (follower.Path, follower.Distance) = (spline, 4);
        Assert.Equal(0.4f, follower.Share, 0.001f);
        Assert.Equal(4, follower.Distance, 0.001f);
        Assert.Equal(4, spline.PointAtDistance(4).Y, 0.001f);
        Assert.Equal(4, spline.LocalPointAt(0.4f).X, 0.001f);
        foreach (var distance in new[] { -1f, 0, 4, 10, 99 })
        {
            Assert.Equal(1, spline.TangentAtDistance(distance).Y, 0.001f);
            Assert.Equal(1, spline.LocalTangentAtDistance(distance).X, 0.001f);
        }

        var before = GC.GetAllocatedBytesForCurrentThread();
        spline.Points[2].Position = new(3, 5, 0);
        _ = spline.LocalPointAtDistance(3) + spline.LocalTangentAt(0.3f);
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }

    [Theory]
    [InlineData(10, 2, 5)]
    [InlineData(0, 2, 0)]      // arrives immediately
    public void A_follower_arrives_once_for_each_journey(float length, float speed, float seconds)
    {
        var follower = new SceneObject("Traveller").AddComponent<PathFollower>();
        follower.Path = Line(default, new(length, 0, 0));
        follower.Speed = speed;
        var arrivals = 0;
        follower.Arrived += () => arrivals++;
        game.Seconds(1);
        Assert.Equal((0, 0f), (arrivals, follower.Share));

        for (var journey = 1; journey <= 2; journey++)
        {
            follower.Share = 0;
            follower.Play();
            if (seconds > 0) game.Seconds(seconds - 0.1f);
            Assert.Equal(journey - 1, arrivals);
            game.Seconds(0.2f);
            Assert.Equal((journey, length), (arrivals, follower.transform.Position.X));
        }
    }
}
