/*
 * Ties one minimap entry to an actor's health and discovery. OnEnter adds the entry under the
 * actor and listens for health changes, but activates the renderer content only if the object is
 * still undiscovered. Discovery swaps the entry's blueprint, and both destruction and OnExit end
 * in Unregister. The entry belongs to the actor, but discovery is stored under _id, so the two are
 * removed separately.
 */
namespace Blastrix;

/// <summary>Shows an object in the ground on the minimap until it is destroyed, which also deletes its discovery and marker.</summary>
public class State_MiniMapContentRequestFromTerrainSpawnedItem : MonoStateComponent
{
    [Authored, Resolved] DSGetter<INumericAttribute> _health = new();
    [Authored] MiniMapDiscoverableRendererContent _rendererContent;

    DS_MiniMapContentItem _miniMapContentItem = null!;
    DS_MiniMapGlobal _miniMapGlobal = null!;
    DS_MiniMapGlobalPersistent _miniMapMapSpesificGlobalPersistent = null!;
    MiniMapContent? _miniMapContent;
    string _id = "";

    protected override void OnGetData()
    {
        base.OnGetData();
        _miniMapGlobal = DS_MiniMapGlobal.GlobalSingle;
        _miniMapMapSpesificGlobalPersistent = DS_MiniMapGlobalPersistent.GlobalSingle;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        var spawned = Actor.GetDataSet<DS_TerrainSpawned>();
        _miniMapContentItem = spawned.ItemKey.GetDataSet<DS_MiniMapContentItem>();
        _id = spawned.ItemKey.MinimizedKey + "_" + spawned.ID;
        // An object that is already destroyed gets no entry or subscription; only its leftover
        // discovery is removed.
        if (_health.Required.Current <= 0)
        {
            _miniMapMapSpesificGlobalPersistent.RemoveDiscoveredItem(_id);
            return;
        }

        var isDiscovered = _miniMapMapSpesificGlobalPersistent.IsItemDiscovered(_id, false);
        _miniMapContent = _miniMapGlobal.AddMiniMapContent<MiniMapContent>(
            Actor, _miniMapContentItem.BlueprintFor(isDiscovered), new(Actor.MovementTransform.Position.XY(), 1));
        // Subscribed before the return below, because discovered objects must also leave the map
        // when they are destroyed.
        _health.Required.onCurrentChanged += OnHealthChanged;
        if (isDiscovered) return;

        // Subscribe first: an object that is already visible is discovered as soon as it is activated.
        _rendererContent.OnDiscovered += OnDiscovered;
        _rendererContent.MiniMapContentName = _id;
        _rendererContent.IsActive = true;
    }

    protected override void OnExit()
    {
        base.OnExit();
        Unregister();
    }

    /// <summary>
    /// The entry exists whenever this runs, because it is created before the subscription and set
    /// to null after the subscription ends.
    /// </summary>
    void OnDiscovered() => _miniMapContent!.MiniMapPanelBlueprint = _miniMapContentItem.DiscoveredBlueprint;

    void OnHealthChanged(IActor? actor, float old, float health)
    {
        if (health > 0) return;
        // Read before Unregister, which sets _miniMapContent to null.
        var markedID = _miniMapContent!.ContentID;
        Unregister();
        _miniMapMapSpesificGlobalPersistent.RemoveSelectedNavigationContent(markedID);
        _miniMapMapSpesificGlobalPersistent.RemoveDiscoveredItem(_id);
    }

    /// <summary>
    /// Also runs on exit after an early return in OnEnter or after destruction. Removing a handler
    /// that is not subscribed does nothing.
    /// </summary>
    void Unregister()
    {
        _health.Required.onCurrentChanged -= OnHealthChanged;
        _rendererContent.OnDiscovered -= OnDiscovered;
        _rendererContent.IsActive = false;
        _miniMapGlobal.RemoveMiniMapContent<MiniMapContent>(Actor);
        _miniMapContent = null;
    }
}
