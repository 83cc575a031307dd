/*
 * Tests animations that belong to an actor: their moments, windows, restarts, fades and sequences.
 * Start, from the base class, builds the actor from JSON and returns its animation data without
 * beginning it. The tests therefore attach listeners first, then begin the actor and let game time
 * pass. Clips last one second, so a moment at 0.5 also falls at 0.5 s.
 */
namespace Norvane.Tests;

public class AnimationDataTests : AnimationStage
{
    /// <summary>
    /// In a loop the moments return each second: after 2.7 s two full rounds are over and the third
    /// has passed Bang at 2.5 s. A looping animation never tells "end" here.
    /// </summary>
    [Theory]
    [InlineData("Once", "0.1", "Ready")]
    [InlineData("Once", "0.6", "Ready Bang+")]
    [InlineData("Once", "2", "Ready Bang+ Done- end")]
    [InlineData("Loop", "1.2", "Ready Bang+ Done- Ready")]
    [InlineData("Loop", "2.7", "Ready Bang+ Done- Ready Bang+ Done- Ready Bang+")]
    public void Moments_pass_once_a_round(string mode, string seconds, string expected)
    {
        var animation = Start("""{ "type": "State_PlayAnimation" }""", mode);
        // The marks show the window "Smoke", which opens at Bang (+) and closes at Done (-).
        foreach (var moment in animation.MomentSetups)
            moment.onMomentPassed += passed =>
                told.Add(passed.MomentID + (passed.MomentID == "Bang" ? "+" : passed.MomentID == "Done" ? "-" : ""));
        animation.onEnd += _ => told.Add("end");
        actor.BeginIfNot();
        game.Seconds(float.Parse(seconds, System.Globalization.CultureInfo.InvariantCulture));
        Assert.Equal(expected, Told());
        // The window is open where the last mark is a plus: after 0.6 s, and in the loop after 2.7
        // s.
        Assert.Equal(mode == "Loop" && seconds == "2.7" || seconds == "0.6", animation.GetWindow("Smoke").IsInsideWindow());
        actor.StopIfNot();
        // Long enough for the loop to reach Bang again at 3.5 s if the stop had not ended it.
        game.Seconds(2);
        Assert.DoesNotContain("Bang", Told());
    }

    [Fact]
    public void A_listener_to_a_moment_can_restart_the_animation()
    {
        var animation = Start("""{ "type": "State_PlayAnimation" }""");
        foreach (var moment in animation.MomentSetups) moment.onMomentPassed += passed => told.Add(passed.MomentID);
        animation.onEnd += _ => told.Add("end");
        var isAgain = false;
        animation.GetMoment("Bang").onMomentPassed += _ =>
        {
            // Without this guard the Bang of the second round would restart the animation as well,
            // and it would never reach Done.
            if (isAgain) return;
            isAgain = true;
            actor.StopIfNot();
            actor.BeginIfNot();
        };
        actor.BeginIfNot();
        // The restart came at 0.5 s, so the new round is at 0.4 s and has not reached its Bang.
        // One "Ready" after "Bang" also shows that the old round does not go on beside it.
        game.Seconds(0.9f);
        Assert.Equal("Ready Bang Ready", Told());
        game.Seconds(1);
        Assert.Equal("Bang Done end", Told());
    }

    [Fact]
    public void An_actor_that_ends_at_the_first_moment_leaves_nothing_behind()
    {
        // Ready lies at 0, so the actor ends as soon as the animation starts. The weight of layer
        // 1, which this state animates, must not stay raised.
        Start("""
            { "type": "State_MomentBasedActorFinisher", "momentID": "Ready" }, { "type": "State_PlayAnimation", "layer": 1, "animateWeightCurve": true }
            """);
        actor.BeginIfNot();
        game.Seconds(0.5f);
        Assert.False(actor.IsRunning);
        Assert.Equal(0, actor.GetDataSet<TarvosAnimPlayerDataSet>().AnimPlayer!.Layer(1).Weight);
    }

    [Fact]
    public void An_animation_can_fade_over_into_itself_and_be_hurried()
    {
        // A state that plays nothing leaves the player to the test, which plays the animation
        // directly.
        var animation = Start("""{ "type": "EmptyState" }""");
        var player = actor.GetDataSet<TarvosAnimPlayerDataSet>().AnimPlayer!;
        var keys = new List<string>();
        foreach (var pause in new[] { 0.5f, 0.5f, 0.5f })
        {
            animation.PlayOnAnimPlayer(0, player, 1);
            keys.Add(animation.PlayingState!.Key);
            game.Seconds(pause);
        }
        // An animation that fades into itself needs two states, one going out while the other
        // comes in. The keys alternate, so the third play uses the first state again.
        Assert.Equal(["Shot", "Shot-2", "Shot"], keys);

        animation.SpeedMultiplier = 2;
        animation.SpeedMultiplier = 3;
        // A multiplier replaces the earlier one: 2 and then 3 gives 3, not 6. It reaches the state
        // that is already playing, and the next play keeps it.
        Assert.Equal(3, animation.PlayingState!.Speed);
        animation.PlayOnAnimPlayer(0, player, 0);
        Assert.Equal((3, 1), (animation.PlayingState.Speed, animation.PlayingState.Weight));
    }

    [Theory]
    [InlineData("Stay", 2.5f, "Shot Reload")]
    [InlineData("FinishState", 2.5f, "Shot Reload finished")]
    [InlineData("Loop", 2.5f, "Shot Reload Shot")]
    public void Animations_follow_each_other(string end, float seconds, string expected)
    {
        Start($$"""{ "type": "PlayMultiAnimationState", "reachedEndHandling": "{{end}}", "animations": [{ "key": "First" }, { "key": "Second" }] }""", components: """
            { "type": "ClipAnimationListManifest", "attributeList": [
                { "Key": "First", "DataSet": { "transition": { "clip": "Shot" } } }, { "Key": "Second", "DataSet": { "transition": { "clip": "Reload" } } }] }
            """);
        var state = actor.GetComponentInChildren<PlayMultiAnimationState>()!;
        state.onStateFinish += _ => told.Add("finished");
        actor.BeginIfNot();
        var player = actor.GetDataSet<TarvosAnimPlayerDataSet>().AnimPlayer!;
        var last = "";
        for (var left = seconds; left > 0; left -= HeadlessHost.FrameTime)
        {
            // The player is sampled each frame and a key is written down when it differs from the
            // last. Clips that have stopped are skipped, so "Stay" adds nothing after Reload.
            if (player.Layer(0).Current is { IsPlaying: true, Key: var now } && now != last) told.Add(last = now);
            game.Frames();
        }
        Assert.Equal(expected, Told());
    }

    [Fact]
    public void An_actor_can_end_at_a_moment_and_a_panel_can_go_along()
    {
        // The extra component is appended to the default data with a leading comma, because Start
        // splices the whole text into a JSON array.
        Start("""
            { "type": "State_PlayAnimation" }, { "type": "State_MomentBasedActorFinisher", "momentID": "Bang" }, { "type": "TarvosUpdateToggleableVisibilityByAnimation" }
            """, components: data + """, { "type": "TarvosToggleableManifest", "openingMode": "Custom" }""");
        actor.onActorFinished += args => told.Add(args.EventID);
        actor.BeginIfNot();
        var panel = actor.GetDataSet<ToggleableDataSet>();
        panel.OpenIfNot(default);
        game.Seconds(0.4f);
        Assert.Equal("", Told());
        // The panel follows the progress of the clip: 0.4 s into one second is 0.4. The tolerance
        // allows for the steps of whole frames.
        Assert.Equal(0.4f, panel.Visibility, 0.04f);
        game.Seconds(0.2f);
        Assert.Equal("MomentFinished", Told());
    }
}
