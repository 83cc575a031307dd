namespace Blastrix;

/// <summary>The ore in one spot: its looks, whole and broken, and how it answers a radar.</summary>
public class DS_MineResource : DataSet
{
    public Renderer StableRenderer;
    public float RendererSize = 0.5f;
    /// <summary>From 0 to <see cref="MaxClassValue"/>: the richer the ore, the later the particle of the list below.</summary>
    public int ValueClass;
    public SceneObject[] RadarParticles = [];
    public SceneObject BrokenPieceBlueprint;
    public int MaxClassValue = 15;
    /// <summary>Damage that leaves no pieces, such as a laser's.</summary>
    public GenericKey[] BrokenPieceSpawnBlockedDamageTypes = [];

    // Those of its kind, by day or in the dark.
    public Material? StableMaterial { get; set; }
    public Material? BrokenMaterial { get; set; }
}

public class MNF_MineResource : MBDataSetManifest
{
    [Authored] DSInstaller<DS_MineResource> _mineResource = new();
    [Authored] DSInstaller<DS_TerrainSpawned> _terrainSpawned = new();

    public DS_MineResource MineResource => _mineResource.DataSet!;
    public DS_TerrainSpawned TerrainSpawned => _terrainSpawned.DataSet!;

    public override void OnInstallManifestData(IActor? actor)
    {
        _mineResource.InstallField(actor);
        _terrainSpawned.InstallField(actor);
    }
}

/// <summary>Pictures that let an object grow together with the ground around it.</summary>
public class DS_TerrainSpawnedDecal : DataSet
{
    public MeshRenderer[] FrontDecals = [];
    public MeshRenderer[] BackDecals = [];
    /// <summary>Its corners say in which ground the object lies; without it the object's middle does.</summary>
    public Collider? OverlapCollider;
    public bool UseRandomDecalIndex = true;
    public int DecalIndex;
}

public class MNF_TerrainSpawnedDecal : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_TerrainSpawnedDecal> _terrainSpawned = new();

    public override void OnInstallManifestData(IActor? actor) => _terrainSpawned.InstallField(actor);
}

/// <summary>An object that holds others.</summary>
public class DS_ResourceContainer : DataSet
{
    public Transform? SpawnPoint;

    public List<IActor> SpawnedResources { get; } = [];
}

/// <summary>What such an object remembers of them.</summary>
public class DS_ResourceContainerPersistent : DataSet
{
    public List<PlacedResourceInfo> ResourceInfos = [];
}

public struct PlacedResourceInfo
{
    public string ItemKey;
    public float Health;
    public Vector3 LocalPosition;
}

public class MNF_ResourceContainer : MBDataSetManifest
{
    public DSInstaller<DS_ResourceContainer> ResourceContainer = new();
    public DSInstaller<DS_ResourceContainerPersistent> PersResourceContainer = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        ResourceContainer.InstallField(actor);
        PersResourceContainer.InstallField(actor);
    }
}
