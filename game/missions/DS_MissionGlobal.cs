/*
 * Holds the mission section lists and a cloud-synced record of completed missions, and installs
 * both data sets through one manifest. AddOnceCompletedMissionMinimizedKey adds a key to the
 * record and saves it. The list's own event carries new keys to outside listeners from
 * initialization until the data set is removed.
 */
namespace Blastrix;

/// <summary>The lists of mission sections.</summary>
public class DS_MissionGlobal : DataSet<DS_MissionGlobal>
{
    /// <summary>The sections in the mission panel, in display order.</summary>
    public ItemRepresentationList StoryMissionSections;
    /// <summary>
    /// SAB_OnceCompletedMissionController goes through this list, so it records no missions of a
    /// section that is missing here.
    /// </summary>
    public ItemRepresentationList AllMissionSections;
}

/// <summary>All missions that have ever been completed. Nothing is removed from this list.</summary>
public class DS_MissionGlobalPersistent : DS_CloudDatabaseSynced
{
    [CloudSyncedVariable] public StringListSyncVar OnceCompletedMissionMinimizedKeys = new();

    public event Action<string>? OnOnceCompletedMissionsMinimizedKeyAdded;

    public override string TableName => "Mission";

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        // Listens to the list itself, so that a key added to it directly is announced too.
        OnceCompletedMissionMinimizedKeys.onElementAdded += OnKeyAdded;
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        OnceCompletedMissionMinimizedKeys.onElementAdded -= OnKeyAdded;
    }

    public void AddOnceCompletedMissionMinimizedKey(string minimizedKey)
    {
        // A known key stops here, so it is not stored twice and causes no save.
        if (OnceCompletedMissionMinimizedKeys.Contains(minimizedKey)) return;
        OnceCompletedMissionMinimizedKeys.Add(minimizedKey);
        SaveData(null);
    }

    void OnKeyAdded(string minimizedKey) => OnOnceCompletedMissionsMinimizedKeyAdded.InvokeSafe(minimizedKey);
}

public class MNF_MissionGlobal : MBDataSetManifest
{
    [Authored] DSInstaller<DS_MissionGlobal> _missionGlobal = new();
    [Authored] DSInstaller<DS_MissionGlobalPersistent> _missionGlobalPersistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _missionGlobalPersistent.InstallField(actor);
        _missionGlobal.InstallField(actor);
    }
}
