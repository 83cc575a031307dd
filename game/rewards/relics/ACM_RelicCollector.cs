namespace Blastrix;

/// <summary>
/// Gives the player its actor's relic, whichever unit has blasted it free. The item and its discovery are saved together, and then it is
/// shown.
/// </summary>
public class ACM_RelicCollector : ActorBehaviour
{
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _collectEvent = new();
    [Authored] AsyncEventField<ItemObtainShowRequest> _obtainedPanelEvent = new();

    // Subscribe for the actor's whole lifetime, because an interrupted fossil raises its event while it stops.
    protected override void OnRegisterActor()
    {
        base.OnRegisterActor();
        _collectEvent.Register(Actor, OnCollected);
    }

    void OnCollected(EventArgs args, TerrainSpawnedItemCollectArgs find)
    {
        var discovery = GlobalDataSets.GetDataSet<DS_ItemDiscoveryGlobalPersistent>();
        discovery.AddToDiscovered(find.CollectedItemKey);
        DefaultPlayerInventory.AddItem(find.CollectedItemKey, find.Count, saveImmediately: true);
        discovery.SaveData(null);
        if (Actor.IsRunning)
            _obtainedPanelEvent.Enqueue(new([new(find.CollectedItemKey, find.Count)], Actor, ItemObtainShowRequest.RewardHeader));
    }
}
