namespace Norvane.Tests;

public class BallisticsTests
{
    [Theory]
    [InlineData(10, true, -39.4f)]
    [InlineData(5, false, -45)]
    public void A_launch_angle_exists_within_reach(float speed, bool reaches, float angle)
    {
        Assert.Equal(reaches, HMath.CalculateTrajectory(Vector3.Zero, new(10, 0, 0), speed, -9.81f, out var found));
        Assert.Equal(angle, found, 0.05f);
    }

    [Fact]
    public void Both_directions_hit_the_target()
    {
        Vector3 start = new(1, 2, 0), target = new(7, 3, 2);
        Assert.True(ProjectileHelper.ComputeDirectionToHitTargetWithSpeed(start, target, -10, 12, out var steep, out var flat));
        Assert.True(steep.Y > flat.Y);
        foreach (var direction in new[] { steep, flat })
        {
            var time = (target.X - start.X) / (direction.X * 12);
            var end = start + direction * 12 * time + new Vector3(0, -5 * time * time, 0);
            Assert.True(end.DistanceTo(target) < 0.01f);
        }
        Assert.False(ProjectileHelper.ComputeDirectionToHitTargetWithSpeed(start, target, -10, 2, out _, out _));
        ProjectileHelper.ComputeDirectionToHitTargetWithSpeed(Vector3.Zero, new(0, 5, 0), -10, 20, out steep, out _);
        Assert.Equal(Vector3.Zero, steep);
    }

    [Theory]
    [InlineData(MathF.PI / 2, 0, 5, true, 10)]
    [InlineData(MathF.PI / 2, 1, 5, false, 0)]
    [InlineData(MathF.PI / 4, 10, 0, true, 10)]
    [InlineData(MathF.PI / 4, 5, 9, false, 0)]
    public void A_speed_exists_below_the_launch_line(float elevation, float x, float y, bool reaches, float speed)
    {
        Assert.Equal(reaches, ProjectileHelper.ComputeSpeedToReachTargetWithElevation(Vector3.Zero, new(x, y, 0), elevation, -10, out var found));
        Assert.Equal(speed, found, 0.001f);
    }

    [Fact]
    public void A_straight_shot_leads_its_target() =>
        Assert.Equal(new Vector3(10, 5, 0), HMath.CalculateMovingTargetProjectileAimPosition(Vector3.Zero, new(0, 5, 0), new(10, 0, 0), 10), (a, b) => a.DistanceTo(b) < 1);

    [Fact]
    public void Lines_meet_planes_and_lines()
    {
        Assert.True(Math3d.LinePlaneIntersection(out var point, new(1, 0, -4), new(0, 0, 2), Vector3.UnitZ, Vector3.Zero));
        Assert.Equal(new(1, 0, 0), point);
        Assert.False(Math3d.LinePlaneIntersection(out _, Vector3.One, Vector3.UnitX, Vector3.UnitZ, Vector3.Zero));

        Assert.True(Math3d.LineLineIntersection(out point, Vector3.Zero, new(4, 0, 0), new(2, -1, 0), Vector3.UnitY));
        Assert.Equal(new(2, 0, 0), point);
        Assert.False(Math3d.LineLineIntersection(out point, Vector3.Zero, new(1, 0, 0), new(2, -1, 0), Vector3.UnitY));
        Assert.Equal(Vector3.Zero, point);
        Assert.False(Math3d.LineLineIntersection(out _, Vector3.Zero, Vector3.UnitX, Vector3.UnitY, Vector3.UnitX));
    }
}
