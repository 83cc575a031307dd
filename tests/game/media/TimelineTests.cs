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
    public void A_timeline_that_is_over_is_put_away()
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
}
