/*
 * Tracks which objects of each pack are still buried, as a list of indexes per pack, and tells
 * listeners about each change. Adding creates a pack's list when it is first needed, removing
 * takes out a single index, and clearing drops the whole list. The events are raised after the
 * data has changed, so handlers see the new state. The blocking list is separate and does not
 * affect these methods.
 */
namespace Blastrix;

/// <summary>Data about all packs of a level: the buried objects, and requests to spawn nothing.</summary>
public class DS_TerrainSpawnedResourcesGlobal : DataSet<DS_TerrainSpawnedResourcesGlobal>
{
    /// <summary>A player who owns this item can also detect VIP objects.</summary>
    public ItemKeyProvider? VIPBuryItemKeyProvider;
    bool _isVIPBuryEnabled;

    public event Action<IActor?, bool>? onIsVIPBuryEnabledChanged;
    public event Action<DS_TerrainSpawnedItemPack, int>? onBuriedMineAdded;
    public event Action<DS_TerrainSpawnedItemPack, int>? onBuriedMineRemoved;
    public event Action<DS_TerrainSpawnedItemPack>? onBuriedMinesClearedForItemPack;

    /// <summary>The remaining buried objects of each pack.</summary>
    public Dictionary<DS_TerrainSpawnedItemPack, List<int>> BuriedMines { get; } = [];
    public FindSpacing FindSpacing { get; } = new();
    /// <summary>While this list has entries, no objects are spawned in the ground.</summary>
    public SignalingList<INorvaneObject, INorvaneObject> MineSpawnBlockingList { get; private set; } = [];

    public bool IsVIPBuryEnabled { get => _isVIPBuryEnabled; set => Change(ref _isVIPBuryEnabled, value, onIsVIPBuryEnabledChanged); }

    /// <summary>
    /// Replaces the list made by the property initializer. Take references to the list, or add
    /// handlers to it, only after this has run, or they will belong to the discarded one.
    /// </summary>
    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        MineSpawnBlockingList = new() { IsUnique = true };
        MineSpawnBlockingList.InitializeIfNot();
    }

    /// <summary>
    /// Duplicates are not filtered: index 4 added twice is stored twice and needs two removals.
    /// </summary>
    public void AddBuriedMineIndex(DS_TerrainSpawnedItemPack itemPack, int index)
    {
        if (!BuriedMines.TryGetValue(itemPack, out var indexes)) BuriedMines.Add(itemPack, indexes = []);
        indexes.Add(index);
        onBuriedMineAdded?.Invoke(itemPack, index);
    }

    /// <summary>
    /// An unknown pack or index changes nothing and raises no event. A pack whose last index is
    /// removed keeps its empty list, so the presence of a key does not mean that something is still
    /// buried.
    /// </summary>
    public void RemoveBuriedMineIndex(DS_TerrainSpawnedItemPack itemPack, int index)
    {
        if (BuriedMines.TryGetValue(itemPack, out var indexes) && indexes.Remove(index)) onBuriedMineRemoved?.Invoke(itemPack, index);
    }

    /// <summary>
    /// Raises one event for the pack and none for its single indexes, so a listener that mirrors
    /// this data must handle this event as well as onBuriedMineRemoved.
    /// </summary>
    public void ClearBuriedMinesForItemPack(DS_TerrainSpawnedItemPack itemPack)
    {
        if (BuriedMines.Remove(itemPack)) onBuriedMinesClearedForItemPack?.Invoke(itemPack);
    }
}

public class MNF_MineResourcesGlobal : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_TerrainSpawnedResourcesGlobal> _mineResourceControllerData = new();

    public override void OnInstallManifestData(IActor? actor) => _mineResourceControllerData.InstallField(actor);
    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_mineResourceControllerData];
}
