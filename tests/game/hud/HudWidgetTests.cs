using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The small parts of the HUD, in a real run.</summary>
public class HudWidgetTests : GameStart
{
    static DS_InGamePanel Hud =>
        Objects.FindAll<ToggleableActor>().Single(panel => panel.name == "InGamePanel").GetDataSet<DS_InGamePanel>();

    void StartRun(params ContentFile[] more)
    {
        Start(null, more);
        Play("state Release\nwait 1.5");
    }

    [Fact]
    public void The_prompt_answers_its_last_caller_once()
    {
        StartRun();
        var (prompt, answers) = (GlobalDataSets.GetDataSet<IInGameConfirmButton>(), new List<string>());
        prompt.Show("Open?", () => answers.Add("first"), null, "Yes", hideOnClick: true);
        prompt.Show("Open?", () => answers.Add("second"), null, "Yes", hideOnClick: false);
        Play("push Confirm\npush Confirm");
        Assert.Equal(["second"], answers);

        // A callback can open the next prompt.
        prompt.Show("Open?", () => prompt.Show("Sure?", () => answers.Add("third"), null, "Yes", hideOnClick: true), null, "Yes",
            hideOnClick: true);
        Play("push Confirm\nwait 1\npush Confirm\nuntil gone Confirm");
        Assert.Equal(["second", "third"], answers);
    }

    [Fact]
    public void Notices_leave_by_themselves_and_number_keys_choose_from_the_bag()
    {
        StartRun();
        Play("""
            give TripleExplosion 2
            new-ore Gold
            until "Gold"
            notice No power
            until "No power"
            until gone "Gold"
            until gone "No power"
            tap Tab
            wait 1
            tap Digit2
            until GoHome
            """);
        var unit = BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;
        Assert.Equal(unit.SelectedBombKeys[1], unit.SelectedBombKey);
    }

    [Theory]
    [InlineData("LeftShift", "Digit2", 11)]
    [InlineData("RightControl", "Digit1", 20)]
    public void With_Shift_or_Ctrl_number_keys_choose_from_the_next_rows(string held, string digit, int index)
    {
        StartRun();
        var unit = BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;
        foreach (var bomb in DS_PlayerLogic.GlobalSingle.ArmoryItems.KeyDictionary.Values) unit.SelectedBombKeys.Add(bomb);
        Play($"tap Tab\nwait 1\ndown {held}\nwait 2 frames\ntap {digit}\nup {held}\nuntil GoHome");
        Assert.Equal(unit.SelectedBombKeys[index], unit.SelectedBombKey);
    }

    [Theory]
    [InlineData("click 1500 2000")]
    [InlineData("click 1500 2000\nwait 0.2\nclick 1500 2000")]
    public void A_click_beside_the_bag_closes_it_and_fires_nothing(string click)
    {
        StartRun();
        var bombs = Bombs;
        Play($"tap Tab\nuntil gone GoHome\nwait 0.5\n{click}\nuntil GoHome\nwait 1");
        Assert.Equal(bombs, Bombs);
        Play("wait 1\nclick 1500 2000\nwait 1");
        Assert.Equal(bombs - 1, Bombs);
    }

    [Fact]
    public void A_finger_that_slides_back_to_the_middle_fires_nothing_even_if_it_is_lifted_in_the_same_frame()
    {
        StartRun();
        var bombs = Bombs;
        Play("press 1500 1500\nmove 1900 1500\nwait 0.3\nmove 1500 1500\nrelease\nwait 1");
        Assert.Equal(bombs, Bombs);
        Play("press 1500 1500\nmove 1900 1500\nwait 0.3\nrelease\nwait 1");
        Assert.Equal(bombs - 1, Bombs);
    }

    static int Bombs => BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IInventory>().GetItemCount(Item("DefaultBomb"));

    [Theory]
    [InlineData("own DefaultBomb 5")]
    [InlineData("own DefaultBombCharge 20")] // what a crate gives
    [InlineData("give BombToken 1")]           // free bombs for two minutes
    public void The_hint_that_the_bombs_are_gone_leaves_when_there_are_more(string more)
    {
        StartRun();
        Play($"own DefaultBombCharge 0\nown DefaultBomb 1\ntap Space\nuntil OutOfBombs\n{more}\nuntil gone OutOfBombs");
        Play("tap Tab\nuntil gone GoHome\nwait 0.5\ntap Tab\nuntil GoHome\nwait 0.5");
        Assert.False(OnScreen.Find("OutOfBombs").Any());
    }

    [Fact]
    public void Every_preset_hides_its_share_and_gives_it_back()
    {
        StartRun();
        Play("unlock MiniMapAbility\nuntil Depth");
        var requester = new SceneObject("Requester").transform;
        foreach (var (preset, left) in new[]
        {
            (InGamePanelMinimizeRequestPreset.InterLayer, "GoHome Depth BombButton LevelBadge"),
            (InGamePanelMinimizeRequestPreset.BossFight, "GoHome BombButton"),
            (InGamePanelMinimizeRequestPreset.RebaseButtonStaysOnly, "GoHome"),
            (InGamePanelMinimizeRequestPreset.DepthStaysOnly, "Depth"),
            (InGamePanelMinimizeRequestPreset.AllHidden, ""),
        })
        {
            Hud.RegisterToMinimizeRequest(preset, requester);
            game.Frames(2);
            Assert.Equal(left, Shown());
            Hud.UnRegisterFromMinimizeRequest(preset, requester);
            game.Frames(2);
            Assert.Equal("GoHome Depth BombButton LevelBadge", Shown());
        }

        static string Shown() => string.Join(' ', new[] { "GoHome", "Depth", "BombButton", "LevelBadge" }.Where(name =>
            Hud.BombCountDisplayActor!.transform.Parent!.GetComponentsInChildren<RectTransform>()
                .Any(part => part.name == name && part.sceneObject.IsActive)));
    }

    [Fact]
    public void A_marker_waits_in_the_middle_of_the_screen_and_glides_home()
    {
        StartRun();
        var marker = Objects.Clone(Assets.Find<SceneObject>("DepthRewardBadge")!, Hud.InventoryFocusTransform!).GetComponent<Actor>()!;
        marker.InitializeIfNot();
        marker.BeginIfNot();
        marker.GetComponent<State_InGamePointNotificationAnimation>()!.TestMove();
        var mover = marker.transform.Find("Mover")!;
        game.Seconds(1.5f);
        Assert.True(Vector2.Distance(Screen.Size / 2, mover.Position.XY()) < 1);
        game.Seconds(1.5f);
        Assert.True(mover.LocalPosition.Length() < 1);
    }
}
