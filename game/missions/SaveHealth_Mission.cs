/*
 * Compares the number of unlocked sections in the mission save and its backup, reading the records
 * without installing them. Both public checks rest on this one comparison, so they give opposite
 * answers for the same pair of files.
 */
namespace Blastrix;

/// <summary>Prefers the backup if it has more unlocked sections than the mission save.</summary>
public class SaveHealth_Mission : SaveHealthChecker
{
    const string MissionFile = "Mission.save";

    [Authored] ItemRepresentationList _missionSections;

    public bool IsSaveBackupRequired(string path, string backupPath)
    {
        // Other files, and backups without any section record, do not ask for a restore.
        if (path != MissionFile || SectionsIn(backupPath) is not [_, ..] backedUp) return false;
        var (current, backup) = (SectionsIn(path).Count(section => section.IsUnlocked), backedUp.Count(section => section.IsUnlocked));
        Log.Info($"SaveHealth_Mission: Current unlocked sections: {current}, Backup unlocked sections: {backup}");
        // With 3 unlocked now and 5 in the backup, the backup is required; with 5 in both, the
        // current save stays.
        return current < backup;
    }

    public bool IsSaveFileHealthy(string path, string backupPath) => !IsSaveBackupRequired(path, backupPath);

    /// <summary>
    /// A section without a record loads as null and is dropped by the last OfType.
    /// </summary>
    List<DS_MissionSectionPersistent> SectionsIn(string file) =>
    [
        .. _missionSections.OwnItems().OfType<SOContext_MissionSection>()
            .Select(section => section.GetPersistentDataWithoutInstall(file)).OfType<DS_MissionSectionPersistent>(),
    ];
}
