namespace Engine;

/// <summary>
/// A sound written down as text. It is turned into samples when it is loaded, so the game carries no recordings.
/// <para>
/// A patch is a handful of <see cref="Layers"/> that sound together, and for music <see cref="Lines"/> of notes.
/// A value that moves is a list that reads like a path: where it starts, then pairs of a time and the value reached then.
/// <code>
/// { // a drop of water: quickly up, quickly gone
///   "layers": [{ "pitch": [420, 0.05, 900], "volume": [0, 0.004, 1, 0.12, 0] }] }
/// </code>
/// Pitches and filters glide evenly to the ear, and so does loudness; the last point of the volume ends the layer, at 0.
/// </para>
/// </summary>
public sealed class SoundPatch
{
    /// <summary>What sounds from the start.</summary>
    public SoundLayer[] Layers = [];

    /// <summary>Lines of notes, each with a voice of its own.</summary>
    public SoundLine[] Lines = [];

    /// <summary>How loud the sound is among the others. The synthesiser measures the sound and scales it to this level.</summary>
    public SoundLevel Level;

    /// <summary>The highest sample of a sound without a <see cref="Level"/>, where 1 is all that a loudspeaker can give.</summary>
    public float Peak = 0.7f;

    /// <summary>Each time the sound is played, its pitch is up to this many semitones higher or lower.</summary>
    public float Vary;

    /// <summary>Semitones up or down, one of which is picked for each play. So a sound that never rests becomes a tune.</summary>
    public float[] Steps = [];

    /// <summary>How much of the room answers (0..1), and how many seconds it takes to fall silent.</summary>
    public float Room, RoomTime = 0.8f;

    /// <summary>
    /// Length of a loop in beats; 0 plays once. What rings beyond the end is laid over the beginning, so the seam can't be heard.
    /// </summary>
    public float Loop;

    /// <summary>Length in beats of a piece that plays once and rings out. As in a loop, shorter lines repeat to fill it.</summary>
    public float Beats;

    /// <summary>Beats a minute. By default a beat is a second.</summary>
    public float Tempo = 60;

    /// <summary>Beats in a bar. Music that was interrupted goes on at the beginning of one.</summary>
    public float Bar = 4;

    /// <summary>Samples a second. Half of it is the highest tone; long and soft pieces do with less.</summary>
    public int Rate = 48_000;

    /// <summary>Reads a patch. What can't be meant is an error that names the place.</summary>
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
        : type == typeof(SoundLayer[]) ? LayersOf(node, instruments).AsList().Select(item => Fill(new SoundLayer(), item, instruments)).ToArray()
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
            Demand(MathF.Abs(rounds - MathF.Round(rounds)) < 0.001f, $"lines[{i}] has {line.Score.Beats} beats, which don't fill {FilledBeats} beats evenly");
        }
    }

    internal static void Demand(bool holds, string rule)
    {
        if (!holds) throw new FormatException(rule);
    }

    internal float Seconds(float beats) => beats * 60 / Tempo;

    /// <summary>How often the line is played to fill the piece.</summary>
    internal int RoundsOf(SoundLine line) => Math.Max(1, (int)MathF.Round(FilledBeats / line.Score.Beats));

    float FilledBeats => Math.Max(Loop, Beats);

    internal bool IsStereo =>
        Room > 0 || Layers.Any(layer => layer.IsWide) || Lines.Any(line => line.Voice.Any(layer => layer.IsWide));

    /// <summary>How long the finished sound is, in samples. Known without making it.</summary>
    internal int Frames =>
        field > 0 ? field : field = (int)(Loop > 0 ? MathF.Round(Seconds(Loop) * Rate) : MathF.Ceiling((LastEnd + RoomTail) * Rate));

    // A faint answer is gone sooner: what counts is 60 dB below the sound itself.
    internal float RoomTail => Room > 0 ? RoomTime * Math.Max(0.1f, 1 + MathF.Log10(Room) / 3) : 0;

    /// <summary>Seconds until the last layer has faded, beyond the end of a loop too.</summary>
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
                        end = Math.Max(end, Seconds(lastRound + note.Beat) + line.Sway + layer.LastStart + layer.LengthIfHeld(Seconds(note.Beats)));
            }
            return end;
        }
    }
}

/// <summary>What swings: a pure tone and its richer relatives, hiss, or a low rumble without pitch.</summary>
public enum Wave { Sine, Triangle, Saw, Square, Noise, Rumble }

/// <summary>One voice of a sound: a wave with its pitch, loudness, colour and place, once or as a flock of grains.</summary>
public sealed class SoundLayer
{
    public Wave Wave;

    /// <summary>Hertz. In a line it multiplies the note instead: 1 is the note, 2 the octave above.</summary>
    public float[] Pitch = [1];

    /// <summary>Loudness; ends with 0, and with it the layer.</summary>
    public float[] Volume = [];

    /// <summary>
    /// Instead of a volume, for motors and hums: the layer sounds this loud all through a loop. Its end fades into its beginning, so that
    /// neither a click nor a dip gives the seam away.
    /// </summary>
    public float Steady;

    /// <summary>Above 0, the layer stops with its written note, as a wind instrument does, and takes this many seconds to fade.</summary>
    public float Release;

    /// <summary>Seconds of silence before the layer begins.</summary>
    public float At;

    /// <summary>
    /// A second sine at <see cref="BendRatio"/> times the pitch bends the wave by this much: 0.1 is wood, 0.3 a bell, 1 scrap metal.
    /// </summary>
    public float[] Bend = [0];
    public float BendRatio = 1;

    /// <summary>Swings a second and how far: in semitones for the pitch, as a share (0..1) for the loudness.</summary>
    public float[] Vibrato = [], Tremolo = [];

    /// <summary>Filters in hertz. <see cref="Resonance"/> sharpens the low and the band filter: 0.7 is plain, 20 whistles.</summary>
    public float[] LowPass = [], HighPass = [], BandPass = [];
    public float Resonance = 0.7f;

    /// <summary>Pushes the wave into warmth (1) or grit (10) before the filters.</summary>
    public float Drive;

    /// <summary>-1 is left, 1 right.</summary>
    public float Pan;

    /// <summary>Grains: how many, seconds between them, and how much each is quieter than the one before.</summary>
    public int Times = 1;
    public float Every = 0.1f, Fade = 1;

    /// <summary>How far chance moves each grain: in time (share of the gap), in pitch and filters (octaves), and to the sides.</summary>
    public float Scatter, Detune, Spread;

    /// <summary>The volume as the ear counts it: the cube roots, at the same times.</summary>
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

        // Two ends of a tone add up; two of noise do so only in power.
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
        SoundPatch.Demand(Times is > 0 and <= 1_000 && Every >= 0 && At >= 0, $"{place}: times lies between 1 and 1000, every and at are not negative");
        SoundPatch.Demand(Scatter is >= 0 and <= 1 && Resonance >= 0.3f && Drive >= 0, $"{place}: scatter lies between 0 and 1, resonance above 0.3, drive is not negative");
        SoundPatch.Demand(End <= 600, $"{place} lasts at most ten minutes");

        void Path(float[] path, string name, float least, float most)
        {
            SoundPatch.Demand(path.Length % 2 == 1, $"{place}.{name} is a value, then pairs of a time and a value");
            var time = 0f;
            for (var i = 0; i < path.Length; i++)
                if (i % 2 == 0) SoundPatch.Demand(path[i] >= least && path[i] <= most, $"{place}.{name}: {path[i]} lies outside {least} to {most}");
                else
                {
                    SoundPatch.Demand(path[i] > time, $"{place}.{name}: the times rise");
                    time = path[i];
                }
        }
    }
}

/// <summary>A line of a piece of music: notes, and the layers that play each of them. In a loop a short line repeats until the end.</summary>
public sealed class SoundLine
{
    public string[] Notes = [];
    public SoundLayer[] Voice = [];
    public float Volume = 1;

    /// <summary>The most seconds by which a note comes late, as a hand would play it.</summary>
    public float Sway;

    internal Melody Score = Melody.Silent;
}
