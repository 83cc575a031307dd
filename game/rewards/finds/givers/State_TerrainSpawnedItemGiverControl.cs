/*
 * Determines the item on entering, shows its icon if the giver allows it, and hands it over at the
 * lethal hit. Give either raises the collect event and leaves the adding to a listener, or adds
 * the item to an inventory itself and shows icons or a panel. Derived states can change what is
 * given by overriding the two virtual methods.
 */
using static Blastrix.DS_TerrainSpawnedItemGiver;

namespace Blastrix;

/// <summary>Shows the item in a giver, and gives it when the giver breaks.</summary>
public class State_TerrainSpawnedItemGiverControl : BreakableFindState
{
    const int MaxIcons = 20;
    const float IconScatter = 100;

    [Authored, Resolved] DSGetter<DS_TerrainSpawnedItemGiver> _giverBox = new();
    /// <summary>Resolved on the unit that caused the explosion.</summary>
    [Authored] DSGetter<IInventory> _directGivenInventory = DSGetter<IInventory>.SingleGlobal();
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _mineResourceEventSignal = new();
    [Authored] AsyncEventField<ItemObtainShowRequest> _obtainedPanelEvent = new();
    /// <summary>Icons have different sizes, so they are scaled to this one.</summary>
    [Authored] float _iconSize = 0.5f;

    ItemKeyProviderCountPack _givenCountPack = null!;

    public DS_TerrainSpawnedItemGiver ItemGiverBox => _giverBox.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        _givenCountPack = GetGivenItems();
        if (ItemGiverBox.DoNotSetIcon) return;
        var icon = new IconRequester_SpriteRenderers("Default", _givenCountPack.Count, ItemGiverBox.ItemIcon) { Size = _iconSize };
        // Registered before the request, so that the icon is released whenever the state exits.
        UntilExit(icon.Release);
        icon.Request(_givenCountPack.ItemKey);
    }

    /// <summary>
    /// Called on entering, for the icon and the collect event, and again by Give when the item is
    /// added directly.
    /// </summary>
    public virtual ItemKeyProviderCountPack GetGivenItems() => TerrainSpawned.ItemKey.GetDataSet<DS_GivenItem>().GetGivenItem(1);

    public virtual ItemKeyProviderCountPackArray GetGivenItemsForObtainedPanel() => [GetGivenItems()];

    protected override void OnModificationApplied(AttributeModificationArgs args, AttributeChange change)
    {
        // Reported for each change, including the lethal one. In that case the item is given later
        // in the same call, so both happen in the same frame.
        ReportHealth(change.NewValue);
        if (!change.IsLethal) return;
        PlayOpenSound();
        Give(args.RequesterFinalUser);
        HideIntactLook();
        ItemGiverBox.OpenParticle.Play();
    }

    void Give(IActor? collector)
    {
        if (ItemGiverBox.GiveType == ItemGiveType.TerrainSpawnedCollect)
        {
            _mineResourceEventSignal.Raise(Actor, new(_givenCountPack.ItemKey, _givenCountPack.Count, Actor, collector));
            return;
        }
        // If the inventory cannot be resolved for the collector, nothing is added or shown.
        if (!_directGivenInventory.TryGetDataSet(collector)) return;

        var given = ItemGiverBox.GiveType == ItemGiveType.ObtainedPanel ? GetGivenItemsForObtainedPanel() : [GetGivenItems()];
        _directGivenInventory.Required.AddItem(given.Counts, saveImmediately: true);
        // A direct gift is exactly one pack, so the first element is all of it. The number of
        // icons is based on the count, limited to 1 to 20: 50 items count as 20. Icons fly for
        // other collectors too, but the panel is only for the player.
        if (ItemGiverBox.GiveType == ItemGiveType.DirectGive)
            FindFlights.Burst(given[0], Actor.MovementTransform, FindFlights.About(Math.Clamp(given[0].Count, 1, MaxIcons)), IconScatter);
        else if (collector == BRIXPlayerHelper_Blastrix.BlastrixActor)
            _obtainedPanelEvent.Enqueue(new(given, Actor, TerrainSpawned.ItemKey, ItemObtainShowRequest.RewardHeader));
    }
}

/// <summary>A giver of bombs. Works like other givers.</summary>
public class State_TerrainSpawnedItemGiver_Bomb : State_TerrainSpawnedItemGiverControl;
