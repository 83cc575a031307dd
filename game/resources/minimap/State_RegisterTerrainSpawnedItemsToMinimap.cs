/*
 * Mirrors the saved objects of one pack as minimap entries and keeps them up to date. OnGetData
 * picks the icons, OnEnter subscribes to the save, the pack and the event fields, and
 * RegisterItems creates the entries. RegisteredIDs, stored on the pack, maps an object's index to
 * the ID of its entry; both are added and removed together, and the handlers rely on this to find
 * or ignore an object. An entry takes its tag from the pack's buried state and changes it when the
 * object is revealed.
 */
namespace Blastrix;

/// <summary>Shows the remaining objects of a pack on the minimap. Buried ones are only shown if they are important.</summary>
public class State_RegisterTerrainSpawnedItemsToMinimap : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_TerrainSpawnedItemPack> _terrainSpawnedItemPack = new();
    [Authored, Resolved(Optional = true)] DSGetter<ListDataSet<Rect>> _mineSpawnForbidden = DSGetter<ListDataSet<Rect>>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_MiniMapGlobal> _miniMapGlobal = DSGetter<DS_MiniMapGlobal>.SingleGlobal();
    [Authored, Resolved]
    DSGetter<DS_TerrainSpawnedResourcesGlobal> _resourceController = DSGetter<DS_TerrainSpawnedResourcesGlobal>.SingleGlobal();
    [Authored, Resolved] DSVarGetter<int> _idDataset = new();
    [Authored] EventField<int, float> _mineHealthChanged = new();
    [Authored] EventField<IsBuriedSyncArgs> _detectedChanged = new();
    [Authored, Resolved] DSVarGetter<Bounds> _worldBounds = DSVarGetter<Bounds>.SingleGlobal();
    [Authored] SceneObject? _depthDisplayContentBlueprint;
    [Authored] SceneObject? _minimapPanelContentBlueprint;
    /// <summary>The icons of strewn ore. There is so much of it that the usual ones would cover the map.</summary>
    [Authored] DS_MiniMapContentItem? _strewnIcons;

    DS_MiniMapContentItem? _miniMapContentItem;
    string _miniMapItemID = "";

    public DS_MiniMapGlobal MapGlobal => _miniMapGlobal.Required;
    public DS_TerrainSpawnedItemPack TerrainSpawnedItemPack => _terrainSpawnedItemPack.Required;
    public DS_TerrainSpawnedResourcesGlobal ResourceController => _resourceController.Required;

    ITerrainSpawnedItemPlacement Placement => TerrainSpawnedItemPack.TerrainSpawnedItemPlacement;
    Dictionary<int, string> RegisteredIDs => TerrainSpawnedItemPack.MiniMapRegisterIDs;
    /// <summary>
    /// While this is true, RegisterItems does nothing, and OnVIPBuryChanged calls it again once VIP
    /// objects are enabled.
    /// </summary>
    bool IsWaitingForVIP => TerrainSpawnedItemPack.IsVIPBury && !ResourceController.IsVIPBuryEnabled;

    protected override void OnGetData()
    {
        base.OnGetData();
        // Without minimap data for the item, the field is null and OnEnter stops at once. Strewn
        // ore keeps the item's own icons if _strewnIcons is not set.
        if (Placement.KeyPlacement.TryGetDataSet(out _miniMapContentItem)
            && Placement is MineResourcePlacementCurve { IsImportantBury: false })
            _miniMapContentItem = _strewnIcons ?? _miniMapContentItem;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_miniMapContentItem is null) return;
        var pack = TerrainSpawnedItemPack;
        var save = pack.SpawnedItemsSave;
        // With the installed ID "map" and the number 7, object 3 becomes "map-7-3". OnRegenerated
        // builds the same strings to clear saved data, so both must use this prefix.
        _miniMapItemID = $"{pack.InstalledID}-{_idDataset.Value}-";

        if (IsWaitingForVIP) ResourceController.onIsVIPBuryEnabledChanged += OnVIPBuryChanged;
        RegisterItems();
        // The locals make the exit actions detach from the same objects, even if the pack is given
        // another save meanwhile.
        save.onHealthChangedAtIndex += OnSavedHealthChanged;
        UntilExit(() => save.onHealthChangedAtIndex -= OnSavedHealthChanged);
        save.onMovedAtIndex += OnMoved;
        UntilExit(() => save.onMovedAtIndex -= OnMoved);
        pack.onSaveDataRegenerated += OnRegenerated;
        UntilExit(() => pack.onSaveDataRegenerated -= OnRegenerated);
        RegisterToEventField(_mineHealthChanged, (_, id, health) => OnHealthChanged(id, health));
        RegisterToEventField(_detectedChanged, OnDetected);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Does nothing if the pack was not waiting or has already been enabled.
        ResourceController.onIsVIPBuryEnabledChanged -= OnVIPBuryChanged;
        RemoveItems();
    }

    void RegisterItems()
    {
        if (IsWaitingForVIP) return;
        var pack = TerrainSpawnedItemPack;
        var save = pack.SpawnedItemsSave;
        var world = _worldBounds.Value;
        // The pack's band of depths across the whole world: a start of -100 and a range of 40 give
        // heights from -140 to -100. Only forbidden areas that overlap it are compared with the
        // objects; without a list, nothing is forbidden.
        var selfRect = new Rect(world.Min.X, Placement.StartDepth - Placement.Range, world.Size.X, Placement.Range);
        var collapsingBounds = _mineSpawnForbidden.Data?.List.Where(selfRect.Overlaps).ToList() ?? [];

        for (var i = 0; i < save.Positions.Length; i++)
        {
            var position = save.Positions[i];
            // && binds before ||, so destroyed objects are skipped in any case, but buried ones
            // only if the pack is not important.
            if (save.Healths[i] <= 0 || pack.IsIDBuried(i) && !pack.IsImportantBury) continue;
            if (collapsingBounds.Exists(area => area.Contains(position))) continue;

            var id = RegisteredIDs[i] = _miniMapItemID + i;
            var content = MapGlobal.AddMiniMapContent<MiniMapContent_BuriedTerrainSpawnedItem>(
                id, _minimapPanelContentBlueprint, new(position, 1), MiniMapContentTag.None, _depthDisplayContentBlueprint);
            content.MiniMapContentItem = _miniMapContentItem;
            content.TerrainSpawnedItemPack = pack;
            content.Index = i;
            // Must come last, because it reads the pack and the index set above.
            content.RegisterToTerrainSpawnedItemPack();
        }
    }

    void RemoveItems()
    {
        foreach (var id in RegisteredIDs.Values) MapGlobal.RemoveMiniMapContent<MiniMapContent_BuriedTerrainSpawnedItem>(id);
        RegisteredIDs.Clear();
    }

    void OnVIPBuryChanged(IActor? actor, bool isEnabled)
    {
        if (!isEnabled) return;
        ResourceController.onIsVIPBuryEnabledChanged -= OnVIPBuryChanged;
        RegisterItems();
    }

    void OnRegenerated(DS_TerrainSpawnedItemPack pack)
    {
        // The old entries must go before RegisterItems overwrites their indexes. If the new list
        // is shorter, the surplus ones would otherwise stay on the map.
        RemoveItems();
        // The IDs are reused for objects at new positions, which the player has neither seen nor marked.
        var saved = DS_MiniMapGlobalPersistent.GlobalSingle;
        // Covers indexes that were not registered too, and precedes RegisterItems, so no new entry
        // is added while old discovery or a marker remains.
        for (var i = 0; i < pack.SpawnedItemsSave.Positions.Length; i++)
        {
            saved.RemoveDiscoveredItem(_miniMapItemID + i);
            saved.RemoveSelectedNavigationContent(_miniMapItemID + i);
        }
        RegisterItems();
    }

    void OnSavedHealthChanged(int index, float old, float health) => OnHealthChanged(index, health);

    void OnHealthChanged(int index, float health)
    {
        // The same loss can arrive from the save and from the event field. Remove succeeds only
        // for the first, so the second does nothing; the same goes for objects without an entry.
        if (health > 0 || !RegisteredIDs.Remove(index, out var id)) return;
        MapGlobal.RemoveMiniMapContent<MiniMapContent_BuriedTerrainSpawnedItem>(id);
        var saved = DS_MiniMapGlobalPersistent.GlobalSingle;
        saved.RemoveDiscoveredItem(id);
        saved.RemoveSelectedNavigationContent(id); // or its arrow would lead to an empty hole
    }

    void OnMoved(int index)
    {
        // Objects without an entry are ignored. A registered ID can be looked up directly, because
        // its entry was added with it.
        if (RegisteredIDs.TryGetValue(index, out var id))
            MapGlobal.MiniMapIDContent[id].Positioning = new(TerrainSpawnedItemPack.SpawnedItemsSave.Positions[index], 1);
    }

    /// <summary>The sonar reveals an object without notifying its pack.</summary>
    void OnDetected(EventArgs args, IsBuriedSyncArgs change)
    {
        // Only a reveal changes the tag; a change to buried is ignored.
        if (!change.IsBuried && RegisteredIDs.TryGetValue(change.ID, out var id))
            MapGlobal.MiniMapIDContent[id].Tag = MiniMapContentTag.None;
    }
}

/// <summary>One object of a pack on the minimap. It is also in the depth strip while it is buried.</summary>
public class MiniMapContent_BuriedTerrainSpawnedItem : MiniMapContent_ContentItem
{
    public DS_TerrainSpawnedItemPack? TerrainSpawnedItemPack { get; set; }
    public int Index { get; set; } = -1;

    /// <summary>
    /// Takes the tag from the current state and listens for a reveal only while the object is
    /// buried.
    /// </summary>
    public void RegisterToTerrainSpawnedItemPack()
    {
        var pack = TerrainSpawnedItemPack!;
        var isBuried = pack.IsIDBuried(Index);
        Tag = isBuried ? MiniMapContentTag.SonarDetectable : MiniMapContentTag.None;
        // Removed first, so a repeated call does not subscribe twice.
        pack.OnBuryCancelRequested -= OnBuryCancelRequested;
        if (isBuried) pack.OnBuryCancelRequested += OnBuryCancelRequested;
    }

    public void OnBuryCancelRequested(int cancelledIndex)
    {
        // The pack calls its subscribers with the index of the object to reveal, so each entry
        // compares it with its own.
        if (cancelledIndex == Index) Tag = MiniMapContentTag.None;
    }

    public override void Clear()
    {
        base.Clear();
        // Detaches while the pack is still known; otherwise the pack would keep calling this
        // cleared entry.
        if (TerrainSpawnedItemPack is { } pack) pack.OnBuryCancelRequested -= OnBuryCancelRequested;
        TerrainSpawnedItemPack = null;
        Index = -1;
    }
}
