using Engine;
using static Blastrix.InitialTutorialStage;

namespace Blastrix.Tests;

public class TutorialRegistryTests : GameTest
{
    [Fact]
    public void A_tutorial_registers_once_and_holds_back_others_only_while_it_has_the_focus()
    {
        var (tutorials, heard) = (new DS_Tutorial(), new List<string>());
        tutorials.onNewTutorialIntroduced += _ => heard.Add("added");
        tutorials.onFocusedOnTutorialStarted += _ => heard.Add("focused");
        tutorials.onFocusedOnTutorialEnded += _ => heard.Add("unfocused");
        tutorials.onTutorialFinished += _ => heard.Add("finished");

        tutorials.AddTutorial("Sonar", TutorialRunStage.Both, focusOnScreen: false);
        tutorials.AddTutorial("Sonar", TutorialRunStage.Menu, focusOnScreen: true);
        tutorials.NotifyTutorialFocusEnded("Sonar");
        Assert.False(tutorials.AnyFocusedTutorial(TutorialRunStage.InGame));

        tutorials.NotifyTutorialFocusStarted("Sonar");
        Assert.True(tutorials.AnyFocusedTutorial(TutorialRunStage.InGame));
        Assert.False(tutorials.AnyFocusedTutorial(TutorialRunStage.InGame, "Sonar"));
        Assert.Empty(tutorials.GetFocusTutorial(TutorialRunStage.InGame));

        tutorials.NotifyTutorialFocusEnded("Sonar");
        tutorials.RemoveTutorial("Sonar");
        tutorials.RemoveTutorial("Sonar");
        Assert.Equal(["added", "focused", "unfocused", "finished"], heard);
    }

    [Theory]
    [InlineData("Tutorial.save", Rebase, Upgrade, true)]
    [InlineData("Tutorial.save", null, Upgrade, true)]
    [InlineData("Tutorial.save", Upgrade, Upgrade, false)]
    [InlineData("Tutorial.save", null, MoveAndDig, false)]
    [InlineData("Default.save", null, Upgrade, false)]
    public void A_stage_that_went_backwards_calls_for_the_backup(string file, InitialTutorialStage? saved, InitialTutorialStage backedUp,
        bool needsBackup)
    {
        if (saved is { } stage) Store(file, stage);
        Store("Backup.save", backedUp);
        Assert.Equal(needsBackup, new SaveHealth_Tutorial().IsSaveBackupRequired(file, "Backup.save"));

        static void Store(string file, InitialTutorialStage stage)
        {
            var progress = new DS_TutorialPersistent();
            progress.OnVariablesFetched(new() { ["InitialTutorialStage"] = (long)stage });
            SaveStore.Local.Save("Global-DS_TutorialPersistent", file, progress);
        }
    }
}

public class TutorialProgressTests : LevelledGame
{
    static DS_TutorialPersistent Progress => GlobalDataSets.GetDataSet<DS_TutorialPersistent>();

    [Theory]
    [InlineData("", MoveAndDig, false)]
    [InlineData("give C4Planter", Completed, false)]
    [InlineData("give PowerUpgrade", Completed, false)]
    [InlineData("level 3", Completed, false)]
    [InlineData("level 4", Completed, true)]
    public void A_save_with_progress_beyond_a_tutorial_completes_it_at_the_next_start(string play, InitialTutorialStage stage,
        bool isPowerUnlocked)
    {
        isNewcomer = true;
        StartRun();
        foreach (var bomb in DS_PlayerLogic.GlobalSingle.ArmoryItems.Pairs) bomb.KeyProvider!.SetToDefaultInventory(0);
        (Progress.InitialStage, Progress.PowerUpgradeStage) = (MoveAndDig, PowerUpgradeTutorialStage.WaitingForInGameTutorial);
        DS_PlayerExpGlobal.GlobalSingle.IsExpGainBlocked = false;
        Play(play);
        Quit();

        StartAndLoadMap();
        Assert.Equal(stage, Progress.InitialStage);
        Assert.Equal(isPowerUnlocked, Progress.PowerUpgradeUnlocked);
        Assert.True(SaveStore.Local.Contains("Global-DS_TutorialPersistent", "Tutorial.save"));
    }

    [Theory]
    [InlineData(3, false)]
    [InlineData(4, true)]
    public void The_finished_tutorial_of_an_older_version_counts(int oldIndex, bool isTransferred)
    {
        var old = new SaveStore(saves);
        old.Save("Global-IntVar-TutorialLevel", "Default.save", new IntVar { Value = oldIndex });
        old.Flush();
        StartAndLoadMap();
        Assert.Equal(isTransferred, Progress.CargoUpgradeUnlocked);
    }

    [Fact]
    public void A_downloaded_stage_reaches_the_listeners()
    {
        StartAndLoadMap();
        Progress.InitialStage = Rebase;
        List<InitialTutorialStage> heard = [];
        Progress.onInitialStageChanged += (_, stage) => heard.Add(stage);
        Progress.OnVariablesFetched(new() { ["InitialTutorialStage"] = 60L });
        Assert.Equal([Completed], heard);
    }
}
