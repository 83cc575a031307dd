namespace Engine;

/// <summary>
/// A sound defined as text. The samples are computed when it is loaded, so the game contains no recordings.
/// <para>
/// A patch consists of some <see cref="Layers"/> that play at the same time, and for music of <see cref="Lines"/> with notes. A value that
/// changes over time is a list: the start value, followed by pairs of a time and the value at that time.
/// <code>
/// { // a drop of water: a quick rise that ends immediately
///   "layers": [{ "pitch": [420, 0.05, 900], "volume": [0, 0.004, 1, 0.12, 0] }] }
/// </code>
/// Pitch, filters and loudness change evenly as perceived by the ear. The last point of the volume must be 0 and ends the layer.
/// </para>
/// </summary>
public sealed class SoundPatch
{
    /// <summary>The layers that start immediately.</summary>
    public SoundLayer[] Layers = [];

    /// <summary>Lines of notes, each with its own voice.</summary>
    public SoundLine[] Lines = [];

    /// <summary>The relative loudness of the sound. The synthesiser measures the sound and scales it to this level.</summary>
    public SoundLevel Level;

    /// <summary>The peak of a sound without a <see cref="Level"/>, where 1 is the maximum.</summary>
    public float Peak = 0.7f;

    /// <summary>Each time the sound is played, its pitch varies by up to this many semitones.</summary>
    public float Vary;

    /// <summary>Offsets in semitones, one of which is picked each time. This turns a repeated sound into a melody.</summary>
    public float[] Steps = [];

    /// <summary>The strength of the room's reverb (0..1), and the seconds until it is silent.</summary>
    public float Room, RoomTime = 0.8f;

    /// <summary>
    /// The length of a loop in beats; 0 to play once. Sounds that continue past the end are mixed into the start, so that the loop is
    /// seamless.
    /// </summary>
    public float Loop;

    /// <summary>The length in beats of a piece that plays once. As in a loop, shorter lines repeat until then.</summary>
    public float Beats;

    /// <summary>Beats per minute. By default, a beat is a second.</summary>
    public float Tempo = 60;

    /// <summary>Beats per bar. Interrupted music continues at the start of a bar.</summary>
    public float Bar = 4;

    /// <summary>Samples per second. The highest possible frequency is half of this, so long and soft pieces can use less.</summary>
    public int Rate = 48_000;

    /// <summary>Reads a patch. Throws an error with the position for values that don't make sense.</summary>
    public static SoundPatch Read(ContentFile file) => Read(ContentNode.Parse(file), []);

    internal static SoundPatch Read(ContentNode node, Dictionary<string, ContentNode> instruments)
    {
        var patch = Fill(new SoundPatch(), node, instruments);
        try { patch.Check(); }
        catch (FormatException error) { throw node.Wrong($"{error.Message}."); }
        return patch;
    }

    static T Fill<T>(T target, ContentNode record, Dictionary<string, ContentNode> instruments) where T : class
    {
        if (record.Kind != NodeKind.Record) throw record.Wrong($"Expected a {typeof(T).Name}, found {record}.");
        foreach (var (name, value) in record.Members)
        {
            var field = FieldTable.FindIgnoringCase(typeof(T), name) ?? throw ValueReader.UnknownField(typeof(T), name, value);
            field.Set(target, Value(field.Type, value, instruments));
        }
        return target;
    }

    static object Value(Type type, ContentNode node, Dictionary<string, ContentNode> instruments) =>
        type == typeof(float) ? node.AsFloat()
        : type == typeof(int) ? node.AsNumber<int>()
        : type == typeof(Wave) ? node.AsEnum<Wave>()
        : type == typeof(SoundLevel) ? node.AsEnum<SoundLevel>()
        : type == typeof(float[]) ? node.AsNumbers(0, 1_000)
        : type == typeof(string[]) ? node.AsList().Select(item => item.AsText()).ToArray()
        : type == typeof(SoundLayer[])
            ? LayersOf(node, instruments).AsList().Select(item => Fill(new SoundLayer(), item, instruments)).ToArray()
        : node.AsList().Select(item => Fill(new SoundLine(), item, instruments)).ToArray();

    static ContentNode LayersOf(ContentNode node, Dictionary<string, ContentNode> instruments) =>
        node.Kind != NodeKind.Text ? node
        : instruments.TryGetValue(node.AsText(), out var layers) ? layers
        : throw node.Wrong($"This file has no instrument {node}.");

    void Check()
    {
        Demand(Rate is >= 8_000 and <= 96_000, "rate lies between 8000 and 96000");
        Demand(Tempo > 0 && Bar > 0, "tempo and bar are above 0");
        Demand(Loop >= 0 && Seconds(Loop) <= 600, "loop lasts at most ten minutes");
        Demand(Beats >= 0 && Seconds(Beats) <= 600 && (Beats == 0 || Loop == 0), "beats last at most ten minutes, and a loop has none");
        Demand(Vary is >= 0 and <= 12, "vary lies between 0 and 12");
        Demand(Steps.All(step => step is >= -24 and <= 24), "steps lie between -24 and 24");
        Demand(Peak is > 0 and <= 1, "peak lies between 0 and 1");
        Demand(Room is >= 0 and <= 1 && RoomTime is > 0 and <= 20, "room lies between 0 and 1, roomTime between 0 and 20 seconds");
        Demand(Layers.Length + Lines.Length > 0, "a sound needs layers or lines");

        for (var i = 0; i < Layers.Length; i++)
        {
            if (Layers[i].Steady > 0) Layers[i].Sustain(Seconds(Loop), $"layers[{i}]");
            Layers[i].Check($"layers[{i}]");
        }
        for (var i = 0; i < Lines.Length; i++)
        {
            var line = Lines[i];
            Demand(line.Voice.Length > 0, $"lines[{i}] needs a voice");
            for (var j = 0; j < line.Voice.Length; j++) line.Voice[j].Check($"lines[{i}].voice[{j}]");
            line.Score = Melody.Read(line.Notes, $"lines[{i}]");
            var rounds = FilledBeats / line.Score.Beats;
            Demand(MathF.Abs(rounds - MathF.Round(rounds)) < 0.001f,
                $"lines[{i}] has {line.Score.Beats} beats, which don't fill {FilledBeats} beats evenly");
        }
    }

    internal static void Demand(bool holds, string rule)
    {
        if (!holds) throw new FormatException(rule);
    }

    internal float Seconds(float beats) => beats * 60 / Tempo;

    /// <summary>Returns how often the line is played to fill the piece.</summary>
    internal int RoundsOf(SoundLine line) => Math.Max(1, (int)MathF.Round(FilledBeats / line.Score.Beats));

    float FilledBeats => Math.Max(Loop, Beats);

    internal bool IsStereo =>
        Room > 0 || Layers.Any(layer => layer.IsWide) || Lines.Any(line => line.Voice.Any(layer => layer.IsWide));

    /// <summary>The length of the finished sound in samples, which is known without creating it.</summary>
    internal int Frames =>
        field > 0 ? field : field = (int)(Loop > 0 ? MathF.Round(Seconds(Loop) * Rate) : MathF.Ceiling((LastEnd + RoomTail) * Rate));

    // A weak reverb is inaudible earlier: what matters is 60 dB below the sound itself.
    internal float RoomTail => Room > 0 ? RoomTime * Math.Max(0.1f, 1 + MathF.Log10(Room) / 3) : 0;

    /// <summary>The time at which the last layer has faded out, in seconds. Can be after the end of a loop.</summary>
    internal float LastEnd
    {
        get
        {
            var end = 0f;
            foreach (var layer in Layers) end = Math.Max(end, layer.End);
            foreach (var line in Lines)
            {
                var lastRound = (RoundsOf(line) - 1) * line.Score.Beats;
                foreach (var note in line.Score.Notes)
                    foreach (var layer in line.Voice)
                        end = Math.Max(end,
                            Seconds(lastRound + note.Beat) + line.Sway + layer.LastStart + layer.LengthIfHeld(Seconds(note.Beats)));
            }
            return end;
        }
    }
}

/// <summary>The waveform. Rumble is low-frequency noise.</summary>
public enum Wave { Sine, Triangle, Saw, Square, Noise, Rumble }

/// <summary>A part of a sound: a waveform with pitch, volume, filters and panning, played once or as a series of grains.</summary>
public sealed class SoundLayer
{
    public Wave Wave;

    /// <summary>In hertz. In a line, it is a factor for the note's pitch: 1 is the note itself, 2 an octave higher.</summary>
    public float[] Pitch = [1];

    /// <summary>The volume over time. It must end with 0, which also ends the layer.</summary>
    public float[] Volume = [];

    /// <summary>
    /// Replaces the volume for motors and hums: a constant volume for the whole loop. The end is blended into the start, so that the loop
    /// is seamless.
    /// </summary>
    public float Steady;

    /// <summary>
    /// If greater than 0, the layer stops at the end of its note, as with a wind instrument, and fades out in this many seconds.
    /// </summary>
    public float Release;

    /// <summary>The delay before the layer starts, in seconds.</summary>
    public float At;

    /// <summary>
    /// The strength of frequency modulation by a second sine wave at <see cref="BendRatio"/> times the pitch: 0.1 sounds like wood, 0.3
    /// like a bell, 1 like scrap metal.
    /// </summary>
    public float[] Bend = [0];
    public float BendRatio = 1;

    /// <summary>The frequency in hertz and the strength: in semitones for the pitch, as a share (0..1) for the volume.</summary>
    public float[] Vibrato = [], Tremolo = [];

    /// <summary>
    /// Filter frequencies in hertz. <see cref="Resonance"/> applies to the low-pass and band-pass filters: 0.7 is neutral, 20 whistles.
    /// </summary>
    public float[] LowPass = [], HighPass = [], BandPass = [];
    public float Resonance = 0.7f;

    /// <summary>Distortion before the filters, from warm (1) to harsh (10).</summary>
    public float Drive;

    /// <summary>From -1 for left to 1 for right.</summary>
    public float Pan;

    /// <summary>The number of grains, the seconds between them, and how much quieter each is than the previous one.</summary>
    public int Times = 1;
    public float Every = 0.1f, Fade = 1;

    /// <summary>
    /// The random variation of each grain: in time (as a share of the gap), in pitch and filters (octaves), and in panning.
    /// </summary>
    public float Scatter, Detune, Spread;

    /// <summary>The cube roots of the volume at the same times, which correspond to the perceived loudness.</summary>
    internal float[] VolumeRoots = [];

    internal bool IsWide => Pan != 0 || Spread != 0;
    internal float Length => Volume[^2];
    internal float LastStart => At + (Times - 1 + Scatter) * Every;
    internal float End => LastStart + Length;

    internal float LengthIfHeld(float seconds) => Release > 0 ? Math.Min(Length, seconds + Release) : Length;

    internal void Sustain(float loop, string place)
    {
        SoundPatch.Demand(loop > 0 && Volume.Length == 0, $"{place}: steady is for loops, and replaces the volume");
        const int Parts = 8;
        var fade = Math.Min(0.25f, loop / 4);
        List<float> path = [0];
        for (var i = 1; i <= Parts; i++) path.AddRange([fade * i / Parts, Steady * Share(i)]);
        for (var i = Parts; i >= 0; i--) path.AddRange([loop + fade * (Parts - i) / Parts, Steady * Share(i)]);
        Volume = [.. path];

        // Correlated tones add up by amplitude, uncorrelated noise by power.
        float Share(int part) => Wave is Wave.Noise or Wave.Rumble ? MathF.Sqrt((float)part / Parts) : (float)part / Parts;
    }

    internal void Check(string place)
    {
        Path(Volume, "volume", 0, 4);
        SoundPatch.Demand(Volume.Length >= 3 && Volume[^1] == 0, $"{place}.volume ends with a time and 0");
        VolumeRoots = [.. Volume.Select((value, i) => i % 2 == 0 ? MathF.Cbrt(value) : value)];
        Path(Pitch, "pitch", 0.001f, 20_000);
        Path(Bend, "bend", 0, 20);
        if (LowPass.Length > 0) Path(LowPass, "lowPass", 10, 20_000);
        if (HighPass.Length > 0) Path(HighPass, "highPass", 10, 20_000);
        if (BandPass.Length > 0) Path(BandPass, "bandPass", 10, 20_000);
        SoundPatch.Demand(Vibrato.Length is 0 or 2 && Tremolo.Length is 0 or 2, $"{place}: vibrato and tremolo are a rate and a depth");
        SoundPatch.Demand(Times is > 0 and <= 1_000 && Every >= 0 && At >= 0,
            $"{place}: times lies between 1 and 1000, every and at are not negative");
        SoundPatch.Demand(Scatter is >= 0 and <= 1 && Resonance >= 0.3f && Drive >= 0,
            $"{place}: scatter lies between 0 and 1, resonance above 0.3, drive is not negative");
        SoundPatch.Demand(End <= 600, $"{place} lasts at most ten minutes");

        void Path(float[] path, string name, float least, float most)
        {
            SoundPatch.Demand(path.Length % 2 == 1, $"{place}.{name} is a value, then pairs of a time and a value");
            var time = 0f;
            for (var i = 0; i < path.Length; i++)
                if (i % 2 == 0)
                    SoundPatch.Demand(path[i] >= least && path[i] <= most, $"{place}.{name}: {path[i]} lies outside {least} to {most}");
                else
                {
                    SoundPatch.Demand(path[i] > time, $"{place}.{name}: the times rise");
                    time = path[i];
                }
        }
    }
}

/// <summary>
/// A line of a piece of music, with its notes and the layers that play each of them. A short line repeats until the end of the loop.
/// </summary>
public sealed class SoundLine
{
    public string[] Notes = [];
    public SoundLayer[] Voice = [];
    public float Volume = 1;

    /// <summary>The maximum delay of a note in seconds, to make it sound hand-played.</summary>
    public float Sway;

    internal Melody Score = Melody.Silent;
}
