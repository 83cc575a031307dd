/*
 * Builds the packs of a map in one pass on entering, then finishes. ChooseRecords first cleans the
 * saved list and maps placement IDs to records. MakePack then clones the blueprint for each active
 * placement, hands it the placement and its record, and starts it. A placement without a usable
 * record gets an empty one, which is put into the saved list too. Finished packs are collected in
 * the placement data set's ActiveResourcePacks.
 */
namespace Blastrix;

/// <summary>Creates a pack for each placement of a map, with the objects that earlier runs have left.</summary>
public class State_SpawnTerrainSpawnedResourcePacks : MonoStateComponent
{
    [Authored] SceneObject _mineResourcePackBlueprint;
    [Authored, Resolved] DSGetter<DS_TerrainSpawnedResourcePlacement> _placementDataset = new();
    [Authored, Resolved] DSGetter<MineResourcePlacementPersistentDataset> _persistentData = new();
    /// <summary>True if the first object of each pack is its highest.</summary>
    [Authored] bool _itemsOrderedByDepth;

    DS_TerrainSpawnedResourcePlacement _placements = null!;
    /// <summary>
    /// This is the list inside the persistent data set, not a copy, so removing or adding records
    /// here changes what will be saved.
    /// </summary>
    List<TerrainSpawnedItemsSave> _records = null!;

    /// <summary>
    /// Not just for log messages: it also becomes the InstalledID of each pack's data.
    /// </summary>
    string DebugKey => _persistentData.IsDirect ? "Direct" : _persistentData.DictionaryKey!.ID;

    protected override void OnGetData()
    {
        base.OnGetData();
        _placements = _placementDataset.Required;
        _records = _persistentData.Required.PlacementSaveStatus;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        var chosen = ChooseRecords();
        // A chosen record that no longer fits its placement is passed as null, which makes
        // MakePack replace it.
        foreach (var placement in _placements.ActiveResourcePlacements)
            MakePack(placement, chosen.GetValueOrDefault(placement.ID) is { } record && IsRecordOf(placement, record) ? record : null);
        FinishIfNot();
    }

    protected override void OnExit()
    {
        if (!Actor.IsBeingDestroyed)
            foreach (var pack in _placements.ActiveResourcePacks)
                if (pack.IsBeingDestroyed) pack.StopIfNot();
        base.OnExit();
    }

    public ITerrainSpawnedItemPlacement? GetResourcePlacement(int ID, DS_TerrainSpawnedResourcePlacement placementData) =>
        placementData.ActiveResourcePlacements.Find(placement => placement.ID == ID);

    /// <summary>Returns one record for each placement. Records without a placement are deleted, and of duplicates the worse one.</summary>
    Dictionary<int, TerrainSpawnedItemsSave> ChooseRecords()
    {
        var chosen = new Dictionary<int, TerrainSpawnedItemsSave>();
        // Loops over a copy because records are removed from the list on the way.
        foreach (var record in _records.ToArray())
        {
            var id = record.PlacementID;
            if (GetResourcePlacement(id, _placements) is not { } placement)
            {
                Log.Error($"Placement not found in dataset, removing save data, ID {id}, DebugKey {DebugKey}", this);
                _records.Remove(record);
            }
            else if (chosen.TryGetValue(id, out var earlier))
            {
                Log.Error($"Duplicate ID in save data, fixing sir!, ID {id} Item Key {placement.KeyPlacement}", this);
                // Only the later record is tested. If it fits, it wins even when the earlier one
                // fits too; if not, the earlier one stays, and OnEnter tests that one again.
                var isBetter = IsRecordOf(placement, record);
                _records.Remove(isBetter ? earlier : record);
                if (isBetter) chosen[id] = record;
            }
            else chosen.Add(id, record);
        }
        return chosen;
    }

    /// <summary>
    /// The two arrays must be equally long because an object's index is used in both.
    /// </summary>
    static bool IsRecordOf(ITerrainSpawnedItemPlacement placement, TerrainSpawnedItemsSave record) =>
        placement.Fits(record.Positions.Length) && record.Healths.Length == record.Positions.Length;

    void MakePack(ITerrainSpawnedItemPlacement placement, TerrainSpawnedItemsSave? record)
    {
        // Turns a depth into a world height and stores it in the placement, so code that runs
        // later sees the negative value: 40 becomes -40.
        if (placement.StartDepth > 0) placement.StartDepth = -placement.StartDepth;
        // Saved objects decide the top, as their highest Y. Without a record, or with an empty
        // one, the placement's start is used.
        var top = record is not { Positions: { Length: > 0 } positions } ? placement.StartDepth
            : _itemsOrderedByDepth ? positions[0].Y : positions.Max(position => position.Y);

        // The pack sits in the middle of its range, since activation compares the player's height
        // with the pack's own. With a top of -40 and a range of 20 it is placed at -50.
        var made = Objects.Clone(_mineResourcePackBlueprint, new(0, top - placement.Range * 0.5f, 0), Quaternion.Identity, Actor.transform);
        made.SetActive(true);
        var pack = made.GetComponent<IActor>()!;
        pack.PersistenceID = "ResourcePack_" + placement.ID;
        pack.CategoryID = Actor.CategoryID;
        pack.InitializeIfNot();
        made.name = $"ResourcePack_{DebugKey}_{placement.ID}";

        // The data is filled in after initialization, which makes the data sets available, and
        // before BeginIfNot, because the state that spawns the content reads placement and record
        // when it starts.
        var data = pack.GetDataSet<DS_TerrainSpawnedItemPack>();
        data.TerrainSpawnedItemPlacement = placement;
        data.InstalledID = DebugKey;
        data.SpawnedItemsSave = record ?? AddRecord(placement.ID);
        pack.GetDataSet<IVar<int>>().Value = placement.ID;
        if (pack.TryGetDataSet<IVar<ItemKeyProvider>>(out var item)) item.Value = placement.KeyPlacement;
        pack.BeginIfNot();
        _placements.ActiveResourcePacks.Add(pack);
    }

    /// <summary>Adds an empty record, or clears an outdated one.</summary>
    TerrainSpawnedItemsSave AddRecord(int placementID)
    {
        var fresh = new TerrainSpawnedItemsSave { PlacementID = placementID };
        // Replaces an outdated record at its own index, so that the placement does not end up with
        // two records.
        var stale = _records.FindIndex(record => record.PlacementID == placementID);
        if (stale >= 0) _records[stale] = fresh;
        else _records.Add(fresh);
        return fresh;
    }
}
