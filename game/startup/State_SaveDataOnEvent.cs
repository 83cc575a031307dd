/*
 * While active, this state takes part in an asynchronous event: its handler saves six sets of data
 * one after another and then reports its operation as finished.
 */
namespace Blastrix;

/// <summary>The last step of the way home: what was found, sold and learnt is on disk before the base opens.</summary>
public class State_SaveDataOnEvent : MonoStateComponent
{
    [Authored] AsyncEventField _prebaseEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        // The priority places the save among the event's other handlers. The actor is the key that
        // OnExit uses to unregister.
        _prebaseEvent.TryRegisterEvent(Actor, OnSave, PreBaseDelegationPriorities.SaveData, "SaveDataOnEvent_" + Actor.name);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _prebaseEvent.TryUnregisterEvent(Actor);
    }

    void OnSave(IEventContext? context)
    {
        Save();
        // Comes after the saves, because it tells the event that this handler's work is done.
        _prebaseEvent.FinishOperation();
    }

    static void Save()
    {
        GlobalEvents.SaveGlobalPersistentData<InventoryData>();
        GlobalEvents.SaveGlobalPersistentData<ICoreApplicationPersistentDataSet>();
        GlobalEvents.SaveGlobalPersistentData<IProgressionDataSet>();
        GlobalEvents.SaveGlobalPersistentData<DS_PlayerExpGlobalPersistent>();
        GlobalEvents.SaveGlobalPersistentData<DS_BattlePassGlobalPersistent>();
        GlobalEvents.SaveGlobalPersistentData<DS_UniqueTerrainSpawnedGlobalPersistent>();
    }
}
