/*
 * Copies an old saved level into the experience data once; IsSaveMigrated then keeps a leftover
 * old value from overwriting later progress.
 */
namespace Blastrix;

/// <summary>Migrates the player level from a separate variable.</summary>
public class MigrateExpData : InitializeSaveFileProcess
{
    const string OldKey = "Global-IntVar-PlayerLevel", OldFile = "Default.save";

    public string ProcessName => "The player's level moves to the experience";

    public void Process()
    {
        var progress = SaveMigrations.Load<DS_PlayerExpGlobalPersistent>(DataSet.DefaultCategoryString) ?? new();
        if (progress.IsSaveMigrated || SaveStore.Local.Load<IntVar?>(OldKey, OldFile, null) is not { } oldLevel) return;
        (progress.PlayerLevel, progress.IsSaveMigrated) = (oldLevel.Value, true);
        // Saved before the old entry is removed, so that an interruption in between cannot lose
        // the level.
        SaveMigrations.Save(DataSet.DefaultCategoryString, progress);
        SaveStore.Local.Remove(OldKey, OldFile);
    }
}
