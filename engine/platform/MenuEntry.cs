using System.Text;

namespace Engine;

/// <summary>Adds an unpacked program to the application menu on Linux. On other systems, the setup or the bundle does that.</summary>
public static class MenuEntry
{
    /// <summary>Does nothing if the program has no icon file beside it, as in a build from source.</summary>
    public static void Add(string name, string comment)
    {
        var program = Path.Combine(AppContext.BaseDirectory, name);
        var icon = $"{program}.png";
        if (!OperatingSystem.IsLinux() || !File.Exists(icon)) return;
        var data = Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify);
        var entry = Path.Combine(data, "applications", $"{name}.desktop");
        try
        {
            var text = Describe(name, comment, program, icon);
            if (File.Exists(entry) && File.ReadAllText(entry) == text) return;
            Directory.CreateDirectory(Path.GetDirectoryName(entry)!);
            File.WriteAllText(entry, text);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Info($"{name} is not in the application menu: {error.Message}");
        }
    }

    /// <summary>The text of the entry. TryExec hides it once the program has been deleted.</summary>
    public static string Describe(string name, string comment, string program, string icon) => $"""
        [Desktop Entry]
        Type=Application
        Name={name}
        Comment={comment}
        Exec={Escape(Quote(program))}
        TryExec={Escape(program)}
        Icon={Escape(icon)}
        StartupWMClass={name}
        Categories=Game;

        """;

    /// <summary>Quotes an argument of the command line in Exec, where a percent sign begins a placeholder.</summary>
    static string Quote(string argument)
    {
        var quoted = new StringBuilder("\"");
        foreach (var letter in argument)
            quoted.Append(letter switch { '"' or '`' or '$' or '\\' => $"\\{letter}", '%' => "%%", _ => letter.ToString() });
        return quoted.Append('"').ToString();
    }

    static string Escape(string value) => value.Replace("\\", "\\\\").Replace("\n", "\\n");
}
