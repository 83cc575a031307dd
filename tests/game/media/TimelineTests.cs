using Engine;

namespace Blastrix.Tests;

public class TimelineTests : Yard
{
    BrixTimelineDataset timeline = null!;

    void Start(float fade)
    {
        var unit = Unit(
            components: $$"""{ "type": "BrixTimelineManifest", "Director": "Song", "HasAudioSource": true, "AudioSource": "Song", "SoundFadeOutDuration": {{fade}} },""",
            children: """{ "name": "Song", "active": false, "components": [{ "type": "AudioSource", "clip": "Tone", "volume": 0.8 }, { "type": "TimelineDirector", "cues": [{ "Sound": "." }] }] }""",
            others: [ContentFile.FromText("sounds/Tone.json", """{ "layers": [{ "volume": [1, 4, 0] }] }""")]);
        timeline = unit.GetDataSet<BrixTimelineDataset>();
        timeline.Play();
        game.Seconds(0.5f);
    }

    [Fact]
    public void A_timeline_that_is_stopped_falls_silent_slowly_and_can_be_taken_up_again()
    {
        Start(fade: 1);
        var source = timeline.AudioSource!;
        var stops = 0;
        timeline.OnStopped = () => stops++;
        timeline.StopIfNot();
        game.Seconds(0.5f);
        Assert.True(timeline.IsPlaying && timeline.IsStopping);
        Assert.Equal(0.4f, source.Volume, 0.03f);
        timeline.Play();
        Assert.Equal((false, 0.8f), (timeline.IsStopping, source.Volume));

        timeline.StopIfNot();
        game.Seconds(0.5f);
        timeline.StopIfNot(); // the fade continues
        game.Seconds(0.6f);
        Assert.Equal((false, false, false, 1), (timeline.IsPlaying, timeline.IsStopping, source.sceneObject.ActiveSelf, stops));
    }

    [Fact]
    public void A_finished_timeline_is_deactivated()
    {
        Start(fade: 0);
        var ends = 0;
        timeline.OnEnded = () => ends++;
        game.Seconds(4);
        Assert.Equal((false, 1), (timeline.Director.sceneObject.ActiveSelf, ends));
        timeline.Play();
        game.Seconds(0.1f);
        timeline.StopIfNot();
        game.Frames();
        Assert.Equal((false, 2), (timeline.IsPlaying, ends));

        timeline.OnEnded = () => { if (ends++ == 2) timeline.Play(); }; // once again
        timeline.Play();
        game.Seconds(5);
        Assert.Equal((true, 3), (timeline.IsPlaying, ends));
    }

    [Fact]
    public void A_state_plays_its_timeline_and_can_be_entered_again_while_it_fades()
    {
        var unit = Unit("""{ "type": "PlayTimelineState", "timeline": "/Song", "stopWithLoweringSound": true, "stopDuration": 1 }""",
            children: """
                { "name": "Song", "active": false,
                  "components": [{ "type": "AudioSource", "clip": "Tone", "volume": 0.8 }, { "type": "TimelineDirector", "cues": [{ "Sound": "." }] }] }
                """,
            others: [ContentFile.FromText("sounds/Tone.json", """{ "layers": [{ "volume": [1, 4, 0] }] }""")]);
        var song = unit.transform.Find("Song")!.GetComponent<AudioSource>()!;
        foreach (var (isInterrupted, volume, plays) in new[] { (true, 0.8f, true), (false, 0.8f, false) })
        {
            unit.StopIfNot();
            game.Seconds(0.5f);
            Assert.Equal(0.4f, song.Volume, 0.03f);
            if (isInterrupted) unit.BeginIfNot();
            game.Seconds(0.6f);
            Assert.Equal((volume, plays), (song.Volume, song.sceneObject.ActiveSelf));
        }
    }

    [Fact]
    public void Events_play_timelines()
    {
        var unit = Unit("""{ "type": "PlayTimelineOnEventState", "event": { "key": "Sing" } }""",
            """{ "type": "BrixTimelineManifest", "Director": "Song" }, "FeedbackManifest",""",
            """
            { "name": "Song", "active": false, "components": [{ "type": "TimelineDirector", "cues": [{ "At": 1 }] }] },
            { "name": "Flash", "components": [{ "type": "TimelineDirector", "cues": [{ "At": 1 }] }] },
            { "name": "Feedback", "components": [{ "type": "PlayFeedbackState", "feedback": "/Flash" }] }
            """, ContentFile.FromText("keys.json", """{ "list": "EventKey", "assets": ["Sing"] }"""));
        EventRegistry.Raise(unit, "Sing");
        Assert.True(unit.GetDataSet<BrixTimelineDataset>().IsPlaying);

        var (feedback, playing) = (unit.GetComponentInChildren<PlayFeedbackState>()!, unit.GetDataSet<FeedbackDataset>().PlayingFeedbacks);
        feedback.CheckoutEnter(unit);
        feedback.OnNotify();
        feedback.OnNotify();
        Assert.Single(playing);
        game.Seconds(1.1f);
        Assert.Empty(playing);
    }
}
