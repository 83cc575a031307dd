/*
 * Tests the services around the game: preferences, the menu entry, device facts, log listeners,
 * pausing, random numbers and clocks. Restart plays the end and new start of the program by
 * resetting static state and pointing the persistent folder at the same temporary directory again.
 * What survives it must therefore have been stored outside static fields. The constructor calls it
 * too, so every test begins with an empty folder of its own.
 */
namespace Engine.Tests;

public class PlatformTests : IDisposable
{
    readonly HeadlessHost game = new();
    readonly string folder = Directory.CreateTempSubdirectory("blastrix").FullName;

    public PlatformTests() => Restart();
    /// <summary>
    /// The host goes first, so that it is finished before the folder is deleted.
    /// </summary>
    public void Dispose()
    {
        game.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    void Restart()
    {
        Statics.Reset();
        Folders.Persistent = folder;
    }

    [Fact]
    public void Preferences_outlast_the_program()
    {
        Preferences.Set("IsDeveloper", 1);
        // The umlaut and the quotes check that text is escaped and encoded so that it comes back
        // unchanged.
        Preferences.Set("Player", "Ümit \"the\" digger");
        Preferences.Set("Gone", 2);
        Preferences.Remove("Gone");
        Restart();
        Assert.Equal((1, "Ümit \"the\" digger"), (Preferences.GetNumber("IsDeveloper"), Preferences.GetText("Player")));
        Assert.True(Preferences.Has("Player") && !Preferences.Has("Gone"));
        // A fallback is returned for a removed key and also for one that holds the other type:
        // IsDeveloper is a number, so asking for text gives none.
        Assert.Equal((7, "none"), (Preferences.GetNumber("Gone", 7), Preferences.GetText("IsDeveloper", "none")));
    }

    /// <summary>
    /// A percent sign is doubled because it starts a field code in an Exec line. A dollar sign
    /// becomes \$ for the command line and then \\$ for the file.
    /// </summary>
    [Theory]
    [InlineData("/games/Blastrix", "\"/games/Blastrix\"")]
    [InlineData("/my games/100%/B", "\"/my games/100%%/B\"")]
    [InlineData("/a$b\"c/B", "\"/a\\\\$b\\\\\"c/B\"")] // first escaped for the command line, then for the file
    public void The_menu_entry_starts_a_program_in_any_folder(string program, string command)
    {
        var lines = MenuEntry.Describe("Blastrix", "Dig", program, "icon.png").Split('\n');
        Assert.Contains($"Exec={command}", lines);
        // TryExec holds a bare path, so it is neither quoted nor escaped like the command.
        Assert.Contains($"TryExec={program}", lines);
    }

    [Theory]
    [InlineData("{ \"IsDeveloper\": ")]
    [InlineData("[]")]
    [InlineData("")]
    public void Damaged_preferences_are_replaced_and_the_old_file_is_kept(string text)
    {
        File.WriteAllText(Path.Combine(folder, "preferences.json"), text);
        // Reading a damaged file must act as if there were no preferences instead of throwing.
        Assert.False(Preferences.Has("IsDeveloper"));
        Preferences.Set("IsDeveloper", 1);
        Restart();
        Assert.Equal(1, Preferences.GetNumber("IsDeveloper"));
        // The old text has to be set aside before the first write replaces the file.
        Assert.Equal(text, File.ReadAllText(Path.Combine(folder, "preferences.json.broken")));
    }

    /// <summary>
    /// In zh-Hans-CN a script stands between language and country, so simply taking the second part
    /// would give Hans.
    /// </summary>
    [Theory]
    [InlineData("sv-SE", "SE")]
    [InlineData("zh-Hans-CN", "CN")]
    [InlineData("sv", "")]      // a language without a country
    [InlineData("en-001", "")]  // the world
    [InlineData("", "")]
    public void The_region_is_that_of_the_player_s_culture(string culture, string region) =>
        Assert.Equal(region, new DeviceFacts { Culture = new(culture) }.Region);

    [Fact]
    public void Device_facts_are_read_once_and_can_be_replaced()
    {
        var facts = Device.Facts;
        Assert.True(facts is
        {
            SystemMemory: > 0, ProcessorCount: > 0, Model.Length: > 0, OperatingSystem.Length: > 0, ApplicationVersion.Length: > 0,
            InstallationId.Length: 32,
        });
        Restart();
        // The identifier outlasts the reset of static state, so a restart must not draw a new one.
        Assert.Equal(facts.InstallationId, Device.Facts.InstallationId);

        Device.Facts = facts with { SystemMemory = 2000 };
        Assert.Equal(2000, Device.Facts.SystemMemory);
        Device.IsOffline = true;
        Assert.False(Device.IsReachable);
    }

    [Fact]
    public void Log_listeners_get_every_line_as_it_is_on_the_thread_that_writes_it()
    {
        ExpectError("odd");
        var heard = new List<(string, LogKind, EngineObject?, bool, int)>();
        Log.Written += entry =>
            heard.Add((entry.Message, entry.Kind, entry.Context, entry.Stack.Length > 0, Environment.CurrentManagedThreadId));
        var thing = new SceneObject("thing");
        var elsewhere = 0;
        var writer = new Thread(() =>
        {
            elsewhere = Environment.CurrentManagedThreadId;
            // Braces and percent signs must reach the listener as they are, so the message may not
            // be treated as a format string.
            Log.Warning(" {0} 100 %", thing);
        });
        writer.Start();
        // Waiting for the thread fixes the order of the lines and keeps two threads from adding to
        // the list at once.
        writer.Join();
        Log.Info("fine");
        Log.Assert(1 > 2, "odd");
        Assert.Equal([(" {0} 100 %", LogKind.Warning, thing, true, elsewhere),
            ("fine", LogKind.Log, null, false, Environment.CurrentManagedThreadId),
            ("odd", LogKind.Assert, null, true, Environment.CurrentManagedThreadId)], heard);
        // The numbers of the kinds are pinned, so reordering the enum fails here.
        Assert.Equal([0, 1, 2, 3, 4],
            new[] { LogKind.Error, LogKind.Assert, LogKind.Warning, LogKind.Log, LogKind.Exception }.Select(kind => (int)kind));
    }

    [Fact]
    public void Only_a_minimised_game_stands_still()
    {
        game.SetFocus(false);
        // Losing the focus pauses the game but does not bring it to a standstill.
        Assert.Equal((true, false), (App.IsPaused, App.StandsStill));
        game.SetMinimised(true);
        Assert.True(App.StandsStill);
    }

    [Theory]
    [InlineData(3, 3, 3, 3)]   // equal ends return that number
    [InlineData(0, 3, 0, 2)]
    [InlineData(3, 0, 1, 3)]
    public void Whole_random_numbers_leave_out_the_upper_end(int from, int to, int least, int most)
    {
        Chance.Generator = new Random(1);
        var drawn = Enumerable.Range(0, 200).Select(_ => Chance.Range(from, to)).ToHashSet();
        // The count demands that every number of the range was drawn. The fixed seed makes the 200
        // draws the same in each run.
        Assert.Equal((least, most, most - least + 1), (drawn.Min(), drawn.Max(), drawn.Count));
    }

    [Fact]
    public void Both_wall_clocks_follow_the_one_that_a_test_sets()
    {
        Clock.WallClock = () => new DateTimeOffset(2030, 1, 2, 3, 0, 0, TimeSpan.Zero);
        // The local time is compared with the converted UTC time, so the test holds in any time
        // zone. Comparing DateTime values ignores their kind.
        Assert.Equal((new DateTime(2030, 1, 2, 3, 0, 0), Clock.UtcTime.ToLocalTime()), (Clock.UtcTime, Clock.LocalTime));
    }
}
