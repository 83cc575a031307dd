/*
 * Loads the inventory entry from the save file and from its backup under one data key; both public
 * checks are opposite readings of the same comparison.
 */
namespace Norvane;

/// <summary>Prefers the backup if it contains items and the save file does not.</summary>
public class SaveHealth_Inventory : SaveHealthChecker
{
    [Authored] string _persistenceID = "Global";
    [Authored] DataSetInstallType _installType = DataSetInstallType.Single;
    [Authored] DataSetKey? _dataSetKey;

    public bool IsSaveFileHealthy(string path, string backupPath) => !HasLostItems(path, backupPath);
    public bool IsSaveBackupRequired(string path, string backupPath) => HasLostItems(path, backupPath);

    public string GetInventoryDataKey() =>
        DataSet.GetSaveKey(_installType, typeof(InventoryData), _persistenceID, _dataSetKey.OrNull()?.ID);

    /// <summary>
    /// A missing entry in the save counts as empty, because null fails the pattern.
    /// </summary>
    bool HasLostItems(string path, string backupPath) =>
        Stored(backupPath) is { ItemKeyCount: > 0, TotalItemCount: > 0 } && Stored(path) is not { ItemKeyCount: > 0 };

    InventoryData? Stored(string file) => SaveStore.Local.Load<InventoryData?>(GetInventoryDataKey(), file, null);
}
