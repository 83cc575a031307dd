/*
 * Responds when a giver is collected: it looks up what the giver's kind contains and adds that to
 * the inventory of this state's own actor, whoever the collector is. Only for the player does it
 * go on to show the item, through the base class, a panel or flying icons.
 */
using static Blastrix.DS_TerrainSpawnedItemGiver;

namespace Blastrix;

/// <summary>Adds the item of a collected giver to the haul, and shows it as the giver defines. No other state may add it again.</summary>
public class State_TerrainSpawnedItemGiverCollectControl : State_TerrainSpawnedItemCollectUIControl
{
    const int MinIcons = 5, MaxIcons = 30;
    const float IconScatter = 100;

    [Authored] DSGetter<IInventory> _collectedInventory = new();
    [Authored] AsyncEventField<ItemObtainShowRequest> _obtainedPanelEvent = new();

    protected override void OnMineResourceEvent(EventArgs args, TerrainSpawnedItemCollectArgs collectArgs)
    {
        var giver = collectArgs.TerrainSpawnedItemActor;
        var kind = giver.GetDataSet<DS_TerrainSpawned>().ItemKey;
        var given = kind.GetDataSet<DS_GivenItem>().GetGivenItem(1);
        _collectedInventory.GetDataSet(Actor)!.AddItem(given.ItemKey.Key, given.Count, saveImmediately: true);
        if (collectArgs.CollectingActor != BRIXPlayerHelper_Blastrix.BlastrixActor) return;

        switch (giver.GetDataSet<DS_TerrainSpawnedItemGiver>().GiveType)
        {
            case ItemGiveType.TerrainSpawnedCollect:
                // The base class gets a copy of the arguments with the item that was really added,
                // because the one in the event is not used here.
                base.OnMineResourceEvent(args, collectArgs with { CollectedItemKey = given.ItemKey, Count = given.Count });
                break;
            case ItemGiveType.ObtainedPanel:
                _obtainedPanelEvent.Enqueue(new([given], Actor, kind, ItemObtainShowRequest.RewardHeader));
                break;
            case ItemGiveType.DirectGive:
                // Both limits are capped by the count: 3 items give exactly 3 icons, 12 give 5 to
                // 12, and 100 give 5 to 30.
                FindFlights.Burst(given, Actor.MovementTransform, new(Math.Min(given.Count, MinIcons), Math.Min(given.Count, MaxIcons)),
                    IconScatter);
                break;
        }
    }
}
