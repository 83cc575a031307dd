/*
 * Tests play data, the object that plays one animation setup on an AnimationPlayer, without any
 * actor around it. Load has to come first in a test that plays something: it creates the clips,
 * the setup and the player. The tests then take instances from the setup, either new or pooled,
 * let game time pass, and compare what the listeners wrote into told. They cover events and
 * restarts, mixer parameters, root motion curves, pooling and slow motion.
 */
namespace Norvane.Tests;

/// <summary>Animations of one second each, played without an actor.</summary>
public class AnimPlayDataTests : GameTest
{
    readonly List<string> told = [];
    AnimationPlayer player = null!;

    /// <summary>
    /// The setup text is spliced into a JSON object after its type, so it must be a list of
    /// properties without outer braces. Warnings and errors in the log are added to told with "! ",
    /// so an unexpected one breaks the next comparison.
    /// </summary>
    AnimPlayerPlayDataSetup Load(string setup)
    {
        Log.Written += entry => { if (entry.Kind != LogKind.Log) told.Add("! " + entry.Message); };
        Content.Load(
            [ContentFile.FromText("Clips.json", """
                { "list": "AnimationClip", "assets": [{ "name": "Shot", "length": 1, "events": [{ "time": 0.5, "name": "Bang" }] }, { "name": "Walk", "length": 1 }, { "name": "Run", "length": 1 }] }
                """),
             ContentFile.FromText("Setup.json", $$"""{ "type": "AnimPlayerPlayDataSetup", {{setup}} }""")], typeof(Actor).Assembly);
        player = new SceneObject("Figure").AddComponent<AnimationPlayer>();
        return Assets.Find<AnimPlayerPlayDataSetup>("Setup")!;
    }

    /// <summary>
    /// Reading empties the list, so each comparison covers just what happened since the last one.
    /// </summary>
    string Told()
    {
        var text = string.Join(' ', told);
        told.Clear();
        return text;
    }

    [Fact]
    public void Each_playback_raises_its_events_and_its_end_once()
    {
        var shot = Load("""
            "speed": 2, "transition": { "type": "ClipTransition", "clip": "Shot" }
            """).GetPooledInstance();
        shot.onAnimPlayerEvent += told.Add;
        shot.onEnd += _ => told.Add("end");
        shot.PlayOnAnimPlayer(player);
        // At speed 2 this is 0.4 s into the clip, shortly before Bang at 0.5. The playback is then
        // replaced, and the replaced one must not add a Bang or an end of its own.
        game.Seconds(0.2f);
        shot.PlayOnAnimPlayer(0, player, swapBased: true, isSwap: false);
        Assert.Equal("Shot", shot.PrimeState!.Key);
        shot.RegisterEvents();
        game.Seconds(1.5f);
        Assert.Equal("Bang end", Told());
        // From here on Bang is no longer told, while the listener of onEnd goes on being called:
        // the next expectations contain ends alone.
        shot.ClearEvents();

        // It fades into itself, and a listener of the end event can restart it.
        shot.PlayOnAnimPlayer(0, player, swapBased: true, isSwap: true);
        Assert.Equal("ShotSwapBased", shot.PrimeState.Key);
        var rounds = 0;
        // The first two ends start the clip again and the third does not, which gives three ends.
        // At speed 2 the rounds take about 1.5 s, well within the 3 s that follow.
        shot.onEnd += _ => { if (++rounds < 3) shot.PlayOnAnimPlayer(player); };
        game.Seconds(3);
        Assert.Equal("end end end", Told());

        shot.PlayOnAnimPlayer(player);
        // Speed 2 times 0.5 plays the clip at its natural pace, so after 0.9 s it has not ended
        // yet. Stop must then hold back the end that was due at 1 s.
        shot.SetSpeedMultiplier(0.5f);
        game.Seconds(0.9f);
        shot.Stop();
        game.Seconds(1);
        Assert.Equal("", Told());
    }

    [Fact]
    public void A_mixed_animation_follows_its_number_from_the_first_on()
    {
        ExpectError("is not MixerState<Vector2>");
        var walk = Load("""
            "transition": { "type": "LineMixTransition", "clips": [{ "clip": "Walk", "at": 0 }, { "clip": "Run", "at": 4 }] }
            """).CreatePlayDataInstance();
        walk.PlayOnAnimPlayer(player);
        walk.FloatParameter = 3;
        Assert.Equal(3, ((MixerState<float>)walk.PrimeState!).Parameter);
        // The mixer takes a single number, so the vector cannot reach it. The error is logged, yet
        // the data keeps the vector and the number stays 3.
        walk.Vector2Parameter = new(1, 2);
        Assert.Equal((3, new(1, 2), "! AnimPlayData is not MixerState<Vector2>!"), (walk.FloatParameter, walk.Vector2Parameter, Told()));
    }

    [Fact]
    public void The_root_follows_curves_that_are_stretched_by_magnitudes()
    {
        var setup = Load("""
            "transition": { "type": "ClipTransition", "clip": "Shot" }, "PlayDataUsesCustomRootMotion": true,
            "Magnitudes": [{ "ID": "RootT.y", "Magnitude": 2 }],
            "RootMotionCurveData": { "Curves": [
                { "ID": "RootT.x", "Curve": [[0, 0], [1, 4]] }, { "ID": "RootT.y", "Curve": [[0, 0], [1, 4]] },
                { "ID": "RootQ.w", "Curve": [[0, 1], [1, 1]] }, { "ID": "Foot.x", "Curve": [[0, 9]] }] }
            """);
        var plain = setup.CreatePlayDataInstance();
        // Curves reach instances created after this call. The one created just before stays
        // without them, which is why its CustomRootT is expected to be null.
        setup.SetCurvesToPlayData("RootT", "RootQ");
        var shot = setup.GetPooledInstance();
        foreach (var data in new[] { plain, shot }) data.PlayOnAnimPlayer(player);
        shot.PrimeState!.Time = 0.5f;
        // With speed 0 the time stays at exactly 0.5 while the frames evaluate the curves.
        shot.PrimeState.Speed = 0;
        game.Frames(2);
        // Halfway between 0 and 4 the curves give 2. The magnitude of RootT.y doubles that to 4,
        // and z has no curve and stays 0. RootQ has a constant w of 1, which is the identity, and
        // Foot.x matches neither prefix.
        Assert.Equal((new Vector3(2, 4, 0), Quaternion.Identity), (shot.CustomRootT!.LastEvaluation, shot.CustomRootQ!.LastEvaluation));
        Assert.Null(plain.CustomRootT);

        setup.ReturnPooledInstance(shot);
        // The returned instance is handed out again first. Nothing is left after that, so the next
        // call has to give another one.
        Assert.Same(shot, setup.GetPooledInstance());
        Assert.NotSame(shot, setup.GetPooledInstance());
        Assert.Equal("", Told());
    }

    [Fact]
    public void Play_data_can_be_prepared_before_its_first_use()
    {
        var setup = Load(""" "transition": { "type": "ClipTransition", "clip": "Shot" } """);
        Content.Load([ContentFile.FromText("Stage.json", """
            { "blueprint": { "components": [{ "type": "AnimPlayerPlayDataPoolDictionaryInitializer", "initializeArgs": [{ "key": "Setup", "initialCount": 2 }] }] } }
            """)], typeof(Actor).Assembly);
        Objects.Clone(Assets.Find<SceneObject>("Stage")!);
        setup.PlayDataUsesCustomRootMotion = true; // only what is created from now on has it
        // The two prepared instances were created while the flag was off and keep that. The third
        // request finds the pool empty and creates one with the flag on.
        Assert.Equal([false, false, true], Enumerable.Range(0, 3).Select(_ => setup.GetPooledInstance().UseCustomRootMotion));
    }

    /// <summary>
    /// The share is held between 0 and 1: 1.5 becomes 1 and -1 becomes 0.
    /// </summary>
    [Theory]
    [InlineData(0.3f, 0.3f)]
    [InlineData(1.5f, 1)]
    [InlineData(-1, 0)]
    public void Slow_motion_is_a_share_of_the_speed(float asked, float expected)
    {
        var data = new AnimPlayerPlayData();
        data.ApplySlowMo(2, asked);
        Assert.Equal((expected, 2, true), (data.SlowMoMultiplier, data.SlowMoTimer.Duration, data.SlowMoTimer.IsRunning));
    }
}
