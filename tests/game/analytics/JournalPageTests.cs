using Engine;

namespace Blastrix.Tests;

public class JournalPageTests : GameStart
{
    [Fact]
    public void The_page_shows_the_latest_line_first_and_reaches_the_oldest()
    {
        Start();
        Until("ApplicationPrepared");
        for (var i = 0; i < 500; i++) GlobalServices.GetService<IDesignAnalytics>().SendDesign("Test:" + i);
        DebugPage.Open("Journal");
        Assert.True(game.Until(() => Rows().Contains("Test 499")), string.Join('\n', Rows()));
        Assert.InRange(Rows().Length, 10, 40);

        Objects.FindFirst<JournalPage>()!.GetComponentInChildren<ScrollList>()!.VerticalPosition = 0;
        game.Frames(2);
        Assert.Equal("start ", Rows().Last());

        static string[] Rows() =>
            [.. Objects.FindAll<JournalRow>().Where(row => row.sceneObject.IsActive).OrderByDescending(row => row.transform.Position.Y)
                .Select(Text)];
        static string Text(JournalRow row) => $"{TextOf(row, "Event")} {TextOf(row, "Value")}";
        static string TextOf(JournalRow row, string name) =>
            row.GetComponentsInChildren<Label>().Single(label => label.sceneObject.name == name).Text;
    }
}
