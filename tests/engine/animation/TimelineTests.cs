/*
 * Tests how a TimelineDirector plays its clip, tracks, cues and sounds against game time. Each
 * test builds its scene in code, lets the HeadlessHost run frames or seconds, then compares
 * positions, the active camera, the events heard or the state of a sound. xUnit makes a new
 * instance of the class for each case, so a host serves one case and is disposed after it.
 */
namespace Engine.Tests;

public class TimelineTests : IDisposable
{
    readonly HeadlessHost game = new();

    public void Dispose() => game.Dispose();

    /// <summary>
    /// Covers both ways out of a camera shot. The walk clip lasts 1 s, so in the 1.2 case the
    /// timeline ends by itself and the actor stays at Min(1.2, 1) = 1. In the 0.6 case the director
    /// is destroyed inside the shot, which runs to 0.8, and the actor stays near 0.6. The camera
    /// with priority 10 must be active again either way.
    /// </summary>
    [Theory]
    [InlineData(1.2f, false)]
    [InlineData(0.6f, true)] // destroyed during its shot
    public void Tracks_drive_what_is_bound_at_run_time_and_give_the_camera_back(float seconds, bool isCutShort)
    {
        var rig = new SceneObject("Rig").AddComponent<CameraRig>();
        var (usual, close) = (new SceneObject("Usual").AddComponent<RigCamera>(), new SceneObject("Close").AddComponent<RigCamera>());
        usual.Priority = 10;
        var actor = new SceneObject("Actor").AddComponent<Animator>();
        var walk = new AnimationClip();
        walk.Add("position.x", AnimationCurve.Linear(0, 0, 1, 1));
        var timeline = new SceneObject("Timeline").AddComponent<TimelineDirector>();
        timeline.Tracks.AddRange(new CameraRigTrack { Shots = [new() { Camera = close, To = 0.8f }] }, new AnimationTrack { Clip = walk });
        timeline.Bind(rig);
        timeline.Bind(1, actor);
        game.Frames();

        timeline.Play();
        game.Until(() => timeline.Time >= 0.5f);
        Assert.Same(close, rig.ActiveCamera);
        // Also leaves when playing stops, since a timeline of 1 s need not reach 1.2.
        game.Until(() => timeline.Time >= seconds || !timeline.IsPlaying);
        if (isCutShort) Objects.Destroy(timeline.sceneObject);
        game.Frames(2);

        Assert.Same(usual, rig.ActiveCamera);
        Assert.Equal(Math.Min(seconds, 1), actor.transform.Position.X, 0.06f);
    }

    /// <summary>
    /// A number in the steps lets that many seconds pass; the words act at once. In "play 3 play
    /// 0.1" the first run ends at 1 s, then the second starts at 0 and raises the first cue again,
    /// leaving x at 0.1.
    /// </summary>
    [Theory]
    [InlineData("play 0.3", "first", 0.3f, true)]
    [InlineData("play 0.6", "first second", 0.6f, true)]
    [InlineData("play 1.2", "first second stopped", 1, false)]
    [InlineData("play 3 play 0.1", "first second stopped first", 0.1f, true)]
    [InlineData("play 0.6 play 0.1", "first second first", 0.1f, true)]     // restarted without a stop event
    [InlineData("play 0.3 stop stop 1", "first stopped", 0.3f, false)]
    [InlineData("play 0.3 off on 1", "first", 0.3f, false)]                  // no events while inactive
    public void A_timeline_plays_its_clip_and_raises_its_cues(string steps, string told, float x, bool isPlaying)
    {
        var heard = new List<string>();
        var timeline = new SceneObject("Timeline").AddComponent<TimelineDirector>();
        timeline.Clip = new();
        timeline.Clip.Add("position.x", AnimationCurve.Linear(0, 0, 1, 1));
        timeline.Cues.Add(new());
        timeline.Cues.Add(new() { At = 0.5f });
        timeline.Cues[0].Signal.AddListener(() => heard.Add("first"));
        timeline.Cues[1].Signal.AddListener(() => heard.Add("second"));
        timeline.Stopped += _ => heard.Add("stopped");
        game.Frames();
        foreach (var step in steps.Split(' '))
            if (step == "play") timeline.Play();
            else if (step == "stop") timeline.Stop();
            else if (step is "on" or "off") timeline.sceneObject.SetActive(step == "on");
            else game.Seconds(float.Parse(step, System.Globalization.CultureInfo.InvariantCulture));
        Assert.Equal((told, isPlaying), (string.Join(' ', heard), timeline.IsPlaying));
        Assert.Equal(x, timeline.transform.Position.X, 0.001f);
    }

    [Fact]
    public void A_timeline_lasts_as_long_as_its_sounds_and_silences_them_when_it_is_stopped()
    {
        var voice = new SceneObject("Voice").AddComponent<AudioSource>();
        voice.Clip = new("Tone", SoundPatch.Read(ContentFile.FromText("Tone.json", "{ \"layers\": [{ \"volume\": [1, 1, 0] }] }")));
        var timeline = new SceneObject("Timeline").AddComponent<TimelineDirector>();
        timeline.Cues.Add(new() { At = 0.25f, Sound = voice });
        // The cue waits 0.25 s and the tone lasts 1 s; without a clip, the sound alone sets the
        // length.
        Assert.Equal(1.25f, timeline.Duration, 0.001f);
        game.Frames();
        timeline.Play();
        game.Seconds(0.5f);
        Assert.True(voice.IsPlaying);
        timeline.Stop();
        Assert.False(voice.IsPlaying);
    }
}
