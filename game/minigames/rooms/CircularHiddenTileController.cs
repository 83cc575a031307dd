/*
 * Keeps a set of rings and three scene objects in one of two states, closed or open. Beginning
 * closes the room and listens to the innermost area; entering it either opens the room at once or
 * moves the wait on to the collection event of the persistent record. Both waits end through
 * StopListening, which can be called at any stage, so the room opens at most once per begin.
 */
namespace Blastrix;

/// <summary>
/// The room with rings. It stays closed until the unit is in the innermost ring and the reward has been collected, now or on an earlier
/// visit.
/// </summary>
public class CircularHiddenTileController : Actor
{
    [Authored] HiddenTileCircle[] _circlesToEnableDestruction = [];
    [Authored] UniqueTerrainSpawned_SelfGivenBase _rewardActor;
    [Authored] SceneObject _explosionBlocker, _pathFromTileEnterenceblocker, _pathFromTile;
    [Authored] Trigger2DFilter _lastCircleArea;
    DS_UniqueTerrainSpawnedGlobalPersistent _uniqueTerrainSpawned = null!;

    protected override void OnBegin()
    {
        base.OnBegin();
        _uniqueTerrainSpawned = GlobalDataSets.GetDataSet<DS_UniqueTerrainSpawnedGlobalPersistent>();
        _lastCircleArea.Register(OnLastCircleEntered);
        SetOpen(false);
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopListening();
        if (!IsBeingDestroyed) SetOpen(false);
    }

    void OnLastCircleEntered(Collider collider, IActor? actor)
    {
        // Unregistered before the check, so that a second entry cannot subscribe OnRewardCollected
        // twice.
        StopListening();
        if (_uniqueTerrainSpawned.CollectedTerrainSpawns.Contains(_rewardActor.UniqueID!)) SetOpen(true);
        else _uniqueTerrainSpawned.OnTerrainSpawnCollected += OnRewardCollected;
    }

    void OnRewardCollected(string id)
    {
        Log.Info("On Reward Collected: " + id, this);
        // The record is shared with other rewards, such as the plinko cells, so a foreign id must
        // leave the wait running.
        if (id != _rewardActor.UniqueID) return;
        StopListening();
        SetOpen(true);
    }

    void StopListening()
    {
        _lastCircleArea.Unregister(OnLastCircleEntered);
        _uniqueTerrainSpawned.OnTerrainSpawnCollected -= OnRewardCollected;
    }

    void SetOpen(bool isOpen)
    {
        foreach (var circle in _circlesToEnableDestruction) circle.DestructionEnabled = isOpen;
        _explosionBlocker.SetActive(!isOpen);
        _pathFromTileEnterenceblocker.SetActive(!isOpen);
        _pathFromTile.SetActive(isOpen);
    }
}
