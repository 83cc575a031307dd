/*
 * Provides two item locks that follow mission progress, one for the unlocking of a section and one
 * for the completion of a mission. Each looks up its data set on first use and keeps it in a
 * field, which is cleared when the lock starts following and when it stops. A change reaches the
 * lock through an event, or through waiting if the mission has none, and is passed on with
 * OnCompletedInvoke. After that the event handler is removed; Stop removes it if the change has
 * not come yet.
 */
namespace Blastrix;

/// <summary>Opens when a mission section is unlocked.</summary>
public class ItemLock_MissionSectionUnlocked : PlainItemLock
{
    [Authored] ItemKeyProvider _missionSection;
    /// <summary>Leave it empty to use the section's own name.</summary>
    public DSVarGetter<string>? ItemNameGetter;
    public string MissionLabel = "Unlock <section_name> story";
    public string MissionDescription = "Unlock <section_name> story";
    DS_MissionSectionPersistent? _missionSectionPersistent;

    DS_MissionSectionPersistent Section => _missionSectionPersistent ??= _missionSection.GetDataSet<DS_MissionSectionPersistent>();

    public override bool IsCompleted() => Section.IsUnlocked;
    public override string GetName() => Fill(MissionLabel);
    public override string GetDescription() => Fill(MissionDescription);
    /// <summary>
    /// The setter raises onIsUnlockedChanged on a real change, so a started lock completes through
    /// OnSectionChanged as usual.
    /// </summary>
    protected override void Force() => Section.IsUnlocked = true;

    public override void Start(string initializeParameter)
    {
        base.Start(initializeParameter);
        _missionSectionPersistent = null;
        // A section that is already unlocked needs no handler, because IsCompleted reads its state
        // directly.
        if (!IsCompleted()) Section.onIsUnlockedChanged += OnSectionChanged;
    }

    public override void Stop()
    {
        base.Stop();
        // Reads the field and not the property, so that stopping an unused lock does not look up
        // the section.
        if (_missionSectionPersistent is { } section) section.onIsUnlockedChanged -= OnSectionChanged;
        _missionSectionPersistent = null;
    }

    void OnSectionChanged(ItemKeyProvider section, bool isUnlocked)
    {
        // The event also reports a section being locked again; the handler then stays in place and
        // waits for the unlock.
        if (!isUnlocked) return;
        OnCompletedInvoke();
        Section.onIsUnlockedChanged -= OnSectionChanged;
    }

    /// <summary>
    /// Without a getter, a section named Harbour turns the default label into "Unlock Harbour
    /// story". With a getter, or if the key has no DS_MissionSection, NameBy supplies the name.
    /// </summary>
    string Fill(string text) => text.Replace("<section_name>",
        ItemNameGetter is null && _missionSection.TryGetDataSet<DS_MissionSection>(out var section)
            ? section.SectionName : _missionSection.NameBy(ItemNameGetter));
}

/// <summary>Opens when a mission is completed.</summary>
[Toolkit]
public class ItemLock_MissionCompleted : FollowingItemLock
{
    /// <summary>
    /// Holds the key of a mission, in spite of its name: the lock reads a DS_MissionItem from it.
    /// </summary>
    [Authored] ItemKeyProvider _missionSection;
    public string MissionLabel = "Complete x mission";
    public string MissionDescription = "Complete x mission";
    DS_MissionItem? _missionItem;

    DS_MissionItem Mission => _missionItem ??= _missionSection.GetDataSet<DS_MissionItem>();

    public override bool IsCompleted() => Mission.IsCompleted;
    public override string GetName() => MissionLabel;
    public override string GetDescription() => MissionDescription;
    /// <summary>
    /// Has an effect only if the mission implements IUnlockableMission.
    /// </summary>
    protected override void Force() => Mission.TryUnlockMission();

    public override void Stop()
    {
        base.Stop();
        if (_missionItem?.Mission is ICompleteFirstTimeInforming informing) informing.OnCompletedFirstTime -= OnMissionCompleted;
        _missionItem = null;
    }

    protected override async Task Follow(CancellationToken cancelled)
    {
        _missionItem = null;
        var mission = Mission;
        if (mission.Mission is IStartableMission { IsStarted: false } startable)
            await Wait.Until(() => startable.IsStarted).For(cancelled);
        if (mission.IsCompleted) return;
        // With an event, the task ends here and the handler outlives it, until OnMissionCompleted
        // or Stop removes it. Other missions are waited for below.
        if (mission.Mission is ICompleteFirstTimeInforming informing)
        {
            informing.OnCompletedFirstTime += OnMissionCompleted;
            return;
        }
        await Wait.Until(() => mission.IsCompleted).For(cancelled);
        OnCompletedInvoke();
    }

    void OnMissionCompleted(string key)
    {
        OnCompletedInvoke();
        ((ICompleteFirstTimeInforming)Mission.Mission!).OnCompletedFirstTime -= OnMissionCompleted;
    }
}
