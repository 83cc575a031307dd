using Engine;

namespace Blastrix.Tests;

/// <summary>The profile at the base, controlled with keys.</summary>
public class ProfilePanelTests : GameStart
{
    static DS_PlayerDBPersistent Own => GlobalDataSets.GetDataSet<DS_PlayerDBPersistent>();
    int Uploads => backend.Calls.Count(call => call.EndsWith(" Common", StringComparison.Ordinal));

    void OpenProfile()
    {
        Play("push GoHome\nstate Base\nuntil Dig\nwait 1");
        Play("tap Y\nuntil ProfilePanel\nwait 0.5");
    }

    [Fact]
    public void The_player_chooses_a_name_and_an_avatar()
    {
        Start();
        Play("state Release\nwait 1");
        Own.PlayerName.Value = "";
        OpenProfile();
        Assert.Equal("Nameless", OnScreen.FindShowing("Card/Name").Single().GetComponent<Label>()!.Text);

        Play("tap N\nwait 0.3\ntype Old Grit!\ntap Enter\nuntil Card");
        Assert.Equal("Old Grit", Own.PlayerName.Value);

        // A bad word is refused, and the old name can be kept.
        Play("tap N\nwait 0.3\ntype  fuck\ntap Enter\nuntil Warning\nuntil gone Warning\ntap Escape\nuntil Card");
        Assert.Equal("Old Grit", Own.PlayerName.Value);

        Play("tap N\nwait 0.3");
        Objects.FindAll<TextField>().Single(field => field.name == "Field").Text = string.Concat(Enumerable.Repeat("👷", 40));
        Play("push Done\nuntil Card");
        Assert.Equal(string.Concat(Enumerable.Repeat("👷", 10)), Own.PlayerName.Value);

        Play("tap V\nuntil Avatars\ntap Digit2\ntap Enter\nuntil Card");
        Assert.Equal((1, 1), (Own.PlayerAvatarBlastrixIndex.Value, Own.PlayerInformation.AvatarBlastrixIndex));

        // Changes are uploaded immediately, but only if there are any.
        var before = Uploads;
        Play("tap Escape\nuntil gone ProfilePanel\nwait 0.5");
        Assert.Equal(before + 1, Uploads);
        Assert.False(Own.PlayerName.IsDirty);
        Play("tap Y\nuntil ProfilePanel\nwait 0.5\ntap Escape\nuntil gone ProfilePanel\nwait 0.5");
        Assert.Equal(before + 1, Uploads);

        // A selected avatar stays, even if it was the worn skin.
        Play("tap Y\nuntil ProfilePanel\nwait 0.5\ntap V\nuntil Avatars\ntap Digit1\ntap Enter\nuntil Card\nskin FrostSkin");
        Assert.Equal(0, Own.PlayerInformation.AvatarBlastrixIndex);
    }

    [Fact]
    public void A_new_name_is_kept_if_the_player_quits_at_once()
    {
        Start();
        Play("state Release\nwait 1");
        OpenProfile();
        Play("tap N\nwait 0.3\ntype Old Grit\ntap Enter\nuntil Card");
        Quit();

        Start();
        Play("state Base\nwait 2");
        Assert.Equal("Old Grit", Own.PlayerInformation.Name);
    }

    [Fact]
    public void The_chart_compares_the_last_five_runs()
    {
        Start();
        Play("state Release\nwait 1\npush GoHome\nstate Base\nuntil Dig\nwait 1");
        var runs = GlobalDataSets.GetDataSet<DS_AttemptStatPersistent>().AttemptStat;
        runs.Clear();
        Play("tap Y\nuntil ProfilePanel\nwait 0.5");
        Assert.Empty(Columns());
        Assert.Empty(OnScreen.FindShowing("Most"));
        Play("tap Escape\nuntil gone ProfilePanel");

        runs[3] = new() { CollectedMineValue = 84 };
        Play("tap Y\nuntil ProfilePanel\nwait 1");
        Assert.Equal(["3: 150"], Columns());
        Assert.Equal((1, 0), (OnScreen.FindShowing("Most").Count(), OnScreen.FindShowing("Least").Count()));
        Play("tap Escape\nuntil gone ProfilePanel");
        runs.Clear();

        int[] earned = [9000, 1500, 1500, 2250, 3000, 1500];
        for (var i = 0; i < earned.Length; i++) runs[i + 7] = new() { CollectedMineValue = earned[i], DeformedTerrain = i };
        Play("tap Y\nuntil ProfilePanel\nwait 1");
        Assert.Equal(["8: 150", "9: 150", "10: 355", "11: 560", "12: 150"], Columns()); // without the oldest, and the newest on the right
        Assert.Equal(["3K", "1.5K"],
            new[] { "Most/Text", "Least/Text" }.Select(name => OnScreen.FindShowing(name).Single().GetComponent<Label>()!.Text));

        Play("tap Digit2\nwait 1\ntap Digit2\nwait 0.5"); // the second press keeps it open
        Assert.Equal(["8: 150", "9: 253", "10: 355", "11: 458", "12: 560"], Columns());
        Assert.Equal("Soil", OnScreen.FindShowing("Chart/Name").Single().GetComponent<Label>()!.Text);
        Play("tap Escape\nuntil gone ProfilePanel");
    }

    static IEnumerable<string> Columns() => OnScreen.Find("Columns").Single().Children
        .Select(column => $"{column.Find("Label")!.GetComponent<Label>()!.Text}: {((RectTransform)column.Find("Value")!).Size.Y:0}");
}
