/*
 * Checks the ball-throwing scene in parts and as a whole. The first two tests clone a single prop
 * and act on it directly, while the last two open the scene and steer it through Play, which runs
 * a script of presses and pushes until it is over. OpenScene has to come first there, since the
 * scripts name things in the loaded scene.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The scene in which balls hit targets and the vibrator answers.</summary>
public sealed class BallThrowingTests : GameTest
{
    static Body Ball(float x, float y, Vector2 velocity)
    {
        var ball = Objects.Clone(Assets.Find<SceneObject>("ThrownBall")!);
        ball.transform.Position = new(x, y, 0);
        // Without gravity the ball keeps its velocity until it hits something, so the reflected
        // speed can be compared with the given one.
        var body = ball.GetComponent<Body>()!;
        (body.GravityScale, body.Velocity) = (0, velocity);
        return body;
    }

    [Theory]
    [InlineData(0, 2, 0, -4, 0, 4)]     // from above
    [InlineData(-3, 0, 4, 0, -4, 0)]    // from the left
    [InlineData(-3, 2, 4, -2.4f, 4, 2.4f)] // diagonally onto the top
    public void A_mirror_reflects_at_the_face_that_was_hit(float x, float y, float speedX, float speedY, float backX, float backY)
    {
        GameContent.Load();
        Objects.Clone(Assets.Find<SceneObject>("BallMirror")!);
        var ball = Ball(x, y, new(speedX, speedY));
        game.Seconds(1);
        Assert.Equal((backX, backY), (MathF.Round(ball.Velocity.X, 2), MathF.Round(ball.Velocity.Y, 2)));
    }

    [Fact]
    public void A_target_counts_down_and_starts_again()
    {
        GameContent.Load();
        var target = Objects.Clone(Assets.Find<SceneObject>("TargetCrate")!).GetComponent<Damagable>()!;
        var size = target.transform.LocalScale;
        for (var hit = 0; hit < 3; hit++) target.TakeDamage(1);
        // The third hit uses up the health, which is full again at once, while the label still
        // shows the 1 left by the second hit.
        Assert.Equal((3, "1"), (target.CurrentHealth, target.HealthText.Text));
        game.Seconds(1);
        Assert.Equal(size, target.transform.LocalScale);
    }

    [Fact]
    public void A_release_over_the_panel_throws_nothing()
    {
        OpenScene();
        Play("press 2400 1200\nwait 0.1\nmove Presets\nwait 0.1\nrelease\nwait 0.2");
        Assert.Empty(Objects.FindAll<BouncyBall>());
        // The same press without the move throws a ball, so it was the place of the release that
        // prevented the first.
        Play("press 2400 1200\nrelease\nwait 0.2");
        Assert.Single(Objects.FindAll<BouncyBall>());
    }

    [Fact]
    public void The_panel_can_be_hidden_and_allows_no_second_one()
    {
        OpenScene();
        var panel = VibratorDemo.Instance!;
        var group = panel.GetComponentInChildren<CanvasGroup>()!;
        Play("push \"Play hard\"\npush Hide\nwait 0.6");
        Assert.False(group.sceneObject.IsActive);
        Objects.Clone(Assets.Find<SceneObject>("VibratorPanel")!);
        Play("push Show\nwait 0.6");
        Assert.Equal(1, group.Alpha);
        // The clone made while the panel was hidden must be gone, and the first panel keeps its
        // selection.
        Assert.Same(panel, Assert.Single(Objects.FindAll<VibratorDemo>()));
        Assert.Contains(panel.GetComponentsInChildren<Label>(), label => label.Text == "Selected Hard");
    }

    void OpenScene()
    {
        GameContent.Load();
        Scenes.Load("BallThrowing");
        game.Frames(3);
    }

    void Play(string commands)
    {
        var script = PlayScript.Parse(commands);
        script.Start();
        Assert.True(game.Until(() => script.IsOver));
    }
}
