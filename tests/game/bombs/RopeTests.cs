/*
 * Checks the path of a thrown rope by calculation alone, and then a grappling hook in a scene over
 * one whole throw and return.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class RopeTests : Yard
{
    [Theory]
    [InlineData(1, 0.25f, 1)]     // the tip arrives after a quarter of the throw
    [InlineData(0.25f, 0.5f, 0.5f)] // from half of the time on, the rope is straight
    [InlineData(0.25f, 1, 1)]
    [InlineData(0, 0, 0)]
    public void A_thrown_rope_straightens_onto_its_target(float section, float t, float shareOfWay)
    {
        var rope = new RopeSimulator(affectZ: false);
        rope.Regenerate(new(5, 10), new(0.5f, 1));
        // Five units away; a share of 0.5 therefore expects the point (2, 1.5).
        Vector3 target = new(4, 3, 0);
        Assert.Equal(0, Vector3.Distance(target * shareOfWay, rope.GetThrowPhase(Vector3.Zero, target, section, t)), 0.001f);
    }

    [Fact]
    public void A_busy_rope_ignores_new_orders_and_is_hidden_once_reeled_in()
    {
        var rope = new SceneObject("Rope").AddComponent<GrappleHook>();
        var target = new SceneObject("Target").transform;
        target.Position = new(4, 3, 0);

        rope.AutoGrapple(target);
        game.Seconds(1);
        // After one second the hook is still busy, so a new order returns null and the line's end
        // stays on the target.
        Assert.Null(rope.ThrowGrapple(target));
        Assert.Equal(target.Position, rope.Line[rope.Line.PointCount - 1]);

        // 2.6 seconds after the start, the hook is free again.
        game.Seconds(1.6f);
        Assert.False(rope.Line.enabled);
        Assert.NotNull(rope.ThrowGrapple(target));
    }
}
