namespace Blastrix;

/// <summary>The base of whatever happens when something out of the ground is collected, or when its picture has reached the counter.</summary>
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

/// <summary>Puts it into the belongings of the unit that has collected it.</summary>
public class State_AddTerrainSpawnedItemToInventoryOnCollect : MineResourceEventListenState
{
    [Authored] DSGetter<IInventory> _inventory = new();

    protected override void OnMineResourceEvent(EventArgs args, TerrainSpawnedItemCollectArgs collectArgs)
    {
        if (collectArgs.CollectingActor is { } collector && _inventory.TryGetDataSet(collector))
            _inventory.Required.AddItem(collectArgs.CollectedItemKey.Key, collectArgs.Count, saveImmediately: false);
    }
}

/// <summary>Remembers what kinds the player has found, and announces the first of each.</summary>
public class State_ControlTerrainSpawnedItemDiscovery : MineResourceEventListenState
{
    [Authored] EventField<ItemKeyProvider> _encounteredNewMineEvent = new();
    [Authored, Resolved] DSGetter<DS_ItemDiscoveryGlobalPersistent> _playerLogic = DSGetter<DS_ItemDiscoveryGlobalPersistent>.SingleGlobal();

    protected override void OnMineResourceEvent(EventArgs args, TerrainSpawnedItemCollectArgs collectArgs)
    {
        if (_playerLogic.Required.AddToDiscovered(collectArgs.CollectedItemKey)) _encounteredNewMineEvent.Raise(Actor, collectArgs.CollectedItemKey);
    }
}

/// <summary>Lets the responses on its object answer each collection: a buzz, a flash.</summary>
public class MineResourceSignalEventResponseStateController : CustomEventResponseStateController<TerrainSpawnedItemCollectArgs>;
