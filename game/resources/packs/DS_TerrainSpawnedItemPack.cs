namespace Blastrix;

/// <summary>The objects of one placement: those on record, and those that stand in the ground right now.</summary>
public class DS_TerrainSpawnedItemPack : DataSet
{
    TerrainSpawnedItemsSave _spawnedItemsSave = new();

    /// <summary>Asks to reveal a buried object.</summary>
    public Action<int>? OnBuryCancelRequested;
    /// <summary>The object is no longer buried: it was revealed, or its ground has come down.</summary>
    public Action<int>? OnBuryCancelled;
    public event Action<DS_TerrainSpawnedItemPack>? onSaveDataRegenerated;

    /// <summary>The record that the map saves.</summary>
    public TerrainSpawnedItemsSave SpawnedItemsSave { get => _spawnedItemsSave; set => _spawnedItemsSave = value; }
    public ITerrainSpawnedItemPlacement TerrainSpawnedItemPlacement { get; set; } = null!;
    /// <summary>For each object the actor that stands for it, if it is near enough to have one.</summary>
    public IActor?[] SpawnedActors { get; set; } = [];
    /// <summary>Under which name an object is marked on the minimap.</summary>
    public Dictionary<int, string> MiniMapRegisterIDs { get; } = [];
    /// <summary>The key of the map's records, which tells packs of equal numbers apart.</summary>
    public string InstalledID { get; set; } = "";

    public bool IsBuried => TerrainSpawnedItemPlacement.IsBuried;
    public bool IsImportantBury => TerrainSpawnedItemPlacement.IsImportantBury;
    public bool IsVIPBury => TerrainSpawnedItemPlacement.IsVIPBury;
    /// <summary>Whether it holds chests, crates or boosts in place of ore.</summary>
    public bool IsOfFinds => !TerrainSpawnedItemPlacement.KeyPlacement.TryGetDataSet<DS_MineResourceItem>(out _);

    public bool IsIDBuried(int id) => _spawnedItemsSave.BuriedIndexes.Contains(id);

    /// <summary>Lays all objects anew, whole and on tenths of a unit.</summary>
    public void GenerateSaveData()
    {
        var positions = TerrainSpawnedItemPlacement.CalculatePositions();
        _spawnedItemsSave.Positions = [];
        if (DS_TerrainSpawnedResourcesGlobal.GlobalSingle?.FindSpacing is { } spacing)
            positions = IsOfFinds ? spacing.Spread(this, positions)
                : TerrainSpawnedItemPlacement is MineResourcePlacementCurve strewn ? spacing.Loosen(strewn, positions)
                : positions;
        _spawnedItemsSave.Positions = [.. positions.Select(position => new Vector2(ToTenth(position.X), ToTenth(position.Y)))];
        _spawnedItemsSave.Healths = new float[positions.Count];
        Array.Fill(_spawnedItemsSave.Healths, 1);
        SpawnedActors = new IActor?[positions.Count];
        PopulateMineDetectedData();
        _spawnedItemsSave.HasChanged = true;
        _spawnedItemsSave.onSaveRegenerated?.Invoke();
        onSaveDataRegenerated?.Invoke(this);
    }

    public void PopulateMineDetectedData() =>
        _spawnedItemsSave.BuriedIndexes = IsBuried ? [.. Enumerable.Range(0, _spawnedItemsSave.Positions.Length)] : [];

    static float ToTenth(float value) => KMathExtension.RoundToInt(value * 10) / 10f;
}

public class MNF_TerrainSpawnedItemPack : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_TerrainSpawnedItemPack> _mineResource = new();

    public override void OnInstallManifestData(IActor? actor) => _mineResource.InstallField(actor);
}

/// <summary>When a pack is near enough to the player to have objects at all.</summary>
public class DS_TerrainSpawnedResourcePackActivation : DataSet
{
    /// <summary>Up and down from the middle of the pack.</summary>
    public float ActivationDistance;
    [RunTime] public Transform? PlayerTransform;
    /// <summary>Seconds for which the pack stays as it is after a switch.</summary>
    public float ReCalculationDelay = 1;

    public float ReCalculatedTime { get; set; }
}

public class MNF_TerrainSpawnedResourcePackActivation : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_TerrainSpawnedResourcePackActivation> _mineResource = new();

    public override void OnInstallManifestData(IActor? actor) => _mineResource.InstallField(actor);
}
