namespace Blastrix;

/// <summary>
/// Collects chests that were blasted free. If a chest opens during the run, its contents are given; otherwise, it is added to the haul.
/// </summary>
public class State_TerrainSpawnedItemBoxCollectControl : MonoStateComponent
{
    /// <summary>Resolved on the collector.</summary>
    [Authored] DSGetter<IInventory> _directGivenInventory = new(), _collectedInventory = new();
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _chestCollectEvent = new();
    [Authored] AsyncEventField<ItemObtainShowRequest> _obtainedPanelEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_chestCollectEvent, OnItemBoxCollectEvent);
    }

    public void OnItemBoxCollectEvent(EventArgs _, TerrainSpawnedItemCollectArgs args)
    {
        if (args.CollectingActor is not { } collector) return;
        if (!_directGivenInventory.TryGetDataSet(collector) || !_collectedInventory.TryGetDataSet(collector)) return;

        var chest = new ItemKeyProviderCountPack(args.CollectedItemKey, args.Count);
        var isPlayer = collector == BRIXPlayerHelper_Blastrix.BlastrixActor;
        if (chest.ItemKey.GetDataSet<DS_ItemBox>() is { LockType: ChestLockType.None, AutoUnlockInGame: true })
        {
            var contents = GetGivenItemsForObtainedPanel(chest);
            _directGivenInventory.Required.AddItem(contents.Counts, saveImmediately: true);
            if (isPlayer) _obtainedPanelEvent.Enqueue(new(contents, Actor, chest.ItemKey, ItemObtainShowRequest.RewardHeader));
        }
        else
        {
            // Save immediately: otherwise, another save could store the chest as taken without the haul.
            _collectedInventory.Required.AddItem(chest.ItemKey, chest.Count, saveImmediately: true);
            if (isPlayer) FlyToHaul(chest, args.TerrainSpawnedItemActor.MovementTransform);
        }
    }

    /// <summary>Returns the combined contents of all chests in the pack.</summary>
    public ItemKeyProviderCountPackArray GetGivenItemsForObtainedPanel(ItemKeyProviderCountPack givenChest)
    {
        var merged = new ItemKeyProviderCountPackArray();
        foreach (var pack in givenChest.OpenBoxes()) merged.AddUnique(pack);
        return merged;
    }

    static void FlyToHaul(ItemKeyProviderCountPack chest, Transform from) =>
        GlobalServices.GetService<ICurveMotionItemSpawner>().SpawnItem(new()
        {
            MovementArgs = new()
            {
                SpawnTransform = from, SplineType = CurveMotionSplineType.UShapedSpline, LeanType = CurveMotionSplineLeanType.LeanToLeft
            },
            ItemFlowArgs = new() { GivenItems = [chest], SpawnCountRange = new(1, 1), ScaleMultiplier = 2 },
        });
}
