using System.Globalization;

namespace Engine.Tests;

public class ClipTests : IDisposable
{
    readonly HeadlessHost game = new();
    readonly List<string> heard = [];

    public void Dispose() => game.Dispose();

    class Bell : Component, IAnimated
    {
        public List<string> Heard = [];
        public int Written;
        public float Loudness;
        void Ring() => Heard.Add("ring");
        void Say(string word) => Heard.Add(word);
        protected void Count(int number) => Heard.Add(number.ToString(CultureInfo.InvariantCulture));
        void Show(AnimationClip clip) => Heard.Add(clip.name);
        void IAnimated.WhenAnimated() => Written++;
    }

    /// <summary>A clip that changes x from 0 to 1 in a second.</summary>
    static AnimationClip Rise(ClipMode mode = ClipMode.Once)
    {
        var clip = new AnimationClip { Mode = mode, name = "Rise" };
        clip.Add("position.x", AnimationCurve.Linear(0, 0, 1, 1));
        return clip;
    }

    (ClipPlayer Player, Transform Parent) Player()
    {
        var parent = new SceneObject("parent").transform;
        var player = new SceneObject("player", parent).AddComponent<ClipPlayer>();
        player.Add("once", Rise());
        player.Add("loop", Rise(ClipMode.Loop));
        player.Add("both", Rise(ClipMode.PingPong));
        player.Ended += name => heard.Add(name);
        game.Frames();
        return (player, parent);
    }

    [Theory]
    [InlineData("play once", 0, true, 0)]                        // the first pose is visible immediately
    [InlineData("play once, 0.5", 0.5f, true, 0)]
    [InlineData("play once, 1", 1, false, 1)]
    [InlineData("play once, 7.3", 1, false, 1)]                  // exactly the end, raised once
    [InlineData("play once, 1, x=7, 1", 7, false, 1)]            // and then code can change the value
    [InlineData("play once, 0.5, play once", 0, true, 0)]        // restart
    [InlineData("play once, 1, play once, 0.25", 0.25f, true, 1)]
    [InlineData("play once, 0.5, play loop, 0.25", 0.25f, true, 0)]
    [InlineData("play loop, 2.25", 0.25f, true, 0)]
    [InlineData("play both, 1.25", 0.75f, true, 0)]
    [InlineData("play both, 2.25", 0.25f, true, 0)]
    [InlineData("x=5, fade once, 0.25", 2.625f, true, 0)]        // half of 5, half of 0.25
    [InlineData("play once, 1, fade once, 0.25", 0.625f, true, 1)]   // from the current pose, also after an end
    [InlineData("x=5, fade once, 0.75", 0.75f, true, 0)]
    [InlineData("play once, 0.5, stop, 1", 0.5f, false, 0)]
    [InlineData("play once, 0.5, off, 1", 0.5f, false, 0)]       // inactive: not playing
    [InlineData("play once, 0.5, off, on, 1", 0.5f, false, 0)]   // and dropped
    [InlineData("off, play once, 1", 0, false, 0)]
    [InlineData("off, play once, 1, on, 0.5", 0.5f, true, 0)]    // played while inactive: starts when activated
    [InlineData("speed=2, play once, 0.25", 0.5f, true, 0)]
    [InlineData("speed=0, play once, 9", 0, true, 0)]
    [InlineData("speed=-1, play once, 0.25", 0.75f, true, 0)]
    [InlineData("speed=-1, play once, 1", 0, false, 1)]
    [InlineData("pause, play once, 1", 0, true, 0)]              // uses game time
    public void Play_fade_stop_pause_and_deactivating_determine_the_pose(string script, float x, bool isPlaying, int ends)
    {
        var (player, parent) = Player();
        foreach (var step in script.Split(", "))
            switch (step.Split(' ', '='))
            {
                case ["play", var clip]: player.Play(clip); break;
                case ["fade", var clip]: player.CrossFade(clip, 0.5f); break;
                case ["stop"]: player.Stop(); break;
                case ["off"]: parent.sceneObject.SetActive(false); break;
                case ["on"]: parent.sceneObject.SetActive(true); break;
                case ["pause"]: Clock.Scale = 0; break;
                case ["x", var value]: player.transform.LocalPosition = new(Number(value), 0, 0); break;
                case ["speed", var value]: player.StateOf("once")!.Speed = Number(value); break;
                case [var seconds]: game.Seconds(Number(seconds)); break;
            }
        Assert.Equal(x, player.transform.LocalPosition.X, 0.002f);
        Assert.Equal(isPlaying, player.IsPlaying);
        Assert.Equal(ends, heard.Count);
    }

    static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);

    static void Load(params (string Path, string Text)[] files) =>
        Content.Load(files.Select(file => ContentFile.FromText(file.Path, file.Text)), typeof(ClipTests).Assembly);

    [Fact]
    public void Content_moves_numbers_colours_pictures_and_switches_and_calls_on_the_way()
    {
        Load(
            ("Show.json", """
                { "type": "AnimationClip",
                  "tracks": {
                    "scale": [[0, 0], [1, 1, "Linear"]],
                    "Look.position": [[0, [0, 0]], [1, [4, 2], "OutQuad"]],
                    "Look.rotation": [[0, 0, 0, 360], [1, 360, 360, 0]],
                    "Look/SpriteRenderer.color": [[0, "#ffffff"], [1, "#ff000000", "Linear"]],
                    "Look/SpriteRenderer.sortingOrder": [[0, 0], [1, 10, "Linear"]],
                    "Look/SpriteRenderer.material.Shine": [[0, 2], [1, 4, "Linear"]],
                    "Bell.loudness": [[0, 0], [1, 1, "OutBounce"]],
                    "Look/Lamp.active": [[0, false], [0.5, true], [0.75, false]],
                    "Look/SpriteRenderer.mode": [[0, "Simple"], [0.4, "Tiled"]] },
                  "events": [
                    { "time": 1, "call": "Count", "number": 3 },
                    { "time": 0, "call": "Ring" },
                    { "time": 0.5, "call": "Say", "text": "half" },
                    { "time": 0.5, "call": "Show", "object": "Show" } ] }
                """),
            ("Thing.json", """
                { "blueprint": {
                    "components": ["Bell", { "type": "ClipPlayer", "clips": { "Opening": "Show" }, "playOnEnable": "Opening" }],
                    "children": [{ "name": "Look", "components": ["SpriteRenderer"], "children": [{ "name": "Lamp" }] }] } }
                """));
        game.Frames();
        var thing = Objects.Clone(Assets.Find<SceneObject>("Thing")!);
        var look = thing.transform.Find("Look")!;
        var picture = look.GetComponent<SpriteRenderer>()!;
        var bell = thing.GetComponent<Bell>()!;
        Assert.Equal(new Vector3(0, 0, 1), thing.transform.LocalScale);

        game.Seconds(0.5f);
        Assert.Equal(0.5f, thing.transform.LocalScale.X, 0.001f);
        Assert.Equal(0, Vector3.Distance(new(3, 1.5f, 0), look.LocalPosition), 0.001f);
        Assert.Equal(180, look.LocalEulerAngles.Z, 0.1f);
        Assert.Equal(0, Vector4.Distance(new Color(1, 0.5f, 0.5f, 0.5f), picture.Color), 0.001f);
        Assert.Equal((5, SpriteMode.Tiled, true), (picture.SortingOrder, picture.Mode, look.Find("Lamp")!.sceneObject.ActiveSelf));
        Assert.Equal(Easing.At(Ease.OutBounce, 0.5f), bell.Loudness, 0.01f);
        var values = new PropertySet();
        picture.GetProperties(values);
        Assert.Equal(3, values.GetFloat("Shine"), 0.01f);

        game.Seconds(1);
        Assert.Equal(["ring", "half", "Show", "3"], bell.Heard);
        Assert.InRange(bell.Written, 55, 65);
        Assert.Equal((1f, Vector4.Zero), (thing.transform.LocalScale.X, (Vector4)picture.Color - new Vector4(1, 0, 0, 0)));
    }

    [Theory]
    [InlineData(""" "Loook.position": [[0, [1, 2]]] """,
        "Thing.json(1): Thing/ClipPlayer: The clip Clip moves Loook.position, which is not there.")]
    [InlineData(""" "Look/SpriteRenderer.colour": [[0, "#ffffff"]] """, "SpriteRenderer has no such value")]
    [InlineData(""" "Look/Sprite.color": [[0, "#ffffff"]] """, "no component type Sprite")]
    [InlineData(""" "Look.position": [[0, 3]] """, "write them all")]
    [InlineData(""" "Look.position.a.x": [[0, 3]] """, "no such value")]
    [InlineData(""" "Look/SpriteRenderer.sprite": [[0, "Nobody"]] """, "Unknown Sprite \"Nobody\"")]
    [InlineData(""" "scale": [[1, 1], [0.5, 2]] """, "in time order")]
    public void A_track_for_a_value_that_cannot_be_animated_is_reported(string track, string error)
    {
        var all = Assert.Throws<BrokenContentException>(() => Load(
            ("Clip.json", $$"""{ "type": "AnimationClip", "tracks": { {{track}} } }"""),
            ("Thing.json", """{ "blueprint": { "components": [{ "type": "ClipPlayer", "clips": { "Clip": "Clip" } }], "children": [{ "name": "Look", "components": ["SpriteRenderer"] }] } }"""))).Errors;
        Assert.Contains(error, Assert.Single(all));
    }

    [Theory]
    [InlineData(1 / 60f)]
    [InlineData(0.25f)]
    [InlineData(2.5f)]
    public void Events_come_once_a_round_in_their_order_however_long_a_frame_is(float frame)
    {
        var (player, _) = Player();
        var bell = player.sceneObject.AddComponent<Bell>();
        var clip = Rise(ClipMode.Loop);
        foreach (var (time, word) in new[] { (0f, "a"), (0.6f, "b"), (1f, "c") })
            clip.Add(new ClipEvent { Time = time, Call = "Say", Value = new() { Text = word } });
        player.Add("said", clip);
        player.Clock = AnimationClock.Real;
        player.Play("said");
        for (var time = 0f; time < 2.49f; time += frame) game.Frames(1, frame);
        Assert.Equal("abcabca", string.Concat(bell.Heard));
    }

    [Fact]
    public void A_canvas_is_animated_in_real_time_and_code_keeps_what_no_clip_moves()
    {
        var canvas = new SceneObject("canvas");
        canvas.AddComponent<RectTransform>();
        canvas.AddComponent<Canvas>();
        var panel = new SceneObject("panel", canvas.transform);
        panel.AddComponent<RectTransform>();
        var player = panel.AddComponent<ClipPlayer>();
        player.Add("rise", Rise());
        Clock.Scale = 0;
        game.Frames();
        player.Play("rise");
        panel.transform.LocalPosition += new Vector3(0, 5, 0);
        game.Seconds(0.5f);
        Assert.Equal((0.5f, 5), (MathF.Round(panel.transform.LocalPosition.X, 3), panel.transform.LocalPosition.Y));
    }

    [Fact]
    public void A_steady_frame_allocates_nothing()
    {
        var (player, _) = Player();
        var clip = Rise(ClipMode.Loop);
        clip.Add("rotation", AnimationCurve.Linear(0, 0, 1, 90));
        player.Add("more", clip);
        player.Play("more");
        game.Frames(70);
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 60; i++) player.Update();
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }
}
