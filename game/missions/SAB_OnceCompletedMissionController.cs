/*
 * Goes through all mission sections on the rebased event and hands the keys of completed missions
 * to DS_MissionGlobalPersistent. That data set ignores keys it already has, so repeated visits add
 * nothing. Both data sets are fetched before the handler is registered, because the handler uses
 * them without a null check.
 */
namespace Blastrix;

/// <summary>Records the completed missions of all unlocked sections each time the player returns to the base.</summary>
public class SAB_OnceCompletedMissionController : AmbrelApplicationBehaviour
{
    [Authored] EventField _playerRebased = new();
    DS_MissionGlobalPersistent _missionGlobalPersistent = null!;
    DS_MissionGlobal _missionGlobal = null!;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _missionGlobalPersistent = GlobalDataSets.GetDataSet<DS_MissionGlobalPersistent>();
        _missionGlobal = DS_MissionGlobal.GlobalSingle;
        _playerRebased.Register(null, OnPlayerRebased);
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _playerRebased.Unregister(null, OnPlayerRebased);
    }

    void OnPlayerRebased(EventArgs args)
    {
        foreach (var section in _missionGlobal.AllMissionSections.DSContextDictionary.Values)
        {
            if (!section.GetDataSet<DS_MissionSectionPersistent>().IsUnlocked) continue;
            // A startable mission that has not been started is passed over, whatever its
            // completion says. OwnItems leaves out missions in sub-lists.
            foreach (var mission in section.GetDataSet<DS_MissionSection>().Missions.OwnItems())
                if (mission.GetDataSet<DS_MissionItem>() is { Mission: not IStartableMission { IsStarted: false }, IsCompleted: true })
                    _missionGlobalPersistent.AddOnceCompletedMissionMinimizedKey(mission.MinimizedKey);
        }
    }
}
