/*
 * Loads the card blueprints of a chapter and spawns one card per item from them. On entry a
 * blueprint is chosen and requested for each item, then a routine waits for all loads and creates
 * the cards in batches. On exit the routine is stopped, the cards are destroyed and the blueprints
 * are released. A subclass can choose a different blueprint per item, and the base class gives
 * other chapter states the same access to the chapter and its collected rewards.
 */
namespace Blastrix;

/// <summary>Base class for states that show one chapter of the discovery book.</summary>
public abstract class DiscoveryChapterState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_DiscoveryEventGlobal> _discoveryEventGlobal = new();
    [Authored, Resolved] DSGetter<DS_DiscoveryEventGlobalPersistent> _discoveryEventGlobalPersistent = new();

    protected DS_DiscoveryEventGlobal Chapter => _discoveryEventGlobal.Required;
    protected DS_DiscoveryEventGlobalPersistent Collected => _discoveryEventGlobalPersistent.Required;
}

/// <summary>Creates a card for each item of a chapter, in order.</summary>
public class State_ItemDiscoveryPanel_DiscoveredItems : DiscoveryChapterState
{
    /// <summary>
    /// With 25 cards, spawning pauses after the 10th and the 20th, and so spreads over three
    /// frames.
    /// </summary>
    const int CardsPerFrame = 10;

    [Authored] Transform _itemDisplaysParent;
    [Authored] protected LoadableReferenceHandlerSceneObject _discoveredItemBlueprint = new();
    readonly List<Actor_DiscoveryItemDisplay> _displays = [];
    readonly Dictionary<ItemKeyProvider, LoadableReferenceHandlerSceneObject> _discoveryBlueprints = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var item in Chapter.IncludedItems.KeyDictionary.Values) _discoveryBlueprints[item] = GetDiscoveredItemBlueprint(item);
        StartRoutine(SpawnWhenLoaded([.. _discoveryBlueprints.Values.Select(blueprint => blueprint.RequestAsset(this, null))]));
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Must come before the clearing below, because the spawning routine may be paused in the
        // middle of its loop over _discoveryBlueprints.
        StopAllRoutines();
        foreach (var card in _displays)
        {
            // Stopping the card lets it remove its event handlers and release its icons before its
            // object goes.
            card.StopIfNot();
            Objects.Destroy(card.sceneObject);
        }
        _displays.Clear();
        // Releases once per item, to match the one request per item in OnEnter, even where items
        // share a blueprint.
        foreach (var blueprint in _discoveryBlueprints.Values) blueprint.RequestRelease(this, null);
        _discoveryBlueprints.Clear();
    }

    protected virtual LoadableReferenceHandlerSceneObject GetDiscoveredItemBlueprint(ItemKeyProvider? item) => _discoveredItemBlueprint;

    IEnumerator SpawnWhenLoaded(Task[] loads)
    {
        while (!Array.TrueForAll(loads, load => load.IsCompleted)) yield return null;
        foreach (var (item, blueprint) in _discoveryBlueprints)
        {
            // A load also counts as completed when it has failed, so an item without a loaded
            // asset is skipped and gets no card.
            if (blueprint.LoadedAsset is not { } loaded) continue;
            var card = Objects.Clone(loaded, _itemDisplaysParent).GetComponent<Actor_DiscoveryItemDisplay>()!;
            card.sceneObject.name = item.name + "Card";
            card.InitializeIfNot();
            // The item has to be in place between initializing and beginning, because the card
            // reads it as it begins.
            card.Item = item;
            card.BeginIfNot();
            _displays.Add(card);
            if (_displays.Count % CardsPerFrame == 0) yield return null;
        }
    }
}

/// <summary>A fossil can have its own card.</summary>
public class State_ItemDiscoveryPanel_Fossil : State_ItemDiscoveryPanel_DiscoveredItems
{
    protected override LoadableReferenceHandlerSceneObject GetDiscoveredItemBlueprint(ItemKeyProvider? item)
    {
        if (item is null) Log.Error("ItemKeyProvider is null in State_ItemDiscoveryPanel_Fossil.", this);
        var own = item?.GetDataSet<DS_FossilItem>().ItemDiscoveryPanelBlueprint;
        // The shared blueprint is used when the item is null, has no blueprint of its own, or has
        // one whose key is not valid.
        return own?.RuntimeKeyIsValid() == true ? own : _discoveredItemBlueprint;
    }
}
