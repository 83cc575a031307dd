namespace Blastrix;

/// <summary>
/// Hands its actor's relic to the player, whoever has blasted it free: the item and its discovery are saved together, then it is shown.
/// </summary>
public class ACM_RelicCollector : ActorBehaviour
{
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _collectEvent = new();
    [Authored] AsyncEventField<ItemObtainShowRequest> _obtainedPanelEvent = new();

    // For the actor's whole life: a fossil that is cut short reports while it stops.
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
        if (Actor.IsRunning) _obtainedPanelEvent.Enqueue(new([new(find.CollectedItemKey, find.Count)], Actor, ItemObtainShowRequest.RewardHeader));
    }
}
