/*
 * Checks the states and the tracker that react to named moments and windows of an animation. Most
 * tests build an actor with Start, putting a state under test behind the state that plays the
 * animation, then begin the actor and advance time past the bang at half a second. The tracker
 * test and part of the exchange test fire moments by hand instead, so they depend on no clock.
 * Results are collected in a counter, in the inherited list told, or read from the actor's data
 * and components.
 */
namespace Norvane.Tests;

/// <summary>States at given times of an animation: a bang after half a second, and smoke from then until the end.</summary>
public class MomentStateTests : AnimationStage
{
    /// <summary>
    /// Ends with a comma because each test appends the JSON of its own state directly behind it.
    /// </summary>
    const string play = """{ "type": "State_PlayAnimation" }, """;

    class Count : BaseMomentActionState
    {
        public int Times;

        protected override void OnMomentAction() => Times++;
    }

    [Fact]
    public void A_moment_is_acted_on_once_an_entry_also_when_the_animations_are_exchanged()
    {
        var old = Start(play + """{ "type": "Count", "momentID": "Bang" }""", "Loop");
        var count = actor.GetComponentInChildren<Count>()!;
        actor.BeginIfNot();
        // Three seconds of the looping animation reach the bang several times, yet one entry
        // counts it once. Leaving and beginning again allows the next count.
        game.Seconds(3);
        Assert.Equal(1, count.Times);
        actor.StopIfNot();
        actor.BeginIfNot();

        // The replacement arrives after the second entry but before any frame has run, so nothing
        // has been counted in this entry yet. From here on the state must listen to the new holder
        // and no longer to the old one.
        var other = new ClipAnimationDataSet();
        other.MomentDictionary.Add("Bang", new() { MomentID = "Bang" });
        DataSetRegistry<IAnimationMomentHolder>.SetData(actor, other);
        // Without the reset, a moment that had already passed would not fire, and the unchanged
        // count would prove nothing.
        old.GetMoment("Bang").ResetMoment();
        old.GetMoment("Bang").InvokeMomentIfNotPassed();
        Assert.Equal(1, count.Times);
        other.GetMoment("Bang").InvokeMomentIfNotPassed();
        Assert.Equal(2, count.Times);

        // Another replacement does not enable it again either.
        DataSetRegistry<IAnimationMomentHolder>.SetData(actor, old);
        old.GetMoment("Bang").ResetMoment();
        old.GetMoment("Bang").InvokeMomentIfNotPassed();
        Assert.Equal(2, count.Times);
    }

    /// <summary>
    /// A maximum of 0 means no limit, so all three passes count. With 2, the third pass is dropped.
    /// </summary>
    [Theory]
    [InlineData(0, 3)]
    [InlineData(2, 2)]
    public void A_moment_tracker_stops_after_its_maximum_count(int maxCount, int expected)
    {
        var holder = new ClipAnimationDataSet();
        holder.MomentDictionary.Add("Bang", new() { MomentID = "Bang" });
        var tracker = new AnimPlayMomentTracker();
        // These fields are found by their names as text, so renaming one breaks this test when it
        // runs, not when it compiles.
        FieldTable.Find(typeof(AnimPlayMomentTracker), "momentID")!.Set(tracker, "Bang");
        FieldTable.Find(typeof(AnimPlayMomentTracker), "maxCount")!.Set(tracker, maxCount);
        tracker.onMoment += moment => told.Add(moment.MomentID);
        tracker.OnGetData(new SceneObject("gun").AddComponent<CoreActor>(), holder);
        // Starting twice must not listen twice, and the pass after stopping must not count.
        // Because told is never emptied, the total grows by the same amount each run, for example
        // 2 and then 4, which also shows that the count begins anew with each start.
        for (var run = 1; run <= 2; run++)
        {
            tracker.TryStartTracking();
            tracker.TryStartTracking();
            for (var i = 0; i < 3; i++) Pass();
            tracker.TryStopTracking();
            Pass();
            Assert.Equal(expected * run, told.Count);
        }

        void Pass()
        {
            holder.GetMoment("Bang").ResetMoment();
            holder.GetMoment("Bang").InvokeMomentIfNotPassed();
        }
    }

    /// <summary>
    /// Hits are counted per collider, not per actor: "both" has two colliders and is named twice. A
    /// buffer of 2 is filled by the owner's own collider and one of "both", which leaves no room
    /// for the rest.
    /// </summary>
    [Theory]
    [InlineData("", "")]    // without optional tags, nothing is detected
    [InlineData("\"anyExistTagsOnTarget\": [\"First\", \"Second\"]", "both both first")]
    [InlineData("\"anyExistTagsOnTarget\": [\"First\"], \"mustExistTagsOnTarget\": [\"Second\"]", "both both")]
    [InlineData("\"anyExistTagsOnTarget\": [\"First\"], \"mustNotExistOnTargetTag\": [\"Second\"]", "first")]
    [InlineData("\"anyExistTagsOnTarget\": [\"First\"], \"bufferAmount\": 2", "both")]    // one place is used by the owner
    public void A_blow_meets_the_actors_around_by_their_tags(string settings, string expected)
    {
        Start(play + $$"""{ "type": "MomentActionOverlapSphereEventState", "momentID": "Bang", "overlapRadius": 2, "overlapLayer": "Everything", "interactionEvent": "Hit", {{settings}} }""",
            components: data + """, "SphereCollider3D" """);
        Place("both", 1, 2, "First", "Second");
        Place("first", -1, 1, "First");
        Place("far", 9, 1, "First", "Second");
        // The stone lies within the radius but belongs to no actor, so it is never reported. "far"
        // would fit by its tags, but at 9 it is outside the radius of 2.
        new SceneObject("stone").AddComponent<SphereCollider3D>();
        EventRegistry<InteractionArgs>.Register(actor, "Hit", (_, hit) =>
        {
            Assert.Equal((actor, actor, null), (hit.Applier, hit.Source, hit.Tool));
            told.Add(hit.Target!.name);
        });
        actor.BeginIfNot();
        game.Seconds(0.6f);
        Assert.Equal(expected, Told());

        static void Place(string name, float x, int colliders, params string[] tags)
        {
            var body = new SceneObject(name);
            body.transform.Position = new(x, 0, 0);
            var owner = body.AddComponent<StatelessActor>();
            foreach (var tag in tags) owner.AddTag(tag);
            for (var i = 0; i < colliders; i++) body.AddComponent<SphereCollider3D>();
        }
    }

    [Fact]
    public void Turning_speed_follows_a_window_and_comes_back()
    {
        Start(play + """{ "type": "MomentWindowCanRotateState", "windowIDs": ["Smoke"], "turnSpeed": "First", "curve": [[0, -0.5], [1, 1.5]], "range": [1, 3] }""",
            components: data + """, { "type": "NumericAttributeListManifest", "attributeList": [{ "Key": "First", "current": 80, "max": 1000, "base": 100 }] }""");
        var speed = actor.GetDataSet<NumericAttributeDataSet>("First");
        actor.BeginIfNot();
        // The curve is held between 0 and 1, mapped to the range 1 to 3 and multiplied by the base
        // of 100, not by the current 80. At 0.6 seconds it is still below 0, giving 100; about
        // halfway through the window 0.5 gives 200; near the end it is above 1, giving 300.
        // Outside the window the speed is 80 again.
        foreach (var (seconds, expected) in new[] { (0.4f, 80f), (0.2f, 100), (0.15f, 200), (0.2f, 300), (0.2f, 80) })
        {
            game.Seconds(seconds);
            // The middle value gets a wide tolerance because the curve is climbing there and a
            // frame more or less shifts it. The other values lie where it is held flat.
            Assert.Equal(expected, speed.Current, expected == 200 ? 40f : 0.1f);
        }

        actor.StopIfNot();
        actor.BeginIfNot();
        // Stops in the middle of the window, so leaving the state has to restore the speed, not
        // the end of the window.
        game.Seconds(0.6f);
        Assert.NotEqual(80, speed.Current);
        actor.StopIfNot();
        Assert.Equal(80, speed.Current);
    }

    [Theory]
    [InlineData("\"MomentActionParticleEffectState\", \"momentID\": \"Bang\"", false)]
    [InlineData("\"MomentWindowParticleEffectState\", \"windowIDs\": [\"Smoke\"]", false)]
    [InlineData("\"MomentWindowParticleEffectState\", \"windowIDs\": [\"Smoke\"]", true)]     // continues until the state is exited
    public void Particles_begin_in_time_and_run_out(string state, bool loops)
    {
        var flag = loops ? "true" : "false";
        Start(play + $$"""{ "type": {{state}}, "particleSystem": ".." }""",
            components: data + $$""", { "type": "ParticleSystem", "playsWhenEnabled": false, "duration": 0.1, "loops": {{flag}}, "rate": 60, "lifetime": 0.2 }""");
        var smoke = actor.GetComponent<ParticleSystem>()!;
        actor.BeginIfNot();
        game.Seconds(0.4f);
        Assert.False(smoke.IsPlaying);
        game.Seconds(0.2f);
        Assert.True(smoke.IsPlaying);
        // Two seconds are far longer than the duration of 0.1 and the lifetime of 0.2, so a system
        // that does not loop has run out by itself. The looping one still emits and must be ended
        // by leaving the state.
        game.Seconds(2);
        Assert.Equal(loops, smoke.IsEmitting);
        actor.StopIfNot();
        Assert.False(smoke.IsEmitting);
    }
}
