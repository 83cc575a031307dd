namespace Blastrix.Desktop;

/// <summary>The command-line options.</summary>
sealed class Options
{
    public const string Usage = """
        Usage: Blastrix [scene] [options]
          --saves FOLDER   keep the saves in this folder
          --act N          begin with act N of the story, 1 to 6, in a checkout; without --saves it keeps nothing
          --check          check the content and quit, without a window
          --slots          check the content, and list what joins the shared objects from each feature's folder
          --size WxH       open the window at this size, e.g. 1280x720
          --play SCRIPT    play a script on a simulated clock, then quit; without --saves it starts a new game and keeps nothing
                           (- takes the commands as you type them; the game stands still in between)
          --tour FOLDER    number the script's screenshots into this folder, and check the layout at each
          --developer      unlock the developer options; the settings then have a button for them
          --verbose        print informational lines too, not only warnings and errors
          --help           print this
        """;

    /// <summary>The scene that begins the game itself.</summary>
    public const string GameScene = "Preload";

    public string Scene { get; private set; } = GameScene;
    public string? Saves { get; set; }
    public string? Script { get; private set; }
    public string? TourFolder { get; private set; }
    public int? Act { get; private set; }
    public bool IsVerbose { get; private set; }
    public bool IsDeveloper { get; private set; }
    public bool Check { get; private set; }
    public bool ListsSlots { get; private set; }
    public bool AsksForHelp { get; private set; }

    /// <summary>0 lets the window choose its size.</summary>
    public (int Width, int Height) Size { get; private set; }

    /// <summary>Throws a <see cref="FormatException"/> with an explanation if an option is invalid.</summary>
    public static Options Parse(IEnumerable<string> arguments)
    {
        var options = new Options();
        var rest = new Queue<string>(arguments);
        while (rest.TryDequeue(out var word))
            switch (word)
            {
                case "--saves": options.Saves = Path.GetFullPath(ValueOf(word)); break;
                case "--act": options.Act = ParseAct(ValueOf(word)); break;
                case "--check": options.Check = true; break;
                case "--slots": options.Check = options.ListsSlots = true; break;
                case "--size": options.Size = ParseSize(ValueOf(word)); break;
                case "--play": options.Script = ValueOf(word); break;
                case "--tour": options.TourFolder = ValueOf(word); break;
                case "--developer": options.IsDeveloper = true; break;
                case "--help" or "-h": options.AsksForHelp = true; break;
                case "--verbose": options.IsVerbose = true; break;
                case ['-', ..]: throw new FormatException($"Unknown option {word}.");
                default: options.Scene = word; break;
            }
        return options;

        string ValueOf(string option) =>
            rest.TryDequeue(out var value) && value != "" ? value : throw new FormatException($"{option} needs a value.");
    }

    static int ParseAct(string text) =>
        int.TryParse(text, out var act) && act is >= 1 and <= ActSaves.Count ? act
            : throw new FormatException($"The acts are 1 to {ActSaves.Count}.");

    static (int, int) ParseSize(string text) =>
        text.Split('x') is [var across, var down] && int.TryParse(across, out var width) && int.TryParse(down, out var height) && width > 0
        && height > 0
            ? (width, height)
            : throw new FormatException($"\"{text}\" is not a size. Write it like 1280x720.");
}
