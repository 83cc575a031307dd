using System.Globalization;

namespace Engine.Tests;

public class AnimationPlayerTests : IDisposable
{
    readonly HeadlessHost game = new();
    readonly SceneObject thing;
    readonly AnimationPlayer player;
    readonly Dictionary<string, ITransition> known = [];
    readonly List<string> heard = [];

    public AnimationPlayerTests()
    {
        game.Frames();
        thing = new("thing", new SceneObject("parent").transform);
        player = thing.AddComponent<AnimationPlayer>();
        known["rise"] = To(Line("rise", 0, 1));
        known["loop"] = To(Line("loop", 0, 1, ClipMode.Loop));
        known["high"] = To(Line("high", 5, 5), 0.5f);       // fades in
        known["again"] = To(Line("rise", 0, 1), 0.5f, "again");
    }

    public void Dispose() => game.Dispose();

    /// <summary>A clip of one second that changes a single value.</summary>
    static AnimationClip Line(string name, float from, float to, ClipMode mode = ClipMode.Once, string target = "position.x")
    {
        var clip = new AnimationClip { name = name, Mode = mode };
        clip.Add(target, AnimationCurve.Linear(0, from, 1, to));
        return clip;
    }

    static ClipTransition To(AnimationClip clip, float fade = 0, string key = "") => new() { Clip = clip, Fade = fade, Key = key };

    AnimationState Play(string name, int layer = 0)
    {
        var state = player.Play(known[name], layer);
        state.OnEnd = () => heard.Add(name);
        return state;
    }

    [Theory]
    [InlineData("rise", 0, true, 0)]                           // the first pose is visible immediately
    [InlineData("rise, 0.5", 0.5f, true, 0)]
    [InlineData("rise, 7.3", 1, false, 1)]                     // exactly the end, raised once, and held
    [InlineData("rise, 0.5, rise, 0.25", 0.25f, true, 0)]      // restarts
    [InlineData("rise, 2, rise, 2", 1, false, 2)]
    [InlineData("rise, 0.5, loop, 2.25", 0.25f, true, 0)]      // no end event if a clip is replaced or loops
    [InlineData("high", 5, true, 0)]                           // nothing to fade from
    [InlineData("loop, 0.5, high, 0.25", 2.875f, true, 0)]     // half of the loop at 0.75, half of 5
    [InlineData("rise, 2, high, 0.25", 3, true, 1)]            // also from an end that is held
    [InlineData("rise, 0.5, again, 0.25", 0.5f, true, 0)]      // a clip fades into itself
    [InlineData("rise, 0.5, again, 0.75", 0.75f, true, 0)]
    [InlineData("rise, 0.5, stop, 1", 9, false, 0)]            // back to its own pose
    [InlineData("rise, 0.5, stop, 1, x=3, 1", 3, false, 0)]    // and then code can change the value
    [InlineData("rise, 0.5, off, 1", 0.5f, true, 0)]           // inactive: the time is paused
    [InlineData("rise, 0.5, off, 1, on, 0.25", 0.75f, true, 0)]
    [InlineData("rise, 0.5, disable, 1, enable, 1", 1, false, 1)]
    [InlineData("off, rise, 1, on, 0.5", 0.5f, true, 0)]
    [InlineData("rise, speed=0, 9", 0, true, 0)]
    [InlineData("rise, speed=2, 0.25", 0.5f, true, 0)]
    [InlineData("rise, speed=-1, 0.25", 0.75f, true, 0)]
    [InlineData("rise, speed=-1, 1", 0, false, 1)]
    [InlineData("rise, 2, time=0.5, 0.25", 0.75f, true, 1)]    // an ended clip continues from the new time
    public void Play_stop_disable_and_enable_determine_the_time_of_a_state(string script, float x, bool isPlaying, int ends)
    {
        thing.transform.LocalPosition = new(9, 0, 0);
        AnimationState? last = null;
        foreach (var step in script.Split(", "))
            switch (step.Split('='))
            {
                case ["stop"]: player.Stop(); break;
                case ["off"]: thing.transform.Parent!.sceneObject.SetActive(false); break;
                case ["on"]: thing.transform.Parent!.sceneObject.SetActive(true); break;
                case ["disable"]: player.enabled = false; break;
                case ["enable"]: player.enabled = true; break;
                case ["x", var value]: thing.transform.LocalPosition = new(Number(value), 0, 0); break;
                case ["speed", var value]: last!.Speed = Number(value); break;
                case ["time", var value]: last!.Time = Number(value); break;
                case [var name] when known.ContainsKey(name): last = Play(name); break;
                case [var seconds]: game.Seconds(Number(seconds)); break;
            }
        Assert.Equal(x, thing.transform.LocalPosition.X, 0.02f);
        Assert.Equal(isPlaying, last!.IsPlaying);
        Assert.Equal(ends, heard.Count);
    }

    static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);

    [Fact]
    public void Layers_cover_those_below_as_far_as_their_weight_and_mask_allow()
    {
        var arm = new SceneObject("Arm", thing.transform).transform;
        known["body"] = To(Line("body", 0, 0));
        var wave = Line("wave", 4, 4);
        wave.Add("Arm.position.x", AnimationCurve.Constant(0, 1, 2));
        known["wave"] = To(wave);
        var armOnly = DataAsset.Make<BodyMask>();
        armOnly.Parts.Add("Arm");

        Play("body");
        var layer = player.Layer(1);
        layer.Mask = armOnly;
        Play("wave", 1);
        (float Weight, float Body, float Arm)[] course = [(1, 0, 2), (0.5f, 0, 1), (0, 0, 0)];
        foreach (var (weight, body, armAt) in course)
        {
            layer.Weight = weight;
            game.Frames();
            Assert.Equal((body, armAt), (thing.transform.LocalPosition.X, MathF.Round(arm.LocalPosition.X, 3)));
        }

        layer.Mask = null;
        Play("wave", 1);        // makes a layer visible again that was faded out
        game.Frames();
        Assert.Equal((4f, 2f, 1f), (thing.transform.LocalPosition.X, arm.LocalPosition.X, layer.Weight));
    }

    [Theory]
    [InlineData(-1, 0, 1)]
    [InlineData(0.5f, 2, 1.5f)]      // halfway between one second and two
    [InlineData(1, 4, 2)]
    [InlineData(3, 8, 2)]
    [InlineData(9, 8, 2)]
    public void A_parameter_mixes_clips_and_their_lengths(float parameter, float x, float length)
    {
        var slow = Line("walk", 4, 4, ClipMode.Loop);
        slow.Length = 2;
        var fast = Line("run", 8, 8, ClipMode.Loop);
        fast.Length = 2;
        var mix = new LineMixTransition
        {
            Clips = { new() { Clip = fast, At = 3 }, new() { Clip = Line("stand", 0, 0, ClipMode.Loop), At = 0 },
                new() { Clip = slow, At = 1 } }
        };
        var state = Assert.IsAssignableFrom<MixerState<float>>(player.Play(mix));
        state.Parameter = parameter;
        game.Frames();
        Assert.Equal((x, length), (thing.transform.LocalPosition.X, state.Length));
        game.Seconds(5 * length + length / 4);
        Assert.Equal(5.25, state.NormalizedTime, 0.02);
    }

    [Theory]
    [InlineData(0, 0, 0, 0)]
    [InlineData(1, 0, 4, 0)]
    [InlineData(0, 1, 0, 8)]
    [InlineData(0.5f, 0, 2, 0)]
    [InlineData(0, 7, 0, 8)]
    public void Two_parameters_mix_clips_over_a_plane(float across, float up, float x, float y)
    {
        var mix = new PlaneMixTransition { Clips = { Point("stand", 0, 0), Point("right", 1, 0), Point("up", 0, 1) } };
        Assert.IsAssignableFrom<MixerState<Vector2>>(player.Play(mix)).Parameter = new(across, up);
        game.Frames();
        Assert.Equal(0, Vector3.Distance(new(x, y, 0), thing.transform.LocalPosition), 0.001f);

        static MixPoint<Vector2> Point(string name, float x, float y)
        {
            var clip = Line(name, 4 * x, 4 * x);
            clip.Add("position.y", AnimationCurve.Constant(0, 1, 8 * y));
            return new() { Clip = clip, At = new(x, y) };
        }
    }

    class Carrier : Component, IAnimatorMover
    {
        public Vector3 Way;
        void IAnimatorMover.WhenAnimatorMoved() => Way += GetComponent<Animator>()!.Velocity * Clock.Delta;
    }

    [Fact]
    public void Clips_that_would_carry_the_object_on_give_their_speed_to_its_mover()
    {
        var carrier = thing.AddComponent<Carrier>();
        player.Animator.Rebind();
        Play("loop");
        game.Seconds(3.5f);
        Assert.Equal((3.5f, 0f), (MathF.Round(carrier.Way.X, 2), thing.transform.LocalPosition.X));
        Assert.Equal(1, player.Animator.Velocity.X, 0.001f);
    }

    [Fact]
    public void A_steady_frame_allocates_nothing()
    {
        Play("loop");
        Play("high", 1);
        Play("loop", 2);
        game.Frames(70);
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 60; i++) player.Animator.Update();
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }
}
