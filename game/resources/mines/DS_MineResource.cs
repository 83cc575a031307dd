namespace Blastrix;

/// <summary>A piece of ore: its intact and its broken look, and how it reacts to the sonar.</summary>
public class DS_MineResource : DataSet
{
    public Renderer StableRenderer;
    public float RendererSize = 0.5f;
    /// <summary>From 0 to <see cref="MaxClassValue"/>. More valuable ore uses a later particle of the list below.</summary>
    public int ValueClass;
    public SceneObject[] RadarParticles = [];
    public SceneObject BrokenPieceBlueprint;
    public int MaxClassValue = 15;
    /// <summary>Kinds of damage that leave no fragments, such as a laser's.</summary>
    public GenericKey[] BrokenPieceSpawnBlockedDamageTypes = [];

    // The materials of its kind, for daylight or for the dark.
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
