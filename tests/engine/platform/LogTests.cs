/*
 * Tests what the log prints, what it keeps, and how logged errors decide over a test. Printed runs
 * an action with the console redirected and returns the lines written, while ExpectError announces
 * an error that would otherwise fail the test. The host is created anew for each test and disposed
 * after it.
 */
namespace Engine.Tests;

public sealed class LogTests : IDisposable
{
    readonly HeadlessHost game = new();

    public void Dispose() => game.Dispose();

    sealed class Broken : Component
    {
        protected internal override void WhenTicked() => Log.Error("out of order", this);
    }

    static string[] Printed(Action action)
    {
        // The real writers are remembered first and put back even if the action throws, or later
        // output would vanish into the text.
        var (output, error, text) = (Console.Out, Console.Error, new StringWriter());
        Console.SetOut(text);
        Console.SetError(text);
        Log.ToConsole = true;
        try { action(); }
        finally
        {
            Console.SetOut(output);
            Console.SetError(error);
        }
        return text.ToString().Split(Environment.NewLine, StringSplitOptions.RemoveEmptyEntries);
    }

    [Theory]
    [InlineData(false, "Warning: careful")]
    [InlineData(true, "hello|Warning: careful")]
    public void Informational_lines_are_printed_only_when_verbose_but_always_kept(bool isVerbose, string expected)
    {
        Log.IsVerbose = isVerbose;
        Assert.Equal(expected.Split('|'), Printed(() =>
        {
            Log.Info("hello");
            Log.Warning("careful");
        }));
        Assert.Equal(["hello", "careful"], Log.Recent.Select(entry => entry.Message));
    }

    [Fact]
    public void An_error_of_every_frame_is_printed_once_for_each_object_and_again_after_a_break()
    {
        ExpectError("out of order");
        var mine = new SceneObject("Mine");
        var lift = new SceneObject("Lift", mine.transform).AddComponent<Broken>();
        mine.AddComponent<Broken>();
        // The child comes first because its component was added first. Each object gets one line,
        // however many frames the 10 seconds have.
        Assert.Equal(["Error: out of order [Broken on Mine/Lift]", "Error: out of order [Broken on Mine]"],
            Printed(() => game.Seconds(10)));

        // Only the child takes a break. The other object has reported its error all along, so the
        // single line afterwards is the child's.
        lift.enabled = false;
        game.Seconds(5);
        lift.enabled = true;
        Assert.Single(Printed(() => game.Seconds(1)));
    }

    [Fact]
    public void A_test_fails_on_an_error_it_does_not_expect_and_on_one_that_stays_away()
    {
        Log.Error("surprise");
        ExpectError("promised");
        // The check is called by hand to catch its exception, which has to name both faults at
        // once.
        var failure = Record.Exception(CheckLoggedErrors);
        Assert.Contains("Unexpected error: surprise", failure?.Message);
        Assert.Contains("No logged error contains \"promised\"", failure?.Message);
    }

    [Fact]
    public void A_crash_file_holds_the_exception_and_what_led_to_it()
    {
        Log.Info("digging");
        // Printed only keeps the crash output off the console here, and its result is not needed.
        Printed(() => CrashFile.Write(new InvalidOperationException("caved in"), Folders.Persistent));
        var report = File.ReadAllText(Path.Combine(Folders.Persistent, "crash.txt"));
        Assert.Contains("InvalidOperationException: caved in", report);
        Assert.Contains("[Log] digging", report);
    }
}
