namespace Norvane.Tests;

/// <summary>Animations of a second each, as data of an actor whose states play them.</summary>
public class AnimationDataTests : IDisposable
{
    const string data = """
        { "type": "ClipAnimationListManifest", "attributeList": [{ "DataSet": {
            "transition": { "clip": "Shot", "fade": 0.4 },
            "momentSetups": [{ "MomentID": "Ready", "Moment": 0 }, { "MomentID": "Bang", "Moment": 0.5 }, { "MomentID": "Done", "Moment": 1 }],
            "momentWindowSetups": [{ "windowID": "Smoke", "startMomentID": "Bang", "endMomentID": "Done" }] } }] }
        """;

    class PlayerOf : TemplateSingleDataManifest<TarvosAnimPlayerDataSet>;

    readonly HeadlessHost game = new();
    readonly List<string> told = [];
    CoreActor actor = null!;

    public void Dispose() => game.Dispose();

    ClipAnimationDataSet Start(string states, string mode = "Once", string components = data)
    {
        Log.ToConsole = false;
        Log.Written += entry => { if (entry.Kind != LogKind.Log) told.Add("! " + entry.Message); };
        Content.Load(
            [ContentFile.FromText("Clips.json", $$"""{ "list": "AnimationClip", "assets": [{ "name": "Shot", "length": 1, "mode": "{{mode}}" }, { "name": "Reload", "length": 1 }] }"""),
             ContentFile.FromText("keys.json", """{ "list": "GenericKey", "assets": ["First", "Second"] }"""),
             ContentFile.FromText("Gun.json", $$"""
                { "blueprint": { "components": [{ "type": "CoreActor", "running": "Run" }, "CoreManifest", "AnimationPlayer", { "type": "PlayerOf", "animPlayer": "." }, {{components}}],
                  "children": [{ "name": "Run", "components": ["MultiStateComponent", {{states}}] }] } }
                """)], typeof(Actor).Assembly, GetType().Assembly);
        actor = Objects.Clone(Assets.Find<SceneObject>("Gun")!).GetComponent<CoreActor>()!;
        actor.InitializeIfNot();
        return actor.TryGetDataSet<ClipAnimationDataSet>()!;
    }

    string Told()
    {
        var text = string.Join(' ', told);
        told.Clear();
        return text;
    }

    [Theory]
    [InlineData("Once", "0.1", "Ready")]
    [InlineData("Once", "0.6", "Ready Bang+")]
    [InlineData("Once", "2", "Ready Bang+ Done- end")]
    [InlineData("Loop", "1.2", "Ready Bang+ Done- Ready")]
    [InlineData("Loop", "2.7", "Ready Bang+ Done- Ready Bang+ Done- Ready Bang+")]
    public void Moments_pass_once_a_round(string mode, string seconds, string expected)
    {
        var animation = Start("""{ "type": "State_PlayAnimation" }""", mode);
        foreach (var moment in animation.MomentSetups)
            moment.onMomentPassed += passed => told.Add(passed.MomentID + (passed.MomentID == "Bang" ? "+" : passed.MomentID == "Done" ? "-" : ""));
        animation.onEnd += _ => told.Add("end");
        actor.BeginIfNot();
        game.Seconds(float.Parse(seconds, System.Globalization.CultureInfo.InvariantCulture));
        Assert.Equal(expected, Told());
        Assert.Equal(mode == "Loop" && seconds == "2.7" || seconds == "0.6", animation.GetWindow("Smoke").IsInsideWindow());
        actor.StopIfNot();
        game.Seconds(2);
        Assert.DoesNotContain("Bang", Told());
    }

    [Fact]
    public void An_animation_can_fade_over_into_itself_and_be_hurried()
    {
        var animation = Start("""{ "type": "EmptyState" }""");
        var player = actor.GetDataSet<TarvosAnimPlayerDataSet>().AnimPlayer!;
        var keys = new List<string>();
        foreach (var pause in new[] { 0.5f, 0.5f, 0.5f })
        {
            animation.PlayOnAnimPlayer(0, player, 1);
            keys.Add(animation.PlayingState!.Key);
            game.Seconds(pause);
        }
        Assert.Equal(["Shot", "Shot-2", "Shot"], keys);

        animation.SpeedMultiplier = 2;
        animation.SpeedMultiplier = 3;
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
            if (player.Layer(0).Current is { IsPlaying: true, Key: var now } && now != last) told.Add(last = now);
            game.Frames();
        }
        Assert.Equal(expected, Told());
    }

    [Fact]
    public void An_actor_can_end_at_a_moment_and_a_panel_can_go_along()
    {
        Start("""
            { "type": "State_PlayAnimation" }, { "type": "State_MomentBasedActorFinisher", "momentID": "Bang" }, { "type": "TarvosUpdateToggleableVisibilityByAnimation" }
            """, components: data + """, { "type": "TarvosToggleableManifest", "openingMode": "Custom" }""");
        actor.onActorFinished += args => told.Add(args.EventID);
        actor.BeginIfNot();
        var panel = actor.GetDataSet<ToggleableDataSet>();
        panel.OpenIfNot(default);
        game.Seconds(0.4f);
        Assert.Equal("", Told());
        Assert.Equal(0.4f, panel.Visibility, 0.04f);
        game.Seconds(0.2f);
        Assert.Equal("MomentFinished", Told());
    }
}
