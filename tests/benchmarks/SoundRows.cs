using Engine;

namespace Benchmarks;

static class SoundRows
{
    [Row("mix a second of 32 stereo voices with reverb", 50, Unit.Milliseconds)]
    static double Mix()
    {
        using var game = new HeadlessHost();
        var clip = new AudioClip("Noise", SoundPatch.Read(ContentFile.FromText("Noise.json", """
            { "loop": 2, "layers": [{ "wave": "Noise", "pan": 0.2, "volume": [1, 1.9, 1, 2, 0] }] }
            """)));
        var speaker = new SceneObject("Speaker");
        speaker.AddComponent<AudioReverbZone>().SetPreset(AudioReverbPreset.Cavern);
        for (var i = 0; i < 32; i++)
        {
            var source = speaker.AddComponent<AudioSource>();
            (source.Clip, source.Loop, source.Pitch) = (clip, true, 0.81f + i / 80f);
            source.Play();
        }
        return Measure.Time(() =>
        {
            using var recorder = new SoundRecorder();
            game.Seconds(1);
        });
    }
}
