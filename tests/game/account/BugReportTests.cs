using System.Text;
using Engine;

namespace Blastrix.Tests;

/// <summary>Bug reports, from the window to the server.</summary>
public sealed class BugReportTests : GameStart
{
    const string Fill =
        "until Form/Send\nclick Form/Description\ntype The coins came twice, though.\ntap Enter\ntype pebble@rockclub.example\n";

    string[] Kept => Directory.Exists(Path.Combine(saves, "reports")) ? Directory.GetFiles(Path.Combine(saves, "reports")) : [];
    string[] Sent =>
        [.. backend.AllFiles.Where(file => file.Key.Contains("/PlayerLogs/")).Select(file => Encoding.UTF8.GetString(file.Value))];
    static string Shown =>
        string.Join(' ', new[] { "Form", "Sending", "Sent", "Kept" }.Where(part => OnScreen.FindShowing("BugReportWindow/" + part).Any()));

    void Begin(bool isOnServer)
    {
        StartOn(isOnServer);
        Play("state Release\nwait 21");
    }

    void StartOn(bool isOnServer)
    {
        if (backend.IsServer = isOnServer) backend.SignUp("Pebble", "secret").Wait();
        Start();
        Until("ApplicationPrepared");
    }

    Dictionary<string, object?> Reports() => backend.Get("PlayerReport").Result;

    [Fact]
    public void A_report_reaches_the_server_with_the_log_and_can_be_found_there()
    {
        Begin(isOnServer: true);
        Log.Info("Chest opened");
        Play("tap F8\n" + Fill);
        Log.Info("Written while typing");
        Play("push Form/Send\nuntil Sent\npush Sent/Back\nuntil gone Sent/Back");
        var report = Assert.Single(Sent);
        Assert.StartsWith("--- Report Message ---\nUser Email: pebble@rockclub.example\nDescription: The coins came twice, though.\n",
            report);
        Assert.Contains("Chest opened", report);
        Assert.Contains("Written while typing", report);
        var document = (Dictionary<string, object?>)Assert.Single(Reports()).Value!;
        Assert.Equal($"PlayerLogs/Log_{Reports().Keys.Single()}.txt", document["DestinationPath"]);
        Assert.Empty(Kept);
        Assert.DoesNotContain("Chest opened", LogCollection.GetLogs());
    }

    [Fact]
    public void Without_a_server_a_report_is_kept_and_sent_after_joining_one()
    {
        Begin(isOnServer: false);
        Play("tap Escape\npush PausePanel/Settings\npush ReportBug\n" + Fill + "push Form/Send\nuntil Kept");
        Assert.Equal(2, Kept.Length);
        Assert.Empty(Sent);
        Quit();

        StartOn(isOnServer: true);
        Assert.True(game.Until(() => Kept.Length == 0));
        Assert.Contains("The coins came twice", Assert.Single(Sent));
        Assert.Single(Reports());
    }

    [Fact]
    public void A_report_that_fails_can_be_sent_again()
    {
        Begin(isOnServer: true);
        backend.GoesAwayAt = "Put ";
        Play("tap F8\n" + Fill + "push Form/Send\nuntil Kept");
        Assert.Empty(Sent);
        backend.IsAway = false;
        backend.GoesAwayAt = "Set PlayerReport"; // the log arrives, but not the document
        Play("push Retry\nwait 1\nuntil Kept");
        Assert.Single(Sent);
        backend.IsAway = false;
        Play("push Retry\nuntil Sent");
        Assert.Single(Sent);
        Assert.Single(Reports());
        Assert.Empty(Kept);
    }

    [Fact]
    public void A_report_that_fails_after_its_window_was_closed_does_not_replace_the_next_one()
    {
        Begin(isOnServer: true);
        (backend.Delay, backend.GoesAwayAt) = (5, "Put ");
        Play("tap F8\n" + Fill + "push Form/Send\nuntil Sending\npush Sending/Close\nuntil gone Sending\ntap F8\nuntil Form/Send");
        Assert.True(game.Until(() => Kept.Length == 2));
        (backend.Delay, backend.IsAway) = (0, false);
        Play("click Form/Description\ntype The map is upside down.\npush Form/Send\nuntil Sent");
        Assert.Contains("The map is upside down.", Assert.Single(Sent));
        Assert.Equal(2, Kept.Length);
    }

    [Fact]
    public void Developers_upload_the_log_without_a_report()
    {
        Begin(isOnServer: true);
        Assert.Equal("Uploading", DeveloperOptionTests.Options.UploadLogs());
        Assert.True(game.Until(() => Reports().Count == 1));
        Assert.Equal("None", ((Dictionary<string, object?>)Reports().Values.Single()!)["ReportMessage"]);
        Assert.Single(Sent);
    }

    [Fact]
    public void An_incomplete_report_stays_open_and_the_address_is_remembered()
    {
        Begin(isOnServer: true);
        Play("tap F8\nuntil Form/Send\npush Form/Send\nwait 1");
        Assert.Equal("Form", Shown);
        Play(Fill + "tap Escape\ntap Escape\nuntil gone Form\ntap F8\nuntil Form/Send");
        Assert.Equal("pebble@rockclub.example", Objects.FindAll<TextField>().Find(field => field.name == "Email")!.Text);
        Assert.Empty(Sent);
    }

    [Theory]
    [InlineData(0.4f, true)]
    [InlineData(1, false)]
    [InlineData(3.2f, true)]
    public void Three_fingers_open_it_with_a_tap_or_a_long_press(float seconds, bool opens)
    {
        Begin(isOnServer: false);
        Play($"down F8\nwait {seconds}\nup F8\nwait 0.1");
        Assert.Equal(opens ? "Form" : "", Shown);
    }
}
