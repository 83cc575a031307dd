/*
 * Unlocks mission sections when what opens them is done, and starts or stops each section to match
 * its saved state. OnServiceBegin brings the sections up to date and subscribes to their changes.
 * From then on a recorded mission, an unlocked map or a newly unlocked section leads to
 * UnlockFollowingSections, which only sets IsUnlocked; the change event makes
 * MissionSectionUnlocked do the rest. The two lists hold what was subscribed to, so that
 * OnServiceStop can undo it.
 */
namespace Blastrix;

/// <summary>Keeps the missions of unlocked sections started, and answers questions about sections and missions.</summary>
public class APS_MissionsController : ApplicationMonoService<IMissionsController>, IMissionsController
{
    readonly List<DS_MissionSectionPersistent> _followed = [];
    readonly List<ItemLock> _mapLocks = [];
    DS_MissionGlobal _missionGlobal = null!;
    DS_MissionGlobalPersistent _missionGlobalPersistent = null!;

    public event Action<ItemKeyProvider>? OnMissionSectionUnlocked;

    protected override IMissionsController Service => this;

    IEnumerable<ItemKeyProvider> StorySections => _missionGlobal.StoryMissionSections.OwnItems();

    public override void OnServiceBegin()
    {
        _missionGlobal = DS_MissionGlobal.GlobalSingle;
        _missionGlobalPersistent = GlobalDataSets.GetDataSet<DS_MissionGlobalPersistent>();
        foreach (var section in _missionGlobal.AllMissionSections.OwnItems())
        {
            var state = StateOf(section);
            // One completed mission is enough to unlock its section.
            if (!state.IsUnlocked && MissionsOf(section).FirstOrDefault(IsMissionCompleted) is { } completed)
            {
                Log.Info($"Auto Unlock Mission Section : {section} because mission {completed} is completed");
                // Set before the handler is subscribed, so this unlock is not announced through
                // OnMissionSectionUnlocked, and the section is started only once, by the next
                // step.
                state.IsUnlocked = true;
            }
            if (state.IsUnlocked) section.GetDataSet<DS_MissionSection>().StartMissionSection();
            state.onIsUnlockedChanged += MissionSectionUnlocked;
            state.OnMissionClaimed += OnMissionClaimed;
            _followed.Add(state);
            if (section.GetDataSet<DS_MissionSection>().OpensWith is SOContext_Map map
                && map.GetDataSet<DS_LockedItem>().Lock is { } mapLock)
            {
                mapLock.OnCompletedFirstTime += OnMapUnlocked;
                // Two sections that open with the same map subscribe to its lock twice and list it
                // twice, so stopping removes both.
                _mapLocks.Add(mapLock);
            }
        }
        _missionGlobalPersistent.OnOnceCompletedMissionsMinimizedKeyAdded += OnMissionRecorded;
        // Catches up with conditions that were met before the service listened. It comes after the
        // loop so that these unlocks reach MissionSectionUnlocked.
        UnlockFollowingSections();
    }

    public override void OnServiceStop()
    {
        _missionGlobalPersistent.OnOnceCompletedMissionsMinimizedKeyAdded -= OnMissionRecorded;
        foreach (var state in _followed)
        {
            state.onIsUnlockedChanged -= MissionSectionUnlocked;
            state.OnMissionClaimed -= OnMissionClaimed;
        }
        _followed.Clear();
        foreach (var mapLock in _mapLocks) mapLock.OnCompletedFirstTime -= OnMapUnlocked;
        _mapLocks.Clear();
    }

    public void UnlockMissionSection(ItemKeyProvider missionSectionKey) => StateOf(missionSectionKey).IsUnlocked = true;
    public bool IsMissionSectionUnlocked(ItemKeyProvider missionSectionKey) => StateOf(missionSectionKey).IsUnlocked;

    /// <summary>
    /// A section without missions counts as claimed, and so is left out of
    /// GetActiveMissionSections.
    /// </summary>
    public bool IsMissionSectionClaimed(ItemKeyProvider missionSectionKey) =>
        MissionsOf(missionSectionKey).All(StateOf(missionSectionKey).IsMissionClaimed);

    public bool IsMissionSectionAllMissionsCompleted(ItemKeyProvider missionSectionKey) =>
        MissionsOf(missionSectionKey).All(IsMissionCompleted);

    public bool IsMissionCompleted(ItemKeyProvider missionKey) => missionKey.GetDataSet<DS_MissionItem>().IsCompleted;

    /// <summary>
    /// A mission that belongs to no story section gives false, whatever the state of its own
    /// section.
    /// </summary>
    public bool IsMissionClaimed(ItemKeyProvider missionKey) =>
        StorySectionOf(missionKey) is { } section && StateOf(section).IsMissionClaimed(missionKey);

    public bool IsAnyStoryMissionSectionUnlocked() => StorySections.Any(IsMissionSectionUnlocked);

    public List<ItemKeyProvider> GetActiveMissionSections() =>
        [.. StorySections.Where(section => IsMissionSectionUnlocked(section) && !IsMissionSectionClaimed(section))];

    static DS_MissionSectionPersistent StateOf(ItemKeyProvider section) => section.GetDataSet<DS_MissionSectionPersistent>();
    static IEnumerable<ItemKeyProvider> MissionsOf(ItemKeyProvider section) => section.GetDataSet<DS_MissionSection>().Missions.OwnItems();

    /// <summary>
    /// If several story sections hold the mission, the first one decides.
    /// </summary>
    ItemKeyProvider? StorySectionOf(ItemKeyProvider mission) =>
        StorySections.FirstOrDefault(section => section.GetDataSet<DS_MissionSection>().Missions.KeyDictionary.ContainsKey(mission.Key));

    void MissionSectionUnlocked(ItemKeyProvider section, bool isUnlocked)
    {
        if (!isUnlocked)
        {
            section.GetDataSet<DS_MissionSection>().StopMissionSection();
            return;
        }
        // Listeners are told before the section starts, and before any sections that follow from
        // it are unlocked.
        OnMissionSectionUnlocked?.Invoke(section);
        section.GetDataSet<DS_MissionSection>().StartMissionSection();
        UnlockFollowingSections();
    }

    void OnMissionRecorded(string minimizedKey) => UnlockFollowingSections();
    void OnMapUnlocked(string itemKey) => UnlockFollowingSections();

    /// <summary>
    /// Checks every section again, whatever the trigger was. Unlocking one calls this method again
    /// through MissionSectionUnlocked, so chains resolve in one go: if B opens with A and C with B,
    /// unlocking A unlocks both. The recursion ends because sections already unlocked are skipped,
    /// which also keeps the outer loop from repeating the inner one's work.
    /// </summary>
    void UnlockFollowingSections()
    {
        foreach (var section in _missionGlobal.AllMissionSections.OwnItems())
        {
            // A section without an opener is never unlocked here, only through
            // UnlockMissionSection or by a completed mission at service begin.
            if (IsMissionSectionUnlocked(section) || section.GetDataSet<DS_MissionSection>().OpensWith is not { } opener) continue;
            // Whatever is neither a section nor a map is taken for a mission, so a new kind of
            // opener needs its own arm above the last.
            var isDue = opener switch
            {
                SOContext_MissionSection => IsMissionSectionUnlocked(opener),
                SOContext_Map => opener.GetDataSet<DS_LockedItem>().IsUnlocked,
                _ => IsMissionCompleted(opener),
            };
            if (isDue) UnlockMissionSection(section);
        }
    }

    void OnMissionClaimed(ItemKeyProvider mission)
    {
        // The section stops only with its last claim: with two of three missions claimed it keeps
        // running. Missions outside the story sections stop nothing here.
        if (StorySectionOf(mission) is { } section && IsMissionSectionClaimed(section))
            section.GetDataSet<DS_MissionSection>().StopMissionSection();
    }
}
