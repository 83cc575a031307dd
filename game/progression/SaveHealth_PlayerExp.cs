/*
 * Reads the player level stored in the save file and in its backup and compares the two, so a save
 * that has fallen behind counts as unhealthy.
 */
namespace Blastrix;

/// <summary>Prefers the backup if it has a higher player level than the save file.</summary>
public class SaveHealth_PlayerExp : SaveHealthChecker
{
    [Authored] string _persistenceID = "Global";
    [Authored] DataSetInstallType _installType = DataSetInstallType.Single;
    [Authored] DataSetKey? _dataSetKey;

    /// <summary>
    /// A backup at level 0 is not worth restoring, even if the save file cannot be read.
    /// </summary>
    public bool IsSaveBackupRequired(string path, string backupPath) => LevelIn(backupPath) > 0 && !IsSaveFileHealthy(path, backupPath);
    /// <summary>
    /// Without a backup level there is nothing to compare, so the save counts as healthy. An
    /// unreadable save gives null, and null &gt;= 5 is false, so it is unhealthy.
    /// </summary>
    public bool IsSaveFileHealthy(string path, string backupPath) => LevelIn(backupPath) is not { } backedUp || LevelIn(path) >= backedUp;

    public string GetSaveKey() =>
        DataSet.GetSaveKey(_installType, typeof(DS_PlayerExpGlobalPersistent), _persistenceID, _dataSetKey.OrNull()?.ID);

    int? LevelIn(string file) => SaveStore.Local.Load<DS_PlayerExpGlobalPersistent?>(GetSaveKey(), file, null)?.PlayerLevel;
}
