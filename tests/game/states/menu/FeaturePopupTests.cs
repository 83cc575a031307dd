using Engine;

namespace Blastrix.Tests;

public class FeaturePopupTests : GameStart
{
    static DS_TutorialPersistent Tutorials => GlobalDataSets.GetDataSet<DS_TutorialPersistent>();

    static string[] Popups => [.. OnScreen.FindShowing("Popups").SelectMany(popups => popups.transform.Children)
        .Where(popup => popup.sceneObject.IsActive).Select(popup => popup.sceneObject.name)];

    [Fact]
    public void Popups_for_new_features_take_turns()
    {
        Start();
        Play("state Release\nlevel 3\nnolevels");
        DS_BattlePassGlobalPersistent.GlobalSingle.IsBattlePassOpenedShown.Value = Tutorials.IsLeaderboardOpenedShown.Value = false;
        Play("push GoHome\npush LevelUpPanel/Collect\npush Great\nstate Base\nwait 3");
        Assert.Equal(["LeaderboardOpened"], Popups);
        Play("push LeaderboardOpened/Continue\nwait 2");
        Assert.Empty(Popups);
        Play("push Dig\nstate Release\nwait 1\npush GoHome\nstate Base\nwait 3");
        Assert.Equal(["PassOpened"], Popups);
    }
}
