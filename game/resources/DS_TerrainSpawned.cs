namespace Blastrix;

/// <summary>What every object in the ground has in common, be it ore, a chest or a gift: what it stands for, and whether it still hides.</summary>
public class DS_TerrainSpawned : DataSet
{
    /// <summary>The item, whose context holds the rest of the object's data. Set by the spawner unless it is authored.</summary>
    [MayBeOmitted] public ItemKeyProvider ItemKey;
    public SceneObject StableSceneObject;
    /// <summary>Shown by whoever breaks the object.</summary>
    public SceneObject? UnStableSceneObject;
    bool _isBuried;

    public event Action<IActor?, bool>? onIsBuriedChanged;

    /// <summary>The object's place in its pack; 0 outside of packs.</summary>
    public int ID { get; set; }
    /// <summary>It came into the world buried, whatever has become of it.</summary>
    public bool OnceBuried { get; set; }

    /// <summary>Hidden in the rock until a radar finds it.</summary>
    public bool IsBuried { get => _isBuried; set => Change(ref _isBuried, value, onIsBuriedChanged); }
}

public class MNF_TerrainSpawned : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_TerrainSpawned> _terrainSpawned = new();

    public override void OnInstallManifestData(IActor? actor) => _terrainSpawned.InstallField(actor);
}

/// <summary>Tells the pack of an object that it has been dug up, or buried again.</summary>
public readonly record struct IsBuriedSyncArgs(int ID, bool IsBuried);

/// <summary>How an item lies in the ground.</summary>
public class DS_TerrainSpawnedItem : DataSet
{
    public SceneObject SpawnedSceneObject;
    /// <summary>Its objects exist while they are nearer to the view than this, across and down.</summary>
    public Vector2 SpawnedItemActivationWindow = new(20, 20);
}
