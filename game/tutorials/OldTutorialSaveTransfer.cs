namespace Blastrix;

/// <summary>Skips the first tutorials for players who have completed the tutorial of an older version.</summary>
public class OldTutorialSaveTransfer : InitializeSaveFileProcess
{
    const string OldKey = "Global-IntVar-TutorialLevel", OldFile = "Default.save", Category = "Tutorial";
    const int LastOldStep = 3;

    public string ProcessName => "The tutorial of the first version counts as completed";

    public void Process()
    {
        if (SaveStore.Local.Load<IntVar?>(OldKey, OldFile, null) is not { Value: > LastOldStep }) return;
        var progress = SaveMigrations.Load<DS_TutorialPersistent>(Category) ?? new();
        progress.InitialStage = InitialTutorialStage.Completed;
        progress.CargoUpgradeUnlocked = true;
        progress.SpecialBombStage = SpecialBombTutorialStage.Completed;
        SaveMigrations.Save(Category, progress);
    }
}
