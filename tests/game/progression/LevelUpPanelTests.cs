using Engine;

namespace Blastrix.Tests;

public class LevelUpPanelTests : LevelledGame
{
    static bool IsMenuFlowRunning => AsyncEventOperationRegistry.GetAsyncEvent("MenuFlow").IsOperating;

    static int[] CardsShowing(string part) => [.. Objects.FindAll<LevelUpDisplay>()
        .Where(card => card.transform.Find("Card/" + part)!.sceneObject.IsActive).Select(card => card.Level).Order()];

    [Fact]
    public void The_cards_show_what_is_due_and_one_click_collects_it_all()
    {
        StartRun();
        Table.RegisterUnlockedItem(11, Item("TripleExplosion"));
        GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().LastCollectedLevelRewardIndex = 9;
        Play("level 12\npush GoHome\nuntil LevelUpPanel/Collect\nwait 2");
        Assert.Equal([7, 8, 9], CardsShowing("Collected"));
        Assert.Equal([10, 11, 12], CardsShowing("Collect"));
        Assert.Equal([13, 14, 15, 16, 17], CardsShowing("Locked"));
        Assert.Equal([7, 8, 10, 11, 12, 14, 16], CardsShowing("Unlock"));

        var before = Coins;
        Play("push LevelUpDisplay_11/Collect\nwait 2 frames");
        Exp.CollectLevelUpRewards();
        Assert.Empty(CardsShowing("Collect"));
        Assert.True(Exp.IsCollectingLevelUpRewards);
        Assert.Equal(before + CoinsOfLevels(10, 12), Coins);

        Play("push BombUnlockedPanel/Great");
        var counter = ((Component)GlobalDataSets.GetDataSet<DS_ItemFlyTransforms>().GetFlyActorForItemKey(Coin)!)
            .GetComponentInChildren<Label>()!;
        List<int> shown = [];
        for (; Exp.IsCollectingLevelUpRewards; game.Frames()) shown.Add(int.Parse(counter.Text.Replace(" ", "")));
        Assert.Equal(before, shown[0]);
        Assert.Equal(shown.Order(), shown);
        Assert.Contains(shown, count => count > before && count < Coins);

        Play("until gone LevelUpPanel/Dialog\npush ComingWorldPanel/Continue\nwait 1");
        Assert.False(IsMenuFlowRunning);
    }

    [Theory]
    [InlineData("", true)]                                                     // in the frame of the level-up
    [InlineData("push GoHome\nuntil LevelUpPanel/Collect", true)]
    [InlineData("push GoHome\npush LevelUpPanel/Collect\npush Great\nwait 0.3", false)] // while the coins fly
    public void A_kill_at_any_point_neither_loses_a_reward_nor_repeats_it(string script, bool isStillDue)
    {
        StartRun();
        Exp.AddExp(Exp.TotalExpRequirementToNextLevel + 5);
        Play(script);
        Kill();

        StartAndLoadMap();
        Assert.Equal(isStillDue, Exp.IsAnyLevelUpRewardAvailable());
        if (isStillDue) Play("push LevelUpPanel/Collect\npush Great");
        Play("push Dig\nstate Release");
        Assert.Equal(1, Exp.PlayerLevel);
        Assert.Equal(5, Exp.ExpCountInLevel);
        Assert.Equal(2 * CoinsOfLevels(1, 1), Coins);
    }

    [Fact]
    public void Closing_the_panel_while_the_coins_fly_leaves_it_ready_for_the_next_level()
    {
        StartRun();
        Play("level 1\npush GoHome\npush LevelUpPanel/Collect\npush Great\nwait 0.3\ntap Escape\npush Dig\nstate Release");
        Play("level 2\npush GoHome\npush LevelUpPanel/Collect\nuntil gone LevelUpPanel/Dialog");
        Assert.Equal(2 * CoinsOfLevels(1, 2), Coins);
    }

    [Fact]
    public void Leaving_the_base_while_the_panel_loads_keeps_it_out_of_the_run()
    {
        StartRun();
        Play("level 1\npush GoHome");
        Assert.True(game.Until(() => IsMenuFlowRunning));
        Play("raise RequestRelease\nstate Release\nwait 1");
        Assert.DoesNotContain(Objects.FindAll<State_LevelUpPanel>(), panel => panel.IsRunning);
        Play("push GoHome\npush LevelUpPanel/Collect");
    }

    [Fact]
    public void A_haul_left_by_a_quit_is_sold_before_the_level_is_collected()
    {
        StartRun();
        Play("level 1\nhaul Gold 2");
        Quit();
        StartAndLoadMap();
        Play("wait 1\npush Sell\npush LevelUpPanel/Collect\npush Great\npush Dig\nstate Release");
    }

    [Fact]
    public void A_panel_that_fails_to_load_is_skipped_and_its_reward_stays_due()
    {
        StartRun();
        ExpectError("no SceneObject Missing");
        ExpectError("failed to load");
        GlobalServices.GetService<IToggleableProvideService>().OverrideBlueprint("LevelUpPanel", new("Missing"));
        Play("level 1\npush GoHome\nstate Base\nwait 1");
        Assert.False(IsMenuFlowRunning);
        Assert.True(Exp.IsAnyLevelUpRewardAvailable());
    }
}
