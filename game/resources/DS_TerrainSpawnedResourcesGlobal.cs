namespace Blastrix;

/// <summary>What concerns all packs of a level: where something is buried, and who may hold them back.</summary>
public class DS_TerrainSpawnedResourcesGlobal : DataSet<DS_TerrainSpawnedResourcesGlobal>
{
    /// <summary>Whoever owns this item also finds what is buried for the few.</summary>
    public ItemKeyProvider? VIPBuryItemKeyProvider;
    bool _isVIPBuryEnabled;

    public event Action<IActor?, bool>? onIsVIPBuryEnabledChanged;
    public event Action<DS_TerrainSpawnedItemPack, int>? onBuriedMineAdded;
    public event Action<DS_TerrainSpawnedItemPack, int>? onBuriedMineRemoved;
    public event Action<DS_TerrainSpawnedItemPack>? onBuriedMinesClearedForItemPack;

    /// <summary>The buried objects of each pack that are still there.</summary>
    public Dictionary<DS_TerrainSpawnedItemPack, List<int>> BuriedMines { get; } = [];
    public FindSpacing FindSpacing { get; } = new();
    /// <summary>While anybody is listed here, the ground is empty.</summary>
    public SignalingList<INorvaneObject, INorvaneObject> MineSpawnBlockingList { get; private set; } = [];

    public bool IsVIPBuryEnabled { get => _isVIPBuryEnabled; set => Change(ref _isVIPBuryEnabled, value, onIsVIPBuryEnabledChanged); }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        MineSpawnBlockingList = new() { IsUnique = true };
        MineSpawnBlockingList.InitializeIfNot();
    }

    public void AddBuriedMineIndex(DS_TerrainSpawnedItemPack itemPack, int index)
    {
        if (!BuriedMines.TryGetValue(itemPack, out var indexes)) BuriedMines.Add(itemPack, indexes = []);
        indexes.Add(index);
        onBuriedMineAdded?.Invoke(itemPack, index);
    }

    public void RemoveBuriedMineIndex(DS_TerrainSpawnedItemPack itemPack, int index)
    {
        if (BuriedMines.TryGetValue(itemPack, out var indexes) && indexes.Remove(index)) onBuriedMineRemoved?.Invoke(itemPack, index);
    }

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
