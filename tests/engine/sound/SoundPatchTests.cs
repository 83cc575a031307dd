using System.Runtime.CompilerServices;

namespace Engine.Tests;

public class SoundPatchTests
{
    static SoundPatch Patch(string text) => SoundPatch.Read(ContentFile.FromText("sounds/Test.json", text));

    static float[] Render(string text) => Synthesiser.Render(Patch(text));

    public static TheoryData<string> Written =>
        [.. Directory.GetFiles(Folder(), "*.json").Select(file => Path.GetFileNameWithoutExtension(file))];

    static string Folder([CallerFilePath] string here = "") => Path.Combine(Path.GetDirectoryName(here)!, "../../../content/sounds");

    [Theory]
    [MemberData(nameof(Written))]
    public void Every_sound_of_the_game_is_clean(string name)
    {
        var patch = SoundPatch.Read(new ContentFile(name, Path.Combine(Folder(), name + ".json")));
        var sound = Synthesiser.Render(patch);
        var channels = patch.IsStereo ? 2 : 1;

        Assert.Equal(patch.Frames * channels, sound.Length);
        if (patch.Level == SoundLevel.None) Assert.Equal(patch.Peak, sound.Max(MathF.Abs), 0.001f);
        // Quieter if the peak would be too high.
        else Assert.Equal((int)patch.Level, LoudnessMeter.LoudestOf(sound, channels, patch.Rate), 2f);
        Assert.InRange(MathF.Abs(sound.Average()), 0, 0.002f); // an offset would click at the start and the end

        // At the seam of a loop, the step is no larger than elsewhere; other sounds end in silence.
        var largest = 0f;
        for (var i = channels; i < sound.Length; i++) largest = MathF.Max(largest, MathF.Abs(sound[i] - sound[i - channels]));
        if (patch.Loop > 0) Assert.InRange(MathF.Abs(sound[0] - sound[^channels]), 0, largest * 1.001f);
        else Assert.InRange(MathF.Abs(sound[^1]), 0, 0.0005f);
    }

    [Fact]
    public void All_music_is_long_equally_loud_and_without_a_click_at_its_end()
    {
        Assert.All(MusicLoader.Read(new ContentFile("Score", Path.Combine(Folder(), "../music/Score.json"))), piece =>
        {
            var (patch, sound) = (piece.Value, Synthesiser.Render(piece.Value));
            var (peak, largestStep) = (0f, 0f);
            for (var i = sound.Length - 2_000; i < sound.Length; i++)
                largestStep = MathF.Max(largestStep, MathF.Abs(sound[i] - sound[i - 2]));
            foreach (var sample in sound) peak = MathF.Max(peak, MathF.Abs(sample));

            Assert.InRange(patch.Frames / patch.Rate, piece.Key == "VictoryTheme" ? 15 : 60, 120);
            Assert.Equal((int)SoundLevel.Music, LoudnessMeter.Of(sound, 2, patch.Rate), 1f);
            Assert.InRange(peak, 0, 0.45f); // the rest is reserved for explosions
            Assert.InRange(MathF.Abs(sound[^2] - (patch.Loop > 0 ? sound[0] : 0)), 0, Math.Max(0.0005f, 1.5f * largestStep));
        });
    }

    [Theory]
    [InlineData("A4", 440)]
    [InlineData("Bb3", 233.08f)]
    [InlineData("F#5", 739.99f)]
    [InlineData("C2", 65.41f)]
    public void Notes_are_in_tune(string note, float hertz)
    {
        var sound = Render($$"""{ "loop": 4, "lines": [{ "notes": ["{{note}}:4"], "voice": [{ "volume": [1, 3.9, 1, 4, 0] }] }] }""");

        var waves = 0;
        for (var i = 1; i < 3 * 48_000; i++)
            if (sound[i - 1] < 0 && sound[i] >= 0) waves++;
        Assert.Equal(hertz, waves / 3f, 0.5f);
    }

    [Fact]
    public void A_line_reads_rests_chords_soft_notes_and_kept_lengths()
    {
        var line = Melody.Read(["A3:1.5 (A4) |", "- A3+A4:1 x"], "line");

        Assert.Equal(6.5f, line.Beats);
        Assert.Equal([(0, 220), (1.5f, 440), (4.5f, 220), (4.5f, 440), (5.5f, 1)], line.Notes.Select(note => (note.Beat, note.Pitch)));
        Assert.Equal([1, 0.55f, 1, 1, 1], line.Notes.Select(note => note.Volume));
    }

    [Fact]
    public void A_sound_that_continues_past_the_end_of_a_loop_is_mixed_into_its_start()
    {
        // The note starts half a beat before the end and lasts a whole beat.
        var sound = Render("""{ "loop": 2, "layers": [{ "at": 1.5, "pitch": [300], "volume": [1, 0.9, 1, 1, 0] }] }""");

        Assert.True(sound[..20_000].Max() > 0.5f);
        Assert.Equal(0, sound[30_000..70_000].Max(MathF.Abs), 0.01f);
    }

    [Theory]
    [InlineData("Saw", 1, 1.5f)]
    [InlineData("Saw", 0.3f, 1.5f)]
    [InlineData("Noise", 1, 2.5f)]
    public void A_steady_layer_neither_dips_nor_swells_at_the_seam(string wave, float loop, float range)
    {
        var sound = Render($$"""{ "loop": {{loop}}, "layers": [{ "wave": "{{wave}}", "pitch": [200], "steady": 0.5 }] }""");
        var levels = sound.Chunk(sound.Length / 10).Select(part => LoudnessMeter.Of(part, 1, 48_000)).ToArray();
        Assert.InRange(levels.Max() - levels.Min(), 0, range);
    }

    [Theory]
    [InlineData("""{ "layers": [{ "wav": "Sine", "volume": [1, 1, 0] }] }""", "wav")]
    [InlineData("""{ "layers": [{ "wave": "Sinus", "volume": [1, 1, 0] }] }""", "Sinus")]
    [InlineData("""{ "peak": 1, "peak": 0.5, "layers": [{ "volume": [1, 1, 0] }] }""", "peak")]
    [InlineData("""{ "layers": [{ "volume": [1, 1, 0.5] }] }""", "layers[0].volume")]
    [InlineData("""{ "layers": [{ "volume": [1, 0.5, 1, 0.4, 0] }] }""", "times rise")]
    [InlineData("""{ "layers": [{ "volume": [1, 1, 0], "lowPass": [-5] }] }""", "layers[0].lowPass")]
    [InlineData("""{ "layers": [{ "steady": 1 }] }""", "steady is for loops")]
    [InlineData("""{ "loop": 4, "lines": [{ "notes": ["A4:1 H4"], "voice": [{ "volume": [1, 1, 0] }] }] }""", "H4")]
    [InlineData("""{ "loop": 4, "lines": [{ "notes": ["A4:3"], "voice": [{ "volume": [1, 1, 0] }] }] }""", "3 beats")]
    [InlineData("""{ "lines": [{ "notes": ["A4"], "voice": "Tuba" }] }""", "Tuba")]
    [InlineData("""{ }""", "layers or lines")]
    [InlineData("""null""", "null")]
    public void An_invalid_patch_is_reported_with_its_file_and_field(string text, string place)
    {
        var error = Assert.Throws<ContentException>(() => Patch(text));
        Assert.Contains("sounds/Test.json(1)", error.Message);
        Assert.Contains(place, error.Message);
    }
}
