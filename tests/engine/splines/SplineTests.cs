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
    public void Few_or_equal_points_are_no_trouble()
    {
        var spline = Line();
        spline.transform.Position = new(3, 4, 0);
        Assert.Equal((0f, new Vector3(3, 4, 0)), (spline.Length, spline.PointAt(0.5f)));
        Assert.Equal((0f, new Vector3(1, 1, 0)), (Line(new Vector3(1, 1, 0)).Length, Line(new Vector3(1, 1, 0)).PointAt(0.5f)));
        Assert.Equal(new(1, 1, 0), Line(new(1, 1, 0), new(1, 1, 0)).PointAt(0.3f));
    }

    [Theory]
    [InlineData(10, 2, 5)]
    [InlineData(0, 2, 0)]      // there at once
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
