/*
 * Checks hinge joints between balls, the world and a fixed hook: limits, breaking under load, and
 * switching off and on. Each test steps a headless game in frames of 0.02 seconds and compares
 * positions or angles. A joint counts as holding when the ball keeps its height.
 */
namespace Engine.Tests;

public class HingeJointTests
{
    const float Step = 0.02f;

    class Listener : Component, IJointListener
    {
        public readonly List<HingeJoint> Broken = [];
        public void WhenJointBroke(HingeJoint joint) => Broken.Add(joint);
    }

    [Theory]
    [InlineData(40, 30)]
    [InlineData(-40, -20)]
    public void Torque_drives_a_flipper_against_its_limit(float torque, float limit)
    {
        using var game = new HeadlessHost();
        var flipper = Scenery.Ball(new(3, 5));
        var joint = flipper.sceneObject.AddComponent<HingeJoint>();
        (joint.Anchor, joint.HasLimits, joint.MinAngle, joint.MaxAngle) = (new(-1, 0), true, -20, 30);
        for (var i = 0; i < 100; i++)
        {
            // The torque is added anew before each frame, to keep the flipper pressed against its
            // limit.
            flipper.AddTorque(torque);
            game.Frames(1, Step);
        }
        Assert.Equal(limit, flipper.Rotation, 2.5f);
        Assert.Equal(limit, joint.Angle, 2.5f);
        Assert.Equal(0, Vector2.Distance(new(2, 5), flipper.transform.TransformPoint(new(-1, 0, 0)).XY()), 0.02f);
    }

    [Fact]
    public void An_overloaded_joint_breaks_once_and_can_be_connected_again()
    {
        using var game = new HeadlessHost();
        var (hook, ball) = (Hook(), Scenery.Ball(new(0, 0)));
        var listener = ball.sceneObject.AddComponent<Listener>();
        var joint = ball.sceneObject.AddComponent<HingeJoint>();
        (joint.ConnectedBody, joint.BreakForce) = (hook, 15);
        game.Frames(20, Step);
        Assert.Equal(0, ball.Position.Y, 0.01f);

        // The same break force that carried the ball before must give way to this mass.
        ball.Mass = 2;
        game.Frames(20, Step);
        Assert.Same(joint, Assert.Single(listener.Broken));
        Assert.True(ball.Position.Y < -0.5f);

        (ball.Mass, ball.Velocity, joint.ConnectedBody) = (1, default, hook);
        // Assigning the hook again reconnects the joint where the ball is now, not where it first
        // hung. The velocity was cleared so that the fall doesn't load the new connection.
        var height = ball.Position.Y;
        game.Frames(20, Step);
        Assert.Equal(height, ball.Position.Y, 0.01f);
    }

    [Theory]
    [InlineData("joints")]
    [InlineData("other body")]
    public void A_ring_of_joints_lets_go_while_switched_off_and_holds_again(string what)
    {
        using var game = new HeadlessHost();
        var (hook, ball) = (Hook(), Scenery.Ball(new(0, 0)));
        var joints = Enumerable.Range(0, 36).Select(_ => ball.sceneObject.AddComponent<HingeJoint>()).ToList();
        // The angles are in radians, so the 36 anchors are spread around the circle without
        // coinciding.
        for (var i = 0; i < joints.Count; i++)
            (joints[i].ConnectedBody, joints[i].Anchor) = (hook, new Vector2(MathF.Cos(i), MathF.Sin(i)) * 0.2f);
        foreach (var isOn in new[] { true, false, true })
        {
            if (what == "joints") joints.ForEach(joint => joint.enabled = isOn);
            else hook.sceneObject.SetActive(isOn);
            var height = ball.Position.Y;
            // A ball that had gone to sleep might not notice the switch and would hang in the air.
            ball.WakeUp();
            game.Frames(20, Step);
            Assert.Equal(isOn, MathF.Abs(ball.Position.Y - height) < 0.05f);
        }
    }

    static Body Hook()
    {
        var hook = Scenery.Ball(new(0, 3));
        // A static body doesn't fall, so the hook can carry the ball.
        hook.Type = BodyType.Static;
        return hook;
    }
}
