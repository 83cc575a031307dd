/*
 * Plays each act with RandomInput for a number of spells and tests after each whether WayOn still
 * finds a way to continue. Between spells, it plays one of the other games and then visits a sight
 * or lets the scripted player lead. Frame runs each frame of the random input, the guide and the
 * search, and samples the game for the statistics. Dead ends are collected while the game
 * restarts, and fail the test only at the end. Watch must be called after each start, because it
 * listens to the running game.
 */
using System.Text.RegularExpressions;
using Engine;
using Norvane;

namespace Blastrix.Tests;

/// <summary>
/// Random input from each act's save must not log any errors and must never leave the player stuck. <c>BLASTRIX_ROUGH=60</c> plays that
/// many minutes of each act and writes a log for each to artifacts/rough; <c>BLASTRIX_SEED</c> changes the input.
/// </summary>
public partial class RoughHandsTests(ITestOutputHelper output) : GameStart
{
    const int FramesASecond = 30, DefaultMinutes = 6;
    /// <summary>The seconds of random input between two checks, and of the scripted player after every third one.</summary>
    const float Spell = 180, Lead = 45;
    const float SecondsOfGame = 40;

    /// <summary>
    /// Null if the variable is missing or not a number. Then only acts 1 and 4 are played, for the
    /// default time and without a journal.
    /// </summary>
    static readonly int? fullMinutes = int.TryParse(Environment.GetEnvironmentVariable("BLASTRIX_ROUGH"), out var minutes) ? minutes : null;

    /// <summary>The rooms, fights and dialogues of each act, which random input would rarely find by itself.</summary>
    static readonly string[][] sights =
    [
        ["FirstMap -7.5 -24.5", "FirstMap 8 -55", "FirstMap 2.5 -111", "FirstMap -10 -144", "FirstMap 1.4 -195.9", "FirstMap 0.3 -295.5"],
        ["FirstMap 0.6 -388", "Dozidirer 0 -58", "Dozidirer 1.4 -195.9", "Dozidirer 8.5 -268", "Dozidirer -9 -358", "Dozidirer -3 -385"],
        ["FirstMap 0.6 -388", "FirstMap 11 -441", "FirstMap 1.4 -573.9", "FirstMap -14 -616", "FirstMap 0 -700", "FirstMap -3 -780"],
        ["Dozidirer -3.5 -506", "Dozidirer 2.2 -628", "Dozidirer -3 -655", "FirstMap 0 -700", "FirstMap -3 -780", "FirstMap 0 -836"],
        ["Beach 0 -64", "Beach -7.1 -285", "Beach -1.5 -365", "Beach -4 -448.4", "Beach -4.5 -475.5", "Beach 1.4 -615.9"],
        ["Moon -12 0.4", "Moon 0 -100", "Moon -3 -230", "FirstMap 0 -836", "FirstMap -2 -936", "FirstMap 0 -995"],
    ];

    /// <summary>
    /// The games beside the digging. Their panels and boards are met with clicks first, because most input leads away from them.
    /// </summary>
    static readonly string[] games =
    [
        "event RaceEvent", "map FirstMap -14.5 -514.9", "event GunFightEvent", "map FirstMap -15 -465.5", "event GuessEvent",
        "map Dozidirer -20.5 -137",
        "event PlinkoEvent", "map FirstMap -18 -476.6", "event RaidEvent", "map FirstMap 16.5 -46", "event SawRaceEvent",
    ];

    /// <summary>
    /// Kept when the game restarts, so a message is reported once per test.
    /// </summary>
    readonly HashSet<string> logged = [];
    readonly SortedDictionary<string, SortedSet<string>> met = [];
    readonly SortedDictionary<string, int> counts = [];
    /// <summary>
    /// The last sample of each condition, from which Count recognises a new beginning.
    /// </summary>
    readonly Dictionary<string, bool> wasSo = [];
    readonly List<string> deadEnds = [];
    TextWriter journal = TextWriter.Null;
    ScriptedPlayer? guide;

    public static TheoryData<int> Acts => fullMinutes is null ? [1, 4] : [.. Enumerable.Range(1, ActSaves.Count)];
    /// <summary>
    /// Empty without a unit, whose position could not be read, so that notes can be written at any
    /// time.
    /// </summary>
    static string Whereabouts =>
        !App.IsQuitting && PlayerStatus.HasUnit ? $"{BrixGameStateProvider.GameState,-10} {PlayerStatus.Position:0.0}" : "";

    [Theory, MemberData(nameof(Acts))]
    public void Random_input_logs_no_error_and_leaves_a_way_on(int act)
    {
        // The field gives Note access to the writer, and the local variable closes it at the end
        // of the test.
        using var journal = this.journal = fullMinutes is null ? TextWriter.Null : OpenJournal(act);
        // Gives each act its own input: seed 2 and act 3 make 203.
        var input = new RandomInput(100 * Simulation.Seed + act) { Frame = Frame };
        input.Acted += Note;
        AllowError("Purchase failed for Battle Pass"); // it also cancels purchases
        StartFromAct(act);
        Watch();

        // Rounds up to whole spells: 6 minutes make 2, and 60 minutes make 20.
        var spells = (int)Math.Ceiling((fullMinutes ?? DefaultMinutes) * 60 / Spell);
        // The first game depends on act and seed, so that short runs of different acts don't all
        // play the same one.
        for (int spell = 1, visits = 0, played = act + Simulation.Seed; spell <= spells; spell++)
        {
            // An hour is too short to earn the prestige reset.
            if (spell == spells * 3 / 4) Play("force-prestige");
            for (var end = Clock.RealNow + Spell; Clock.RealNow < end;) input.Roam(game);
            Check($"spell {spell}", way => way.Find());
            // The last spell ends with its check, as nothing would test the way on after another
            // game or visit.
            if (spell == spells) break;
            PlayGame(games[played++ % games.Length], input);
            if (spell % 3 == 0) FollowGuide();
            else Visit(sights[act - 1][visits++ % sights[act - 1].Length]);
        }

        game.Quit();

        // The last match is the innermost panel of the path. Meet ignores the null of a path
        // without one.
        foreach (var path in input.Clicked) Meet("panels", PanelName().Matches(path).LastOrDefault()?.Value);
        Report($"Act {act}, {spells * Spell / 60} minutes: {input.Clicked.Count()} buttons, {string.Join(", ", counts.Select(count => $"{count.Value} {count.Key}"))}");
        foreach (var (kind, names) in met) Report($"{names.Count} {kind}: {string.Join(' ', names)}");
        Assert.True(deadEnds.Count == 0, string.Join('\n', deadEnds));
    }

    static StreamWriter OpenJournal(int act)
    {
        var folder = Directory.CreateDirectory(Path.Combine(Folders.Content, "../artifacts/rough"));
        return new(Path.Combine(folder.FullName, $"act{act}-seed{Simulation.Seed}.txt")) { AutoFlush = true };
    }

    void Watch()
    {
        // Plain log entries are skipped. Add returns false for a known message, so an error in
        // every frame fills one entry.
        Log.Written += entry =>
        {
            if (entry.Kind != LogKind.Log && logged.Add(entry.Message)) Report($"{entry.Kind}: {entry.Text}\n{entry.Stack}");
        };
        EventRegistry<BlastrixUseBombRequestArgs>.Register("BombUsed", (_, use) => Meet("bombs", use.UsedBombItemKeyProvider?.name));
        EventRegistry<AbilityUsedArgs>.Register("AbilityUsed", (_, use) => Meet("abilities", use.CouldUse ? use.AbilityKey.name : null));
        GlobalDataSets.GetDataSet<DS_PrestigeGlobalPersistent>().onMapPrestigeLevelChanged += (map, _) => Meet("prestige resets", map.name);
    }

    void Frame()
    {
        game.Frames(1, 1f / FramesASecond);
        // Samples every 15th frame, twice per second of game time, so a shorter state can be
        // missed.
        if (Clock.Frame % (FramesASecond / 2) != 0) return;
        Count("runs", PlayerStatus.IsInRun);
        Count("journeys", DS_MapLogic.GlobalSingle.MapLoadingActive);
        if (!PlayerStatus.IsInRun) return;
        // The maps of events have none.
        Count("pipe rides", GlobalDataSets.TryGetDataSet<DS_TerrainSectionsControl>() is { IsTraveling: true });
        Count("wrecks", PlayerStatus.HealthShare <= 0);
        // Groups depths in steps of 50: 137 becomes 100, and anything above ground becomes 0.
        Meet("depths", $"{DS_MapLoad.GlobalSingle.ActiveMap?.name}:{Math.Max(0, (int)PlayerStatus.Depth / 50 * 50):000}");
    }

    /// <summary>If the player is stuck, the game is restarted, so that a single test finds all such cases.</summary>
    void Check(string last, Action<WayOn> find)
    {
        // A TimeoutException from the search means a dead end. Other exceptions end the test, and
        // so does a game that doesn't start again, since nothing more could be played.
        Note($"== looks for the way on, after {last}");
        try
        {
            find(new(Frame));
        }
        catch (TimeoutException deadEnd)
        {
            deadEnds.Add($"After {last}: {deadEnd.Message}");
            Report($"Dead end: {deadEnds[^1]}");
            Quit();
            Start();
            Assert.True(game.Until(() => PlayerStatus.IsInRun || PlayerStatus.IsAtBase, 30), "The game does not start again.");
            Watch();
        }
    }

    void PlayGame(string entry, RandomInput input)
    {
        // Starts from the base, so a dead end left by the spell or found on the way home isn't
        // blamed on this game.
        Check("a check", way => way.FindBase());
        Note($"== plays {entry}");
        Play(entry.StartsWith("event", StringComparison.Ordinal)
            ? $"{entry}\nshow EventsPanel\ntimeout 60\npush Now/Free\npush Entrance/Start"
            : $"timeout 60\n{entry}");
        input.LookAround(game, SecondsOfGame);
        input.Roam(game);
        Check(entry, way => way.Find());
    }

    void Visit(string sight)
    {
        Note($"== is put at {sight}");
        // Splits at the first space only: "Beach 0 -64" gives the map "Beach" and the point "0
        // -64".
        var (map, point) = (sight.Split(' ', 2)[0], sight.Split(' ', 2)[1]);
        Play($"map {map}\nput {point} 0.3");
    }

    /// <summary>The scripted player moves to the ore and the next find.</summary>
    void FollowGuide()
    {
        Note("== follows the scripted player");
        // The new player is built from the previous one, which is null the first time.
        guide = new(guide);
        guide.Timeline.FinishRound();
        try
        {
            for (var end = Clock.RealNow + Lead; Clock.RealNow < end; Frame()) guide.Tick();
        }
        catch (TimeoutException lost)
        {
            // Giving up is no dead end by itself; the check after the next spell decides that.
            Note($"== the scripted player gives up: {lost.Message}");
        }
    }

    void Meet(string kind, string? name)
    {
        // Creates the set for a new kind on the way. Only the first meeting with a name is noted.
        if (name is not null && (met.TryGetValue(kind, out var names) ? names : met[kind] = []).Add(name))
            Note($"== new among the {kind}: {name}");
    }

    void Count(string what, bool isSo)
    {
        // Counts beginnings, not samples: no, yes, yes, no, yes makes 2.
        if (isSo && !wasSo.GetValueOrDefault(what)) counts[what] = counts.GetValueOrDefault(what) + 1;
        wasSo[what] = isSo;
    }

    void Report(string line)
    {
        output.WriteLine(line);
        Note($"!! {line}");
    }

    void Note(string line) => journal.WriteLine($"{Clock.RealNow,8:0.00} {Whereabouts} {line}");

    /// <summary>
    /// Finds whole words with one of these endings, such as LevelUpPanel in "LevelUpPanel/Collect".
    /// </summary>
    [GeneratedRegex(@"\w+(Panel|Page|Popup|Dialog|Selector|Inventory)\b")]
    private static partial Regex PanelName();
}
