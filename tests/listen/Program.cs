using System.Diagnostics;
using System.Globalization;
using Engine;

namespace Listen;

/// <summary>
/// Renders every effect, every piece of music and a minute of each act to sound files, and prints their figures. Words on the command line
/// choose by name, such as "Explosion" or "act3"; the path of a play script records that script.
/// </summary>
static class Program
{
    const string InThisProcess = "--here";

    static readonly string folder = Path.GetFullPath(Path.Combine(Folders.Content, "../artifacts/sound"));

    static int Main(string[] words)
    {
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        var seconds = 60f;
        if (Array.IndexOf(words, "--seconds") is >= 0 and var option)
        {
            seconds = float.Parse(words[option + 1]);
            words = [.. words[..option], .. words[(option + 2)..]];
        }
        if (words is [InThisProcess, var source])
        {
            try { Console.WriteLine(string.Join('\t', PlayRecording.Make(source, seconds, Path.Combine(folder, "play")))); }
            catch (Exception error) when (error is InvalidOperationException or TimeoutException) // from the script or the scripted player
            {
                Console.Error.WriteLine($"{source}: {error.Message}");
                return 1;
            }
            return 0;
        }

        // A game is one static world, so each recording has a process of its own.
        string[] plays = [.. PlayRecording.Acts.Where(IsChosen), .. words.Where(word => word.EndsWith(".play", StringComparison.Ordinal))];
        var recordings = Task.Run(plays.AsParallel().AsOrdered().WithDegreeOfParallelism(4).Select(play => RecordApart(play, seconds)).ToArray);

        var files = ContentFile.AllIn(Folders.Content).ToLookup(file => file.Path.Split('/')[0]);
        var effects = Render(files["sounds"].Select(file => KeyValuePair.Create(file.Name, SoundPatch.Read(file))));
        var music = Render(files["music"].SelectMany(MusicLoader.Read).Where(piece => IsChosen(piece.Key)));
        foreach (var effect in effects.Where(effect => IsChosen(effect.Name))) effect.Save(Path.Combine(folder, "effects"));
        foreach (var piece in music) piece.Save(Path.Combine(folder, "music"));

        var played = new Table(PlayRecording.Heads);
        foreach (var row in recordings.Result.OfType<Cell[]>()) played.Add(row);
        var text = string.Join(Environment.NewLine, new[] { ClipTables.OfEffects(effects, IsChosen), ClipTables.OfMusic(music), played }.Where(table => !table.IsEmpty));
        Console.Write(text);
        if (words is []) File.WriteAllText(Path.Combine(folder, "table.txt"), text);
        return recordings.Result.Contains(null) ? 1 : 0;

        bool IsChosen(string name) => words is [] || words.Any(word => name.Contains(word, StringComparison.OrdinalIgnoreCase));
    }

    static List<Rendering> Render(IEnumerable<KeyValuePair<string, SoundPatch>> patches) =>
        [.. patches.AsParallel().WithDegreeOfParallelism(4).Select(patch => new Rendering(patch.Key, patch.Value))];

    /// <summary>Returns null if the game could not be played; the process has said why.</summary>
    static Cell[]? RecordApart(string source, float seconds)
    {
        var start = new ProcessStartInfo("dotnet", [typeof(Program).Assembly.Location, InThisProcess, source, "--seconds", $"{seconds}"]) { RedirectStandardOutput = true };
        using var process = Process.Start(start)!;
        var row = process.StandardOutput.ReadToEnd();
        process.WaitForExit();
        return process.ExitCode != 0 ? null : [.. row.TrimEnd('\r', '\n').Split('\t').Select(Cell.Parse)];
    }
}
