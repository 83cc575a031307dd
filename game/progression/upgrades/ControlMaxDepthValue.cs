/*
 * Keeps the player's greatest depth in MaxDepthInLastRun, measured on every update while the state
 * is active. Depth is the negated Y position, so it grows downwards. The released event sets the
 * maximum back to 0, and while the player is released the value is also written to the active
 * map's stats.
 */
namespace Blastrix;

/// <summary>Records the deepest point of the current run.</summary>
public class ControlMaxDepthValue : MonoStateComponent
{
    [Authored] EventField _playerReleasedEvent = new();
    BasePhysicsDataSet _playerPhysicsDataset = null!;
    DS_PlayerLogic _playerLogic = null!;
    DS_MapStatPersistent _mapStats = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _playerPhysicsDataset = BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<BasePhysicsDataSet>();
        _playerLogic = DS_PlayerLogic.GlobalSingle;
        _mapStats = GlobalDataSets.GetDataSet<DS_MapStatPersistent>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_playerReleasedEvent, OnPlayerReleased);
        RegisterUpdate(UpdateMode.Update, Measure);
    }

    void OnPlayerReleased(EventArgs args) => _playerLogic.MaxDepthInLastRun = 0;

    void Measure()
    {
        // With 40 stored and Y at -55 this gives 55, and climbing back to Y -10 leaves 55.
        _playerLogic.MaxDepthInLastRun = Math.Max(_playerLogic.MaxDepthInLastRun, -_playerPhysicsDataset.Rigidbody!.Position.Y);
        if (BrixGameStateProvider.IsPlayerReleased && _mapStats.ActiveMapStat is { } map)
            map.DepthOfOpenRun = _playerLogic.MaxDepthInLastRun;
    }
}
