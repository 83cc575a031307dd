/*
 * Tests the play scripts that operate the game's interface by text commands, and the check for
 * faults in its layout. Scripts press buttons built by the helpers or call the static methods
 * marked with PlayCommand, and what happens is collected in heard. That list is static because the
 * commands are, so the constructor empties it before each test. Waiting commands only go on while
 * the test runs frames.
 */
namespace Engine.Tests;

public sealed class PlayScriptTests : IDisposable
{
    static readonly List<string> heard = [];

    readonly HeadlessHost game = new();
    readonly Transform canvas = Ui.Canvas().transform;

    public PlayScriptTests() => heard.Clear();

    public void Dispose() => game.Dispose();

    /// <summary>
    /// The parameters define the syntax: key is required and amount may be left out, so "note A" is
    /// heard as "A 2".
    /// </summary>
    [PlayCommand("note")]
    static void Note(Key key, float amount = 2) => heard.Add($"{key} {amount}");

    /// <summary>
    /// A command that returns a bool is asked again until it returns true, which makes the script
    /// wait.
    /// </summary>
    [PlayCommand("frame")]
    static bool HasReachedFrame(int number) => Clock.Frame >= number;

    /// <summary>
    /// Reaches 250 to each side of the middle, so it covers a button at x = 0 but not one at 600.
    /// </summary>
    Image Cover()
    {
        var cover = Ui.Add<Image>(canvas, "Cover", 0, 0, 500, 500);
        cover.TakesPresses = true;
        return cover;
    }

    Button Button(string panel, string name, float x = 0)
    {
        var button = Ui.Button(Ui.Rect(canvas, panel, 0, 0, 0, 0), name, x, 0);
        button.Clicked += () => heard.Add($"{panel}/{name}");
        return button;
    }

    [Fact]
    public void Push_waits_until_its_button_shows_works_and_is_uncovered()
    {
        // A button of the same name stands free elsewhere, so the script must go by the panel and
        // not press this one instead.
        Button("Other", "Close", 600);
        // The script says Shop/Close, so the ending (Clone) of an instantiated object must not
        // matter.
        var button = Button("Shop(Clone)", "Close");
        var cover = Cover();
        button.sceneObject.SetActive(false);
        button.IsInteractable = false;
        PlayScript.Parse("push Shop/Close").Start();

        // One obstacle is removed at a time, after half a second in which the button must not have
        // been pressed.
        foreach (var clear in (Action[])[() => button.sceneObject.SetActive(true), () => button.IsInteractable = true,
            () => cover.enabled = false])
        {
            game.Seconds(0.5f);
            Assert.Empty(heard);
            clear();
        }
        game.Seconds(0.5f);
        Assert.Equal(["Shop(Clone)/Close"], heard);
    }

    [Fact]
    public void Typed_commands_go_on_after_one_that_failed()
    {
        ExpectError("no active object is called Nobody");
        ExpectError("Line 1 of the play script: There is no script lost.play.");
        ExpectError("There is no script lost/*.play.");
        // A followed script logs an error and carries on with the next line, whereas a failure in
        // a script that is played ends it. The empty line is skipped.
        var script = PlayScript.Follow(new StringReader("include lost.play\nnote A\nclick Nobody\n\ninclude lost/*.play\nnote B"));
        script.Start();
        Assert.True(game.Until(() => script.IsOver));
        Assert.Equal(["A 2", "B 2"], heard);
    }

    [Theory]
    [InlineData("until Nobody", "after 1 seconds, it does not show")]
    [InlineData("until Parked", "it does not show")]
    [InlineData("until gone Buy", "it still shows")]
    [InlineData("push Buy", "Canvas/Cover covers it")]
    [InlineData("frame 1000", "still waiting")]
    [InlineData("note", "write it as: note key [amount]")]
    [InlineData("note Banana", "Banana is none of")]
    [InlineData("click Nobody", "no active object is called Nobody")]
    public void A_failing_command_says_why_and_ends_the_script(string command, string reason)
    {
        ExpectError($"Line 2 of the play script, '{command}'");
        ExpectError(reason);
        Button("Shop", "Buy");
        // At x = 9000 the button is active but outside the window, which counts as not showing.
        Button("Shop", "Parked", 9000);
        Cover();
        game.Play($"timeout 1\n{command}\nnote A");
        Assert.Empty(heard);
    }

    [Fact]
    public void Included_scripts_and_marked_methods_play_in_order()
    {
        var folder = Directory.CreateDirectory(Path.Combine(Folders.Persistent, "shared")).Parent!.FullName;
        File.WriteAllText($"{folder}/shared/first.play", "note A\nframe 30");
        File.WriteAllText($"{folder}/main.play", "include shared/first.play\nnote B 0.5\nlater 24 hours");
        PlayScript.Read($"{folder}/main.play").Start();

        // After 25 frames the included script still waits for frame 30, so the note that follows
        // the include must not be heard yet.
        game.Frames(25);
        Assert.Equal(["A 2"], heard);
        game.Frames(10);
        Assert.Equal(["A 2", "B 0.5"], heard);
        // The last command moves the wall clock on by a day without 24 hours of frames.
        Assert.Equal(Simulation.StartDate.Date.AddDays(1), Clock.LocalTime.Date);
    }

    [Theory]
    [InlineData("Sell", 0, 1, null)]
    [InlineData("Sell all that you have found", 0, 1, "leaves its box")]
    [InlineData("Sell all that you have found", 0, 0, null)] // faded out
    [InlineData("Sell", 1300, 1, "leaves the window")]
    public void The_layout_check_finds_what_a_player_would_see_cut_off(string text, float y, float alpha, string? fault)
    {
        var button = Ui.Button(canvas, "Sell", 0, y);
        button.sceneObject.AddComponent<CanvasGroup>().Alpha = alpha;
        Ui.Add<Label>(button.transform, "Caption", 0, 0, 280, 60).Text = text;
        // One frame has to pass so that the layout is worked out before it is checked.
        game.Frames();

        // A button outside the window takes its caption along, yet exactly one fault may be
        // reported.
        if (fault is null) Assert.Empty(OnScreen.LayoutFaults());
        else Assert.Contains(fault, Assert.Single(OnScreen.LayoutFaults()));
    }
}
