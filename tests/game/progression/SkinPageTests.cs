using Engine;

namespace Blastrix.Tests;

public class SkinPageTests : UnitPanelGame
{
    const string Cards = "Dialog/Skins/Look/View/Content/";

    static string Worn => GlobalDataSets.GetDataSet<IVar<string>>().Value;

    [Fact]
    public void Skins_are_selected_repaired_or_locked_and_a_new_one_is_marked_once()
    {
        GoToBase();
        Play("unlock RacerSkin\nunlock FrostSkin");
        Item("FrostSkin").GetDataSet<DS_BlastrixSkinItem>().FixRequired = true; // no shell of the game is broken
        var progress = GlobalDataSets.GetDataSet<DS_PlayerShellSkinLogicPersistent>();
        progress.AddBlastrixNotification(Item("RacerSkin").Key);
        Open();
        Assert.True(IsShown("Tabs/SkinsTab/News"));
        Play("push SkinsTab\nuntil RacerSkin/Select\nwait 0.5");
        Assert.True(IsShown(Cards + "StandardSkin/Selected"));
        Assert.True(IsShown(Cards + "RacerSkin/News"));
        Assert.Empty(progress.BlastrixSkinNotifications);
        Assert.False(IsShown("Tabs/SkinsTab/News"));

        Play("click LavaSkin/Select\nwait 0.5");
        Assert.Equal(Item("StandardSkin").Key, Worn);

        Play("push RacerSkin/Select\nwait 0.5");
        Assert.Equal(Item("RacerSkin").Key, Worn);
        Assert.False(IsShown(Cards + "StandardSkin/Selected"));
        Assert.False(IsShown(Cards + "RacerSkin/News"));
        Assert.Contains(Item("RacerSkin").MinimizedKey, progress.EverSelectedBlastrixs);

        // The repair button covers the select button, and skipping the ad repairs nothing.
        Play("own RewardedVideoTicket 0\nclick FrostSkin/Select\npush Clip/Close\nuntil gone Clip\nwait 0.5");
        Assert.Equal(Item("RacerSkin").Key, Worn);
        Play("push FrostSkin/Repair\nuntil Clip\nuntil gone Clip\nwait 0.5");
        Assert.Equal(Item("FrostSkin").Key, Worn);

        Play("tap Z\nwait 0.5\ntap V\nwait 0.5\npush RacerSkin/Select");
        Close();
        Open();
        Play("tap V\nuntil FrostSkin/Select\nwait 0.5");
        Assert.False(IsShown(Cards + "FrostSkin/Repair"));
        Assert.Equal(DS_PlayerShellSkinLogic.GlobalSingle.MarketBlastrixs.Count,
            Find(Cards[..^1]).GetComponentsInChildren<Actor_BlastrixSkinUIModel>().Count());
    }
}
