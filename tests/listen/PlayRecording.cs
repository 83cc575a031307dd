using Benchmarks;
using Blastrix;
using Engine;

namespace Listen;

/// <summary>Records the sound of the game while it is played by a script, or by the scripted player from the save of an act.</summary>
static class PlayRecording
{
    /// <summary>No single sound is this loud.</summary>
    const float TooLoud = -10.5f;
    /// <summary>A larger reduction is audible as a hole in the music.</summary>
    const float DeepestCut = -6;

    public static readonly string[] Heads =
        ["play", "whole", "loudest", "at", "peak", "cut", "what was loudest then; what started most often"];

    public static readonly string[] Acts = [.. Enumerable.Range(1, ActSaves.Count).Select(act => $"act{act}")];

    /// <summary>Saves the recording and returns its row for the table.</summary>
    /// <param name="source">The name of an act or the path of a play script.</param>
    /// <param name="seconds">How long to play an act.</param>
    public static Cell[] Make(string source, float seconds, string folder)
    {
        var name = Path.GetFileNameWithoutExtension(source);
        var isAct = Acts.Contains(source);
        using var game = RealGame.Start(isAct ? $"from-act {source["act".Length..]}" : "");
        using var recorder = new SoundRecorder();
        if (isAct)
            for (var player = new ScriptedPlayer(); recorder.Samples.Length < 2 * seconds * SoundRecorder.Rate; game.Frames())
                player.Tick();
        else game.Play($"include {Path.GetFullPath(source)}");

        var stereo = recorder.Samples.ToArray();
        WaveFile.Save(Path.Combine(folder, $"{name}.wav"), stereo);
        var moments = Loudness.Moments(stereo);
        var loudest = moments.Max();
        var (at, peak, cut) = (Array.IndexOf(moments, loudest) / 10f, Loudness.TruePeak(stereo), Loudness.Decibels(recorder.LeastGain));
        // Loops and music may have been stopped since, so only include them if they have just started.
        var heardThen = recorder.Started.Where(start => start.Seconds < at + 0.4f
            && start.Seconds + (start.Clip.IsLoop || start.Clip.Level == SoundLevel.Music ? 0.6f : start.Clip.Length) > at);
        return
        [
            name, Cell.Of(Loudness.Of(moments)), Cell.Of(loudest, loudest > TooLoud), $"{(int)at / 60}:{at % 60:00.0}",
            Cell.Of(peak, peak > Loudness.HighestPeak), Cell.Of(cut, cut < DeepestCut),
            $"{Counts(heardThen, plays => (int)plays.Key.Level)}; {Counts(recorder.Started, plays => plays.Count())}",
        ];
    }

    static string Counts(IEnumerable<(AudioClip Clip, float Seconds)> started,
        Func<IGrouping<AudioClip, (AudioClip Clip, float Seconds)>, int> order) =>
            string.Join(", ",
                started.GroupBy(start => start.Clip).OrderByDescending(order).Take(4).Select(plays => $"{plays.Count()} {plays.Key.name}"));
}
