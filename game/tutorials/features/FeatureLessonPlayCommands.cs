namespace Blastrix;

static class FeatureLessonPlayCommands
{
    /// <summary>Resets one tutorial, in a game that was started with all of them completed.</summary>
    [PlayCommand("teach")]
    static void Teach(string lesson)
    {
        Lessons.AreSkipped = false;
        var progress = GlobalDataSets.GetDataSet<DS_TutorialPersistent>();
        switch (lesson)
        {
            case "Power":
                progress.PowerUpgradeStage = PowerUpgradeTutorialStage.WaitingForInGameTutorial;
                Restart<Tutorial_PowerUpgrade_InGame>();
                break;
            case "SpecialBomb":
                progress.SpecialBombStage = SpecialBombTutorialStage.WaitingRequiredLevel;
                Restart<Tutorial_SpecialBomb>();
                break;
            case "Rune":
                progress.RuneSelectTutorialCompleted = false;
                Restart<Tutorial_RuneSelect>();
                break;
            case "Unit":
                progress.BlastrixSelectTutorialCompleted = false;
                Restart<Tutorial_BlastrixSelect>();
                break;
            case "BoxKey": Restart<Tutorial_SpawnCardItemBoxKey>(); break;
            case "BombUpgrade": progress.BombUpgradeTutorialCompleted.Value = false; break;
            case "Box": progress.OpenItemBoxTutorialCompleted.Value = false; break;
            case "Map": progress.MapSelectTutorialCompleted = false; break;
            case "Sonar": break;
            default: throw new ArgumentException($"There is no lesson called {lesson}; tests/tour/README.md lists them.");
        }
        progress.SaveData(null);
    }

    /// <summary>Completes the tutorials for Power and for the special bomb.</summary>
    [PlayCommand("taught")]
    static void CompleteEarlyLessons()
    {
        var progress = GlobalDataSets.GetDataSet<DS_TutorialPersistent>();
        (progress.PowerUpgradeStage, progress.SpecialBombStage) = (PowerUpgradeTutorialStage.Completed, SpecialBombTutorialStage.Completed);
    }

    /// <summary>Waits until the hand points at a button, or at one below the named object.</summary>
    [PlayCommand("pointed")]
    static bool IsPointedAt(string target) =>
        FocusRequestProvider.FocusedButton is { } button && OnScreen.Find(target).Any(button.transform.IsChildOf);

    static void Restart<T>() where T : Actor
    {
        var watcher = Objects.FindAll<T>().Single();
        watcher.StopIfNot();
        watcher.InitializeIfNot();
        watcher.BeginIfNot();
    }
}
