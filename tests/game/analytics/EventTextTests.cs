using Engine;

namespace Blastrix.Tests;

/// <summary>The texts that the names of events consist of.</summary>
public class EventTextTests : GameStart
{
    [Fact]
    public void Numbers_are_rounded_to_few_values()
    {
        Start();
        Until("ApplicationPrepared");
        var (sender, events) = (GAEventSender.Instance!, GlobalServices.GetService<IBlastrixGAEventSender>());
        int[] counts = [-1, 5, 6, 1000, 1001, 2500, 25999, 1000001, 2500000];
        Assert.Equal([0, 5, 10, 1000, 2500, 2500, 50000, 1000000, 2000000], counts.Select(GAEventSender.ClassifyCount));
        Assert.Equal([0, 5, 10, 1000, 1000, 2000, 25000, 1000000, 2500000], counts.Select(events.SimplifyCount));
        Assert.Equal([0, 60, 120, 72000, 100000], new[] { 0, 60, 60.5, 72000, 72001 }.Select(GAEventSender.ClassifyPlayTime));

        var application = GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>();
        var progression = GlobalDataSets.GetDataSet<IProgressionDataSet>();
        foreach (var (seconds, text) in new[] { (9.9, "000"), (125, "012"), (12345.6, "1234") })
        {
            application.ApplicationPlayDuration = seconds;
            Assert.Equal(text, events.GetPlayTimeText());
        }
        application.FirstTimeLaunchTime = Clock.LocalTime.AddDays(-6.5);
        (progression.CurrentLevelIndex, progression.CurrentLevelCount) = (7, 1234);
        Assert.Equal(("Day10", "Level10"), (events.GetDayText(), sender.GetLevelText("D2")));
        sender.ClassifyLevelEvents = false;
        Assert.Equal("Level07", sender.GetLevelText("D2"));

        events.SendSpecialEvent("A", "B", true);
        events.SendSpecialEvent("A", "B", "C", "D", true);
        sender.SendSpecialEvent("A", true);
        var journal = File.ReadAllText(EventJournal.FilesSoFar().Last());
        foreach (var name in (string[])["A:B:Level1000", "A:B:C:D:Level1000", "A:Level07"]) Assert.Contains($"\"{name}\"", journal);
    }

    [Fact]
    public void The_sender_begins_the_analytics_if_nothing_else_does()
    {
        var processes = File.ReadAllText(Path.Combine(Folders.Content, "startup/ServiceProcesses.json")).Replace("[\"Analytics\", ", "[");
        Start(more: ContentFile.FromText("startup/ServiceProcesses.json", processes));
        Until("ApplicationPrepared");
        var analytics = GlobalServices.GetService<IAnalytics>();
        GAEventSender.Instance!.SendSpecialEvent("Early", false);
        game.Frames(30);
        Assert.False(analytics.HasBegun);
        game.Seconds(1);
        GAEventSender.Instance.SendSpecialEvent("Late", false);

        Assert.True(analytics.HasBegun);
        var journal = File.ReadAllText(EventJournal.FilesSoFar().Last());
        Assert.DoesNotContain("\"Early\"", journal);
        Assert.Contains("\"Late\"", journal);
    }
}
