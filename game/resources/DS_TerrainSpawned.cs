namespace Blastrix;

/// <summary>
/// Common data of all objects in the ground, such as ore, chests and item givers: the item, and whether the object is still buried.
/// </summary>
public class DS_TerrainSpawned : DataSet
{
    /// <summary>The object's item, whose context contains further data. Set by the spawner unless content sets it.</summary>
    [MayBeOmitted] public ItemKeyProvider ItemKey;
    public SceneObject StableSceneObject;
    /// <summary>The broken look of the object.</summary>
    public SceneObject? UnStableSceneObject;
    bool _isBuried;

    public event Action<IActor?, bool>? onIsBuriedChanged;

    /// <summary>The object's index in its pack; 0 outside of packs.</summary>
    public int ID { get; set; }
    /// <summary>True if the object was buried at first, even if it is not any more.</summary>
    public bool OnceBuried { get; set; }

    /// <summary>True while it is hidden in the rock, until the sonar detects it.</summary>
    public bool IsBuried { get => _isBuried; set => Change(ref _isBuried, value, onIsBuriedChanged); }
}

public class MNF_TerrainSpawned : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_TerrainSpawned> _terrainSpawned = new();

    public override void OnInstallManifestData(IActor? actor) => _terrainSpawned.InstallField(actor);
}

/// <summary>Raised when an object is revealed or buried again, for its pack.</summary>
public readonly record struct IsBuriedSyncArgs(int ID, bool IsBuried);

/// <summary>How an item is spawned in the ground.</summary>
public class DS_TerrainSpawnedItem : DataSet
{
    public SceneObject SpawnedSceneObject;
    /// <summary>Objects are spawned within this distance from the middle of the view, horizontally and vertically.</summary>
    public Vector2 SpawnedItemActivationWindow = new(20, 20);
}
