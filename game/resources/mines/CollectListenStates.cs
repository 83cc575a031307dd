namespace Blastrix;

/// <summary>
/// Base class for states that react when something from the ground is collected, or when its icon has reached the counter.
/// </summary>
public abstract class MineResourceEventListenState : MonoStateComponent
{
    [Authored] bool _listenFromDisplayController;
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _mineResourceEvent = new();
    [Authored] State_TerrainSpawnedItemCollectUIControl? _displayController;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_listenFromDisplayController) _displayController!._onReachedToDisplay += OnMineResourceEvent;
        else RegisterToEventField(_mineResourceEvent, OnMineResourceEvent);
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_listenFromDisplayController) _displayController!._onReachedToDisplay -= OnMineResourceEvent;
    }

    protected abstract void OnMineResourceEvent(EventArgs args, TerrainSpawnedItemCollectArgs collectArgs);
}

/// <summary>Adds the item to the inventory of the unit that has collected it.</summary>
public class State_AddTerrainSpawnedItemToInventoryOnCollect : MineResourceEventListenState
{
    [Authored] DSGetter<IInventory> _inventory = new();

    protected override void OnMineResourceEvent(EventArgs args, TerrainSpawnedItemCollectArgs collectArgs)
    {
        if (collectArgs.CollectingActor is { } collector && _inventory.TryGetDataSet(collector))
            _inventory.Required.AddItem(collectArgs.CollectedItemKey.Key, collectArgs.Count, saveImmediately: false);
    }
}

/// <summary>Records which items the player has found, and raises an event for the first of each kind.</summary>
public class State_ControlTerrainSpawnedItemDiscovery : MineResourceEventListenState
{
    [Authored] EventField<ItemKeyProvider> _encounteredNewMineEvent = new();
    [Authored, Resolved]
    DSGetter<DS_ItemDiscoveryGlobalPersistent> _playerLogic = DSGetter<DS_ItemDiscoveryGlobalPersistent>.SingleGlobal();

    protected override void OnMineResourceEvent(EventArgs args, TerrainSpawnedItemCollectArgs collectArgs)
    {
        if (_playerLogic.Required.AddToDiscovered(collectArgs.CollectedItemKey))
            _encounteredNewMineEvent.Raise(Actor, collectArgs.CollectedItemKey);
    }
}

/// <summary>Notifies the responses on its object of each collected item, for example to vibrate or flash.</summary>
public class MineResourceSignalEventResponseStateController : CustomEventResponseStateController<TerrainSpawnedItemCollectArgs>;
