/*
 * Fires the three-dart bomb with and without steering and compares the flight directions of the
 * live darts.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class TrinityBlastTests : GameStart
{
    [Fact]
    public void The_fan_follows_the_steering_and_points_up_again_without_it()
    {
        Start();
        Play("state Release\nbomb TrinityBlast");
        foreach (var (steering, middle) in new[] { ("down A", -Vector2.UnitX), ("up A", Vector2.UnitY) })
        {
            Play($"{steering}\nput 0 4 0\ntap Space");
            Assert.True(game.Until(() => DartDirections().Count == 3, 1));
            Assert.Single(DartDirections(), direction => Vector2.Dot(direction, middle) > 0.99f);
            // The outer darts are 120 degrees from the middle one, and the cosine of 120 degrees
            // is -0.5.
            Assert.Equal(2, DartDirections().Count(direction => MathF.Abs(Vector2.Dot(direction, middle) + 0.5f) < 0.05f));
            // The old darts must be gone before the next round waits for exactly three.
            Play("calm\nwait 1");
        }
    }

    static List<Vector2> DartDirections() =>
        [.. BombPlayCommands.LiveBombs.Select(bomb => bomb.GetComponent<Body>()).OfType<Body>()
            .Select(dart => Vector2.Normalize(dart.Velocity))];
}
