namespace Blastrix;

/// <summary>A group of missions that are unlocked and shown together.</summary>
public class DS_MissionSection : DataSet, IInitializedNorvaneObject<ItemKeyProvider>
{
    public string SectionName = "";
    public string SectionDescription = "";
    public ItemRepresentationList Missions;
    /// <summary>The section's entry in the mission panel.</summary>
    public LoadableReferenceHandlerSceneObject SectionBlueprint = new();
    /// <summary>
    /// The section, map or mission that unlocks this section when it is unlocked or completed. Null if the story unlocks it.
    /// </summary>
    public ItemKeyProvider? OpensWith;
    ItemKeyProvider _itemKeyProvider = null!;

    public bool IsInitialized { get; set; }

    public void Initialize(ItemKeyProvider initializeParameter)
    {
        _itemKeyProvider = initializeParameter;
        IsInitialized = true;
    }

    public void StartMissionSection()
    {
        foreach (var mission in Missions.KeyDictionary.Values) mission.GetDataSet<DS_MissionItem>().StartMission();
    }

    public void StopMissionSection()
    {
        foreach (var mission in Missions.KeyDictionary.Values) mission.GetDataSet<DS_MissionItem>().StopMission();
    }

    /// <summary>Claims and pays every completed mission, and returns those that were paid now.</summary>
    /// <remarks>Claims and rewards are saved in one frame, so they reach the disk together or not at all.</remarks>
    public List<ItemKeyProvider> ClaimCompletedMissions()
    {
        var claims = _itemKeyProvider.GetDataSet<IMissionsClaimedInfoProvider>();
        var missions = MissionUtility.GetCompletedAndNotCollectedMissionList(Missions, claims);
        foreach (var mission in missions)
        {
            claims.ClaimMission(mission);
            if (mission.GetDataSet<DS_MissionItem>().Reward is { } reward) reward.ItemKey.AddToDefaultInventory(reward.Count);
        }
        claims.SaveData(null);
        DefaultPlayerInventory.SaveData();
        return missions;
    }
}

public class SOContext_MissionSection : ItemKeyProviderDataSetContext, ILoaded
{
    [Authored] DSInstaller<DS_MissionSection> _missionSection = new();
    [Authored] DSInstaller<DS_MissionSectionPersistent> _missionSectionPersistent = new();
    /// <summary>Only used if there is no saved data for the section yet.</summary>
    [Authored] bool _preUnlocked;

    public DS_MissionSection MissionSection => _missionSection.DataSet!;

    // Set them when the asset is loaded, so that the content check sees where the section is saved.
    void ILoaded.WhenLoaded() => (PersistenceID, CategoryID) = (MinimizedKey, "Mission");

    public override IDataSetInstaller[] GetInstallers()
    {
        _missionSectionPersistent.DataSet = new() { IsUnlocked = _preUnlocked };
        _missionSectionPersistent.OnBeforeDataSetInstalled += OnBeforePersistentInstalled;
        return [_missionSection, _missionSectionPersistent];
    }

    /// <summary>Reads the section's record from a save file or its backup. Returns null if there is none.</summary>
    public DS_MissionSectionPersistent? GetPersistentDataWithoutInstall(string path)
    {
        var key = DataSet.GetSaveKey(DataSetInstallType.Single, typeof(DS_MissionSectionPersistent), MinimizedKey, null);
        return SaveStore.Local.Load<DS_MissionSectionPersistent?>(key, path, null);
    }

    void OnBeforePersistentInstalled(DS_MissionSectionPersistent installed)
    {
        installed.DataSetNameIdentifier = MinimizedKey;
        _missionSectionPersistent.OnBeforeDataSetInstalled -= OnBeforePersistentInstalled;
    }
}
