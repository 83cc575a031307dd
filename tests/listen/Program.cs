using System.Diagnostics;
using System.Globalization;
using Engine;

namespace Listen;

/// <summary>
/// Renders all effects, all music and a minute of each act to sound files, and prints their measurements. Arguments select them by name, as
/// in "Explosion" or "act3"; the path of a play script records that script.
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

        var (source, error) = ("", "");
        try
        {
            if (words is not [InThisProcess, _]) return PrintTables(words, seconds) ? 0 : 1;
            source = $"{words[1]}: ";
            Console.WriteLine(string.Join('\t', PlayRecording.Make(words[1], seconds, Path.Combine(folder, "play"))));
            return 0;
        }
        catch (ContentException mistake) { error = mistake.Message; }
        catch (InvalidOperationException failure) { error = failure.Message; } // of a play script
        catch (TimeoutException stuck) { error = stuck.Message; } // the scripted player
        Console.Error.WriteLine(source + error);
        return 1;
    }

    /// <summary>Returns false if something could not be recorded.</summary>
    static bool PrintTables(string[] words, float seconds)
    {
        // The engine has static state, so each recording runs in a separate process.
        string[] plays = [.. PlayRecording.Acts.Where(IsChosen), .. words.Where(word => word.EndsWith(".play", StringComparison.Ordinal))];
        var recordings =
            Task.Run(plays.AsParallel().AsOrdered().WithDegreeOfParallelism(4).Select(play => RecordApart(play, seconds)).ToArray);

        var files = ContentFile.AllIn(Folders.Content).Where(file => file.Extension == ".json").ToLookup(file => file.Path.Split('/')[0]);
        var effects = Render(files["sounds"].ToDictionary(file => file.Name, SoundPatch.Read));
        var music = Render(files["music"].SelectMany(MusicLoader.Read).Where(piece => IsChosen(piece.Key)).ToDictionary());
        foreach (var effect in effects.Where(effect => IsChosen(effect.Name))) effect.Save(Path.Combine(folder, "effects"));
        foreach (var piece in music) piece.Save(Path.Combine(folder, "music"));

        var played = new Table(PlayRecording.Heads);
        foreach (var row in recordings.Result.OfType<Cell[]>()) played.Add(row);
        Table[] tables = [ClipTables.OfEffects(effects, IsChosen), ClipTables.OfMusic(music), played];
        var text = string.Join(Environment.NewLine, tables.Where(table => !table.IsEmpty));
        Console.Write(text is "" ? $"Nothing is called {string.Join(" or ", words)}.{Environment.NewLine}" : text);
        if (words is []) File.WriteAllText(Path.Combine(folder, "table.txt"), text);
        return text is not "" && !recordings.Result.Contains(null);

        bool IsChosen(string name) => words is [] || words.Any(word => name.Contains(word, StringComparison.OrdinalIgnoreCase));
    }

    static List<Rendering> Render(Dictionary<string, SoundPatch> patches) =>
        [.. patches.AsParallel().WithDegreeOfParallelism(4).Select(patch => new Rendering(patch.Key, patch.Value))];

    /// <summary>Returns null if the game could not be played; the process has printed the reason.</summary>
    static Cell[]? RecordApart(string source, float seconds)
    {
        string[] arguments = [typeof(Program).Assembly.Location, InThisProcess, source, "--seconds", $"{seconds}"];
        using var process = Process.Start(new ProcessStartInfo("dotnet", arguments) { RedirectStandardOutput = true })!;
        var row = process.StandardOutput.ReadToEnd();
        process.WaitForExit();
        return process.ExitCode != 0 ? null : [.. row.TrimEnd('\r', '\n').Split('\t').Select(Cell.Parse)];
    }
}
