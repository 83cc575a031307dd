/*
 * Sets IsVIPBuryEnabled as soon as the player's inventory holds at least one of the key item.
 * OnEnter checks the current count and subscribes to changes only if there is none. The first
 * change to a positive count then sets the flag and ends the subscription.
 */
namespace Blastrix;

/// <summary>Makes VIP objects available once the player owns the item for them. They stay available for the session.</summary>
public class State_ActivateVIPBury : MonoStateComponent
{
    DS_TerrainSpawnedResourcesGlobal _terrainSpawnedResourcesGlobal = null!;
    IInventory _playerInventory = null!;

    ItemKeyProvider Key => _terrainSpawnedResourcesGlobal.VIPBuryItemKeyProvider!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _terrainSpawnedResourcesGlobal = DS_TerrainSpawnedResourcesGlobal.GlobalSingle;
        _playerInventory = GlobalDataSets.GetDataSet<IInventory>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_playerInventory.GetItemCount(Key) > 0) _terrainSpawnedResourcesGlobal.IsVIPBuryEnabled = true;
        else _playerInventory.RegisterItemChange(Key.Key, OnVIPBuryItemChanged);
    }

    /// <summary>
    /// Also runs when OnEnter has not registered or the callback has already unregistered, so
    /// UnregisterItemChange has to accept a handler that is not there.
    /// </summary>
    protected override void OnExit()
    {
        _playerInventory.UnregisterItemChange(Key.Key, OnVIPBuryItemChanged);
        base.OnExit();
    }

    void OnVIPBuryItemChanged(string itemKey, int oldCount, int newCount)
    {
        if (newCount <= 0) return;
        _terrainSpawnedResourcesGlobal.IsVIPBuryEnabled = true;
        _playerInventory.UnregisterItemChange(Key.Key, OnVIPBuryItemChanged);
    }
}
