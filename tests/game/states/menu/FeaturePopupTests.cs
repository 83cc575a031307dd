using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class FeaturePopupTests : GameStart
{
    static DS_TutorialPersistent Tutorials => GlobalDataSets.GetDataSet<DS_TutorialPersistent>();

    static SceneObject[] OpenPopups => [.. OnScreen.FindShowing("Popups").SelectMany(popups => popups.transform.Children)
        .Where(popup => popup.sceneObject.IsActive).Select(popup => popup.sceneObject)];

    static string[] Popups => [.. OpenPopups.Select(popup => popup.name)];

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

    [Fact]
    public void Who_travels_to_the_fair_first_still_gets_its_popup_and_its_button()
    {
        Start();
        Play("state Release\nlevel 4\nnolevels");
        DS_SpinEventGlobalPersistent.GlobalSingle.SpinEventShown.Value = false;
        DS_SpinEventGlobalPersistent.GlobalSingle.HasSeenSpinEventIntro.Value = true;
        Play("map SunkenFair\nmap FirstMap\npush GoHome\npush LevelUpPanel/Collect\npush Great\npush SpinOpened/Continue\nwait 2");
        Assert.NotEmpty(OnScreen.FindShowing("SunkenFair/Spot"));
    }

    [Fact]
    public void The_gift_trail_is_announced_beside_a_closing_store_and_its_button_keeps_its_picture()
    {
        Start();
        Play("state Release\nlevel 3\nnolevels\nruns 8\npush GoHome\npush LevelUpPanel/Collect\npush Great\nstate Base\nwait 1\npush StoreTab\nwait 2");
        GlobalDataSets.GetDataSet<DS_IAPProgressiveRewardGlobalPersistent>().IsProgressiveRewardOpenedShown.Value = false;
        Play("push DigTab\nwait 2");
        Assert.Equal(["GiftsOpened"], Popups);

        var popup = OpenPopups.Single();
        Play("push GiftsOpened/Continue\nwait 0.5");
        popup.SetActive(false); // as if another page were opened while the icon flies to its button
        game.Seconds(2);
        var icon = OnScreen.FindShowing("GiftTrailButton/Face/Icon").Single();
        Assert.Equal((1, Vector2.Zero), (icon.GetComponent<Image>()!.Color.A, ((RectTransform)icon.transform).AnchoredPosition));
    }
}
