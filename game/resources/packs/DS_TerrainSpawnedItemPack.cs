namespace Blastrix;

/// <summary>The objects of one placement: the saved data of all, and the actors of those that are currently spawned.</summary>
public class DS_TerrainSpawnedItemPack : DataSet
{
    TerrainSpawnedItemsSave _spawnedItemsSave = new();

    /// <summary>Called to reveal a buried object.</summary>
    public Action<int>? OnBuryCancelRequested;
    /// <summary>Called when an object is no longer buried, because it was revealed or the ground around it has collapsed.</summary>
    public Action<int>? OnBuryCancelled;
    public event Action<DS_TerrainSpawnedItemPack>? onSaveDataRegenerated;

    /// <summary>The saved data.</summary>
    public TerrainSpawnedItemsSave SpawnedItemsSave { get => _spawnedItemsSave; set => _spawnedItemsSave = value; }
    public ITerrainSpawnedItemPlacement TerrainSpawnedItemPlacement { get; set; } = null!;
    /// <summary>The actor of each object; null if it is too far away to be spawned.</summary>
    public IActor?[] SpawnedActors { get; set; } = [];
    /// <summary>The minimap IDs of the objects.</summary>
    public Dictionary<int, string> MiniMapRegisterIDs { get; } = [];
    /// <summary>The key of the map's saved data, which distinguishes packs with the same number.</summary>
    public string InstalledID { get; set; } = "";

    public bool IsBuried => TerrainSpawnedItemPlacement.IsBuried;
    public bool IsImportantBury => TerrainSpawnedItemPlacement.IsImportantBury;
    public bool IsVIPBury => TerrainSpawnedItemPlacement.IsVIPBury;
    /// <summary>True if it contains chests, crates or boosts instead of ore.</summary>
    public bool IsOfFinds => !TerrainSpawnedItemPlacement.KeyPlacement.TryGetDataSet<DS_MineResourceItem>(out _);

    public bool IsIDBuried(int id) => _spawnedItemsSave.BuriedIndexes.Contains(id);

    /// <summary>Places all objects again, undamaged, at positions rounded to 0.1 units.</summary>
    public void GenerateSaveData()
    {
        // Include an old position, because a reset must not repeat the old ones.
        var key = TerrainSpawnedItemPlacement.ID ^ _spawnedItemsSave.Positions.FirstOrDefault().X.GetHashCode();
        var positions = Simulation.Isolate(key, TerrainSpawnedItemPlacement.CalculatePositions);
        _spawnedItemsSave.Positions = [];
        if (DS_TerrainSpawnedResourcesGlobal.GlobalSingle?.FindSpacing is { } spacing)
            positions = IsOfFinds ? spacing.Spread(this, positions)
                : TerrainSpawnedItemPlacement is MineResourcePlacementCurve strewn ? spacing.Loosen(strewn, positions)
                : positions;
        _spawnedItemsSave.Positions = [.. positions.Select(Round)];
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

    /// <summary>Rounds a position as it is saved.</summary>
    public static Vector2 Round(Vector2 position) => new(ToTenth(position.X), ToTenth(position.Y));

    static float ToTenth(float value) => KMathExtension.RoundToInt(value * 10) / 10f;
}

public class MNF_TerrainSpawnedItemPack : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_TerrainSpawnedItemPack> _mineResource = new();

    public override void OnInstallManifestData(IActor? actor) => _mineResource.InstallField(actor);
}

/// <summary>Decides when a pack is close enough to the player to spawn objects.</summary>
public class DS_TerrainSpawnedResourcePackActivation : DataSet
{
    /// <summary>A pack is activated this far above and below its objects.</summary>
    const float Margin = 15;

    /// <summary>The vertical distance from the middle of the pack.</summary>
    public float ActivationDistance;
    [RunTime] public Transform? PlayerTransform;
    /// <summary>Seconds after a change during which the pack is not checked again.</summary>
    public float ReCalculationDelay = 1;

    public float ReCalculatedTime { get; set; }

    /// <summary>
    /// Includes objects outside the pack's range of depths, which were moved there because they would have been in a cave.
    /// </summary>
    public void Cover(DS_TerrainSpawnedItemPack pack)
    {
        var middle = Actor!.transform.Position.Y;
        var farthest = pack.TerrainSpawnedItemPlacement.Range * 0.5f;
        foreach (var position in pack.SpawnedItemsSave.Positions) farthest = MathF.Max(farthest, MathF.Abs(position.Y - middle));
        ActivationDistance = farthest + Margin;
    }
}

public class MNF_TerrainSpawnedResourcePackActivation : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_TerrainSpawnedResourcePackActivation> _mineResource = new();

    public override void OnInstallManifestData(IActor? actor) => _mineResource.InstallField(actor);
}
