/*
 * Checks the pure path calculations for creatures, which need no running bomb: random walks,
 * zigzags towards targets, and the sorting of ore by direction.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class CreaturePathTests : Yard
{
    [Fact]
    public void A_random_walk_is_long_enough_and_stays_below_the_surface()
    {
        // Repeated because the walk is random. It heads straight up from only 3 below the surface,
        // so it is likely to meet the limit at y = 0. A length of 70.71 takes 71 steps of 1, which
        // with the start makes 72 points.
        for (var walk = 0; walk < 20; walk++)
        {
            var points = CreaturePaths.RandomWalk(new(0, -3, 0), Vector2.UnitY, length: 70.71f, stepLength: 1, maxTurnDegree: 90);
            Assert.Equal(72, points.Count);
            Assert.All(points, point => Assert.True(point.Y <= 0));
        }
    }

    [Fact]
    public void A_zigzag_swings_to_alternate_sides_and_ends_on_its_target()
    {
        var points = CreaturePaths.Zigzag(Vector3.Zero, [new(3.5f, 0, 0)], stepLength: 1, deviation: 1);

        // Every second point lies on the straight line, at x = 0, 1, 2 and 3, and those between
        // swing by 1 to alternate sides. The last half step goes directly to the target.
        Assert.Equal([0, 1, 0, -1, 0, 1, 0, 0], points.Select(point => MathF.Round(point.Y)));
        Assert.Equal([0, 1, 2, 3], points.Where((_, i) => i % 2 == 0).Select(point => point.X));
        Assert.Equal(new(3.5f, 0, 0), points[^1]);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(2)] // there is no direction to ore exactly at the bomb
    public void A_zigzag_without_a_way_to_go_stays_at_its_start(int targets)
    {
        var points = CreaturePaths.Zigzag(Vector3.One, [.. Enumerable.Repeat(Vector3.One, targets)], 1, 1);
        Assert.All(points, point => Assert.Equal(Vector2.One, new(point.X, point.Y)));
    }

    [Fact]
    public void Ore_is_sorted_into_quadrants_nearest_first_with_ties_going_down_and_left()
    {
        Vector3 far = new(4, 4, 0), near = new(1, 1, 0), level = new(2, 0, 0), below = new(0, -2, 0), above = new(0, 2, 0);
        // The groups run clockwise from the upper right. A point at the same height counts as
        // below, and one straight above or below counts as left.
        Assert.Equal([[near, far], [level], [below], [above]],
            State_SmartBug.SortIntoQuadrants(Vector3.Zero, [far, above, near, below, level]));
    }
}
