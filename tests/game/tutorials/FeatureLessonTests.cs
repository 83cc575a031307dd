using Engine;
using Norvane;

namespace Blastrix.Tests;

/// <summary>
/// Each tutorial is played with the mouse and with keys, by pressing only what the hand points at, with a restart in the middle.
/// </summary>
public class FeatureLessonTests : GameStart
{
    const string GoHome = "tap H\nstate Base\n";

    bool byKeys;

    public FeatureLessonTests()
    {
        Start();
        Play("state Release\nnofinds\nwait 1");
        Progress.IsMissionOpenedShown.Value = Progress.IsMapOpenedShown.Value = true;
    }

    static DS_TutorialPersistent Progress => GlobalDataSets.GetDataSet<DS_TutorialPersistent>();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Power_is_explained_at_hard_rock_and_bought_even_if_the_gift_is_spent(bool keys)
    {
        byKeys = keys;
        var hardRock = FormattableString.Invariant($"put 10 {-DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth}\n");
        Play($"nolevels\nteach Power\nown Coin 0\n{hardRock}wait 1\nput 10 1 0\nwait 3");
        Assert.Null(DS_DialogueSystem.GlobalSingle.ActiveDialogue);
        Play(hardRock + "timeout 25\nread\nwait 1");
        Assert.True(Tutorial_PowerUpgrade_InGame.GetUpgradeCost(2, out _, out var gift));
        Assert.Equal(gift, Count("Coin"));
        Play("wait 5");
        Assert.Null(DS_DialogueSystem.GlobalSingle.ActiveDialogue);

        Restart();
        Follow("UpgradeButton");
        Play("pointed Power/Buy\nown Coin 0");
        Restart();
        Follow("UpgradeButton");
        Play("pointed Power/Buy\ntap Escape\nwait 1");
        Follow("Power/Buy");
        Assert.Equal(PowerUpgradeTutorialStage.Completed, Progress.PowerUpgradeStage);
        Play("push UpgradePanel/Close\nwait 1");
        AssertFree();

        Play($"tap Space\nstate Release\nnofinds\nwait 1\nput 10 {-DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth}\ntimeout 25\nread\nwait 1");
        Assert.True(Progress.DigFastUpgradeTutorialCompleted.Value);
        AssertFree();
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_special_bomb_is_unlocked_bought_selected_and_rewarded(bool keys)
    {
        byKeys = keys;
        Play("teach SpecialBomb\n" + GoHome + "wait 2\ntap Space\nstate Release\nwait 1\nown DefaultBomb 12");
        for (var shot = 0; shot < 3; shot++) Play("down S\ntap Space\nup S\nwait 1.5");
        Assert.Equal(1, GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel);
        Assert.Equal(SpecialBombTutorialStage.BuyBomb, Progress.SpecialBombStage);
        Quit();
        Resume();
        Play("wait 3");
        CollectLevel();

        Follow("ArmoryTab");
        Play("pointed Pay\ntap Escape");
        Play("own Coin 0\nown TripleExplosion 0");
        Follow("ArmoryTab", "Pay", "DigTab");
        Assert.Equal(3, Count("TripleExplosion"));
        AssertFree();

        Restart();
        Play("nolevels\nwait 2\ntap Space\nstate Release\nwait 3");
        Assert.Null(FocusRequestProvider.FocusedButton);
        Play("own DefaultBomb 0");
        Follow("Inventory", "RunInventory/Bombs");
        Assert.Equal(SpecialBombTutorialStage.Completed, Progress.SpecialBombStage);
        AssertFree();
        var charges = Count("DefaultBombCharge");
        Play("down S\ntap Space\nup S\nwait 1");
        Assert.Equal(charges + 10, Count("DefaultBombCharge"));
    }

    [Theory]
    [InlineData(false, "TripleExplosion")] // the armory selects its first card automatically
    [InlineData(true, "DynamiteLauncher")]
    public void A_bomb_is_upgraded_after_its_numbers_and_its_cost_are_explained(bool keys, string bomb)
    {
        byKeys = keys;
        Play($"nolevels\nteach BombUpgrade\nunlock {bomb}\ngive Coin 100000\ngive {bomb}Card 10\nwait 1");
        if (bomb != "TripleExplosion") Play("unlock TripleExplosion\nown TripleExplosionLevel 4");
        string[] toDetails = bomb == "TripleExplosion" ? ["ArmoryTab", "RowsLesson"] : ["ArmoryTab", "ArmoryPanel/Cards", "RowsLesson"];
        Restart();
        Play("pointed ArmoryTab\npush MissionTab\nwait 1");
        Assert.Null(FocusRequestProvider.FocusedButton); // it would cover the missions
        Play("tap Escape\nwait 1");
        Follow(toDetails);
        Restart();
        Follow([.. toDetails, "CostLesson"]);
        Follow("Upgrade/Pay");
        Assert.Equal(1, Count(bomb + "Level"));
        Assert.True(Progress.BombUpgradeTutorialCompleted.Value);
        AssertFree();
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Unit_rune_and_box_are_taught_one_after_the_other(bool keys)
    {
        byKeys = keys;
        Play("teach Unit\nteach Rune\nteach Box\nlevel 3\nunlock RacerSkin\nunlock SparkRune\ngive WoodenBox\nwait 2");
        Restart();
        CollectLevel();
        Play("pointed UpgradeButton\nwait 8");
        Assert.Empty(OnScreen.FindShowing("Dig")); // hidden until the player has opened the workshop
        Follow("UpgradeButton", "SkinsTab");
        Restart();
        Follow("UpgradeButton", "SkinsTab", "Select");
        Assert.True(Progress.BlastrixSelectTutorialCompleted);
        Play("push UpgradePanel/Close\nwait 1");
        AssertFree();

        Restart();
        Follow("UpgradeButton", "Slot1");
        Play("pointed SparkRune\npush Runes/Back\npointed Slot1\npush UpgradePanel/Close\npointed UpgradeButton");
        Assert.Empty(DS_ReleaseLogic.GlobalSingle.Blocking);
        Follow("UpgradeButton", "Slot1", "SparkRune");
        Assert.True(Progress.RuneSelectTutorialCompleted);
        Play("push UpgradePanel/Close\nwait 1");
        AssertFree();

        Restart();
        Follow("Boxes");
        Restart();
        Follow("Boxes");
        Play("pointed BoxShelfPanel/Open\npush BoxShelfPanel/Fold\nwait 1");
        Follow("BoxShelfPanel/Open");
        Assert.True(Progress.OpenItemBoxTutorialCompleted.Value);
        Play("empty-box\nwait 2");
        if (OnScreen.FindShowing("Collect").Any()) Play("push Collect");
        Play("push BoxShelfPanel/Close\nwait 1");
        AssertFree();
    }

    [Theory]
    [InlineData(false, true)]
    [InlineData(true, true)]
    [InlineData(true, false)] // a single ability has its own button instead of the panel
    public void The_sonar_is_taught_again_after_a_run_that_ended_in_the_middle(bool keys, bool hasMagnet)
    {
        byKeys = keys;
        Play("nolevels\nteach Sonar\nunlock SonarAbility\npush AbilityUnlockedPanel/Great\nwait 1");
        if (hasMagnet) Play("unlock MagnetAbility\npush AbilityUnlockedPanel/Great\nwait 1");
        DS_Tutorial.GlobalSingle.SonarUsageTutorialRequested!();
        Play("pointed AbilitySelection\n" + GoHome + "wait 2");
        AssertFree();

        Play("tap Space\nstate Release");
        if (hasMagnet) Follow("FoldOut", "SonarButton");
        else Play("pointed AbilitySelection\ntap Q\nwait 1");
        Assert.Equal(1, Progress.SonarUsageShowCount);
        AssertFree();
        DS_Tutorial.GlobalSingle.SonarUsageTutorialRequested!();
        if (hasMagnet) Follow("FoldOut"); // a reminder of the panel is enough
        else Play("pointed AbilitySelection\ntap Q\nwait 1");
        AssertFree();
        Assert.Equal(2, Progress.SonarUsageShowCount);
    }

    [Fact]
    public void The_sonar_is_not_taught_to_a_player_who_uses_it_at_once()
    {
        Play("nolevels\nteach Sonar\nunlock SonarAbility\npush AbilityUnlockedPanel/Great\nwait 1\n" + GoHome
            + "wait 2\ntap Space\nstate Release\nwait 1\ntap Q\nwait 3");
        Assert.True(State_AbilityPanelSonarTutorial.EverUsedSonar);
        AssertFree();
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_map_lesson_leads_to_the_map_of_the_next_story_mission(bool keys)
    {
        byKeys = keys;
        Play("nolevels\nteach Map\nstory 2\nclaim\nwait 1");
        Restart();
        Follow("MapTab");
        Play("pointed DozidirerCard/Travel");
        Assert.True(Progress.MapSelectTutorialCompleted);
        Follow("Travel");
        Assert.True(game.Until(() => DS_MapLoad.GlobalSingle.ActiveMap?.name == "Dozidirer", 10));
    }

    [Fact]
    public void The_map_lesson_does_not_wait_until_the_player_has_followed_another_hand()
    {
        Play("level 3\nnolevels\nteach Box\nstory 2\nclaim\ngive WoodenBox\nwait 1");
        Restart();
        CollectLevel();
        Play("pointed Boxes\nteach Map\npush MapTab\npointed DozidirerCard/Travel\nwait 1\npointed DozidirerCard/Travel");
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_marker_is_suggested_once_a_run_until_the_sonar_is_marked(bool keys)
    {
        byKeys = keys;
        Progress.SonarMarkerTutorialCompleted.Value = false;
        Play("nolevels\nstory 1\ncomplete RescueRobot\nunlock MiniMapAbility\nwait 1");
        Restart();
        Play("wait 2\ntap Space\nstate Release\npointed MiniMapButton\nwait 13");
        AssertFree();
        Play("tap Tab\nwait 1\ntap Tab\nwait 7");
        AssertFree();

        Play(GoHome + "wait 2\ntap Space\nstate Release");
        Follow("MiniMapButton");
        Play("pointed Mark\nwait 1\n" + (keys ? "tap Enter" : "click Hole/Hand"));
        Follow("CloseMap");
        Assert.Equal(["SonarUnlock"], DS_MiniMapGlobalPersistent.GlobalSingle.GetSelectedNavigationContentsForActiveMap()!);
        Assert.True(Progress.SonarMarkerTutorialCompleted.Value);
        AssertFree();
    }

    [Fact]
    public void The_robot_remarks_on_new_Power_after_the_fire_modes_are_explained()
    {
        Play("nolevels\npower 105");
        (Progress.RemarkedPower, Progress.BombToggleTutorialCompleted) = (90, false);
        Restart();
        Play("wait 2\ntap Space\nstate Release\nuntil BombToggleTutorialPanel\nwait 2");
        Assert.Empty(DS_DialogueSystem.GlobalSingle.Remarks);
        Play("tap F\nuntil RemarkBox/Bubble\nread\nwait 1");
        AssertFree();
    }

    [Theory]
    [InlineData("", "shield")]
    [InlineData("\nunlock ShieldAbility", "maze")]
    public void The_robot_promises_nothing_that_the_player_has(string found, string topic)
    {
        Play($"nolevels\npower 190{found}");
        (Progress.RemarkedPower, Progress.BombToggleTutorialCompleted) = (150, true);
        Restart();
        Play("wait 2\ntap Space\nstate Release\nuntil RemarkBox/Bubble");
        Assert.Contains($"<b>{topic}</b>", DS_DialogueSystem.GlobalSingle.Remarks.Single().DialogueSequence[0].DialogueText);
    }

    [Fact]
    public void The_robot_breaks_a_long_silence_as_long_as_it_has_something_new_to_say()
    {
        Play("nolevels\npower 150");
        (Progress.RemarkedPower, Progress.AsidePower, Progress.BombToggleTutorialCompleted) = (150, 120, true);
        Restart();
        Play("wait 2\ntap Space\nstate Release\nwait 4");
        Assert.Empty(DS_DialogueSystem.GlobalSingle.Remarks);
        Play(GoHome + "wait 15\ntap Space\nstate Release\nuntil RemarkBox/Bubble\nread\nwait 100\n" + GoHome
            + "wait 2\ntap Space\nstate Release\nwait 4");
        Assert.Empty(DS_DialogueSystem.GlobalSingle.Remarks);
        Play("wait 40\n" + GoHome + "wait 2\ntap Space\nstate Release\nuntil RemarkBox/Bubble\nread\nwait 140\n" + GoHome
            + "wait 2\ntap Space\nstate Release\nwait 4");
        Assert.Empty(DS_DialogueSystem.GlobalSingle.Remarks);
    }

    [Fact]
    public void The_robot_teaches_by_radio_while_it_is_buried()
    {
        Play("nolevels\nstory 1\nteach Power\nwait 1");
        Play(FormattableString.Invariant(
            $"put 10 {-DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth}\nuntil RadioPortrait\ntimeout 25\nread\nwait 1"));
        Assert.True(Progress.PowerUpgradeUnlocked);
    }

    [Fact]
    public void The_platform_is_explained_in_a_scene_before_it_can_be_repaired()
    {
        Play("nolevels\nstory 1\ncomplete RescueRobot\ngive Coin 5000\nwait 1");
        Restart();
        Play("wait 2\ntap Space\nstate Release\nwait 1\nput 2.4 -89 0\nread\nuntil Establish\ntap Digit9\nwait 8");
        Assert.False(BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IBlastrixMovementController>().IsMovementFrozen);
    }

    [Fact]
    public void A_key_is_buried_once_a_run_for_the_owner_of_a_locked_box_until_two_are_dug_up()
    {
        Restart(); // restores the finds, which collect the key
        var lesson = Objects.FindAll<Tutorial_SpawnCardItemBoxKey>().Single();
        int BuriedKeys() => Objects.FindAll<Actor>().Count(actor => actor.IsRunning && actor.UserActor == lesson);

        Play("nolevels\nwait 2\ntap Space\nstate Release\nwait 1\nown DefaultBomb 19\nwait 1");
        Assert.Equal(0, BuriedKeys());
        Play("own DefaultBomb 20\ngive GoldenCardBox\nwait 1");
        Assert.Equal(0, BuriedKeys());
        Play("put -15 -507\nown DefaultBomb 19\nwait 1"); // above the pinball cave
        Assert.Equal(0, BuriedKeys());
        Play("put 0.6 0.4 0\nwait 1");
        Assert.Equal(1, BuriedKeys());
        Play(GoHome + "wait 2");
        Assert.Equal(0, BuriedKeys());

        for (var dug = 1; dug <= 2; dug++)
        {
            Play($"wait 2\ntap Space\nstate Release\nwait 1\nput {6 * dug} 0.4 0\nown DefaultBomb 19\nwait 1\nblast KeyGeode\nwait 4");
            Assert.Equal(dug, Progress.CardItemBoxKeySpawnCount.Value);
            Play("tap H\nuntil HaulPanel\nwait 4\ntap Enter\nstate Base\nwait 1");
            Assert.Equal(dug, Count("GoldenKey"));
        }
        Assert.False(lesson.IsRunning);
    }

    /// <summary>Presses the targets of the hand, which must be the expected ones in this order.</summary>
    void Follow(params string[] targets)
    {
        foreach (var target in targets)
        {
            Play($"pointed {target}\nwait 1\npointed {target}");
            var button = FocusRequestProvider.FocusedButton!;
            var place = OnScreen.CenterOf(button.transform);
            Play((byKeys ? $"tap {button.Key}" : $"click {place.X} {place.Y}") + "\nwait 0.5");
        }
    }

    void CollectLevel()
    {
        Play("until LevelUpPanel");
        for (var tries = 0; tries < 20 && FocusRequestProvider.FocusedButton is null; tries++) Play("tap Enter\nwait 1.5");
    }

    void Restart()
    {
        Quit();
        Resume();
    }

    void Resume()
    {
        (isNewcomer, consent) = (true, null);
        Start();
        Play("state Base");
        SellAnyHaul();
    }

    static void AssertFree()
    {
        Assert.Empty(DS_Tutorial.GlobalSingle.GetFocusTutorial().Select(step => step.TutorialName));
        Assert.Empty(DS_ReleaseLogic.GlobalSingle.Blocking);
        Assert.Null(FocusRequestProvider.FocusedButton);
    }
}
