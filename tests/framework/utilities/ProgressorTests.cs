/*
 * Checks how a Progressor moves its value to a goal, at once or animated, and passes it on to its
 * targets. The constructor builds a bar with a fixed duration of 0.5 s and a Fill that keeps the
 * last value it was given. The bar's callbacks write to a list, so that the tests can compare the
 * order of start, end and arrival. Private settings are written by field name through Set.
 */
namespace Norvane.Tests;

public class ProgressorTests : GameTest
{
    readonly Progressor bar;
    readonly Fill fill;
    readonly List<string> told = [];

    class Fill : ProgressorTarget
    {
        public float Value = -1;
        public override void SetValue(float value) => Value = value;
    }

    public ProgressorTests()
    {
        var sceneObject = new SceneObject("bar");
        bar = sceneObject.AddComponent<Progressor>();
        fill = sceneObject.AddComponent<Fill>();
        // The empty slot comes first, so the bar must pass over it to reach the fill.
        Set("progressorTargets", new ProgressorTarget?[] { null, fill });
        bar.Duration = 0.5f;
        bar.onIsAnimatingChanged = isOn => told.Add(isOn ? "glides" : "rests");
        bar.OnReachedTargetValue = value => told.Add($"at {value}");
        game.Frames();
    }

    void Set(string field, object value) => FieldTable.Find(typeof(Progressor), field)!.Set(bar, value);

    [Fact]
    public void A_bar_glides_to_its_last_goal_also_in_a_pause()
    {
        // With the game's clock at a standstill, the bar can only move by unscaled time.
        Clock.Scale = 0;
        bar.SetValue(1, true);
        game.Seconds(0.25f);
        Assert.InRange(fill.Value, 0.3f, 0.95f);
        // A new goal in mid-glide continues the running animation: "glides" and "rests" are told
        // once, and only the last goal is reported as reached.
        bar.SetValue(0.4f, true);
        game.Seconds(0.6f);
        Assert.Equal(0.4f, fill.Value);
        Assert.Equal(["glides", "rests", "at 0.4"], told);

        bar.SetValue(0.8f, false);
        Assert.Equal(0.8f, fill.Value);
        // A jump without animation raises no event, so the count stays at three.
        Assert.Equal(3, told.Count);
    }

    [Fact]
    public void The_progress_can_drive_an_animator_parameter()
    {
        var needle = new SceneObject("needle");
        var animator = needle.AddComponent<Animator>();
        var target = needle.AddComponent<AnimatorProgressorTarget>();
        Set("progressorTargets", new ProgressorTarget?[] { target });
        bar.SetValue(0.4f, false);
        // The test sets no parameter name, so "Progress" is the target's default.
        Assert.Equal(0.4f, animator.GetFloat("Progress"));
    }

    [Fact]
    public void Without_a_fixed_duration_the_progress_bar_has_a_constant_speed()
    {
        bar.UseFixedDuration = false;
        Set("speed", 2f);
        bar.SetValue(0.2f, false);
        // The way from 0.2 to 1 at a speed of 2 per second takes 0.8 / 2 = 0.4 s, so the bar still
        // moves after 0.35 s and rests after 0.45 s.
        bar.SetValue(1, true);
        game.Seconds(0.35f);
        Assert.True(bar.IsAnimating);
        game.Seconds(0.1f);
        Assert.Equal((false, 1), (bar.IsAnimating, fill.Value));
    }

    [Fact]
    public void A_bar_follows_a_goal_that_changes_with_every_frame()
    {
        for (var i = 60; i > 0; i--)
        {
            bar.SetValue(i / 100f, true);
            game.Frames();
        }
        // The goal falls from 0.6 to 0.01. A bar that began anew with each goal would hang near 0,
        // and one that jumped would end at 0.01.
        Assert.InRange(fill.Value, 0.1f, 0.5f);
    }

    [Fact]
    public void A_bar_stops_out_of_sight_and_plays_its_last_stretch_when_it_comes_back()
    {
        bar.SetValue(0.1f, true);
        // Switching the bar off ends the animation without reporting the goal as reached.
        bar.enabled = false;
        Assert.Equal(["glides", "rests"], told);
        game.Seconds(1);
        Assert.Equal(["glides", "rests"], told);

        Set("reanimateOnEnable", true);
        bar.enabled = true;
        // The replay starts from 0 as soon as the bar is enabled, and not from where it stopped.
        Assert.Equal(0, fill.Value);
        game.Seconds(0.6f);
        Assert.Equal(0.1f, fill.Value);
    }
}
