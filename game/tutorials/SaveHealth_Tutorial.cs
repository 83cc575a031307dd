namespace Blastrix;

/// <summary>Prefers the backup if the save file is at an earlier stage of the first tutorials.</summary>
public class SaveHealth_Tutorial : SaveHealthChecker
{
    const string TutorialFile = "Tutorial.save";

    public static bool HasSavedProgress => StageIn(TutorialFile) is not null;

    public bool IsSaveBackupRequired(string path, string backupPath) =>
        path == TutorialFile && StageIn(backupPath) is > InitialTutorialStage.MoveAndDig and var backedUp
        && (StageIn(path) is not { } saved || saved < backedUp);

    public bool IsSaveFileHealthy(string path, string backupPath) => !IsSaveBackupRequired(path, backupPath);

    static InitialTutorialStage? StageIn(string file)
    {
        var key = DataSet.GetSaveKey(DataSetInstallType.Single, typeof(DS_TutorialPersistent), persistenceID: null, installKey: null);
        return SaveStore.Local.Load<DS_TutorialPersistent?>(key, file, null)?.InitialStage;
    }
}
