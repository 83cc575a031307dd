/*
 * Checks both conditions on entering and begins the platform at once for one that already holds;
 * otherwise a completion callback or the unlock event does it later. The two keys are independent,
 * and a null key leaves its condition out.
 */
namespace Blastrix;

/// <summary>Shows the platform when a mission is completed or a mission section is unlocked, whichever comes first.</summary>
public class State_MissionLockedRebasePlatform : RebasePlatformGate
{
    [Authored] ItemKeyProvider? _missionItemKey, _missionSectionItemKey;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_missionItemKey?.GetDataSet<DS_MissionItem>() is { } mission)
        {
            if (mission.IsCompleted) BeginPlatform();
            else CallWhenCompleted(mission.Mission, _ => BeginPlatform());
        }
        if (_missionSectionItemKey is null) return;

        var missions = GlobalServices.GetService<IMissionsController>();
        if (missions.IsMissionSectionUnlocked(_missionSectionItemKey)) BeginPlatform();
        missions.OnMissionSectionUnlocked += OnSectionUnlocked;
        UntilExit(() => missions.OnMissionSectionUnlocked -= OnSectionUnlocked);
    }

    void OnSectionUnlocked(ItemKeyProvider section)
    {
        // The event reports the section that was unlocked, so other sections are ignored here.
        if (section == _missionSectionItemKey) BeginPlatform();
    }
}
